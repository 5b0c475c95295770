#pragma once
#include "engine/core/Math.hpp"
#include "engine/core/Ptr.hpp"
#include "engine/core/Routine.hpp"
#include "engine/core/Type.hpp"
#include "hub/RewardFlight.hpp"
#include <optional>
#include <string>
#include <vector>

class CmpParticleEffect;
class SeasonRewardDef;
class Template;
class Transform;
enum class eMainSelectionType;
enum class eRewardType;
struct OpenChestData;
struct RewardInst;

// Shows what the player wins; HandOverRewards also puts it into the account. Morvane is one of these.
class Rewards {
public:
    // They fly to where the player will find them.
    static RoutineHandle SpawnVisualRewards(const RewardInst& reward, const Ref<Transform>& start,
                                            RewardFlight how = {});
    static void SpawnVisualRewards(const SeasonRewardDef& reward, const Ref<Transform>& start,
                                   RewardFlight how = {});
    // Without a target they fly to the Events tab. Crowns and quest rewards start in the world of a battle.
    static void SpawnVisualSP(const Ref<Transform>& start, int count,
                              std::function<void()> onFirstDeath = nullptr,
                              const Ref<Transform>& overrideFinalT = {}, bool doSpawnEffect = false);
    static void SpawnVisualCrowns(const Ref<Transform>& start, int count,
                                  std::function<void()> onFirstDeath = nullptr,
                                  const Ref<Transform>& overrideFinalT = {}, bool doSpawnEffect = false);
    static void SpawnVisualNewChallenge(const Ref<Transform>& start, int count,
                                        std::function<void()> onFirstDeath = nullptr,
                                        const Ref<Transform>& overrideFinalT = {},
                                        bool doSpawnEffect = false);
    static void SpawnProgressiveQuestRewards(eRewardType type, const Ref<Transform>& start, int count,
                                             std::function<void()> onFirstDeath = nullptr,
                                             const Ref<Transform>& overrideFinalT = {},
                                             bool doSpawnEffect = false);
    // Of opened chests: their screen gives the player what they hold.
    static void OnRewardReceived(const std::vector<Ptr<OpenChestData>>& data, eMainSelectionType tab);

    // Reveals.cpp. A reveal ends when its popup has closed.
    static RoutineHandle ShowItemReveal(Vec2 position, const Ptr<RewardInst>& reward, bool showCardReveal);
    // A hero's film, one at a time; an empty text shows no caption.
    static Routine PlayCinCR(Ptr<Template> cinematic, std::string text, std::string skin,
                             std::optional<Color> textColor = {});
    // Seen while the test says so: without one never.
    static Ref<CmpParticleEffect> AttachStarSparkle(const Ref<Transform>& parent, Vec2 position,
                                                    std::function<bool()> isVisible);
    // On a popup of that class: seen while no other one is shown.
    template <class T>
    static Ref<CmpParticleEffect> AttachStarSparkle(const Ref<Transform>& parent, Vec2 position,
                                                    std::function<bool()> isVisible = nullptr) {
        return AttachStarSparkle(parent, position, WhileOnlyPopup(TypeOf<T>(), std::move(isVisible)));
    }
    static void ClickedStar(const Ref<Transform>& star, bool playSound, bool hideIt);
    static bool ShowNewOnReward(eRewardType type, int defId);          // of one that the player holds
    static bool ShowUnownedNewOnReward(eRewardType type, int defId);   // of one that is still to be won
    static bool ShowNewOnReward(const RewardInst& held);
    static bool ShowNewOnReward(const SeasonRewardDef& offered);
    // What a prize brings this player, or has brought: coins in place of what came from elsewhere.
    static Ptr<RewardInst> AsBrought(const Ptr<RewardInst>& reward, const std::string& prize, bool isTaken);
    // The order in lists of everything that was won: below 0 when `a` comes first.
    static int SortSeasonRewardInsts(const RewardInst& a, const RewardInst& b);
    static int SortSeasonRewards(const SeasonRewardDef& a, const SeasonRewardDef& b);

private:
    static std::function<bool()> WhileOnlyPopup(const TypeInfo& popup, std::function<bool()> also);
};
