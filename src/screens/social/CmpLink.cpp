/*
 * Turns the links of a news item into tappable lines and measures the space they take.
 * KivLinks::Init drops the old lines, spawns and fills new ones, then lays out the grid. A tapped
 * line changes to the visited colour and opens its address.
 */
#include "screens/social/CmpLink.hpp"
#include "core/TransformExtensions.hpp"
#include "definitions/NewsDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/device/Services.hpp"
#include "engine/query/Collider2D.hpp"
#include "engine/ui/Grid.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/ScrollView.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivLabel.hpp"

KV_RECORD(CmpLink, KivCmp, Address_KivLabel, Address_KivButton, Address_BoxCollider2D)

Ref<CmpLink> CmpLink::Spawn(const Ref<Transform>& parent) { return ObjFromPrefab<CmpLink>(parent); }

void CmpLink::SetContent(const KivLink& link) {
    Address_KivLabel->SetColor(eLabelColorType::UnvisitedLink);
    Address_KivLabel->SetText(link.GetFinalLabel());
    // Measured once the text is set. A text 200 wide gets a box centred at 100, so the touch area
    // runs from 0 to 200.
    const Vec2 size = Address_KivLabel->label().PrintedSize();
    Address_BoxCollider2D->offset = {size.x / 2, 0};
    Address_BoxCollider2D->size = size;
    // The address is copied, as the link is only borrowed for this call.
    Address_KivButton->clickCallback = [this, address = link.URL] {
        Address_KivLabel->SetColor(eLabelColorType::VisitedLink);
        Services::OpenLink(address);
    };
}

void KivLinks::Init(const Ref<Grid>& grid, const std::vector<KivLink>& links) {
    KivCmp::CleanupKivCmpList(cmpLinks);
    for (const KivLink& link : links) {
        cmpLinks.push_back(CmpLink::Spawn(grid->transform));
        cmpLinks.back()->SetContent(link);
    }
    grid->Reposition();
    // Taken after Reposition, or the bounds would describe the lines before they were laid out.
    bounds = TransformBounds(grid->transform, WidgetBounds(*grid->transform, *grid->object));
}
