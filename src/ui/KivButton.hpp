#pragma once
#include "engine/scene/Component.hpp"

class BoxCollider2D;
class Widget;
struct UIHighlightArgs;

// Makes the widget on this object a button: click sound, action, a pop and a flash. While held it is smaller, and its
// face goes down when its picture has a twin called NAME_Pressed.
class KivButton : public Component {
public:
    int clickSoundId = 0;
    bool activeOnPress = false;   // acts when touched, not when released
    bool bulgeOnClick = false, bulgeParent = false;
    bool highlightOnClick = false;
    std::function<void()> clickCallback, pressCallback, longPressCallback;
    Ref<Widget> widget;
    Ref<BoxCollider2D> boxCollider;
    bool isEnabled = true;
    std::vector<Ref<Widget>> kivSprites;   // flash on a click
    bool playSoundDirectFromCode = false;
    bool ignoreOnPressFeedback = false;   // dimmed grounds behind popups
    Ref<Transform> alternateBulgeTransform;
    std::vector<Ref<Transform>> additionalBulgeTransforms;

    void Subscribe(std::function<void()> callback, int soundId = 0);
    void Subscribe(int param, std::function<void(int)> callback, int soundId = 0);
    void EnableButton(bool on);
    void RunButtonCode();   // as if clicked
    void PlayButtonSound();
    void ButtonBulge();
    void TryHighlight(const UIHighlightArgs& args, bool force);
    void ShowVisuallyPressed(bool pressed);
    bool IsHeld() const { return holdingDown; }

    void OnCreated() override;
    void OnDisabled() override;
    void OnPressed(bool down) override;
    void OnClicked() override;
    void OnDraggedOut(SceneObject&) override;
    void OnLongPressed() override;

private:
    Ref<Transform> OwnTransform() const;
    Ref<Transform> BulgeTransform() const;
    void SetScales(float share);   // of the size at rest
    void LowerFace(bool down);
    void CancelPress();

    bool holdingDown = false;
    bool isLow = false;   // its face, and what stands on it
    Vec2 restScale{1};
};
