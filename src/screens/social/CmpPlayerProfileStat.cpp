/*
 * Lays out one profile line from right to left, so that the name gets the width left over.
 * SetContent fills the parts, and SetValue and SetNotif change one of them later. All three end in
 * Arrange, which starts from the value's first position and not from where it stands now.
 */
#include "screens/social/CmpPlayerProfileStat.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/query/Collider2D.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "ui/KivButton.hpp"

KV_RECORD(CmpPlayerProfileStat, KivCmp, StatNameLabel_Label, StatValueLabel_Label, StatIcon_Sprite,
          NotifIcon_Sprite, StatIcon_KivButton)

constexpr float GAP = 4;

Ref<CmpPlayerProfileStat> CmpPlayerProfileStat::Spawn(const Ref<Transform>& parent) {
    return ObjFromPrefab<CmpPlayerProfileStat>(parent);
}

void CmpPlayerProfileStat::OnFirstSpawn() {
    // Arrange moves the label, so its prefab position is kept here; starting from the moved one
    // would push the value further left with each pass while the mark shows.
    originalValuePos = StatValueLabel_Label->transform->LocalPosition();
}

void CmpPlayerProfileStat::SetContent(const std::string& name, const std::string& value,
                                      const std::string& icon, bool notif, std::function<void()> iconClick) {
    StatNameLabel_Label->SetText(name);
    StatValueLabel_Label->SetText(value);
    SetActiveTo(StatIcon_Sprite, !icon.empty());
    StatIcon_Sprite->SetSprite(icon);
    // Tested before the next line moves the callback away. Without a callback the button is
    // disabled.
    StatIcon_KivButton->EnableButton(bool(iconClick));
    StatIcon_KivButton->Subscribe(std::move(iconClick), int(eSoundFXType::UI_ButtonPositive));
    // Comes last because it calls Arrange, which has to measure the new texts and picture.
    SetNotif(notif);
}

void CmpPlayerProfileStat::SetValue(const std::string& value) {
    StatValueLabel_Label->SetText(value);
    Arrange();
}

void CmpPlayerProfileStat::SetNotif(bool on) {
    SetActiveTo(NotifIcon_Sprite, on);
    Arrange();
}

// From the right: mark, value, picture. The name has what is left.
void CmpPlayerProfileStat::Arrange() {
    // With the value at 300, no mark, a printed width of 50 and a picture 40 wide, x becomes 246
    // and the picture is centred at 226.
    float x = originalValuePos.x;
    if (NotifIcon_Sprite->object->IsActive()) x -= float(NotifIcon_Sprite->Width());
    SetLocalX(StatValueLabel_Label->transform, x);
    x -= StatValueLabel_Label->PrintedSize().x + GAP;
    const auto iconWidth = float(StatIcon_Sprite->Width());
    SetLocalX(StatIcon_Sprite->transform, x - iconWidth / 2);
    const auto touched = StatIcon_KivButton->GetComponent<BoxCollider2D>();   // picture and value together
    // In that example the offset is 27 and the width 94, so a box measured from the picture's
    // centre covers 206 to 300.
    touched->offset.x = (originalValuePos.x - x) / 2;
    touched->size.x = iconWidth + originalValuePos.x - x;
    // A hidden picture leaves its width to the name.
    if (StatIcon_Sprite->object->IsActive()) x -= iconWidth;
    StatNameLabel_Label->SetSize(int(x - GAP - StatNameLabel_Label->transform->LocalPosition().x),
                                 StatNameLabel_Label->Height());
}
