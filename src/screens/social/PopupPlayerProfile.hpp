/*
 * Declares a popup that shows the record of one player, with lists of stats and units built from
 * it. The request's content and the record that answers it are held apart, so the window can be up
 * while currentProfile is still empty. Code that runs on either side of the answer has to allow
 * for that.
 */
#pragma once
#include "engine/core/Ptr.hpp"
#include "ui/popups/PopupWindow.hpp"
#include <string>

class CmpPlayerProfileStat;
class CmpUnitPortrait;
class Grid;
class KivCmpGrid;
class Label;
class TextureWidget;
struct PlayerProfileData;

struct PopupPlayerProfileContent {
    uint32_t playerId = 0;
};

// Who a player is, what they have reached and what they play with. The own profile needs no request.
class PopupPlayerProfile : public PopupWindow {
public:
    // Inline, so all files that include this header share a single pointer. It starts empty, so
    // test it before use.
    static inline Ref<PopupPlayerProfile> instance;

    void RefreshName(const std::string& newName);
    void RefreshNewIcon();

    void OnCreated() override;
    void OnDestroyed() override;
    void SetContent(const UIContent& given) override;
    void OnGainFocus() override;
    void OnClosed() override;
    Routine TransInCR() override;

private:
    Routine FetchCR();
    // The record comes by value, so a routine that pauses has a pointer of its own, whatever
    // becomes of the caller's.
    Routine ShowCR(Ptr<PlayerProfileData> profile);
    void SetCurrentProfile(const Ptr<PlayerProfileData>& profile);
    void AddStats();
    // With two arguments a stat gets no icon and an empty iconClick. Calling an empty
    // std::function throws, so it has to be tested first.
    Ref<CmpPlayerProfileStat> AddStat(const char* token, const std::string& value,
                                      const std::string& icon = {},
                                      std::function<void()> iconClick = nullptr);
    void UpdateSecretsFound();
    void ShowDeck();
    void PopulateTeamStats();
    void RefreshBottomButtons();
    void ReupdateProfileIcon();

    void ChangeName();
    void AddClicked();
    void RemoveClicked();
    void CopyDeckClicked();
    void ClickedEgg();

    Ref<Label> NameLabel_Label, GuildLabel_Label, LevelLabel_Label, CodeLabel_Label, ManaValue_Label,
        DpsValue_Label, HealthValue_Label;
    Ref<Sprite> Picture_Sprite;
    Ref<TextureWidget> PictureTexture_TextureWidget;
    Ref<Transform> AfterName_Transform, Verified_Transform, NewIcon_Transform, FriendCode_Transform,
        Pending_Transform;
    Ref<Grid> FirstStats_Grid, SecondStats_Grid, UpperCards_Grid, LowerCards_Grid;
    Ref<KivCmpGrid> Buttons_KivCmpGrid;
    Ref<KivButton> PictureButton_KivButton, NameButton_KivButton, AddButton_KivButton, RemoveButton_KivButton,
        CopyButton_KivButton, ReportButton_KivButton;

    Ptr<PopupPlayerProfileContent> content;
    Ptr<PlayerProfileData> currentProfile;        // none until it has come
    // isRefused is needed beside currentProfile, as an empty pointer alone can't tell waiting from
    // refusal.
    bool ourProfile = false, isRefused = false;   // the server has no answer
    bool isFetching = false;                      // may outlast the showing that began it
    std::vector<Ref<CmpPlayerProfileStat>> stats;
    std::vector<Ref<CmpUnitPortrait>> units;
    Ref<CmpPlayerProfileStat> secretStat;
};
