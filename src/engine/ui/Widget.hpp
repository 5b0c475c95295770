#pragma once
#include "engine/core/Ptr.hpp"
#include "engine/draw/Vertex.hpp"
#include "engine/ui/UIRect.hpp"

class Material;
class Panel;
class Texture;

// Numbers of the bits in a widget's effect set.
enum class UIEffectType : int { None = 0, Grayscale = 1, Highlight = 2 };

// What a panel draws: something in a box of whole units. The plain widget has only the box, and nothing in it.
class Widget : public UIRect {
public:
    float Alpha() const override { return color.a; }
    void SetAlpha(float value) override;
    Color GetColor() const { return color; }
    void SetColor(Color value);

    int Width() const { return width; }
    int Height() const { return height; }
    virtual void SetSize(int newWidth, int newHeight);   // 0 is allowed
    int Depth() const { return depth; }
    void SetDepth(int value);
    Vec2 Pivot() const { return pivot; }
    void SetPivot(Vec2 value);   // 0, 0 is the bottom left of the box
    Rect LocalBox() const override;

    void ParentChanged();   // look for the panel now; otherwise that happens with the next picture
    void MarkChanged() { changed = true; }
    bool IsVisible() const;   // active, not transparent, and within the panel's window

    // Both are sent with every vertex: grey 0 or 1, and the share of white that is mixed in.
    bool HasEffect(UIEffectType effect) const { return effects >> int(effect) & 1; }
    void SetEffect(UIEffectType effect, bool on);
    void SetHighlight(float amount);
    float HighlightAmount() const { return highlight; }
    virtual bool CanHaveEffects() const { return false; }

    // Called with the widget's new vertices, in its own space, before they are drawn.
    std::function<void(Widget&, std::span<Vertex>)> onFilled;
    std::shared_ptr<Material> material;   // the standard one when none

    void OnEnabled() override;
    void OnDisabled() override;
    void OnFieldsWritten() override;

protected:
    // Quads in the widget's own space: bottom left, top left, top right, bottom right.
    virtual void Fill(std::vector<Vertex>&) {}
    virtual const Texture* UsedTexture() const { return nullptr; }
    void TakeAnchoredBox(const Rect& box) override;
    uint32_t PackedColor() const;   // with the final alpha
    template <class T> void Change(T& field, const T& value) {
        if (field == value) return;
        field = value;
        MarkChanged();
    }

    Color color;
    int width = 100, height = 100;

private:
    friend class Panel;
    void FitCollider() const;
    void Refill();

    int depth = 0;
    Vec2 pivot{0.5f};
    int effects = 0;
    float highlight = 0;
    Panel* panel = nullptr;
    bool changed = true;

    // What the panel keeps of it.
    std::vector<Vertex> vertices;   // as filled, in the widget's own space
    Mat4 toPanel{1};
    float filledAlpha = -1;   // the final alpha that the vertices have
    uint32_t poseSeen = 0;
    int place = 0;                   // among the objects of the panel
    int firstVertex = 0, room = 0;   // in the mesh of its batch
    bool drawn = false;              // the room holds its vertices, not emptiness
};
