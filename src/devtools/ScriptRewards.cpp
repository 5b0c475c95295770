#include "account/records/RewardRecords.hpp"
#include "core/BinaryStream.hpp"
#include "definitions/RuvududoDef.hpp"
#include "devtools/Script.hpp"
#include "engine/core/Json.hpp"
#include "engine/scene/SceneObject.hpp"
#include "hub/Rewards.hpp"
#include "hub/ScreenOverlay.hpp"
#include "screens/rewards/PopupRewardInfo.hpp"
#include "ui/GAME.hpp"
#include "ui/KivUI.hpp"

using eStep = Script::eStep;

// present info|reveal|fly|chest JSON: shows rewards that nobody has won, one or more of the form
// {"rewardType":"Card","defId":19,"amount":1} with commas between them. The first two ways take one.
static eStep Present(Script&, const Script::Line& line) {
    const std::string& way = line.words[0];
    const auto won = Ptr<RewardData>::Make();
    if (!Json::Read("{\"rewards\":[" + line.rest.substr(way.size()) + "]}", *won) || won->rewards.empty())
        throw std::runtime_error("that is no reward");
    if (way == "info")
        PopupRewardInfo::ShowInfo(*won->rewards.front());
    else if (way == "reveal")
        Rewards::ShowItemReveal(Vec2(KivUI::uiCameraT->Position()), won->rewards.front(), true);
    else if (way == "fly")
        for (const auto& reward : won->rewards) Rewards::SpawnVisualRewards(*reward, KivUI::uiCameraT);
    else
        Rewards::OnRewardReceived({Ptr<OpenChestData>::Make(won, 0)}, eMainSelectionType::Home);
    return eStep::Done;
}
static const Script::Added PRESENT({"present", 2, Present, 0, "info reveal fly chest"});

// cinematic HERO: the film that introduces the hero of that id
static eStep PlayCinematic(Script&, const Script::Line& line) {
    const auto hero = KivDefinition::LookupDefinition<RuvududoDef>(std::stoi(line.rest));
    if (!hero) throw std::runtime_error("there is no such hero");
    GAME::RunCR(Rewards::PlayCinCR(hero->IntroCinematic(), hero->niceName, "Standard", std::nullopt));
    return eStep::Done;
}
static const Script::Added CINEMATIC({"cinematic", 1, PlayCinematic});
