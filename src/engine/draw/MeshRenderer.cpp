/*
 * Decides what a mesh renderer shows: a shape that was set comes first, then the mesh of a
 * MeshFilter on the same object, otherwise nothing. The filter is looked up at each call, so a
 * changed mesh shows without any notice to the renderer.
 */
#include "engine/draw/MeshRenderer.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Material.hpp"
#include "engine/draw/Mesh.hpp"
#include "engine/scene/SceneObject.hpp"

KV_ENUM(eMesh, None, Quad, Plane, Box)
KV_RECORD(MeshFilter, Component, mesh)
KV_RECORD(MeshRenderer, Renderer)

Mesh* MeshFilter::Shown() const {
    if (own) return own.get();
    switch (mesh) {
    case eMesh::Quad: return &Mesh::Quad();
    case eMesh::Plane: return &Mesh::Plane();
    case eMesh::Box: return &Mesh::Box();
    case eMesh::None: break;
    }
    return nullptr;
}

const Material& MeshRenderer::StandardMaterial() const {
    // Only meshes get this material; a shape falls back to the common one for sprites.
    static const Material& solid = *new Material("Mesh");
    return shape ? *Material::Standard() : solid;
}

static Mesh* MeshOf(const SceneObject& object) {
    const auto filter = object.GetComponent<MeshFilter>();
    return filter ? filter->Shown() : nullptr;
}

Bounds MeshRenderer::WorldBounds() const {
    // With neither shape nor mesh, default bounds are transformed to the object's place.
    Mesh* mesh = shape ? nullptr : MeshOf(*object);
    return TransformBounds(transform->Matrix(), shape  ? shape->LocalBounds()
                                                : mesh ? mesh->LocalBounds()
                                                       : Bounds());
}

void MeshRenderer::Draw(DrawList& list, const DrawOrder& order, const Camera&) {
    if (shape) return shape->Draw(list, order, *this);
    if (Mesh* mesh = MeshOf(*object)) list.AddMesh(order, Style(), *mesh, transform->Matrix());
}
