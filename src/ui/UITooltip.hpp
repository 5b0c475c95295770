#pragma once
#include "engine/core/Math.hpp"
#include "engine/scene/Component.hpp"
#include <optional>
#include <string>

class Label;
class Sprite;
class Widget;

// Each has a template of its own.
enum class eTooltipType { None, UnitSlot, HudUnit, HudAbility, Generic, Count };

struct UITooltipContent {
    eTooltipType Type = eTooltipType::None;
    std::string Title, Desc;   // one of them at least
    std::string DescIcon;
    std::string Stat1, Stat2;
    std::function<Vec3()> WorldPosFN;   // what it points at; none: the finger
    Vec2 WorldOffset{0};                // in sizes of the tooltip
    std::optional<float> ShowSpeed;
    bool ShowArrow = false;

    bool HasValidContent() const { return !Title.empty() || !Desc.empty(); }
};

// A small panel that explains what the finger rests on. There is one of each type, shared by all who have a tooltip.
class UITooltip : public Component {
public:
    static inline Ref<UITooltip> Instance;   // the one shown last

    static void Show(const UITooltipContent& content);   // for as long as the finger stays
    static void Hide();                                  // fades out
    static bool IsVisible();
    void SetAlpha(float value);

    void OnCreated() override { SetAlpha(0); }
    void Update() override;

private:
    void ShowSelf(const UITooltipContent& content);
    void Place(Vec3 point, Vec2 offset);

    Ref<Label> Title_Label, Desc_Label, Stat1_Label, Stat2_Label;
    Ref<Sprite> DescIcon_Sprite, BG_Sprite, Arrow_Sprite;
    Ref<SceneObject> target;   // gone or left: the tooltip goes, too
    float speed = 0, lerp = 0;
};

// Gives the element on this object a tooltip, shown when it is held.
class UITooltipReceiver : public Component {
public:
    UITooltipContent Content;

    void SetContent(UITooltipContent content, bool addCollider);   // unless the element has one
    static Ref<UITooltip> GetTooltipInstance(eTooltipType type);   // made at the first question

    void OnLongPressed() override;
};

// Each adds the receiver when the element has none.
struct UITooltipReceiverEX {
    static void SetTooltipEX(const Ref<SceneObject>& element, UITooltipContent content,
                             bool addCollider = true);
    static void SetTooltipEX(const Ref<SceneObject>& element, std::string text, bool addCollider = true);
    // It points at the upper edge of that widget.
    static void SetTooltipEX(const Ref<SceneObject>& element, const Ref<Widget>& below,
                             UITooltipContent content, bool addCollider = true);
};
