#include "battle_hud/CmpDamage.hpp"
#include "battle/Game.hpp"
#include "battle_hud/FreePlace.hpp"
#include "core/Formatted.hpp"
#include "core/KivMath.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/UnitDef.hpp"
#include "engine/core/Random.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "engine/ui/UIRoot.hpp"
#include "tuning/EffectTuning.hpp"
#include "ui/GAME.hpp"
#include "ui/KivUICoordinates.hpp"

KV_RECORD(CmpDamage, KivCmp, CmpDamage_Widget, amount_Label, Icon_Sprite)

constexpr int LOWEST_DEPTH = 100;   // greater amounts lie above smaller ones
// Where one number after the other begins, in units from its unit's bar: they fan out.
constexpr Vec2 FAN[] = {{-26, 0}, {26, 0}, {-48, 18}, {48, 18}};
constexpr Vec2 AROUND_TEXT{16, -2};    // more than a label measures: its edge, less the room between lines
constexpr float BARS_HEIGHT = 78;      // of the HUD, from the top of the screen
constexpr Vec2 TIMER_SIZE{110, 130};   // with the dash of the score
constexpr float HP_BAR_HEIGHT = 24;    // with its level
constexpr float BODY_SHARE = 0.75f;    // of the place that a unit takes on the ground
constexpr float FAR_FROM_UNIT = 80;    // a number had better cover somebody than go there

Ref<CmpDamage> CmpDamage::Spawn(const Ref<Transform>& parent, const DamageNumberConfig* config, float amount,
                                const Options& options) {
    const auto number = ObjFromPrefab<CmpDamage>(parent);
    if (!number || !config) return number;
    currentCmps.push_back(number);
    const float size = KivMath::Share(amount, config->minDmgNumber, config->maxDmgNumber);
    number->ShowAmount(*config, amount, size, options);
    number->effect = RoutineHost::StartCR(number->ShowNumberEffectCR(config, size, options));
    GAME::Shake(number->transform, config->shakeStart);
    return number;
}

void CmpDamage::ShowAmount(const DamageNumberConfig& config, float amount, float size,
                           const Options& options) {
    Label& label = *amount_Label;
    label.SetText(Formatted("{0}{1}", options.prefix, amount));
    label.SetEffectColor(options.outlineColor);
    label.SetColor(options.variation == 1 ? Lerp(config.color1Min, config.color1Max, size)
                                          : Lerp(config.color2Min, config.color2Max, size));
    label.SetDepth(LOWEST_DEPTH + int(amount));

    Sprite& icon = *Icon_Sprite;
    SetActiveTo(Icon_Sprite, !config.iconName.empty());
    if (config.iconName.empty()) return;
    icon.SetSprite(config.iconName);
    icon.MakePixelPerfect();
    icon.SetDepth(label.Depth());
    const float away = (label.PrintedSize().x + float(icon.Width()) * config.iconScale) / 2;
    icon.transform->SetLocalPosition({config.iconOffset + Vec2(config.iconRight ? away : -away, 0), 0});
    icon.transform->SetLocalScale({config.iconScale, config.iconScale, 1});
}

// A castle reaches up to the HUD, and has its bar below.
static Vec2 NumbersOffset(const UnitAvatar& unit) {
    return unit.HpBarOffset() * (unit.unitType == UnitType::Engine ? 0.5f : 1.0f);
}

// Stays on what it follows for a moment, then rises from where that is.
Routine CmpDamage::ShowNumberEffectCR(const DamageNumberConfig* look, float size, Options options) {
    static size_t turn = 0;
    const DamageNumberConfig& config = *look;
    const Ref<Transform>& followed = options.followTransform;
    const auto unit = followed ? followed->GetComponent<UnitAvatar>() : nullptr;
    const Vec2 fan = unit ? FAN[turn++ % std::size(FAN)] : Vec2(0);
    const Vec3 offset{config.positionOffset, 0}, aboveUnit{unit ? NumbersOffset(*unit) : Vec2(0), 0};
    const float tilt = Random::shared.Range(-config.randomZRotation, config.randomZRotation);
    const Quat lean = FromEuler({0, 0, unit ? std::copysign(tilt, -fan.x) : tilt});
    transform->SetLocalRotation(lean);

    const float life = Lerp(config.lifeTimeMin, config.lifeTimeMax, size),
                up = Lerp(config.upAmountMin, config.upAmountMax, size),
                finalScale = Lerp(config.minScale, config.maxScale, size);
    float delay = Lerp(config.moveStartDelayMin, config.moveStartDelayMax, size);
    Vec3 anchor = options.atPoint.value_or(followed ? followed->Position() + aboveUnit + offset : Vec3(0));
    const Vec2 room = (amount_Label->PrintedSize() + AROUND_TEXT) * finalScale;
    Vec2 aside = fan;
    for (float since = 0; since < delay + life; since += RoutineHost::dt) {
        if (!followed) delay = std::min(delay, since);
        if (since < delay) anchor = followed->Position() + aboveUnit + offset;
        const float rise = KivMath::Share(since, delay, delay + life);
        const Vec3 start = anchor + offset;
        transform->SetPosition(options.spawnInUI ? Vec3(Vec2(start), 0) : KivUICoordinates::WorldToUI(start));
        const Vec3 place = transform->LocalPosition() + lean * Vec3(0, up * config.moveCurve.At(rise), 0);
        const Vec2 corner = Vec2(place) + aside - room / 2.0f;
        box = {corner.x, corner.y, room.x, room.y};
        const Vec2 way = unit ? WayOutOfCrowd() : Vec2(0);
        box.x += way.x, box.y += way.y;
        aside += way;
        transform->SetLocalPosition(place + Vec3(aside, 0));
        const float growth = config.scaleCurve.At(KivMath::Share(since, 0, config.scaleInTime));
        const float scale = std::max(LerpUnclamped(config.minScale, finalScale, growth), 0.0f);
        transform->SetLocalScale({scale, scale, 1});
        const float fadeIn = KivMath::Share(since, 0, config.fadeInTime);
        CmpDamage_Widget->SetAlpha(fadeIn * (config.fadeOutOnMove ? 1 - config.fadeOutCurve.At(rise) : 1));
        co_yield NextFrame{};
    }
    Destroy();
}

// From its feet to the top of its health bar.
static Rect PlaceOf(const UnitAvatar& unit, const Transform& parent) {
    const float half = unit.unitDef->radialSize * BODY_SHARE;
    const auto seenAt = [&](Vec3 offset) {
        return Vec2(parent.ToLocal(KivUICoordinates::WorldToUI(unit.Position() + offset)));
    };
    const Vec2 left = seenAt({Game::IsVisuallyFlipped() ? half : -half, 0, 0}),
               top = seenAt({0, unit.HpBarOffset().y, 0});
    return {left.x, left.y, 2 * (top.x - left.x), top.y - left.y + HP_BAR_HEIGHT / 2};
}

Vec2 CmpDamage::WayOutOfCrowd() const {
    static std::vector<Rect> taken;
    taken.clear();
    if (UIRoot::current) {
        const Vec2 screen = UIRoot::current->ScreenSize();
        taken.push_back({-screen.x, screen.y / 2 - BARS_HEIGHT, 2 * screen.x, screen.y});
        taken.push_back({-TIMER_SIZE.x / 2, screen.y / 2 - TIMER_SIZE.y, TIMER_SIZE.x, TIMER_SIZE.y});
    }
    for (const Ref<CmpDamage>& older : currentCmps) {
        if (older.Get() == this) break;
        if (older) taken.push_back(older->box);
    }
    const size_t numbers = taken.size();
    if (Game::instance)
        for (const Ref<UnitAvatar>& other : Game::instance->currentUnits)
            if (other->unitType != UnitType::Engine && !other->SPN_IsHidden())
                taken.push_back(PlaceOf(*other, *transform->Parent()));
    const Vec2 way = WayToFreePlace(box, taken, FAR_FROM_UNIT);
    return way != Vec2(0) ? way : WayToFreePlace(box, std::span(taken).first(numbers));
}

void CmpDamage::CleanupAllCurrent() {
    while (!currentCmps.empty()) {
        const auto last = currentCmps.back();
        currentCmps.pop_back();
        if (last) last->Destroy();
    }
}

void CmpDamage::Destroy() {
    RoutineHost::StopCR(effect);
    std::erase(currentCmps, Ref(this));
    KivCmp::Destroy();
}
