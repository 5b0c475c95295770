/*
 * Fills a prepared scene with sample content so that the generic components can be looked at side
 * by side. Place finds a child of this object by name, and Part takes a component from it. The
 * Show methods either spawn something at such a place or set up a part that is already there;
 * OnStarted runs them once, after making sure that there is player data. The names used here have
 * to match the scene, as the results of Place and Part are used directly.
 */
#include "devtools/ComponentGallery.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/PlayerClientData.hpp"
#include "content/GameRes.hpp"
#include "content/KivLoc.hpp"
#include "core/Formatted.hpp"
#include "core/RoutineHost.hpp"
#include "definitions/SharedEnums.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/Template.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/UICamera.hpp"
#include "tuning/GameDef.hpp"
#include "ui/CmpSpinner.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/UITooltip.hpp"
#include "ui/effects/CmpParticleEffect.hpp"
#include "ui/effects/CmpTapEffect.hpp"
#include "ui/effects/CmpText.hpp"
#include "ui/widgets/BundlePicture.hpp"
#include "ui/widgets/CmpDropDown.hpp"
#include "ui/widgets/CmpNotifInfo.hpp"
#include "ui/widgets/CmpPageDisplay.hpp"
#include "ui/widgets/CmpPageDot.hpp"
#include "ui/widgets/CmpSlider.hpp"
#include "ui/widgets/CountdownLabel.hpp"
#include "ui/widgets/PriceButton.hpp"
#include "ui/widgets/RaritySparkles.hpp"
#include "ui/widgets/TabRow.hpp"

KV_RECORD(ComponentGallery, Component)

Ref<Transform> ComponentGallery::Place(const char* name) const { return transform->Find(name); }
template <class T> Ref<T> ComponentGallery::Part(const char* name) const {
    return Place(name)->GetComponent<T>();
}

void ComponentGallery::OnStarted() {
    // Sample data is made just when there is none, so the data of a player who is already loaded
    // stays untouched. The 500 coins cover the price of 320 in ShowParts, but not one above 500.
    if (!PlayerManager::playerData) {
        PlayerManager::playerData = Ptr<PlayerClientData>::Make();
        PlayerManager::playerData->softCurrency = 500;
    }
    ShowPooled();
    ShowParts();
    ShowEffects();
    // This initializes KivRes, from which ShowTooltips then loads its templates, so keep the two
    // in this order.
    ShowPictures();
    ShowTooltips();
}

void ComponentGallery::ShowPooled() {
    const auto choice = Ptr<CmpDropDown::Content>::Make();
    choice->title = "Language";
    choice->options = {"English", "Deutsch", "Italiano"};
    // Counts from 0, so "Deutsch" is the one selected.
    choice->currentSelectionIndex = 1;
    CmpDropDown::Spawn(Place("DropDown"))->SetContent(choice);
    // An uneven value in the middle, and below it the lower end, to see the slider both partly
    // filled and empty.
    CmpSlider::Spawn(Place("Slider"))->SetContent("Music", 0.456f, nullptr);
    CmpSlider::Spawn(Place("SliderEmpty"))->SetContent("Sounds", 0, nullptr);
    CmpNotifInfo::Spawn(Place("NotifInfo"))
        ->SetContent("ui_common_new_challenge", "ui_common_new", "ui_common_open", "Icon_News", nullptr);
    CmpPageDisplay::Spawn(Place("PageDisplay"))->SetContent(4, nullptr, 2);
    for (int i = 0; i < 5; ++i) {
        const auto dot = CmpPageDot::Spawn(Place("PageDots"), {1, 0.85f, 0.35f, 1}, {0.5f, 0.42f, 0.85f, 1});
        // The dots get their places by hand, 28 apart: 0, 28, 56, 84 and 112. The second one is
        // selected.
        dot->transform->SetLocalPosition({float(i) * 28, 0, 0});
        dot->SetSelected(i == 1);
    }
    CmpSpinner::Spawn(Place("Spinner"))->SetActiveTo(true);
}

void ComponentGallery::ShowParts() {
    // The functions return constants, so these clocks stand still and look the same at each start.
    // Taken as seconds, 3907 is 1 hour, 5 minutes and 7 seconds.
    Part<CountdownLabel>("CountdownClock")->Count([] { return 3907; });
    Part<CountdownLabel>("CountdownCondensed")->Count([] { return 3907; });
    // As seconds, this is 3 days, 13 minutes and 20 seconds: 259200 for the days and 800 left
    // over, with no full hour between them.
    Part<CountdownLabel>("CountdownLargest")->Count([] { return 260000; });
    Part<CountdownLabel>("CountdownExpired")->Count([] { return 0; });
    Part<PriceButton>("PriceCoins")->SetPrice(eCurrencyType::SoftCurrency, 320, nullptr);
    Part<PriceButton>("PriceTooMuch")->SetPrice(eCurrencyType::HardCurrency, 1200, nullptr);
    Part<PriceButton>("PriceFree")->SetPrice(eCurrencyType::SoftCurrency, 0, nullptr);
    // The lock is set before a tab is selected. It holds for the first tab, and the second is the
    // one selected.
    Part<TabRow>("Tabs")->isLocked = [](int tab) { return tab == 0; };
    Part<TabRow>("Tabs")->Select(1, true);
    UICamera::current->tooltipDelay = KivUI::CurrentSettings()->tooltipDelay;
    // The position is looked up again at each call, so the tooltip can follow its place. The
    // function holds a plain pointer to this gallery, which therefore has to outlive it.
    UITooltipReceiverEX::SetTooltipEX(Place("Held")->object,
                                      {.Type = eTooltipType::Generic,
                                       .Title = "Tooltip",
                                       .Desc = "Explains what the finger rests on.",
                                       .WorldPosFN = [this] { return Place("Held/Top")->Position(); },
                                       .ShowArrow = true});
}

// One that waits for a bundle, and one whose bundle lacks it.
void ComponentGallery::ShowPictures() {
    KivRes::Initialize();
    // The state is set by hand and no load of this bundle is started here, which leaves the first
    // picture waiting.
    KivRes::GetBundle(eAssetBundleType::store).state = eAssetState::Loading;
    Part<BundlePicture>("PictureLoading/Picture")->Show(eAssetBundleType::store, "Offer");
    // The loading goes on after this method has returned, and on another host than this component.
    // The callback therefore holds a Ref to the gallery rather than a plain pointer. The second
    // picture is asked for once a bundle has arrived.
    RoutineHost::StartCR(GameRes::LoadDefaultAssetBundlesCR([self = Ref(this)](KivBundle&) {
        self->Part<BundlePicture>("PictureMissing/Picture")->Show(eAssetBundleType::defaults, "Offer");
    }));
}

// They stay, as no finger holds what they belong to.
void ComponentGallery::ShowTooltips() {
    const std::pair<const char*, const char*> texts[] = {{"Title", "Honey Bee"},
                                                         {"Desc", "Stings, turns round, and stings again."},
                                                         {"Stat1", "Power 120"},
                                                         {"Stat2", "Speed 3"}};
    for (const char* type : {"Generic", "UnitSlot", "HudUnit", "HudAbility"}) {
        // The type's name picks both the template and the place: Generic gives CmpTooltip_Generic
        // under Tooltip_Generic. The formatted string lives until the end of the whole statement,
        // so its c_str holds for the call.
        const auto tooltip = KivRes::LoadRes<Template>(Formatted("UI/Components/CmpTooltip_{0}", type))
                                 ->Instantiate(Place(Formatted("Tooltip_{0}", type).c_str()));
        tooltip->SetActive(true);
        tooltip->GetComponent<Widget>()->SetAlpha(1);
        // The same four texts are offered to each tooltip, and a label that a template doesn't
        // have is skipped. That way one table does for layouts that differ.
        for (const auto& [name, text] : texts)
            if (const auto label = tooltip->transform->Find(name))
                label->object->GetComponent<Label>()->SetText(text);
    }
    // Both notices have a time in their text, which the running game would count down; a fixed one
    // takes the place of {TIMESPAN} here.
    const auto warn = [this](const char* label, const char* token) {
        Part<Label>(label)->SetText(TextWith(token, "{TIMESPAN}", "4:59"));
    };
    warn("Maintenance/NoticeLabel", "ui_maintenance_mode_slideout_message");
    warn("NewVersion/NoticeLabel", "ui_new_version_slideout_message");
}

void ComponentGallery::ShowEffects() {
    const GameDef& gameDef = GameDefinition();
    Part<RaritySparkles>("Rare")->Show(eRarityType::Rare);
    Part<RaritySparkles>("Epic")->Show(eRarityType::Epic);
    Part<RaritySparkles>("Legendary")->Show(eRarityType::Legendary);
    Part<RaritySparkles>("Heroic")->Show(eRarityType::Heroic);
    // These effects are placed by two coordinates, so the depth of the place is dropped. CmpText
    // takes the full position.
    CmpParticleEffect::Spawn(gameDef.epicChestExplosion, Vec2(Place("Burst")->Position()));
    CmpParticleEffect::Spawn(gameDef.legChestPoof, Vec2(Place("Poof")->Position()));
    CmpText::Spawn(transform, Place("Text")->Position(), gameDef.rankUpEffect, "Rank up!");
    CmpTapEffect::Spawn(transform)->SetContent(Vec2(Place("TapEffect")->Position()));
}
