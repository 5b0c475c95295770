#pragma once
#include "ui/KivCmp.hpp"

class CmpLanguage;
class Grid;

// A button for every language. A tap changes the game's language at once, but saves nothing.
class CmpLanguageSelector : public KivCmp {
public:
    static Ref<CmpLanguageSelector> Spawn(const Ref<Transform>& parent);
    void Refresh();
    void LanguageChanged(eKivLocLanguage language);
    void SetDepthOffset(int offset) override;
    void Destroy() override;

private:
    void Initialize();

    Ref<Grid> LanguageGrid_Grid;
    std::vector<Ref<CmpLanguage>> _languages;
};
