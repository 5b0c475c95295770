#pragma once
#include "ui/UIBase.hpp"

class CmpAbilityButton;
class CmpCardButton;
class KivButton;
class Label;
class Sprite;

// Everything around the field while a battle is played.
class ScreenGame : public UIBase {
public:
    static inline Ref<ScreenGame> instance;

    Ref<Transform> HealthBars() const { return Numbers_Transform; }
    void ShowDamage(Vec3 fieldPlace, int damage);
    void ShowEnd();
    void ShowLost();

    void OnCreated() override;
    void SetContent(const UIContent& content) override;
    void Tick(float dt) override;
    void Cleanup() override;

    Ref<Transform> Numbers_Transform, Card1_Transform, Card2_Transform, Card3_Transform, Ability1_Transform,
        Ability2_Transform, Ability3_Transform;
    Ref<KivButton> Field_KivButton;
    Ref<Label> OwnName_Label, OtherName_Label, OwnLevel_Label, OtherLevel_Label, TimerLabel_Label,
        ManaLabel_Label, Announcement_Label;
    Ref<Sprite> OwnHealth_Sprite, OtherHealth_Sprite, OwnIcon_Sprite, OtherIcon_Sprite, ManaFill_Sprite,
        NextCard_Sprite;
    Ref<Sprite> OwnHeart1_Sprite, OwnHeart2_Sprite, OwnHeart3_Sprite, OtherHeart1_Sprite, OtherHeart2_Sprite,
        OtherHeart3_Sprite;

private:
    void Announce(const std::string& text);
    Routine EndCR();

    std::vector<Ref<CmpCardButton>> cards;
    std::vector<Ref<CmpAbilityButton>> abilities;
    std::string announced;
};
