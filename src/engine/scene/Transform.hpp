#pragma once
#include "engine/scene/Component.hpp"
#include <span>

// Place of a scene object: its pose within its parent, and its children in order.
// A scale of 0 is normal: inverse operations then give 0 on that axis.
class Transform : public Component {
public:
    Vec3 LocalPosition() const { return localPosition; }
    Quat LocalRotation() const { return localRotation; }
    Vec3 LocalScale() const { return localScale; }
    Vec3 LocalEuler() const;   // each angle in [0, 360)
    void SetLocalPosition(Vec3 value);
    void SetLocalRotation(const Quat& value);
    void SetLocalScale(Vec3 value);
    void SetLocalEuler(Vec3 degrees);

    Vec3 Position() const { return Vec3(Matrix()[3]); }
    Quat Rotation() const;
    Vec3 Scale() const;   // as seen in the world; exact while no parent is turned and scaled unevenly
    void SetPosition(Vec3 value);
    void SetRotation(const Quat& value);

    const Mat4& Matrix() const;   // from here to the world
    Mat4 LocalMatrix() const;     // from here to the parent
    // Differs when the matrix has changed since the last look.
    uint32_t Version() const {
        Matrix();   // movements are only passed on to children that have been looked at since the last one
        return version;
    }
    Vec3 ToWorld(Vec3 point) const { return Vec3(Matrix() * Vec4(point, 1)); }
    Vec3 ToWorldDirection(Vec3 v) const { return Vec3(Matrix() * Vec4(v, 0)); }
    Vec3 ToLocal(Vec3 worldPoint) const;
    Vec3 ToLocalDirection(Vec3 worldVector) const;

    Ref<Transform> Parent() const { return parent; }
    void SetParent(const Ref<Transform>& value, bool keepWorldPose = true);
    // Borrowed: changes with the hierarchy.
    std::span<Transform* const> Children() const { return children; }
    int ChildCount() const { return int(children.size()); }
    Ref<Transform> Child(int index) const;   // none outside the range
    int SiblingIndex() const;
    void SetSiblingIndex(int index);                    // -1 leaves it
    Ref<Transform> Find(std::string_view path) const;   // child by name, or by names joined with "/"
    bool IsBelow(const Transform& other) const;         // also true for itself

    void OnFieldsWritten() override { Moved(); }

    // Grows when any object gets another parent or sorting group.
    static inline uint32_t hierarchyVersion = 1;
    // Grows when an object of the interface gets another parent or another place among its siblings.
    static inline uint32_t interfaceVersion = 1;

private:
    friend class ObjectCopier;
    friend class Scene;
    friend class SceneObject;
    friend class TemplateReader;
    void Moved();
    void Enter(Transform& newParent);   // for new objects: nobody hears of it

    Vec3 localPosition{0}, localScale{1};
    Quat localRotation{1, 0, 0, 0};
    Transform* parent = nullptr;
    std::vector<Transform*> children;
    mutable Mat4 matrix{1};
    mutable bool matrixIsOld = true;
    uint32_t version = 1;
};
