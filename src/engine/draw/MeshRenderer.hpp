#pragma once
#include "engine/draw/Renderer.hpp"

class Mesh;
class MeshRenderer;

enum class eMesh { None, Quad, Plane, Box };

// The shape that a mesh renderer on the same object draws.
class MeshFilter : public Component {
public:
    eMesh mesh = eMesh::None;
    std::shared_ptr<Mesh> own;   // stands above the built-in one

    Mesh* Shown() const;
};

// What a mesh renderer may draw in place of a mesh, at its own place and with its materials: a skeleton's pose.
class DrawnShape {
public:
    virtual ~DrawnShape() = default;
    virtual Bounds LocalBounds() const = 0;
    virtual void Draw(DrawList& list, const DrawOrder& order, const MeshRenderer& renderer) = 0;
};

class MeshRenderer : public Renderer {
public:
    void SetShape(DrawnShape* value) { shape = value; }   // the shape takes itself out before it ends
    Bounds WorldBounds() const override;
    using Renderer::Style;

protected:
    void Draw(DrawList& list, const DrawOrder& order, const Camera& camera) override;
    const Material& StandardMaterial() const override;

private:
    DrawnShape* shape = nullptr;
};
