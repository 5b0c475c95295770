// The script commands for the store's two popups that no button opens.
#include "account/PlayerDataMediator.hpp"
#include "account/records/StoreRecords.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/ShopDefsFile.hpp"
#include "devtools/Script.hpp"
#include "hub/App.hpp"
#include "screens/store/PopupSocial.hpp"
#include "ui/KivUI.hpp"

using eStep = Script::eStep;

// limitedshop [sample]: with the server's listing, or with one that has ended and has sold nothing
static eStep ShowLimitedShop(Script&, const Script::Line& line) {
    if (line.rest == "sample")
        App::HandleLimitedShopListing(LimitedShopInst::CreateFake());
    else
        PlayerDataMediator::GetLimitedShopListing(App::HandleLimitedShopListing);
    return eStep::Done;
}
static const Script::Added LIMITED_SHOP({"limitedshop", 0, ShowLimitedShop, 0, "sample"});

// network PLACE: offers the present for following that one of the store's networks, counted from 0
static eStep OfferNetwork(Script&, const Script::Line& line) {
    KivUI::Show<PopupSocial>(
        PopupSocialMediaContent{DefManager::shopDefsFile->socialMediaRewards.at(std::stoul(line.rest))});
    return eStep::Done;
}
static const Script::Added NETWORK({"network", 1, OfferNetwork});
