#include "battle_hud/CmpHpBar.hpp"
#include "battle/Game.hpp"
#include "battle/UnitAvatar.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/UnitDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "ui/KivUICoordinates.hpp"

KV_RECORD(CmpHpBar, KivCmp, Fill_Sprite, LevelTag_Sprite, LevelLabel_Label, Crown_Transform)

Ref<CmpHpBar> CmpHpBar::Spawn(const Ref<Transform>& parent, const UnitAvatar& unit, int level) {
    const auto bar = ObjFromPrefab<CmpHpBar>(parent);
    if (!bar) return {};
    const bool own = Game::IsOwn(unit.teamId);
    bar->Fill_Sprite->SetSprite(own ? "BarFillSmall_Blue" : "BarFillSmall_Red");
    bar->LevelTag_Sprite->SetSprite(own ? "LevelTag_Blue" : "LevelTag_Red");
    bar->LevelLabel_Label->SetNumber(std::max(level, 1));
    SetActiveTo(bar->Crown_Transform, unit.type == UnitType::Ruvududo);
    bar->transform->SetLocalScale(Vec3(unit.type == UnitType::TeamFighter ? 0.8f : 1.1f));
    return bar;
}

void CmpHpBar::Follow(const UnitAvatar& unit) {
    const bool shows = !unit.isDead && unit.maxHealth > 0 &&
                       (unit.type != UnitType::TeamFighter || unit.health < unit.maxHealth);
    SetActiveTo(sceneObject, shows);
    if (!shows) return;
    Fill_Sprite->SetFillAmount(unit.health / unit.maxHealth);
    const Vec3 above = unit.transform->Position() + Vec3(unit.def->hpBarOffset, 0);
    transform->SetPosition(KivUICoordinates::WorldToUI(above));
}
