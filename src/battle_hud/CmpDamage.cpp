/*
 * Shows an amount as a number in the HUD and keeps it readable while it moves. Spawn puts the
 * number in currentCmps, fills in text, colours and icon, and starts a routine that moves it frame
 * by frame until its life is over, then destroys it. In each frame the routine finds where the
 * number belongs, and for numbers of a unit WayOutOfCrowd adds how far it must go aside. The order
 * of currentCmps decides who gives way: a number looks only at those spawned before it.
 */
#include "battle_hud/CmpDamage.hpp"
#include "battle/Game.hpp"
#include "battle_hud/FreePlace.hpp"
#include "core/Formatted.hpp"
#include "core/KivMath.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/UnitDef.hpp"
#include "engine/core/Clock.hpp"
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
constexpr float FAR_FROM_UNIT = 110;   // a number had better cover somebody than go there

Ref<CmpDamage> CmpDamage::Spawn(const Ref<Transform>& parent, const DamageNumberConfig* config, float amount,
                                const Options& options) {
    const auto number = ObjFromPrefab<CmpDamage>(parent);
    if (!number || !config) return number;
    // It has to be in the list before the routine looks for room: the search there stops at the
    // number itself, and without that stop it would give way to younger ones too.
    currentCmps.push_back(number);
    // Where the amount lies between the limits of the config: with 100 and 500, an amount of 300
    // gives 0.5, and colours, life, rise and scale are taken halfway.
    const float size = KivMath::Share(amount, config->minDmgNumber, config->maxDmgNumber);
    number->ShowAmount(*config, amount, size, options);
    // The routine gets its own copy of the options, as the caller's may be gone by the next frame.
    // Of the config it holds only the pointer, which must outlive the number.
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
    // Half of both widths together puts the icon edge to edge with the text: a label of 60 and an
    // icon of 40 at scale 0.5 give (60 + 20) / 2 = 40. iconOffset adds the gap.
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
    // Shared by all numbers that have a unit, whichever it is: they take the four places of FAN in
    // turn, and the fifth begins at the first again.
    static size_t turn = 0;
    const DamageNumberConfig& config = *look;
    const Ref<Transform>& followed = options.followTransform;
    const auto unit = followed ? followed->GetComponent<UnitAvatar>() : nullptr;
    const Vec2 fan = unit ? FAN[turn++ % std::size(FAN)] : Vec2(0);
    const Vec3 offset{config.positionOffset, 0}, aboveUnit{unit ? NumbersOffset(*unit) : Vec2(0), 0};
    const float tilt = Random::shared.Range(-config.randomZRotation, config.randomZRotation);
    // The number leans to the side it stands on: at -26 the angle becomes positive, which turns it
    // to the left, and as the rise follows the lean, neighbours part on their way up.
    const Quat lean = FromEuler({0, 0, unit ? std::copysign(tilt, -fan.x) : tilt});
    transform->SetLocalRotation(lean);

    const float life = Lerp(config.lifeTimeMin, config.lifeTimeMax, size),
                up = Lerp(config.upAmountMin, config.upAmountMax, size),
                finalScale = Lerp(config.minScale, config.maxScale, size);
    float delay = Lerp(config.moveStartDelayMin, config.moveStartDelayMax, size);
    Vec3 anchor = options.atPoint.value_or(followed ? followed->Position() + aboveUnit + offset : Vec3(0));
    const Vec2 room = (amount_Label->PrintedSize() + AROUND_TEXT) * finalScale;
    Vec2 aside = fan;
    covers = 0;
    for (float since = 0; since < delay + life; since += RoutineHost::dt) {
        // Once the followed object is gone, the wait ends at the time reached, so the rise starts
        // from the last anchor and the next line no longer touches the lost object. With a delay
        // of 0.4 and a loss at 0.1, the delay stays 0.1.
        if (!followed) delay = std::min(delay, since);
        if (since < delay) anchor = followed->Position() + aboveUnit + offset;
        const float rise = KivMath::Share(since, delay, delay + life);
        const Vec3 start = anchor + offset;
        transform->SetPosition(options.spawnInUI ? Vec3(Vec2(start), 0) : KivUICoordinates::WorldToUI(start));
        // The position was set above only to be read back in the parent's space, in which the
        // rise, the fan and all boxes are measured.
        const Vec3 place = transform->LocalPosition() + lean * Vec3(0, up * config.moveCurve.At(rise), 0);
        const Vec2 corner = Vec2(place) + aside - room / 2.0f;
        box = {corner.x, corner.y, room.x, room.y};
        const Vec2 way = unit ? WayOutOfCrowd() : Vec2(0);
        box.x += way.x;
        box.y += way.y;
        // The way adds up over the frames, so the next search starts from the place already found
        // and the number does not spring back.
        aside += way;
        transform->SetLocalPosition(place + Vec3(aside, 0));
        const float growth = config.scaleCurve.At(KivMath::Share(since, 0, config.scaleInTime));
        // The curve may overshoot 1 for a bounce, but the scale stops at 0, since a negative one
        // would mirror the text.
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
    // In a flipped view the offset changes its sign, so that this point is still the left one on
    // the screen and the width stays positive. Seen at 100, with the middle at 140, it gives a
    // width of 80.
    const Vec2 left = seenAt({Game::IsVisuallyFlipped() ? half : -half, 0, 0}),
               top = seenAt({0, unit.HpBarOffset().y, 0});
    return {left.x, left.y, 2 * (top.x - left.x), top.y - left.y + HP_BAR_HEIGHT / 2};
}

// Where the units are seen in this frame, heroes first.
struct Crowd {
    uint32_t frame = 0;
    size_t heroes = 0;
    std::vector<Rect> places;
};

// The first number that asks in a frame builds the list, and the others reuse it. The places are
// local to that number's parent, so all callers need parents with the same local space.
static const Crowd& SeenCrowd(const Transform& parent) {
    static Crowd crowd;
    if (std::exchange(crowd.frame, Clock::frame) == Clock::frame) return crowd;
    crowd.heroes = 0;
    crowd.places.clear();
    if (!Game::instance) return crowd;
    for (const bool isHero : {true, false}) {
        for (const Ref<UnitAvatar>& unit : Game::instance->currentUnits)
            if (unit->IsHero() == isHero && unit->unitType != UnitType::Engine && !unit->SPN_IsHidden())
                crowd.places.push_back(PlaceOf(*unit, parent));
        if (isHero) crowd.heroes = crowd.places.size();
    }
    return crowd;
}

Vec2 CmpDamage::WayOutOfCrowd() {
    static std::vector<Rect> taken;
    taken.clear();
    if (UIRoot::current) {
        const Vec2 screen = UIRoot::current->ScreenSize();
        // The origin is the middle of the screen. This strip is twice as wide as the screen and
        // reaches far above it, so no way out leads around it: at 1280 by 720 it starts at y = 282
        // and spans x from -1280 to 1280.
        taken.push_back({-screen.x, screen.y / 2 - BARS_HEIGHT, 2 * screen.x, screen.y});
        taken.push_back({-TIMER_SIZE.x / 2, screen.y / 2 - TIMER_SIZE.y, TIMER_SIZE.x, TIMER_SIZE.y});
    }
    for (const Ref<CmpDamage>& older : currentCmps) {
        if (older.Get() == this) break;
        if (older) taken.push_back(older->box);
    }
    // Where there is no room it may cover a troop rather than a hero, but never another number.
    static std::vector<Rect> near;
    near.clear();
    // Keeps only places less than FAR_FROM_UNIT from the box, as the search below is given the
    // same limit.
    const auto addNear = [this](std::span<const Rect> places) {
        for (const Rect& place : places)
            if (place.x < box.Right() + FAR_FROM_UNIT && place.Right() > box.x - FAR_FROM_UNIT &&
                place.y < box.Top() + FAR_FROM_UNIT && place.Top() > box.y - FAR_FROM_UNIT)
                near.push_back(place);
    };
    const Crowd& crowd = SeenCrowd(*transform->Parent());
    const std::span<const Rect> units(crowd.places);
    addNear(taken);
    addNear(units.first(crowd.heroes));
    const size_t withoutTroops = near.size();
    addNear(units.subspan(crowd.heroes));
    const size_t kept[] = {near.size(), withoutTroops};
    // First all units are avoided, then only heroes. covers is not lowered again during the
    // routine, so a number that had to cover a troop does not keep changing its mind between
    // frames.
    for (; covers < std::size(kept); ++covers)
        if (const auto way = WayToFreePlace(box, std::span(near).first(kept[covers]), FAR_FROM_UNIT))
            return *way;
    // As a last resort the units no longer count, and no distance is given. If even this finds no
    // place, the number stays where it is.
    return WayToFreePlace(box, taken).value_or(Vec2(0));
}

void CmpDamage::CleanupAllCurrent() {
    while (!currentCmps.empty()) {
        const auto last = currentCmps.back();
        // Taken out before Destroy, which erases from the same list; this also lets the loop end
        // when an entry is already empty.
        currentCmps.pop_back();
        if (last) last->Destroy();
    }
}

void CmpDamage::Destroy() {
    RoutineHost::StopCR(effect);
    std::erase(currentCmps, Ref(this));
    KivCmp::Destroy();
}
