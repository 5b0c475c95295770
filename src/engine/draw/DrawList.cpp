/*
 * Collects what is to be drawn and sends it out in sorted order, with neighbours of one style
 * joined into a call. After Begin, callers add items and fill the spans they get back; Draw then
 * sorts, gathers styles, writes and uploads the buffers and walks the items. Items refer to the
 * shared memory by offset, since it moves when it grows. The steps of Draw read target and view
 * from `pass`, so that is set first. They also rewrite the items in place, so each Draw needs a
 * fresh Begin and filling.
 */
#include "engine/draw/DrawList.hpp"
#include "engine/draw/Coverage.hpp"
#include "engine/draw/Filter.hpp"
#include "engine/draw/Gl.hpp"
#include "engine/draw/GraphicsDriver.hpp"
#include "engine/draw/Lighting.hpp"
#include "engine/draw/Material.hpp"
#include "engine/draw/Mesh.hpp"
#include "engine/draw/RenderTarget.hpp"
#include "engine/draw/Shader.hpp"
#include "engine/draw/VertexArray.hpp"
#include <bit>

constexpr uint32_t WORLD_SPACE = 0;   // the first matrix changes nothing
constexpr uint32_t QUAD_INDICES[] = {0, 1, 2, 0, 2, 3};
constexpr float WORTH_CUTTING = 110 * 110;   // pixels: below, more triangles cost more than they save

// Sorts like the number itself.
static uint32_t Sortable(float value) {
    // Positive numbers get the top bit and land above the negative ones, whose bits are flipped
    // because a larger magnitude has to come first: -2 gives 0x3FFFFFFF, -1 gives 0x407FFFFF and 1
    // gives 0xBF800000.
    const uint32_t bits = std::bit_cast<uint32_t>(value + 0.0f);   // no negative zero
    return bits & 0x80000000u ? ~bits : bits | 0x80000000u;
}

static uint64_t OrderKey(const DrawOrder& o) {
    // Flipping the top bit makes signed numbers sort as unsigned ones: -1 becomes 0x7FFFFFFF and 0
    // becomes 0x80000000.
    const uint32_t order = uint32_t(o.order) ^ 0x80000000u;
    // The layer decides first, by its low 8 bits, then the order; where both are equal, panels
    // come before the rest.
    return uint64_t(uint8_t(o.layer)) << 33 | uint64_t(order) << 1 | (o.isPanel ? 0 : 1);
}

// Panels go from the smallest depth to the greatest, all else from the greatest to the smallest,
// so that a lesser depth is drawn over a greater one.
static uint32_t DepthKey(const DrawOrder& o) { return o.isPanel ? Sortable(o.depth) : ~Sortable(o.depth); }

void DrawList::Begin() {
    items.clear();
    groups.clear();
    // Place 0 is the identity, shared by all items whose vertices are in world space; meshes get
    // places from 1 on.
    matrices.assign(1, Mat4(1));
    vertexCount = indexCount = 0;
}

DrawList::Item& DrawList::Add(const DrawOrder& order, const DrawStyle& style) {
    // Depth in the upper half, position in the list in the lower: at equal depth things stay in
    // the order they were added, and no two items tie, so an unstable sort will do.
    const uint64_t place = uint64_t(DepthKey(order)) << 32 | uint32_t(items.size());
    items.push_back({OrderKey(order), place, style, nullptr, uint32_t(vertexCount), uint32_t(indexCount), 0,
                     0, WORLD_SPACE});
    Item& item = items.back();
    // From here on material and texture are set, and later steps use them unchecked. Overrides and
    // clip stay pointers to the caller's data, which has to live until Draw is done.
    if (!item.style.material) item.style.material = Material::Standard().get();
    if (!item.style.texture) item.style.texture = item.style.material->texture.get();
    if (!item.style.texture) item.style.texture = &Texture::White();
    // Empty overrides count as none, or they would keep the item from sharing a call.
    if (item.style.overrides && item.style.overrides->IsEmpty()) item.style.overrides = nullptr;
    return item;
}

// The memory never shrinks and is not cleared again, so a warm list costs only what it holds.
template <class T> static std::span<T> Take(std::vector<T>& memory, size_t& used, int count) {
    const size_t first = used;
    used += size_t(count);
    // At least doubling keeps growth rare. It may also move the memory, so a span is good only
    // until the next Take from the same vector.
    if (used > memory.size()) memory.resize(std::max(used, memory.size() * 2));
    return std::span(memory).subspan(first, size_t(count));
}

DrawList::Triangles DrawList::AddTriangles(const DrawOrder& order, const DrawStyle& style, int vertexAmount,
                                           int indexAmount) {
    Item& item = Add(order, style);
    item.vertexCount = uint32_t(vertexAmount);
    item.indexCount = uint32_t(indexAmount);
    // The caller has to write every element, as old values from earlier use may still stand there.
    // Its indices count from 0 within the item; WriteBuffers adds the item's first vertex.
    return {Take(vertices, vertexCount, vertexAmount), Take(indices, indexCount, indexAmount)};
}

std::span<Vertex> DrawList::AddQuads(const DrawOrder& order, const DrawStyle& style, int quads) {
    const Triangles triangles = AddTriangles(order, style, quads * 4, quads * 6);
    uint32_t* index = triangles.indices.data();
    for (uint32_t corner = 0; corner < uint32_t(quads) * 4; corner += 4) {
        // The second quad gets 4, 5, 6 and 4, 6, 7. Corners thus run around the quad, with 0 and 2
        // opposite each other.
        for (uint32_t step : QUAD_INDICES) *index++ = corner + step;
    }
    return triangles.vertices;
}

std::span<Vertex> DrawList::AddSprites(const DrawOrder& order, const DrawStyle& style, int quads) {
    const std::span<Vertex> corners = AddQuads(order, style, quads);
    // Marks the item AddQuads has just added as one that WriteSprites may cut up. That rebuilds a
    // quad from corners 0, 1 and 3, so each has to be a parallelogram.
    items.back().holdsSprites = true;
    return corners;
}

void DrawList::AddMesh(const DrawOrder& order, const DrawStyle& style, Mesh& mesh, const Mat4& toWorld) {
    Item& item = Add(order, style);
    item.mesh = &mesh;
    // The mesh keeps its own vertices and is only pointed to, so it has to live until Draw. Its
    // matrix is copied and found by index.
    item.matrix = uint32_t(matrices.size());
    matrices.push_back(toWorld);
}

static void Sort(auto first, auto last) {
    std::sort(first, last, [](const auto& a, const auto& b) {
        return a.order != b.order ? a.order < b.order : a.place < b.place;
    });
}

// An index, as the items may move while the group fills. The stack lets groups stand within
// groups.
void DrawList::BeginGroup() { groups.push_back(uint32_t(items.size())); }

void DrawList::EndGroup(const DrawOrder& order) {
    const uint32_t first = groups.back();
    groups.pop_back();
    // Members are first sorted among themselves by their own orders. Then all take the order of
    // the group, and the place records where each ended up, so the sort in Draw keeps them
    // together and in this sequence.
    Sort(items.begin() + first, items.end());
    for (uint32_t i = first; i < items.size(); ++i) {
        items[i].order = OrderKey(order);
        items[i].place = uint64_t(DepthKey(order)) << 32 | i;
    }
}

// Equal contents will do, not just the same address. Only the clip chained by `next` is compared
// by address, as Clip compares member by member.
static bool AreEqual(const Properties* a, const Properties* b) { return a == b || (a && b && *a == *b); }
static bool AreEqual(const Clip* a, const Clip* b) { return a == b || (a && b && *a == *b); }

static bool CanShareCall(const DrawStyle& a, const DrawStyle& b) {
    // What reads the backdrop needs all before it to be drawn already, so it gets a call of its
    // own.
    return a.material == b.material && a.texture == b.texture && AreEqual(a.overrides, b.overrides) &&
           AreEqual(a.clip, b.clip) && !a.material->ReadsBackdrop();
}

// In the picture, from -1 to 1. Worked out when it is first asked for.
const DrawList::Box& DrawList::BoxOf(Item& item) const {
    if (item.box) return *item.box;
    // Starts inside out, so an item without vertices overlaps nothing.
    Box box{Vec2(INFINITY), Vec2(-INFINITY)};
    for (const Vertex& vertex : std::span(vertices).subspan(item.firstVertex, item.vertexCount)) {
        const Vec4 at = pass.toPicture * Vec4(vertex.position, 1);
        // Such a corner has no meaningful place in the picture. The endless box overlaps whatever
        // has a size, which keeps the item from passing it.
        if (at.w <= 0) return item.box.emplace(Vec2(-INFINITY), Vec2(INFINITY));   // behind the camera
        box = {glm::min(box.min, Vec2(at) / at.w), glm::max(box.max, Vec2(at) / at.w)};
    }
    return item.box.emplace(box);
}

bool DrawList::Overlap(Item& a, Item& b) const {
    const Box &first = BoxOf(a), &second = BoxOf(b);
    // Boxes that merely touch do not overlap.
    return glm::all(glm::lessThan(first.min, second.max)) && glm::all(glm::lessThan(second.min, first.max));
}

// Of two things that do not overlap, either may be drawn first. So each moves forward to the last one of its style, if
// it overlaps nothing on the way: a crowd of units takes a call for each depth of its heaps, not two for each unit.
void DrawList::GatherStyles() {
    constexpr ptrdiff_t FARTHEST = 96;   // places
    const auto isFixed = [](const Item& item) { return item.mesh || item.style.material->ReadsBackdrop(); };
    for (auto item = items.begin(); item != items.end(); ++item) {
        if (isFixed(*item)) continue;
        // Bounds the search, and stops it at the front of the list.
        const auto limit = item - std::min(item - items.begin(), FARTHEST);
        // Walks back over items of other styles until the neighbour in front shares the style, is
        // fixed or the limit is reached. With A1 B1 A2 B2 and no overlaps, A2 stops behind A1,
        // which gives A1 A2 B1 B2; B2 then already stands right.
        auto place = item;
        while (place != limit && !isFixed(place[-1]) && !CanShareCall(place[-1].style, item->style)) --place;
        if (place == limit || isFixed(place[-1])) continue;
        // The rotation puts the item at `place` and shifts those between back by one, so their own
        // order is kept.
        if (std::none_of(place, item, [&](Item& between) { return Overlap(between, *item); }))
            std::rotate(place, item, item + 1);
    }
}

void DrawList::WriteQuad(uint32_t firstCorner) {
    uint32_t* index = Take(sortedIndices, sortedCount, std::size(QUAD_INDICES)).data();
    for (const uint32_t step : QUAD_INDICES) *index++ = firstCorner + step;
}

void DrawList::WritePieces(uint32_t firstCorner, Coverage& coverage) {
    // Copied, since Take below may move the vertices. Every piece gets the colour and effect of
    // this corner, so the whole quad has to share them.
    const Vertex origin = vertices[firstCorner];
    const Vec3 up = vertices[firstCorner + 1].position - origin.position,
               right = vertices[firstCorner + 3].position - origin.position;
    const Vec2 farUv = vertices[firstCorner + 2].uv;
    // Pieces come as shares of the way from corner 0 to corner 2, so the same numbers place both
    // positions and texture coordinates.
    for (const Rect& piece : coverage.Pieces(origin.uv, farUv)) {
        // The number of the first new corner, read before Take moves the count on.
        WriteQuad(uint32_t(vertexCount));
        Vertex* corner = Take(vertices, vertexCount, 4).data();
        for (const Vec2 at : {Vec2(piece.x, piece.y), Vec2(piece.x, piece.Top()),
                              Vec2(piece.Right(), piece.Top()), Vec2(piece.Right(), piece.y)})
            *corner++ = {origin.position + right * at.x + up * at.y, origin.uv + (farUv - origin.uv) * at,
                         origin.color, origin.effect};
    }
}

void DrawList::WriteSprites(Item& item, Coverage& coverage) {
    const Vec2 halfPicture = Vec2(pass.viewport.width, pass.viewport.height) / 2.0f;
    const auto pixelOf = [&](uint32_t corner) {
        const Vec4 at = pass.toPicture * Vec4(vertices[corner].position, 1);
        // From -1 to 1 to pixels around the middle of the viewport; only distances between corners
        // are used.
        return Vec2(at) / at.w * halfPicture;
    };
    const Texture& texture = *item.style.texture;
    const size_t firstPiece = vertexCount;
    float allPixels = 0, weighted = 0;   // large sprites decide
    for (uint32_t corner = item.firstVertex; corner < item.firstVertex + item.vertexCount; corner += 4) {
        const Vec2 origin = pixelOf(corner), part = glm::abs(vertices[corner + 2].uv - vertices[corner].uv);
        // Two sides multiplied: 200 by 100 pixels make 20000, above 12100, and are cut; 100 by 100
        // stay whole.
        const float pixels =
            glm::distance(origin, pixelOf(corner + 1)) * glm::distance(origin, pixelOf(corner + 3));
        if (pixels > WORTH_CUTTING)
            WritePieces(corner, coverage);
        else
            WriteQuad(corner);
        // A corner at w = 0 gives infinity or no number at all, which would spoil the sums.
        if (!std::isfinite(pixels) || pixels < 1) continue;
        allPixels += pixels;
        // An average by area: 10000 pixels that ask for 1 and 100 that ask for 3 come to about
        // 1.02.
        weighted += pixels * texture.Halvings(part.x * part.y, pixels);
    }
    const int halvings = allPixels > 0 ? Texture::SizeFor(weighted / allPixels) : 0;
    // Where each size is an image of its own level, the sampler picks it, and neighbours join only
    // if their halvings agree. Otherwise the coordinates themselves are moved into the chosen
    // copy.
    if (!texture.HasSizesTogether()) {
        item.halvings = halvings;
        return;
    }
    // Offset in x and y, scale in z and w: with (0.5, 0, 0.25, 0.25) the corner (1, 1) goes to
    // (0.75, 0.25).
    const Vec4 place = texture.PlaceOf(halvings);
    const auto move = [&](size_t first, size_t count) {
        for (Vertex& vertex : std::span(vertices).subspan(first, count))
            vertex.uv = vertex.uv * Vec2(place.z, place.w) + Vec2(place);
    };
    // Only now, as WritePieces needs coordinates within the whole picture. Uncut quads still use
    // the original corners, cut ones the pieces added at the end, so both ranges move.
    move(item.firstVertex, item.vertexCount);
    move(firstPiece, vertexCount - firstPiece);
}

// Indices go out in the sorted order, so that neighbours lie side by side.
void DrawList::WriteBuffers() {
    sortedCount = 0;
    for (Item& item : items) {
        if (item.mesh) continue;
        const uint32_t first = uint32_t(sortedCount);
        if (Coverage* coverage = item.holdsSprites ? item.style.texture->Covered() : nullptr) {
            WriteSprites(item, *coverage);
        } else {
            const uint32_t* from = &indices[item.firstIndex];
            for (uint32_t& index : Take(sortedIndices, sortedCount, int(item.indexCount)))
                index = *from++ + item.firstVertex;
        }
        // Until here firstIndex counted in `indices`, from now on in `sortedIndices`. Draw relies
        // on this to join neighbours by adding up their counts.
        item.firstIndex = first;
        item.indexCount = uint32_t(sortedCount) - first;
    }
    if (sortedCount == 0) return;
    if (!array) {
        glGenBuffers(1, &vertexBuffer);
        glGenBuffers(1, &indexBuffer);
        array = MakeVertexArray(vertexBuffer, indexBuffer);
    }
    // The index buffer's binding belongs to the vertex array, so only the vertex buffer is bound
    // separately. The upload waits for the loop above, which may still add vertices.
    glBindVertexArray(array);
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(vertexCount * sizeof(Vertex)), vertices.data(), GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(sortedCount * 4), sortedIndices.data(), GL_STREAM_DRAW);
}

// See the sprite shader for what its columns mean.
static Mat4 ClipMatrix(const Clip& clip, const Mat4& toWorld) {
    const Mat4 m = clip.fromWorld * toWorld;
    const Vec2 center = clip.rect.Center();
    const Vec2 half = glm::max(Vec2(clip.rect.width, clip.rect.height) * 0.5f, Vec2(1e-4f));
    Mat4 result(0);
    for (int axis = 0; axis < 2; ++axis) {
        // A plane equation that gives -1 at one edge and 1 at the other: in a rectangle 100 wide
        // around 300, x = 350 gives (350 - 300) / 50 = 1.
        result[axis] = Vec4(m[0][axis], m[1][axis], m[2][axis], m[3][axis] - center[axis]) / half[axis];
        // Half the size over the softness: 50 over 5 makes 10. The lower limits here and above
        // avoid a division by zero.
        result[2][axis] = half[axis] / std::max(clip.softness[axis], 0.01f);
    }
    result[2][2] = clip.outside;
    return result;
}

static void SetLighting(const Program& program, const Lighting& lighting) {
    static const int places = PropertyId("lightPlaces"), colors = PropertyId("lightColors");
    static const int aims = PropertyId("lightAims"), ambient = PropertyId("ambient");
    static const int fogColor = PropertyId("fogColor"), fog = PropertyId("fog");
    // Each lamp takes one column, so there is room for four; the number of those used goes out in
    // the w of `ambient`.
    Mat4 place(0), color(0), aim(0);
    int count = 0;
    for (const Lighting::Source& source : lighting.sources) {
        if (source.range <= 0) continue;
        place[count] = Vec4(source.place, 1 / source.range);
        color[count] = Vec4(source.color.r, source.color.g, source.color.b, 0);
        // 60 degrees give 0.5. A lamp that shines all around gets -2, which is below any cosine,
        // so no direction lies outside its cone.
        aim[count++] =
            Vec4(source.aim, source.halfAngle < 180 ? std::cos(source.halfAngle * DEG_TO_RAD) : -2);
    }
    program.Set(places, place);
    program.Set(colors, color);
    program.Set(aims, aim);
    program.Set(ambient, Vec4(lighting.ambient.r, lighting.ambient.g, lighting.ambient.b, float(count)));
    program.Set(fogColor,
                Vec4(lighting.fogColor.r, lighting.fogColor.g, lighting.fogColor.b, float(lighting.fogMode)));
    // The length of the fog goes out inverted: from 10 to 60 it is 1 / 50, or 0.02.
    program.Set(fog, Vec4(lighting.fogStart, 1 / std::max(lighting.fogEnd - lighting.fogStart, 0.01f),
                          lighting.fogDensity, 0));
}

static unsigned RepeatingSampler() {
    static unsigned sampler = 0;
    if (!sampler) {
        glGenSamplers(1, &sampler);
        glSamplerParameteri(sampler, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
        glSamplerParameteri(sampler, GL_TEXTURE_WRAP_S, GL_REPEAT);
        glSamplerParameteri(sampler, GL_TEXTURE_WRAP_T, GL_REPEAT);
    }
    return sampler;
}

// A software driver reads a third faster when it has no choice of sizes.
static unsigned SamplerOfSize(int halvings) {
    static std::array<unsigned, Texture::SMALLER_COPIES + 1> samplers{};
    // One sampler for each size, made when first needed. ANY_SIZE is no valid index here; SetStyle
    // sorts it out beforehand.
    unsigned& sampler = samplers[size_t(halvings)];
    if (!sampler) {
        glGenSamplers(1, &sampler);
        glSamplerParameteri(sampler, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_NEAREST);
        // Equal limits pin the sampler to a single level.
        for (GLenum limit : {GL_TEXTURE_MIN_LOD, GL_TEXTURE_MAX_LOD})
            glSamplerParameteri(sampler, limit, halvings);
        for (GLenum axis : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
            glSamplerParameteri(sampler, axis, GL_CLAMP_TO_EDGE);
    }
    return sampler;
}

static const Vec4* ValueOf(const DrawStyle& style, int property) {
    const Vec4* value = style.overrides ? style.overrides->Find(property) : nullptr;
    // Overrides go before the material; null means that neither sets the property.
    return value ? value : style.material->properties.Find(property);
}

static float BlurOf(const DrawStyle& style) {
    static const int amount = PropertyId("_BlurAmount");
    const Vec4* value = ValueOf(style, amount);
    return value ? value->x : 0;
}

void DrawList::UseTarget() {
    // Row 0 of every picture is its top, so all is drawn upside down.
    pass.target->Use();
    // OpenGL counts from the bottom, and the picture is flipped: in a target 600 high, a viewport
    // from 0 to 200 starts at 400.
    glViewport(int(pass.viewport.x), pass.target->Height() - int(pass.viewport.Top()),
               int(pass.viewport.width), int(pass.viewport.height));
}

static bool IsOverlaid(const DrawStyle& style) {
    static const int overlay = PropertyId("_OverlayColor");
    const Vec4* value = ValueOf(style, overlay);
    return value && value->w > 0;
}

static bool IsTinted(const DrawStyle& style) {
    static const int tint = PropertyId("_TintColor"), color = PropertyId("_Color");
    return std::ranges::any_of(std::array{tint, color}, [&](int property) {
        const Vec4* value = ValueOf(style, property);
        // White leaves the texture as it is and counts as no tint.
        return value && *value != Vec4(1);
    });
}

// Nothing but the picture itself: for that a software driver has a way that takes a fraction of the time.
static uint32_t Plain() {
    static const uint32_t plain = ShaderSwitch("PLAIN");
    return plain;
}

// A software driver works through every line of a shader for every pixel, so it pays to look for what can be left out.
static uint32_t WithSavings(uint32_t switches, const DrawStyle& style, bool hasEffect, bool isWhite,
                            bool isCut) {
    static const uint32_t nearestSize = ShaderSwitch("NEAREST_SIZE"), noEffect = ShaderSwitch("NO_EFFECT"),
                          opaque = ShaderSwitch("_OPAQUE"), colorAdjust = ShaderSwitch("_COLOR_ADJUST");
    if (!hasEffect) switches |= noEffect;
    if (!IsOverlaid(style)) switches &= ~colorAdjust;
    // With a choice of size left, the plain way is not even considered.
    if (style.texture->LeavesChoiceOfSize()) return switches | nearestSize;
    // Any switch beyond these two asks the shader for more than the bare texture, and so do a
    // tint, coloured corners, clips or a backdrop.
    const bool isPlain = isWhite && !isCut && !hasEffect && !(switches & ~(noEffect | opaque)) &&
                         !IsTinted(style) && !style.material->ReadsBackdrop();
    return isPlain ? switches | Plain() : switches;
}

// Panels leave room for widgets that grow.
static bool IsUnused(const Vertex& vertex) {
    // Left out of the checks, or these empty corners would pass for coloured ones or for ones
    // outside a clip.
    return vertex.color == 0 && vertex.position == Vec3(0) && vertex.uv == Vec2(0);
}

// Most of what a list holds lies well within its window.
static bool Cuts(const Clip& clip, const Mat4& toWorld, std::span<const Vertex> corners) {
    const Mat4 toRect = clip.fromWorld * toWorld;
    // The fade lies within the rectangle, so that is shrunk first: from 0 to 100 with a softness
    // of 10, a corner at 95 is already cut. If all corners lie inside, so do the triangles between
    // them.
    const Vec2 low = Vec2(clip.rect.x, clip.rect.y) + clip.softness,
               high = Vec2(clip.rect.Right(), clip.rect.Top()) - clip.softness;
    return clip.outside || std::ranges::any_of(corners, [&](const Vertex& corner) {
               const Vec2 at(toRect * Vec4(corner.position, 1));
               return !IsUnused(corner) &&
                      (glm::any(glm::lessThan(at, low)) || glm::any(glm::greaterThan(at, high)));
           });
}

// Without lamps the light is the same all over a triangle: it is worked out at the corners.
static uint32_t LitBy(const Lighting* lighting, uint32_t switches) {
    static const uint32_t lamps = ShaderSwitch("_LIT"), ambient = ShaderSwitch("_AMBIENT");
    // Without lighting both switches have to go, because SetStyle reads `pass.lighting` unchecked
    // when either is set.
    if (!lighting) return switches & ~(lamps | ambient);
    // Only the first source is asked, so lamps have to fill the array from the front.
    const bool hasLamps = lighting->sources[0].range > 0;
    return switches & lamps && !hasLamps ? (switches & ~lamps) | ambient : switches;
}

float DrawList::PixelsPerUnit(const Item& item) const {
    const Mat4 matrix = pass.toPicture * matrices[item.matrix];
    const auto pixels = [&](const Vec4& side) {
        return glm::length(Vec2(side) * Vec2(pass.viewport.width, pass.viewport.height)) / 2;
    };
    // The geometric mean of both axes, so 4 and 9 pixels make 6, divided by w at the origin of the
    // mesh. The limit covers origins at or behind the camera.
    return std::sqrt(pixels(matrix[0]) * pixels(matrix[1])) / std::max(matrix[3].w, 0.01f);
}

void DrawList::SetStyle(const Item& item) {
    static const uint32_t edgeSwitches[] = {ShaderSwitch("CLIP_A"), ShaderSwitch("CLIP_B"),
                                            ShaderSwitch("CLIP_C")};
    static const int edges[] = {PropertyId("edgesA"), PropertyId("edgesB"), PropertyId("edgesC")};
    static const uint32_t lit = ShaderSwitch("_LIT") | ShaderSwitch("_AMBIENT");
    static const uint32_t opaque = ShaderSwitch("_OPAQUE");
    static const int toPicture = PropertyId("toPicture"), world = PropertyId("toWorld");
    static const int textureMove = PropertyId("textureMove"), pixelSize = PropertyId("pixelSize");

    const Material& material = *item.style.material;
    const Texture* texture = item.style.texture;
    float strength = 1;
    if (material.ReadsBackdrop()) {
        const float blur = BlurOf(item.style);
        strength = std::min(blur, 1.0f);     // a weak blur lets the sharp picture through
        static Blur& backdrop = *new Blur;   // lives as long as the driver
        // Blurring draws into other targets, so this one has to be bound again before the state
        // below is set.
        texture = &backdrop.Of(*pass.target, blur);
        UseTarget();
    }

    const unsigned id = texture->Id();   // first, since it tells how the texture is kept
    const Mat4& toWorld = matrices[item.matrix];
    std::array<const Clip*, std::size(edges)> clips;
    size_t clipCount = 0;
    // Takes three clips at most. For a mesh on a software driver, those that cut nothing are left
    // out, which spares their switches.
    for (const Clip* clip = item.style.clip; clip && clipCount < clips.size(); clip = clip->next)
        if (!GraphicsDriver::isSoftware || !item.mesh || Cuts(*clip, toWorld, item.mesh->Vertices()))
            clips[clipCount++] = clip;

    uint32_t switches = LitBy(pass.lighting, material.Keywords());
    if (GraphicsDriver::isSoftware) {
        bool hasEffect = false, isWhite = true;
        const auto look = [&](const Vertex& vertex) {
            hasEffect |= vertex.effect != Vec2(0);
            isWhite &= vertex.color == ~0u || IsUnused(vertex);
        };
        if (item.mesh)
            std::ranges::for_each(item.mesh->Vertices(), look);
        else
            for (const uint32_t index : std::span(sortedIndices).subspan(item.firstIndex, item.indexCount))
                look(vertices[index]);
        switches = WithSavings(switches, item.style, hasEffect, isWhite, clipCount > 0);
    }
    // Clips fill the places from A on: two of them set CLIP_A and CLIP_B.
    for (size_t i = 0; i < clipCount; ++i) switches |= edgeSwitches[i];

    const Program& program = material.UsedShader().With(switches);
    program.Use();
    program.SetMaterial(material.properties, item.style.overrides);
    program.Set(toPicture, pass.toPicture * toWorld);
    program.Set(world, toWorld);
    program.Set(textureMove, Vec4(material.textureOffset, material.textureScale));
    program.Set(pixelSize,
                Vec4(1.0f / float(pass.target->Width()), 1.0f / float(pass.target->Height()), strength, 0));
    for (size_t i = 0; i < clipCount; ++i) program.Set(edges[i], ClipMatrix(*clips[i], toWorld));
    if (switches & lit) SetLighting(program, *pass.lighting);

    const bool repeats = material.textureOffset != Vec2(0) || material.textureScale != Vec2(1);
    // Sampler 0 leaves the choice to the texture's own settings. Repeating comes first, since the
    // samplers for a fixed size clamp at the edge.
    glBindSampler(0, repeats                     ? RepeatingSampler()
                     : item.halvings == ANY_SIZE ? 0
                                                 : SamplerOfSize(item.halvings));
    glBindTexture(GL_TEXTURE_2D, id);
    if (material.UsesDepth()) pass.target->NeedDepth();
    (material.UsesDepth() ? glEnable : glDisable)(GL_DEPTH_TEST);
    (switches & opaque ? glDisable : glEnable)(GL_BLEND);

    // A software driver collects what it is to draw, and takes its short way only where all of that allows it.
    static bool wasPlain = false;
    const bool isPlain = switches & Plain();
    // The exchange stands first so that the last state is remembered on every driver; the flush
    // parts plain calls from others.
    if (std::exchange(wasPlain, isPlain) != isPlain && GraphicsDriver::isSoftware) glFlush();
}

void DrawList::Draw(RenderTarget& target, const Rect& viewport, const Mat4& viewProjection,
                    const Lighting* lighting) {
    Mat4 flip(1);
    flip[1][1] = -1;
    // Set before the steps below, as overlaps and sprite sizes are both measured through it.
    pass = {&target, viewport, flip * viewProjection, lighting};
    Sort(items.begin(), items.end());
    GatherStyles();
    WriteBuffers();
    UseTarget();
    for (size_t i = 0; i < items.size();) {
        // A copy, so that its count can grow without changing the list.
        Item item = items[i++];   // and those that share its call
        // A backdrop without blur would only repeat what is there already.
        if (item.style.material->ReadsBackdrop() && BlurOf(item.style) <= 0) continue;
        const auto joins = [&](const Item& next) {
            return !item.mesh && !next.mesh && item.halvings == next.halvings &&
                   CanShareCall(item.style, next.style);
        };
        // Works because WriteBuffers laid the indices side by side in this order: counts of 6 and
        // 12 make one call of 18.
        for (; i < items.size() && joins(items[i]); ++i) item.indexCount += items[i].indexCount;
        SetStyle(item);
        ++drawCalls;
        if (item.mesh) {
            const bool isOfAtlas = item.style.texture->HasSizesTogether();
            item.mesh->FitTo(isOfAtlas ? item.style.texture : nullptr, isOfAtlas ? PixelsPerUnit(item) : 0);
            item.mesh->Draw();
            continue;
        }
        glBindVertexArray(array);
        // The offset is in bytes, four for each index.
        glDrawElements(GL_TRIANGLES, GLsizei(item.indexCount), GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>(size_t(item.firstIndex) * 4));
    }
    // Unbound, so that later buffer bindings cannot change a vertex array, and blending is on
    // again for whatever draws next.
    glBindVertexArray(0);
    glEnable(GL_BLEND);
}
