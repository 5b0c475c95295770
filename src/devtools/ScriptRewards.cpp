#include "account/records/RewardRecords.hpp"
#include "app/Morvane.hpp"
#include "core/BinaryStream.hpp"
#include "definitions/RuvududoDef.hpp"
#include "devtools/Script.hpp"
#include "engine/core/Json.hpp"
#include "engine/scene/SceneObject.hpp"
#include "hub/ScreenOverlay.hpp"
#include "screens/rewards/PopupRewardInfo.hpp"
#include "ui/GAME.hpp"
#include "ui/KivUI.hpp"

using eStep = Script::eStep;

// present info|reveal|chest JSON: shows a reward that nobody has won, such as {"rewardType":"Card","defId":19,"amount":1}
static eStep Present(Script&, const Script::Line& line) {
    const std::string& way = line.words[0];
    const auto reward = Ptr<RewardInst>::Make();
    if (!Json::Read(line.rest.substr(way.size()), *reward)) throw std::runtime_error("that is no reward");
    if (way == "info") {
        PopupRewardInfo::ShowInfo(*reward);
    } else if (way == "reveal") {
        Morvane::ShowItemReveal(Vec2(KivUI::uiCameraT->Position()), reward, true);
    } else {
        const auto content = Ptr<RewardData>::Make();
        content->rewards = {reward};
        ScreenOverlay::instance->ShowRewards({Ptr<OpenChestData>::Make(content, 0)}, eMainSelectionType::Home,
                                             nullptr, eStoreTabType::Chests);
    }
    return eStep::Done;
}
static const Script::Added PRESENT({"present", 2, Present});

// cinematic HERO: the film that introduces the hero of that id
static eStep PlayCinematic(Script&, const Script::Line& line) {
    const auto hero = KivDefinition::LookupDefinition<RuvududoDef>(std::stoi(line.rest));
    if (!hero) throw std::runtime_error("there is no such hero");
    GAME::RunCR(Morvane::PlayCinCR(hero->IntroCinematic(), hero->niceName, "Standard", std::nullopt));
    return eStep::Done;
}
static const Script::Added CINEMATIC({"cinematic", 1, PlayCinematic});

// objects: prints how many there are, to find those that stay behind
static eStep CountObjects(Script&, const Script::Line&) {
    std::printf("%d objects\n", Object::LivingCount());
    return eStep::Done;
}
static const Script::Added OBJECTS({"objects", 0, CountObjects});
