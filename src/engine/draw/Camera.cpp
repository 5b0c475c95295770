/*
 * Keeps the enabled cameras and turns each of them into a picture. RenderAll sorts them by depth;
 * each then refills the one shared list with panels, visible renderers and groups, draws it into
 * its target and lets the filters on its own object work over the result. When the screen draws on
 * demand, the list is filled right away for its side effects and DrawAll is handed over for later.
 * The conversions between world, viewport and screen use the same view figures as the drawing.
 */
#include "engine/draw/Camera.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/DrawList.hpp"
#include "engine/draw/Filter.hpp"
#include "engine/draw/Gl.hpp"
#include "engine/draw/Immediate.hpp"
#include "engine/draw/Light.hpp"
#include "engine/draw/RenderTarget.hpp"
#include "engine/draw/Renderer.hpp"
#include "engine/draw/Screen.hpp"
#include "engine/draw/WorldPicture.hpp"
#include "engine/scene/ComponentEvents.hpp"
#include "engine/scene/EffectiveList.hpp"
#include "engine/scene/SceneObject.hpp"
#include <glm/ext/matrix_clip_space.hpp>
#include <glm/ext/matrix_transform.hpp>
#include <glm/gtc/quaternion.hpp>

KV_ENUM(eClear, Color, Depth, Nothing)
KV_RECORD(Camera, Component, isOrthographic, orthographicSize, fieldOfView, nearPlane, farPlane, viewport,
          cullingMask, depth, clear, background)
KV_RECORD(CameraFilter, Component)

static std::vector<Camera*> cameras;

// The cameras draw one after the other.
static DrawList& SharedList() {
    static DrawList& list = *new DrawList;
    return list;
}

// The list holds bare pointers and owns nothing, so a camera has to leave it again in OnDisabled.
void Camera::OnEnabled() { cameras.push_back(this); }
void Camera::OnDisabled() { std::erase(cameras, this); }

Vec2 Camera::PictureSize() const {
    return target ? Vec2(target->Width(), target->Height()) : Vec2(Screen::Width(), Screen::Height());
}

float Camera::Aspect() const {
    const Vec2 size = PictureSize() * Vec2(viewport.width, viewport.height);
    // A viewport without height counts as square, which avoids a division by zero.
    return size.y > 0 ? size.x / size.y : 1;
}

Vec3 Camera::Right() const { return transform->Rotation() * Vec3(1, 0, 0); }
Vec3 Camera::Up() const { return transform->Rotation() * Vec3(0, 1, 0); }
Vec3 Camera::Forward() const { return transform->Rotation() * Vec3(0, 0, 1); }

Mat4 Camera::View() const {
    // The right factor applies first: the camera's position moves to the origin, then its rotation
    // is undone. Scale plays no part.
    return glm::mat4_cast(glm::inverse(transform->Rotation())) *
           glm::translate(Mat4(1), -transform->Position());
}

Mat4 Camera::ViewProjection() const {
    // With a size of 5 and an aspect of 2 the view spans -10 to 10 across and -5 to 5 upwards.
    const float width = orthographicSize * Aspect();
    const Mat4 projection =
        isOrthographic
            ? glm::orthoLH_NO(-width, width, -orthographicSize, orthographicSize, nearPlane, farPlane)
            : glm::perspectiveLH_NO(fieldOfView * DEG_TO_RAD, Aspect(), nearPlane, farPlane);
    return projection * View();
}

Vec3 Camera::WorldToViewport(Vec3 world) const {
    const Vec4 p = ViewProjection() * Vec4(world, 1);
    const float distance = (View() * Vec4(world, 1)).z;
    // A point in the plane of the camera has a w of 0 in perspective and is divided by 1 instead.
    // The rest maps -1 to 1 onto 0 to 1.
    return {Vec2(p) / (p.w == 0 ? 1 : p.w) * 0.5f + 0.5f, distance};
}

Vec3 Camera::ViewportToWorld(Vec3 share) const {
    // Half the height seen at that distance: 60 degrees at distance 10 give tan(30°) * 10, about
    // 5.77. An orthographic view is equally high everywhere.
    const float half = isOrthographic ? orthographicSize : std::tan(fieldOfView * DEG_TO_RAD / 2) * share.z;
    const Vec2 place = (Vec2(share) * 2.0f - 1.0f) * Vec2(half * Aspect(), half);
    return transform->Position() + transform->Rotation() * Vec3(place, share.z);
}

Vec3 Camera::WorldToScreen(Vec3 world) const {
    const Vec3 share = WorldToViewport(world);
    return {(Vec2(viewport.x, viewport.y) + Vec2(share) * Vec2(viewport.width, viewport.height)) *
                PictureSize(),
            share.z};
}

Vec3 Camera::ScreenToWorld(Vec3 pixels) const {
    // Undoes WorldToScreen: in a picture 1920 wide, with a viewport that starts at 0.5, pixel 960
    // becomes 0, the viewport's left edge.
    const Vec2 place = Vec2(pixels) / PictureSize() - Vec2(viewport.x, viewport.y);
    return ViewportToWorld({place / Vec2(viewport.width, viewport.height), pixels.z});
}

Ray Camera::ScreenRay(Vec2 pixels) const {
    // Two points under the same pixel, one unit of depth apart, give the direction. This works for
    // both projections; orthographic rays come out parallel.
    const Vec3 from = ScreenToWorld({pixels, nearPlane});
    return {from, glm::normalize(ScreenToWorld({pixels, nearPlane + 1}) - from)};
}

// Whether any of the box may be seen: it is not as a whole beyond one side of the picture.
static bool IsSeen(const Bounds& box, const Mat4& viewProjection) {
    const Mat4 rows = glm::transpose(viewProjection);
    for (int side = 0; side < 6; ++side) {
        // Row 3 plus or minus row 0, 1 or 2 is the plane of one side: side 0 stands for w + x >=
        // 0, side 1 for w - x >= 0.
        const Vec4 plane = rows[3] + (side & 1 ? -1.0f : 1.0f) * rows[side / 2];
        // How far the box extends along the plane's normal. If even its farthest corner lies
        // behind the plane, nothing of it can show.
        const float reach = glm::dot(glm::abs(Vec3(plane)), box.extents);
        if (glm::dot(Vec3(plane), box.center) + plane.w + reach < 0) return false;
    }
    return true;
}

void Camera::Collect(DrawList& list) const {
    if (drawPanels) drawPanels(list, cullingMask);
    const Mat4 viewProjection = ViewProjection();
    static std::vector<SortingGroup*> groups;
    groups.clear();
    Renderer::All().Walk("Renderer::Draw", [&](Renderer& renderer) {
        // Layer 3 is seen if bit 3 of the mask is set: 8 >> 3 & 1 is 1.
        if (!(cullingMask >> renderer.object->layer & 1)) return;
        if (!IsSeen(renderer.WorldBounds(), viewProjection)) return;
        renderer.SetSeen();
        if (SortingGroup* group = renderer.Group()) {
            group->Take(renderer, groups);
        } else {
            renderer.Draw(list, renderer.Order(*this), *this);
        }
    });
    // Groups wait until the walk is over, since their members may turn up anywhere in it.
    for (SortingGroup* group : groups) group->Draw(list, *this);
}

void Camera::ApplyFilters(RenderTarget& picture) const {
    static std::unique_ptr<RenderTarget> copy;
    for (Component* component : object->Components()) {
        if (!component->IsActiveAndEnabled() || !component->Type().IsA(TypeOf<CameraFilter>())) continue;
        auto& filter = static_cast<CameraFilter&>(*component);
        if (!filter.IsNeeded()) continue;
        if (!copy || copy->Width() != picture.Width() || copy->Height() != picture.Height()) {
            copy = std::make_unique<RenderTarget>(picture.Width(), picture.Height());
        }
        // A filter reads the copy while it writes the picture, and copying anew each time lets it
        // see what the filters before it did.
        copy->CopyFrom(picture);
        Guarded("CameraFilter::Filter", [&] { filter.Filter(*copy->texture, picture); });
    }
}

// What a picture shows is worked out even when it is not drawn: texts measure themselves, renderers are seen.
void Camera::Prepare(DrawList& list) {
    ComponentEvents::WillRender(*this);
    list.Begin();
    Collect(list);
    Immediate::HandOver(list, *this);
}

void Camera::RenderInto(RenderTarget& picture) {
    Prepare(SharedList());
    // Measured on the picture at hand, which may be smaller than the one PictureSize() tells of.
    const Vec2 size(picture.Width(), picture.Height());
    const Rect pixels{viewport.x * size.x, viewport.y * size.y, viewport.width * size.x,
                      viewport.height * size.y};
    if (clear != eClear::Nothing) picture.Clear(pixels, clear == eClear::Color ? &background : nullptr);
    const Lighting lighting = Light::Falling(cullingMask);
    SharedList().Draw(picture, pixels, ViewProjection(), &lighting);
    ApplyFilters(picture);
}

static void RenderSmaller(Camera& camera, RenderTarget& screen, float share) {
    static auto& small = *new std::unique_ptr<RenderTarget>;   // lives as long as the driver
    // The added pixel keeps a tiny share from giving a size of 0: 1920 * 0.5 makes 961.
    const int width = int(float(screen.Width()) * share) + 1,
              height = int(float(screen.Height()) * share) + 1;
    if (!small || small->Width() != width || small->Height() != height)
        small = std::make_unique<RenderTarget>(width, height);
    camera.RenderInto(*small);
    DrawFilter(screen, *small->texture, nullptr);
    glFlush();   // or what lies above would slow it down
}

void Camera::DrawAll() {
    RenderTarget& picture = Screen::Begin();
    // By index, since a camera enabled by a callback is pushed onto this vector and could move its
    // memory.
    for (size_t i = 0; i < cameras.size(); ++i) {
        Camera& camera = *cameras[i];
        // A camera that does not clear the colour builds on what was drawn before it, which a
        // separate small picture does not hold.
        const bool showsWorld = !camera.target && camera.clear == eClear::Color && !camera.isOrthographic;
        if (const float share = WorldPicture::Share(); showsWorld && share < 1)
            RenderSmaller(camera, picture, share);
        else
            camera.RenderInto(camera.target ? *camera.target : picture);
    }
    Screen::Finish();
}

void Camera::RenderAll() {
    std::sort(cameras.begin(), cameras.end(), [](const Camera* a, const Camera* b) {
        return a->depth != b->depth ? a->depth < b->depth : a->instanceId > b->instanceId;   // older first
    });
    if (!Screen::drawsOnDemand) return DrawAll();
    // DrawAll collects once more, because the shared list ends up with the last camera's things
    // only.
    for (size_t i = 0; i < cameras.size(); ++i) cameras[i]->Prepare(SharedList());
    Screen::Postpone(DrawAll);
}
