// Shows parts of a battle's screen as no match brings them out.
#include "battle_hud/CmpAbilityPreview.hpp"
#include "battle_hud/CmpKOStar.hpp"
#include "battle_hud/CmpManaCostDisplay.hpp"
#include "battle_hud/CmpRankChevron.hpp"
#include "content/GameRes.hpp"
#include "definitions/AbilityDef.hpp"
#include "definitions/Definitions.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Grid.hpp"
#include "hub/ScreenOverlay.hpp"
#include "tuning/GameDef.hpp"
#include "ui/GAME.hpp"
#include "ui/KivUI.hpp"

constexpr int CHEVRONS = 5, RANK = 3, SAMPLE_ABILITY = 7;

class BattleGallery : public Component {
public:
    // Definitions are loaded before anything is spawned, as the ability preview looks one up. The
    // endless star routine starts last, when the chevrons it aims at are there.
    void OnStarted() override {
        GameRes::loadDefinitions = &LoadJSONDefs;
        GameRes::EditorLoadDefsFromDisk();
        KivUI::AddOverlayUI<ScreenOverlay>();
        KivUI::UpdateUIOverlaySortOrder();
        // The first three chevrons are active, and the fractions run 0, 0.25, 0.5, 0.75, 1.
        // Without the cast to float the division would give 0 for all but the last.
        for (int i = 0; i < CHEVRONS; ++i)
            CmpRankChevron::Spawn(Chevrons_Grid->transform)
                ->SetActive(i < RANK, float(i) / (CHEVRONS - 1), true);
        Chevrons_Grid->Reposition();
        CmpManaCostDisplay::Spawn(Cost_Transform)->SetContent(4);
        // The result of the lookup is dereferenced, so the loaded definitions must contain this
        // ability.
        CmpAbilityPreview::Spawn(Preview_Transform)
            ->SetContent(*KivDefinition::LookupDefinition<AbilityDef>(SAMPLE_ABILITY), true);
        StartRoutine(FlyStarsCR());
    }

private:
    Routine FlyStarsCR() {
        const auto unit = SceneObject::Make("Unit")->transform;
        unit->SetPosition({-3, -3, 10});
        // Read once, before the loop: stars keep flying to this point even if the grid moves
        // later. The callback holds its own copy.
        const Vec3 goal = Chevrons_Grid->transform->Position();
        for (;;) {
            CmpKOStar::Spawn(&GameDefinition().koStarArgs, unit, goal,
                             [goal] { GAME::DamageNumberUI(goal, 120, Color::BLACK, 2); });
            co_yield Seconds{1};
        }
    }

    Ref<Grid> Chevrons_Grid;
    Ref<Transform> Cost_Transform, Preview_Transform;
};
KV_RECORD(BattleGallery, Component, Chevrons_Grid, Cost_Transform, Preview_Transform)
