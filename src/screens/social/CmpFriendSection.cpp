/*
 * Shows a heading with a count and one row for each player in the list it is given. SetContent
 * sorts its own copy of the list, reuses the rows if the players are the same and rebuilds them
 * otherwise, then gives each row its data and its place. CmpFriends supplies the order of friends
 * through its store and is handed on to the rows. Refresh and Tick only pass through to them.
 */
#include "screens/social/CmpFriendSection.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/GlobalGameDefs.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Grid.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/ScreenOverlay.hpp"
#include "screens/social/CmpFriendEntry.hpp"
#include "screens/social/CmpFriends.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivLabel.hpp"

KV_RECORD(CmpFriendSection, KivCmp, TitleLabel_KivLabel, CountLabel_Label, Line_Sprite, Nobody_Transform,
          InviteButton_KivButton, Rows_Grid)

constexpr int ROW_DEPTH = 50;
constexpr float LINE_GAP = 14;   // behind the title

Ref<CmpFriendSection> CmpFriendSection::Spawn(const Ref<Transform>& parent) {
    return ObjFromPrefab<CmpFriendSection>(parent);
}

void CmpFriendSection::OnFirstSpawn() {
    InviteButton_KivButton->clickCallback = [] { ScreenOverlay::instance->InviteFriendClicked(); };
}

void CmpFriendSection::SetContent(const Ref<CmpFriends>& friendCmp, std::vector<Ptr<FriendData>> friendData,
                                  eFriendSectionType type, std::string_view titleToken) {
    sectionType = type;
    // ShowHeading reads sectionType, so the type is stored first.
    ShowHeading(int(friendData.size()), titleToken);
    SetActiveTo(Nobody_Transform, type == eFriendSectionType::Friend && friendData.empty());
    if (type != eFriendSectionType::Facebook)
        std::ranges::stable_sort(friendData, [&](auto& a, auto& b) {
            return type == eFriendSectionType::Friend ? friendCmp->store.SortFriends(*a, *b)
                                                      : FriendStore::SortRequests(*a, *b);
        });
    // Rows for players 7 and 9 are kept when 9 and 7 arrive, and only change places; 7 and 8
    // rebuild them all. A kept row also keeps its lock while a request is under way.
    const bool isSameSet =
        friendData.size() == _friendComponents.size() &&
        std::ranges::all_of(friendData, [this](auto& data) { return bool(RowOf(data->id)); });
    if (!isSameSet) CleanupKivCmpList(_friendComponents);
    for (size_t i = 0; i < friendData.size(); ++i) {
        const auto row = isSameSet
                             ? RowOf(friendData[i]->id)
                             : _friendComponents.emplace_back(CmpFriendEntry::Spawn(Rows_Grid->transform));
        row->SetContent(friendData[i], friendCmp);
        // Kept rows may still stand in the order of the last call.
        row->transform->SetSiblingIndex(int(i));
        row->SetDepthOffset(ROW_DEPTH);
    }
    Rows_Grid->Reposition();
}

void CmpFriendSection::ShowHeading(int count, std::string_view titleToken) {
    const GlobalGameDefs& rules = *DefManager::globalGameDefs;
    const int limit = sectionType == eFriendSectionType::Request ? rules.maxFriendInvites : rules.maxFriends;
    CountLabel_Label->SetText(sectionType == eFriendSectionType::Facebook
                                  ? ""
                                  : std::to_string(count) + "/" + std::to_string(limit));
    TitleLabel_KivLabel->SetToken(titleToken);
    // Measured after SetToken, as the printed width depends on the text.
    const float titleEnd =
        TitleLabel_KivLabel->transform->LocalPosition().x + TitleLabel_KivLabel->label().PrintedSize().x;
    // The line fills the space between the title and its own position: a title that ends at 120
    // and a line at 400 give a width of 266.
    Line_Sprite->SetSize(int(Line_Sprite->transform->LocalPosition().x - titleEnd - LINE_GAP),
                         Line_Sprite->Height());
}

Ref<CmpFriendEntry> CmpFriendSection::RowOf(uint32_t playerId) const {
    const auto row =
        std::ranges::find_if(_friendComponents, [=](auto& r) { return r->PlayerId() == playerId; });
    // An empty Ref means that no row shows this player; the comparison in SetContent relies on it.
    return row == _friendComponents.end() ? Ref<CmpFriendEntry>() : *row;
}

Ref<Transform> CmpFriendSection::InviteButton() const { return InviteButton_KivButton->transform; }

void CmpFriendSection::Refresh() {
    for (const auto& row : _friendComponents) row->Refresh();
}

void CmpFriendSection::Tick(float dt) {
    for (const auto& row : _friendComponents) row->Tick(dt);
}

void CmpFriendSection::Destroy() {
    CleanupKivCmpList(_friendComponents);
    KivCmp::Destroy();
}
