/*
 * Builds scene objects, changes components throughout a subtree and draws simple shapes in
 * immediate mode. The recursive operations gather one component type from the root downwards and
 * change each in turn, and the sorting variants all end in ModOrder. The drawing overloads reduce
 * centres, sizes and thick lines to the four-corner GLQuadFilled, which sets material and colour
 * before it opens a batch. The thin GLLine sets neither, so its caller must have set the material
 * beforehand.
 */
#include "core/KivUtils.hpp"
#include "core/TransformExtensions.hpp"
#include "core/VectorExtensions.hpp"
#include "engine/anim/Animator.hpp"
#include "engine/draw/Immediate.hpp"
#include "engine/draw/Material.hpp"
#include "engine/draw/Mesh.hpp"
#include "engine/draw/MeshRenderer.hpp"
#include "engine/draw/Screen.hpp"
#include "engine/draw/SpriteRenderer.hpp"
#include "engine/draw/Texture.hpp"
#include "engine/query/Collider2D.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/text/GlyphAtlas.hpp"
#include "engine/ui/Widget.hpp"

// NewGO casts the result to its T without a check, so the component returned here must be of the
// very type that was asked for.
Component& KivUtils::AddTo(const Ref<Transform>& t, const TypeInfo& type) { return *AddComponent(t, type); }

Ref<Transform> KivUtils::NewTransform(std::string_view name, eMesh primitive, const Ref<Transform>& parent) {
    const auto made = CreateGo(name);
    if (primitive != eMesh::None) {
        made->AddComponent<MeshFilter>()->mesh = primitive;
        made->AddComponent<MeshRenderer>();
    }
    // The parent is attached only after creation, whereas the overload below hands it to CreateGo;
    // this is what makes the two place the object differently.
    if (parent) made->transform->SetParent(parent);
    return made->transform;
}

Ref<Transform> KivUtils::NewTransform(std::string_view name, const Ref<Transform>& parent) {
    return CreateGo(name, parent)->transform;
}

std::vector<Ref<Transform>> KivUtils::GetRootTransforms(const Scene* scene) {
    std::vector<Ref<Transform>> roots;
    if (scene)
        for (const SceneObject* root : scene->Roots()) roots.push_back(root->transform);
    return roots;
}

std::string KivUtils::GetCurrentSceneName() { return Scene::Active().name; }

void KivUtils::Snap(ObjectOrComponent root) {
    // Each local position is rounded on its own, so world positions become whole only where the
    // parents' own transforms keep them so.
    for (const auto& t : root->GetComponentsInChildren<Transform>(true))
        t->SetLocalPosition(Round(t->LocalPosition()));
}

void KivUtils::SetDepthRecursive(ObjectOrComponent root, int value, bool increment) {
    for (const auto& widget : root->GetComponentsInChildren<Widget>(true))
        widget->SetDepth(increment ? widget->Depth() + value : value);
}

void KivUtils::SetAnimatorSpeedRecursive(ObjectOrComponent root, float value) {
    for (const auto& animator : root->GetComponentsInChildren<Animator>(true)) animator->speed = value;
}

void KivUtils::ModOrderRecursive(ObjectOrComponent root, int increment, std::optional<int> set) {
    ModOrder(root->GetComponentsInChildren<SpriteRenderer>(true), increment, set);
}

void KivUtils::ModOrderNonRecursive(ObjectOrComponent parent, int increment, std::optional<int> set) {
    // The parent's own renderer is left alone, and children without a renderer are skipped.
    for (const auto& child : GetChildren(parent->transform))
        if (const auto renderer = GetRenderer(child)) ModOrder({renderer}, increment, set);
}

void KivUtils::ModOrder(const std::vector<Ref<SpriteRenderer>>& renderers, int increment,
                        std::optional<int> set) {
    // The increment is added to a given `set` as well: set 10 with increment 2 gives 12 to all,
    // while without `set` an order of 5 becomes 7.
    for (const auto& renderer : renderers)
        renderer->SetSortingOrder(set.value_or(renderer->SortingOrder()) + increment);
}

void KivUtils::AdjustColliderToSprite(ObjectOrComponent target) {
    const auto collider = target->GetComponent<BoxCollider2D>();
    const auto renderer = GetRenderer(target);
    if (!collider || !renderer) return;
    // The bounds are in world space but the offset counts from the object, hence the conversion.
    collider->offset = target->transform->ToLocal(renderer->WorldBounds().center);
    collider->size = renderer->WorldBounds().Size();
}

void KivUtils::GetWorldMinMax(ObjectOrComponent target, float width, float height, Vec2 pivotOffset,
                              Vec3& min, Vec3& max) {
    const Vec2 size(width, height);
    // The pivot is a fraction of the size: 4 by 2 with pivot (0.5, 0.5) gives the local corners
    // (-2, -1) and (2, 1). They are transformed as points and not sorted by axis afterwards.
    min = target->transform->ToWorld({-pivotOffset * size, 0});
    max = target->transform->ToWorld({size - pivotOffset * size, 0});
}

void KivUtils::MakeFontCrispy(const Ptr<Font>& font) {
    // The font only decides whether anything happens; the filter changes for the shared picture,
    // and so for the other fonts too.
    if (font) GlyphAtlas::Picture().SetFilter(eTextureFilter::Point);
}

Ptr<Texture> KivUtils::ReadScreenPixels() { return Screen::CaptureTexture(); }

Ptr<Texture> KivUtils::GetTexture(uint8_t r, uint8_t g, uint8_t b, uint8_t a) {
    Image pixel(1, 1);
    pixel.pixels = {r, g, b, a};
    return Ptr<Texture>::Make(std::move(pixel));
}

Ptr<Texture> KivUtils::GetTexture(Color color) {
    // Red sits in the lowest byte and alpha in the highest: 0xFF0080FF is taken apart into 255,
    // 128, 0, 255.
    const uint32_t packed = PackColor(color);
    return GetTexture(uint8_t(packed), uint8_t(packed >> 8), uint8_t(packed >> 16), uint8_t(packed >> 24));
}

std::shared_ptr<Mesh> KivUtils::CreateQuad(float width, float height) {
    std::vector<Vertex> vertices;
    // Corners run from 0 to 1 and are stretched to -1..1 before scaling, so width 2 spans x from
    // -2 to 2. The index list below relies on this order: both triangles share the diagonal 0-1
    // and wind the same way.
    for (const Vec2 corner : {Vec2(0, 0), Vec2(1, 1), Vec2(1, 0), Vec2(0, 1)})   // textures begin at the top
        vertices.push_back({{(corner * 2.0f - 1.0f) * Vec2(width, height), 0},
                            {corner.x, 1 - corner.y},
                            PackColor(Color::WHITE),
                            {0, 0}});
    auto mesh = std::make_shared<Mesh>(std::move(vertices), std::vector<uint32_t>{0, 1, 2, 1, 0, 3});
    mesh->name = "Quad";
    return mesh;
}

void KivUtils::GLVertex(Vec3 vertex) { Immediate::Corner(vertex); }
void KivUtils::GLTexCoord(float u, float v) { Immediate::TexCoord({u, v}); }

void KivUtils::GLLine(Vec3 from, Vec3 to, const Ptr<Material>&) {
    Immediate::Begin(eImmediateShape::Lines);
    GLVertex(from);
    GLVertex(to);
    Immediate::End();
}

void KivUtils::GLLine(Vec3 from, Vec3 to, float thickness, const Ptr<Material>& material) {
    // Going from left to right keeps the order of the quad's corners the same whichever end was
    // given first.
    if (from.x > to.x) std::swap(from, to);
    // The double cross product leaves the part of "up" that is perpendicular to the line. For a
    // way of (4, 0, 0) it is (0, 16, 0), so thickness 1 reaches 0.5 above and below.
    const Vec3 way = to - from, side = glm::cross(glm::cross(way, Vec3(0, 1, 0)), way);
    // An upright or zero-length line has no such side, and normalizing it would divide by zero;
    // the quad then collapses to no area.
    const Vec3 half = glm::length(side) > 1e-5f ? glm::normalize(side) * (thickness / 2) : Vec3(0);
    GLQuadFilled(from - half, from + half, to + half, to - half, material);
}

void KivUtils::GLQuadFilled(Vec3 topLeft, Vec3 bottomLeft, Vec3 bottomRight, Vec3 topRight,
                            const Ptr<Material>& material) {
    Immediate::SetMaterial(material);
    Immediate::SetColor(Color::WHITE);
    Immediate::Begin(eImmediateShape::Quads);
    // Each texture coordinate goes before its corner. Here v is 1 at the top, the reverse of
    // CreateQuad.
    GLTexCoord(0, 1);
    GLVertex(topLeft);
    GLTexCoord(0, 0);
    GLVertex(bottomLeft);
    GLTexCoord(1, 0);
    GLVertex(bottomRight);
    GLTexCoord(1, 1);
    GLVertex(topRight);
    Immediate::End();
}

void KivUtils::GLQuadFilled(Vec3 center, float width, float height, const Ptr<Material>& material) {
    const auto corner = [&](float x, float y) {
        return Vec3(center.x + x * width / 2, center.y + y * height / 2, 0);
    };
    GLQuadFilled(corner(-1, 1), corner(-1, -1), corner(1, -1), corner(1, 1), material);
}

void KivUtils::GLQuadFilled(Vec3 center, float size, const Ptr<Material>& material) {
    GLQuadFilled(center, size, size, material);
}

void KivUtils::GLQuadEmpty(Vec3 topLeft, Vec3 bottomLeft, Vec3 bottomRight, Vec3 topRight,
                           const Ptr<Material>& material) {
    // GLLine ignores the material passed to it, so the edges depend on this call.
    Immediate::SetMaterial(material);
    Immediate::SetColor(Color::WHITE);   // the material's own colour is multiplied in when it is drawn
    Immediate::Begin(eImmediateShape::Lines);
    GLLine(topLeft, topRight, material);
    GLLine(topRight, bottomRight, material);
    GLLine(bottomRight, bottomLeft, material);
    GLLine(bottomLeft, topLeft, material);
    Immediate::End();
}
