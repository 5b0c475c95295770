#pragma once
#include "ui/KivCmp.hpp"

class KivButton;
class KivLabel;

// A button with the number of a page.
class CmpPageNumber : public KivCmp {
public:
    static Ref<CmpPageNumber> Spawn(const Ref<Transform>& parent);
    // The first page has number 1 and index 0.
    void SetContent(int number, std::function<void(int index)> onSelected);
    void SetSelected(bool selected);
    void Clicked();

    Ref<KivButton> buttonBacking_KivButton;
    Ref<KivLabel> pageNumber_KivLabel, pageNumberSelected_KivLabel;
    Ref<Transform> selector_Transform;

protected:
    void OnFirstSpawn() override;

private:
    int pageNumber = 0;
    std::function<void(int)> onSelected;
};
