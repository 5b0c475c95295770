/*
 * Declares a news row that holds its spinner, its links and the handle of its picture's download.
 */
#pragma once
#include "engine/core/Ptr.hpp"
#include "screens/social/CmpLink.hpp"

class CmpSpinner;
class CountdownLabel;
class Label;
class NewsDef;
class Sprite;
class TextureWidget;

// One piece of news, as high as its text and links need.
class CmpDevNewsEntry : public KivCmp {
public:
    static Ref<CmpDevNewsEntry> Spawn(const Ref<Transform>& parent);
    void SetContent(const Ptr<NewsDef>& newsDef);
    void SetPositions();   // after SetContent
    void Destroy() override;

protected:
    void OnFirstSpawn() override;

private:
    Routine LoadWWWImage(std::string address);
    void NotifyMe();
    void ShowNotifyButton();

    Ref<Sprite> Container_Sprite, Banner_Sprite;
    Ref<TextureWidget> WebBanner_TextureWidget;
    Ref<Label> TitleLabel_Label, DateLabel_Label, BodyLabel_Label, NotifyLabel_Label;
    Ref<CountdownLabel> ExpiryLabel_CountdownLabel;
    Ref<KivButton> NotifyButton_KivButton;
    Ref<Grid> Links_Grid;
    Ref<Transform> Expiry_Transform, PostContent_Transform, Spinner_Transform;
    Ref<CmpSpinner> _spinner;
    // Read again by the layout and by the reminder button, so it must be set before either runs.
    Ptr<NewsDef> _newsDef;
    KivLinks kivLinks;
    // Kept so that Destroy can stop a download that has not finished.
    RoutineHandle download;
};
