#pragma once
#include "ui/KivCmp.hpp"

class Animator;
class Label;
class Sprite;

// Names the arena while the players get ready.
class CmpArenaTitle : public KivCmp {
public:
    static Ref<CmpArenaTitle> Spawn(const Ref<Transform>& parent) {
        return ObjFromPrefab<CmpArenaTitle>(parent);
    }
    void SetContent(int arenaId);   // stands still, before its entrance
    void SetPrepareText(const std::string& text);
    void PlayIntro();
    void PlayOutro();

private:
    Ref<Animator> CmpArenaTitle_Animator;
    Ref<Label> ArenaLabel_Label, PrepareLabel_Label;
    Ref<Sprite> LeagueIcon_Sprite;
};
