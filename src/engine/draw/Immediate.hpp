#pragma once
#include "engine/core/Math.hpp"
#include "engine/core/Ptr.hpp"

class Camera;
class DrawList;
class Material;

enum class eImmediateShape { Lines, Quads };   // lines are a pixel wide

// Shapes without an object, given corner by corner in world space. The camera that draws next shows them once, above
// everything else: OnWillRender is the place for them.
struct Immediate {
    // Material and colour hold until they are set again. A batch begun inside another one is a part of that.
    static void SetMaterial(Ptr<Material> material);   // none: the standard one
    static void SetColor(Color color);
    static void Begin(eImmediateShape shape);
    static void TexCoord(Vec2 uv);   // of the following corners; 0, 0 is the bottom left
    static void Corner(Vec3 position);
    static void End();   // drops the corners of an unfinished shape

    static void HandOver(DrawList& list, const Camera& camera);   // called by the camera
};
