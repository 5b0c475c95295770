#pragma once
#include "engine/core/Asset.hpp"
#include "engine/draw/Properties.hpp"
#include <string>
#include <string_view>

class Shader;
class Texture;

// How something is drawn: with which shader, picture and values.
class Material : public Asset {
public:
    explicit Material(std::string_view shader = "Sprite");
    Ptr<Material> Copy() const { return Ptr<Material>::Make(*this); }

    static const Ptr<Material>& Standard();   // sprites, text and interface without anything special

    const Shader& UsedShader() const { return *shader; }
    bool UsesDepth() const { return usesDepth; }           // meshes
    bool ReadsBackdrop() const { return readsBackdrop; }   // draws what lies below it, blurred by _BlurAmount

    // _COLOR_ADJUST switches _OverlayColor on, _LIT lets lights and fog act.
    void SetKeyword(std::string_view keyword, bool on);
    bool HasKeyword(std::string_view keyword) const;
    uint32_t Keywords() const { return keywords; }

    std::string name;
    Ptr<Texture> texture;                     // sprites and text bring their own
    Vec2 textureOffset{0}, textureScale{1};   // the picture repeats beyond its edges
    Properties properties;                    // _TintColor, _Color, _OverlayColor, _BlurAmount

private:
    const Shader* shader;
    bool usesDepth, readsBackdrop;
    uint32_t keywords = 0;
};
