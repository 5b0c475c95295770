/*
 * Declares a titled list of players that is refilled through SetContent and passes updates on to
 * its rows.
 */
#pragma once
#include "account/records/FriendRecords.hpp"
#include "ui/KivCmp.hpp"

class CmpFriendEntry;
class CmpFriends;
class Grid;
class KivButton;
class KivLabel;
class Label;
class Sprite;

// A heading and its rows. They stay the same objects for as long as they show the same players.
class CmpFriendSection : public KivCmp {
public:
    static Ref<CmpFriendSection> Spawn(const Ref<Transform>& parent);
    void SetContent(const Ref<CmpFriends>& friendCmp, std::vector<Ptr<FriendData>> friendData,
                    eFriendSectionType type, std::string_view titleToken);
    Ref<Transform> InviteButton() const;
    void Refresh();
    void Tick(float dt);
    void Destroy() override;

protected:
    void OnFirstSpawn() override;

private:
    void ShowHeading(int count, std::string_view titleToken);
    // Empty if no row shows the player.
    Ref<CmpFriendEntry> RowOf(uint32_t playerId) const;

    Ref<KivLabel> TitleLabel_KivLabel;
    Ref<Label> CountLabel_Label;
    Ref<Sprite> Line_Sprite;
    Ref<Transform> Nobody_Transform;
    Ref<KivButton> InviteButton_KivButton;
    Ref<Grid> Rows_Grid;
    // Set at the start of SetContent; decides which limit the heading shows, or that it shows no
    // count.
    eFriendSectionType sectionType = eFriendSectionType::Request;
    // In the order of creation, which can differ from the order on the screen after a new sort.
    std::vector<Ref<CmpFriendEntry>> _friendComponents;
};
