#pragma once
#include "engine/ui/Widget.hpp"

class Atlas;
struct AtlasSprite;

enum class eSpriteType { Simple, Sliced, Tiled, Filled };
enum class eFillDirection { Horizontal, Vertical, Radial90, Radial180, Radial360 };
enum class eFlip { None, Horizontally, Vertically, Both };

// A picture of an atlas. An unknown or empty name shows nothing.
class Sprite : public Widget {
public:
    const std::string& SpriteName() const { return spriteName; }
    void SetSprite(std::string_view name);
    // While it is set, the picture whose name ends like that too is shown, where the atlas has one. Answers whether it
    // has.
    bool SetVariant(std::string_view ending);
    void SetAtlas(const Ptr<Atlas>& value);   // none: whichever packaged atlas has the name
    Ptr<Atlas> GetAtlas() const { return atlas; }

    float FillAmount() const { return fillAmount; }
    void SetFillAmount(float value);
    void SetFillDirection(eFillDirection value);
    void SetType(eSpriteType value);
    void SetGradient(Color top, Color bottom);   // multiply the sprite's colour
    void MakePixelPerfect();                     // takes the size of its picture

    bool CanHaveEffects() const override { return true; }
    void FindFaults(std::vector<std::string>& faults) const override;

protected:
    void Fill(std::vector<Vertex>& out) override;
    const Texture* UsedTexture() const override;

private:
    friend class SpriteAnimation;
    struct Piece;
    const AtlasSprite* Look() const;
    void AddQuad(std::vector<Vertex>& out, const Piece& piece) const;
    void FillSliced(std::vector<Vertex>& out, const Piece& whole, const AtlasSprite& sprite) const;
    void FillTiled(std::vector<Vertex>& out, const AtlasSprite& sprite) const;
    void FillShare(std::vector<Vertex>& out, const Piece& whole) const;
    void FillRadial(std::vector<Vertex>& out, const Piece& whole) const;

    Ptr<Atlas> atlas;
    std::string spriteName, variant;
    eSpriteType type = eSpriteType::Simple;
    eFillDirection fillDirection = eFillDirection::Horizontal;
    float fillAmount = 1;
    bool invertFill = false;
    eFlip flip = eFlip::None;
    Color gradientTop, gradientBottom;
    mutable Ptr<Atlas> used;   // where the name was found
};

// Shows the sprites whose names begin with the prefix, one after the other.
class SpriteAnimation : public Component {
public:
    std::string prefix;
    int framesPerSecond = 30;
    bool loop = true, snap = true;   // snap: each frame takes the size of its picture

    int FrameCount() const { return int(frames.size()); }
    void SetFrame(int frame);   // a negative one changes nothing, one beyond the end is the last
    void RebuildFrames();

    void OnStarted() override { RebuildFrames(); }
    void Update() override;

private:
    std::vector<std::string> frames;
    int frame = 0;
    float since = 0;
};
