/*
 * Shows one piece of news: texts, a picture from the game's content or from the web, an expiry
 * countdown, a reminder button and links. SetContent fills the texts and starts a download if one
 * is needed; SetPositions then measures the printed body, lays the links below it and fits the
 * container around everything. Both the layout and the button read _newsDef, so it must be set
 * first. Destroy clears what the next use would otherwise inherit.
 */
#include "screens/social/CmpDevNewsEntry.hpp"
#include "account/KivApiServer.hpp"
#include "account/PlayerManager.hpp"
#include "content/KivLoc.hpp"
#include "core/RoutineHost.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "definitions/NewsDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/core/WebRequest.hpp"
#include "engine/draw/Image.hpp"
#include "engine/draw/Texture.hpp"
#include "engine/ui/Grid.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/ScrollView.hpp"
#include "engine/ui/Sprite.hpp"
#include "engine/ui/TextureWidget.hpp"
#include "ui/CmpSpinner.hpp"
#include "ui/KivButton.hpp"
#include "ui/widgets/CountdownLabel.hpp"

KV_RECORD(CmpDevNewsEntry, KivCmp, Container_Sprite, Banner_Sprite, WebBanner_TextureWidget, TitleLabel_Label,
          DateLabel_Label, BodyLabel_Label, NotifyLabel_Label, ExpiryLabel_CountdownLabel,
          NotifyButton_KivButton, Links_Grid, Expiry_Transform, PostContent_Transform, Spinner_Transform)

constexpr size_t LARGEST_PICTURE = 4 << 20;   // bytes
constexpr float LINKS_GAP = 16, LOWER_MARGIN = 18;

// A name alone is that of a file beside the game's content.
static std::string AddressOf(const std::string& icon) {
    const bool isWhole = icon.starts_with("https://") || icon.starts_with("http://");
    return isWhole ? icon : KivApiServer::CurrentStaticDataUrl() + "/" + icon;
}

Ref<CmpDevNewsEntry> CmpDevNewsEntry::Spawn(const Ref<Transform>& parent) {
    return ObjFromPrefab<CmpDevNewsEntry>(parent);
}

void CmpDevNewsEntry::OnFirstSpawn() {
    _spinner = CmpSpinner::Spawn(Spinner_Transform);
    NotifyButton_KivButton->clickCallback = [this] { NotifyMe(); };
}

void CmpDevNewsEntry::SetContent(const Ptr<NewsDef>& newsDef) {
    _newsDef = newsDef;
    TitleLabel_Label->SetText(newsDef->Title());
    DateLabel_Label->SetText(newsDef->showTime.GetDateString());
    BodyLabel_Label->SetText(newsDef->Body());
    SetActiveTo(WebBanner_TextureWidget, newsDef->iconIsURL);
    SetActiveTo(Banner_Sprite, !newsDef->iconIsURL);
    SetActiveTo(Expiry_Transform, newsDef->showAvailableFor);
    // The end is showTime plus the minutes in seconds: 90 minutes add 5400. Widening to 64 bits
    // before the product keeps a long availability from overflowing.
    ExpiryLabel_CountdownLabel->CountTo(newsDef->showTime.ToDateTime().UnixSeconds() +
                                        60 * int64_t(newsDef->availableMinutes));
    ShowNotifyButton();
    if (newsDef->iconIsURL)
        download = RoutineHost::StartCR(LoadWWWImage(AddressOf(newsDef->icon)));
    else
        Banner_Sprite->SetSprite(newsDef->icon);
}

// The address is taken by value because the routine goes on after the call that passed it has
// returned.
Routine CmpDevNewsEntry::LoadWWWImage(std::string address) {
    _spinner->SetActiveTo(true);
    const WebRequest request = WebRequest::Get(address, LARGEST_PICTURE);
    while (!request.IsDone()) co_yield NextFrame{};
    // The object may have gone during the wait, so this test comes before any widget is touched.
    if (!sceneObject) co_return;
    _spinner->SetActiveTo(false);
    // After a failed request the image stays empty and no texture is set; the spinner has stopped
    // either way.
    const Image image = request.Error().empty() ? Image::Decode(request.Body()) : Image();
    if (image) WebBanner_TextureWidget->SetTexture(Ptr<Texture>::Make(image));
}

void CmpDevNewsEntry::SetPositions() {
    // Lower means a smaller y: a label at -80 with 120 of printed text ends at -200, and the links
    // start at -216.
    const float bodyEnd = BodyLabel_Label->transform->LocalPosition().y - BodyLabel_Label->PrintedSize().y;
    SetLocalY(Links_Grid->transform, bodyEnd - LINKS_GAP);
    kivLinks.Init(Links_Grid, _newsDef->kivLinks);
    SetLocalY(PostContent_Transform,
              kivLinks.cmpLinks.empty() ? bodyEnd : transform->ToLocal(kivLinks.bounds.Min()).y);
    // The height goes to zero first, so that the container's old height does not count in the
    // bounds measured next. With the lowest point at -300 the new height is 318.
    Container_Sprite->SetSize(Container_Sprite->Width(), 0);
    const float lowest = WidgetBounds(*transform, *sceneObject).Min().y;
    Container_Sprite->SetSize(Container_Sprite->Width(), int(LOWER_MARGIN - lowest));
}

void CmpDevNewsEntry::NotifyMe() {
    PlayerManager::persistentDeviceData->AddPersistentNewsNotif(*_newsDef);
    PlayerManager::persistentDeviceData->Save();
    ShowNotifyButton();
}

void CmpDevNewsEntry::ShowNotifyButton() {
    // The state comes from the saved list and is matched by id, so NotifyMe has to add the news
    // before it calls this.
    const bool isKept = std::ranges::any_of(PlayerManager::persistentDeviceData->persistentNews,
                                            [this](auto& kept) { return kept->newsDefId == _newsDef->id; });
    SetActiveTo(NotifyButton_KivButton, _newsDef->showNotifyMe);
    NotifyButton_KivButton->GetComponent<Sprite>()->SetSprite(isKept ? "Button_Grey" : "Button_Green");
    NotifyLabel_Label->SetText(KivLoc::GetText(isKept ? "ui_news_will_notify" : "ui_news_notify_me"));
}

// A picture that is still on its way would come to the next piece of news.
void CmpDevNewsEntry::Destroy() {
    RoutineHost::StopCR(download);
    _spinner->SetActiveTo(false);
    WebBanner_TextureWidget->SetTexture(nullptr);
    CleanupKivCmpList(kivLinks.cmpLinks);
    KivCmp::Destroy();
}
