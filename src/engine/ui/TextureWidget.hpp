#pragma once
#include "engine/ui/Widget.hpp"

// A whole picture, or a part of it.
class TextureWidget : public Widget {
public:
    void SetTexture(const Ptr<Texture>& value);
    const Ptr<Texture>& GetTexture() const { return texture; }
    void SetUvRect(Rect value);   // shares of the picture from its lower left, within 0..1

    bool CanHaveEffects() const override { return true; }

protected:
    void Fill(std::vector<Vertex>& out) override;
    const Texture* UsedTexture() const override { return texture.get(); }

private:
    Ptr<Texture> texture;
    Rect uvRect{0, 0, 1, 1};
};
