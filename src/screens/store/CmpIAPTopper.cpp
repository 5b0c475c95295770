#include "screens/store/CmpIAPTopper.hpp"
#include "content/KivLoc.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "platform/KivPlatform.hpp"
#include "ui/KivLabel.hpp"

KV_RECORD(CmpIAPTopper, Component, descContainer_Transform, timeContainer_Transform, Hourglass_Transform,
          descLabel_KivLabel, timeCaption_Label, timeVal_Label)

constexpr float HOURGLASS_ROOM = 40;
constexpr float LEAST_TIME_WIDTH = 96;   // so that the row stands still while its digits change

// One of the sentences speaks of videos; a system without them shows none at all.
void CmpIAPTopper::OnCreated() { SetActiveTo(descLabel_KivLabel, KivPlatform::Instance().Ads_Supported()); }

void CmpIAPTopper::SetDescriptrionText(const std::string& text) {
    SetDescriptrionToken("");
    descLabel_KivLabel->SetText(text);
}

void CmpIAPTopper::SetDescriptrionToken(const std::string& token) {
    SetActiveTo(descContainer_Transform, true);
    descLabel_KivLabel->SetToken(token);
}

// Caption and time meet at the row's origin; with the hourglass they stand in the middle together.
void CmpIAPTopper::SetTimeString(const std::string& timeLeft) {
    SetActiveTo(timeContainer_Transform, true);
    timeCaption_Label->SetText(KivLoc::GetText("ui_store_new_stock"));
    timeVal_Label->SetText(timeLeft);
    const float left = timeCaption_Label->PrintedSize().x + HOURGLASS_ROOM;
    const float right = std::max(timeVal_Label->PrintedSize().x, LEAST_TIME_WIDTH);
    SetLocalX(Hourglass_Transform, HOURGLASS_ROOM / 3 - left);
    SetLocalX(timeContainer_Transform, (left - right) / 2);
}
