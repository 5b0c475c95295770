/*
 * Collects what a hero, spell or troop card has to show at a level, both as text rows and as
 * numeric increases towards the next level. CardValues::Of picks the definition by the kind of
 * card and hands it to a Writer, whose methods append to one shared CardValues. Values are read at
 * the level and at the one after it, and the difference becomes the gain. The rows are sorted at
 * the end, so the order of the calls matters only between rows with the same order number.
 */
#include "screens/team/CardValues.hpp"
#include "content/KivDefinition.hpp"
#include "content/KivLoc.hpp"
#include "core/Formatted.hpp"
#include "core/KivLogger.hpp"
#include "core/NumberExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/RuvududoDef.hpp"
#include "definitions/SpellDef.hpp"
#include "definitions/TeamFighterDef.hpp"
#include "definitions/UnitDef.hpp"
#include "definitions/UnitEnums.hpp"
#include "screens/cards/CmpUnitAttributeDisplay.hpp"
#include "tuning/GameDef.hpp"
#include "tuning/MenuTuning.hpp"

using Display = eStatValueDisplayType;

// Fractions are cut off instead of rounded, so a value never reads higher than it is: 1.29 shows
// as 1.2. NEARLY makes up for float error first, as a percentage of 56.9999 becomes 57.0009 and
// shows as 57. An unsupported type is logged and then formatted like Int.
std::string FormatDisplayValue(Display type, float value) {
    constexpr float NEARLY = 0.001f;   // 0.7 is stored as a little less
    switch (type) {
    case Display::Float: return Localized(Formatted("{0:0.#}", std::trunc(value * 10 + NEARLY) / 10));
    case Display::Percent: return Localized(std::to_string(int(std::floor(value * 100 + NEARLY))) + "%");
    case Display::Time:
        return TextWith("date_time_seconds", "{TIME}", FormatDisplayValue(Display::Float, value));
    case Display::Int: break;
    default: KivLogger::LogError("Unsupported displayValue of {0}", type);
    }
    return Localized(Formatted("{0:n0}", value));
}

// What a level brings lies between the numbers that are shown.
static float Shown(Display type, float value) {
    // Rounding before subtracting keeps the gain in line with the two numbers on screen. From 10.4
    // to 10.6 the player sees 10 and then 11, so the gain must be 1, while the raw difference of
    // 0.2 would show as 0.
    return type == Display::Int ? float(RoundToInt(value)) : value;
}

namespace {

// Gathers the rows and increases of a single card. The level and withGains stay fixed throughout,
// and withGains affects only the added amount and the glow in the rows, not the list of increases.
struct Writer {
    int level;
    bool withGains;
    CardValues values;

    void Add(const std::string& icon, const std::string& label, const std::string& value,
             const std::string& tapText, int order, const std::string& gain = "") {
        const bool grows = withGains && !gain.empty();
        values.rows.push_back({.iconName = icon,
                               .label = label,
                               .value = value,
                               .addedAmount = grows ? "+" + gain : "",
                               .tapText = tapText,
                               .order = order,
                               .showUpgradeGlow = grows});
    }

    // Words stand in capitals.
    void AddWords(const std::string& icon, const std::string& label, const std::string& words,
                  const std::string& tapText, int order) {
        Add(icon, label, UpperCase(words), tapText, order);
    }

    // Serves unit and spell values alike, as long as the definition has the fields used here. A
    // value that shows as 0 at this level gets neither a row nor an increase, even if the next
    // level would raise it.
    template <class ValueDef> void AddValue(const ValueDef& def, int order) {
        const float now = Shown(def.displayType, def.ValueAt(level)),
                    next = Shown(def.displayType, def.ValueAt(level + 1));
        if (now == 0) return;
        const auto gain = FormatDisplayValue(def.displayType, next - now),
                   name = KivLoc::GetText(def.nameToken);
        // The gain is compared as text, because a small one can vanish in formatting: a Float gain
        // of 0.04 reads like zero and is dropped, so the row does not glow for it.
        Add(def.iconName, name, FormatDisplayValue(def.displayType, now), KivLoc::GetText(def.descToken),
            order, gain == FormatDisplayValue(def.displayType, 0) ? "" : gain);
        values.increases.push_back({def.iconName, name, now, next, def.displayType});
    }

    // A hero's rows keep the order in which they stand here.
    void AddUnit(const UnitDef& unit, const TeamFighterDef* troop) {
        const auto text = [](const char* token) { return KivLoc::GetText(token); };
        // Heroes pass no troop and get 0 for each row, which leaves them in the order of the calls
        // below once the stable sort has run.
        const auto order = [&](int TeamFighterDef::*key) { return troop ? troop->*key : 0; };
        const auto whole = [](float value) { return ToCommaString(RoundToInt(value)); };
        // Works on the rounded numbers that the player sees. From 99.6 to 100.4 both read 100, so
        // there is no gain to show.
        const auto gain = [](float from, float to) {
            const int more = RoundToInt(to) - RoundToInt(from);
            return more > 0 ? ToCommaString(more) : "";
        };
        const auto now = [&](Attrib attribute) { return unit.GetAttribVal(attribute, level); };
        const auto next = [&](Attrib attribute) { return unit.GetAttribVal(attribute, level + 1); };
        const auto look = [](Attrib which) -> const GlobalAttributeProperties& {
            return GameDefinition().GetAttributeProperties(which);
        };
        // A negative sort order in the troop's definition hides the attribute. The gain is always
        // in whole numbers, whatever text is passed as the value.
        const auto attribute = [&](Attrib which, const std::string& value) {
            const int place = troop ? troop->GetSortOrderForAttribute(which) : 0;
            if (place >= 0)
                Add(look(which).iconName, KivLoc::GetText(look(which).nameLocToken), value,
                    LocalizedDesc(which), place, gain(now(which), next(which)));
        };

        attribute(Attrib::Health, whole(now(Attrib::Health)));
        // Unlike the attributes, where 0 is still shown, a troop needs a sort order above 0 for
        // this row.
        if (const float dps = unit.GetFinalDPS(level); !troop || troop->sortDPS > 0)
            Add("UnitInfo_DPS_Icon", text("ui_common_dps"), whole(dps), text("ui_common_dps_desc"),
                order(&TeamFighterDef::sortDPS), gain(dps, unit.GetFinalDPS(level + 1)));
        attribute(Attrib::Power, whole(now(Attrib::Power)));
        attribute(Attrib::AutoAttackRate, Replaced(text("date_time_seconds"), "{TIME}",
                                                   Localized(Formatted("{0}", now(Attrib::AutoAttackRate)))));
        if (unit.armorType != eArmorTypes::Regular && unit.armorType != eArmorTypes::Hero)
            AddWords("UnitInfo_Defense_Icon", text("ui_common_defence_type"), LocalizedName(unit.armorType),
                     LocalizedDesc(unit.armorType), order(&TeamFighterDef::sortDefenseType));
        // The second test looks at the armor, not at the damage: a unit with hero armor shows no
        // attack type, whatever it deals.
        if (unit.autoAttackType != eDamageTypes::Regular && unit.armorType != eArmorTypes::Hero)
            AddDamageType(unit.autoAttackType, order(&TeamFighterDef::sortAttackType));
        if (troop)
            AddWords("UnitInfo_Targets_Icon", text("ui_common_targets"), LocalizedName(unit.targetType),
                     text("ui_common_targets_desc"), troop->sortTargetType);
        AddWords("UnitInfo_Range_Icon", text("ui_common_range"), LocalizedName(unit.rangeType),
                 text("ui_common_range_desc"), order(&TeamFighterDef::sortRange));
        // The speed itself is put into words by the token table, while its gain still comes from
        // the numbers behind it.
        attribute(Attrib::Speed,
                  UpperCase(ValueToken::GetText(GameDefinition().speedValueTokens, now(Attrib::Speed))));
        // Traits have order 0, so for a troop they come before any row with a positive order.
        for (const SpecialismDef& trait : unit.specialisms)
            AddWords(trait.icon, KivLoc::GetText(trait.nameToken), KivLoc::GetText(trait.descToken),
                     trait.tapScrollToken.empty() ? "" : KivLoc::GetText(trait.tapScrollToken), 0);
        // A negative sort leaves out the increase as well as the row, since AddValue writes both.
        if (troop)
            for (const UnitValueDef& value : troop->displayValueDefs)
                if (value.sort >= 0) AddValue(value, value.sort);

        // Needs no row of its own: SpeedRandomOffset is listed here although it has none above.
        // Values that look the same at both levels are left out, after rounding for Int.
        const auto increase = [&](Attrib which, Display type) {
            const float from = Shown(type, now(which)), to = Shown(type, next(which));
            if (from != to)
                values.increases.push_back(
                    {look(which).iconName, KivLoc::GetText(look(which).nameLocToken), from, to, type});
        };
        increase(Attrib::Health, Display::Int);
        increase(Attrib::Power, Display::Int);
        increase(Attrib::Speed, Display::Float);
        increase(Attrib::SpeedRandomOffset, Display::Int);
    }

    void AddDamageType(eDamageTypes type, int order) {
        AddWords("UnitInfo_Power_Icon", KivLoc::GetText("ui_common_attack_type"), LocalizedName(type),
                 LocalizedDesc(type), order);
    }

    void AddSpell(const SpellDef& spell) {
        // The text matters only if at least one flag is set. With only the enemy flag it is the
        // last token, with both flags the middle one, and with only requiresHero the first.
        const char* needs = !spell.requiresEnemyHero ? "ui_spell_info_requires_you_hero"
                            : spell.requiresHero     ? "ui_spell_info_requires_both_heros"
                                                     : "ui_spell_info_requires_enemy_hero";
        if (spell.requiresHero || spell.requiresEnemyHero)
            AddWords("UnitInfo_Power_Icon", KivLoc::GetText("ui_spell_info_requires"), KivLoc::GetText(needs),
                     "", 0);
        if (spell.targetable)
            AddWords("UnitInfo_Targets_Icon", KivLoc::GetText("ui_spell_info_cast_type"),
                     KivLoc::GetText("ui_spell_info_targetable"), "", 0);
        if (spell.showDamageType) AddDamageType(spell.damageType, 0);
        // The fixed rows above all have order 0, so values with a positive sortOrder follow them.
        for (const SpellValueDef& value : spell.values)
            if (value.showInfo) AddValue(value, value.sortOrder);
    }
};

}   // namespace

CardValues CardValues::Of(const CardDef& card, int level, bool withGains) {
    Writer writer{level, withGains};
    // The typeDefId must lead to a definition of the matching type, because the result of the
    // lookup is used at once.
    if (card.IsHeroCard())
        writer.AddUnit(*KivDefinition::LookupDefinition<RuvududoDef>(card.typeDefId), nullptr);
    if (card.IsSpellCard()) writer.AddSpell(*KivDefinition::LookupDefinition<SpellDef>(card.typeDefId));
    if (card.IsTroopCard()) {
        const auto troop = KivDefinition::LookupDefinition<TeamFighterDef>(card.typeDefId);
        writer.AddUnit(*troop, troop.get());
    }
    // The sort has to be stable: hero rows and traits share order 0 and rely on keeping the
    // sequence in which they were added.
    std::ranges::stable_sort(writer.values.rows, {}, &CmpUnitAttributeDisplay::Content::order);
    return writer.values;
}
