#pragma once
#include "ui/popups/PopupWindow.hpp"

enum class eSecretType;
class UISecretItemRefs;
class KivButton;
class KivHotGrid;
class Label;
class Panel;
class ScrollView;
class Sprite;
class UIContent;
struct SecretDef;

// Every secret: a hint for those that are still hidden, gems for those that were found. It hides two itself.
class PopupSecrets : public PopupWindow {
public:
    static inline Ref<PopupSecrets> Instance;

    void ShakeEgg();
    void CrackEgg();

    void SetContent(const UIContent& content) override;
    void Tick(float dt) override;
    Routine TransInCR() override;

private:
    static void ClickedSecret(eSecretType type, const Ref<Transform>& row);
    void InitList();
    void PopulateProgress();
    void PopulateSecretItem(UISecretItemRefs& row);

    Ref<Label> ProgressValue_Label;
    Ref<Sprite> ProgressFill_Sprite, EggIcon_Sprite;
    Ref<KivButton> EggButton_KivButton;
    Ref<Panel> Items_Panel;
    Ref<ScrollView> Items_ScrollView;
    Ref<KivHotGrid> ItemsGrid_KivHotGrid;
    std::vector<Ref<UISecretItemRefs>> SecretRefs;
    std::vector<Ptr<SecretDef>> SecretDataList;
};
