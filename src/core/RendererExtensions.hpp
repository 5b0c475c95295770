#pragma once
#include "engine/core/Math.hpp"
#include "engine/core/Ptr.hpp"
#include <string_view>
#include <vector>

class Camera;
class Material;
class Renderer;
class SpriteRenderer;
struct AtlasSprite;
struct Image;

void SetAlpha(const Ref<SpriteRenderer>& renderer, float value);   // nothing happens to none
void SetKeyword(const std::vector<Ptr<Material>>& materials, std::string_view keyword, bool enable);
void SetBrightness(const Ref<SpriteRenderer>& renderer, Color color, float value);   // nor here
void SetAlpha(const Ptr<Material>& material, float value);
bool IsVisible(const Ref<Renderer>& renderer, const Ref<Camera>&);   // to any camera
// Cameras leave out what they do not see.
inline bool WithinCamBounds(const Ref<SpriteRenderer>&) { return true; }

Vec4 GetUVVec4(const AtlasSprite& sprite);   // scale, then offset
float GetWidth(const AtlasSprite& sprite);   // in world units
float GetHeight(const AtlasSprite& sprite);

// Of a picture in memory, such as Texture::Read answers; the top row first. Outside it they throw std::out_of_range.
std::vector<Color> GetColors(const AtlasSprite& sprite, const Image& picture);
std::vector<Color> GetRowColors(const Image& picture, int row);
void SetRowColors(Image& picture, int row, std::span<const Color> colors);
