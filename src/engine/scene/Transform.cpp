/*
 * Keeps the pose of an object relative to its parent and derives its world matrix only when asked.
 * Setters go through Moved, which marks the matrices of the object and all below it as old; Matrix
 * computes them again from the top down. So an old matrix never has a current one below it, and
 * Moved can stop early. SetParent and SetSiblingIndex also raise the shared counters that tell
 * others of a changed hierarchy.
 */
#include "engine/scene/Transform.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/Scene.hpp"
#include <glm/gtc/quaternion.hpp>

KV_RECORD(Transform, Component, localPosition, localRotation, localScale)

// 0 stays 0: an axis of scale 0 has no way back.
static Vec3 DivideOrZero(Vec3 v, Vec3 by) {
    for (int i = 0; i < 3; ++i) v[i] = by[i] == 0 ? 0 : v[i] / by[i];
    return v;
}

void Transform::Moved() {
    // Rises even if the matrix is old already, but the children's versions then stay.
    ++version;
    if (matrixIsOld) return;   // then everything below is old already
    matrixIsOld = true;
    for (Transform* child : children) child->Moved();
}

// Marks nothing, so the matrix must still be old from its creation, and there must be no former
// parent.
void Transform::Enter(Transform& newParent) {
    parent = &newParent;
    parent->children.push_back(this);
}

void Transform::SetLocalPosition(Vec3 value) {
    // An equal value leaves the version as it is, here and in the two setters below.
    if (localPosition == value) return;
    localPosition = value;
    Moved();
}

void Transform::SetLocalRotation(const Quat& value) {
    if (localRotation == value) return;
    localRotation = value;
    Moved();
}

void Transform::SetLocalScale(Vec3 value) {
    if (localScale == value) return;
    localScale = value;
    Moved();
}

Vec3 Transform::LocalEuler() const { return ToEuler(localRotation); }
void Transform::SetLocalEuler(Vec3 degrees) { SetLocalRotation(FromEuler(degrees)); }

// Scales first, then turns, then moves: unturned, with scale 2 and position 5, a point at 1 comes
// to 7.
Mat4 Transform::LocalMatrix() const {
    const glm::mat3 turn = glm::mat3_cast(localRotation);
    return {Vec4(turn[0] * localScale.x, 0), Vec4(turn[1] * localScale.y, 0), Vec4(turn[2] * localScale.z, 0),
            Vec4(localPosition, 1)};
}

const Mat4& Transform::Matrix() const {
    if (!matrixIsOld) return matrix;
    // Asking the parent first makes it current before this one, which Moved relies on.
    matrix = parent ? parent->Matrix() * LocalMatrix() : LocalMatrix();
    matrixIsOld = false;
    return matrix;
}

Quat Transform::Rotation() const { return parent ? parent->Rotation() * localRotation : localRotation; }

Vec3 Transform::Scale() const {
    if (!parent) return localScale;
    // The transpose of a rotation is its inverse, so this takes the turn out of the matrix and
    // leaves the scale on the diagonal.
    const glm::mat3 unturned = glm::transpose(glm::mat3_cast(Rotation())) * glm::mat3(Matrix());
    return {unturned[0][0], unturned[1][1], unturned[2][2]};
}

void Transform::SetPosition(Vec3 value) { SetLocalPosition(parent ? parent->ToLocal(value) : value); }

void Transform::SetRotation(const Quat& value) {
    SetLocalRotation(parent ? glm::inverse(parent->Rotation()) * value : value);
}

// Undoes LocalMatrix step by step, from the outermost parent inwards: 7 becomes (7 - 5) / 2 = 1.
// An inverted matrix would not do, since a scale of 0 has none.
Vec3 Transform::ToLocal(Vec3 point) const {
    if (parent) point = parent->ToLocal(point);
    return DivideOrZero(glm::inverse(localRotation) * (point - localPosition), localScale);
}

Vec3 Transform::ToLocalDirection(Vec3 vector) const {
    if (parent) vector = parent->ToLocalDirection(vector);
    return DivideOrZero(glm::inverse(localRotation) * vector, localScale);
}

bool Transform::IsBelow(const Transform& other) const {
    for (const Transform* t = this; t; t = t->parent)
        if (t == &other) return true;
    return false;
}

void Transform::SetParent(const Ref<Transform>& value, bool keepWorldPose) {
    Transform* next = value.Get();
    // An object cannot go below itself or its own descendants; that would close a loop and the
    // walks along `parent` would never end.
    if (next == parent || (next && next->IsBelow(*this))) return;
    // The world pose and the scene must be read while the old parent is still set.
    const Vec3 position = Position(), scale = Scale();
    const Quat rotation = Rotation();
    Scene* scene = object->OwnScene();

    if (parent)
        std::erase(parent->children, this);
    else if (object->scene)
        object->scene->Remove(*object);
    parent = next;
    if (parent)
        parent->children.push_back(this);
    else
        (scene ? *scene : Scene::Active()).MoveHere(*object);

    ++hierarchyVersion;
    if (object->layer == int(eLayer::UI)) ++interfaceVersion;
    matrixIsOld = false;   // so that the children hear of it, too
    Moved();
    if (keepWorldPose) {
        SetPosition(position);
        SetRotation(rotation);
        // A world scale of 6 below a parent of scale 2 becomes 3.
        SetLocalScale(parent ? DivideOrZero(scale, parent->Scale()) : scale);
    }
    object->RefreshActive();
}

Ref<Transform> Transform::Child(int index) const {
    return index >= 0 && index < ChildCount() ? children[size_t(index)] : nullptr;
}

int Transform::SiblingIndex() const {
    if (!parent) return 0;
    return int(std::find(parent->children.begin(), parent->children.end(), this) - parent->children.begin());
}

void Transform::SetSiblingIndex(int index) {
    if (!parent || index < 0) return;
    auto& siblings = parent->children;
    std::erase(siblings, this);
    // The index counts without the object itself: A of A, B, C moved to 1 gives B, A, C. Larger
    // ones mean the end.
    siblings.insert(siblings.begin() + std::min(size_t(index), siblings.size()), this);
    if (object->layer == int(eLayer::UI)) ++interfaceVersion;
}

Ref<Transform> Transform::Find(std::string_view path) const {
    const size_t slash = path.find('/');
    const std::string_view first = path.substr(0, slash);
    for (Transform* child : children) {
        if (child->object->name != first) continue;
        // Only the first child of that name is searched further.
        return slash == path.npos ? Ref<Transform>(child) : child->Find(path.substr(slash + 1));
    }
    return {};
}
