#pragma once
#include "hub/UIInnerScreen.hpp"

class Sprite;

// A page for guilds. The hub has no place for it.
class InnerScreenGuild : public UIInnerScreen {
public:
    eMainSelectionType ScreenType() const override;   // throws
    void Init(bool initialInit) override;
    void OnDestroyed() override;
    void SetBGSize();

private:
    Ref<Sprite> Background_Sprite;
};
