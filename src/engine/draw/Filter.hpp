#pragma once

class Material;
class RenderTarget;
class Texture;

enum class eFilterMode { Replace, Add };

// Fills the target with the picture, as the material's shader changes it; copies it when there is none.
void DrawFilter(RenderTarget& target, const Texture& picture, const Material* material,
                eFilterMode mode = eFilterMode::Replace);

// A small copy of the picture, blurred; it holds until the next call. Strength 4 is what popups stand on.
const Texture& BlurredCopy(const RenderTarget& picture, float strength);
