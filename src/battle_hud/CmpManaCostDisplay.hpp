#pragma once
#include "ui/KivCmp.hpp"

class Label;

// A drop with what a card costs.
class CmpManaCostDisplay : public KivCmp {
public:
    static Ref<CmpManaCostDisplay> Spawn(const Ref<Transform>& parent) {
        return ObjFromPrefab<CmpManaCostDisplay>(parent);
    }
    void SetContent(int mana);

private:
    Ref<Label> manaLabel_Label;
};
