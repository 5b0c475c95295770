#pragma once
#include "engine/core/Ptr.hpp"
#include "engine/draw/DrawList.hpp"
#include "engine/draw/Properties.hpp"
#include "engine/scene/Component.hpp"

class Camera;
class Material;
class SortingGroup;
template <class T> class EffectiveList;

// Something that cameras draw at the place of its scene object.
class Renderer : public Component {
public:
    eSortingLayer sortingLayer = eSortingLayer::Default;
    int SortingOrder() const;
    void SetSortingOrder(int value);

    // Shared with all who use them; the standard ones when there are none.
    std::vector<Ptr<Material>> materials;
    Material& OwnMaterial(size_t index = 0);   // a copy for this renderer alone, made when first asked for

    Properties overrides;   // stand above the values of its materials

    bool IsVisible() const;   // to any camera, in the last picture
    virtual Bounds WorldBounds() const = 0;

    // The order of the panel that an object of the interface belongs to.
    static inline DrawOrder (*orderOfPanel)(const Transform& transform) = nullptr;

    void OnEnabled() override;
    void OnDisabled() override;

protected:
    virtual void Draw(DrawList& list, const DrawOrder& order, const Camera& camera) = 0;
    virtual const Material& StandardMaterial() const;
    DrawStyle Style(const Texture* texture = nullptr, size_t material = 0) const;
    static EffectiveList<Renderer>& All();

private:
    friend class Camera;
    friend class SortingGroup;
    SortingGroup* Group();
    void SetSeen();
    DrawOrder Order(const Camera& camera) const;

    int sortingOrder = 0;
    std::optional<int> panelOffset;   // above the panel it lies in, until code sets an order
    std::vector<const Material*> ownMaterials;
    uint32_t seenUntil = 0;   // frame
    uint32_t groupSeen = 0;   // the version of the hierarchy that `group` is of
    Ref<SortingGroup> group;
};

// Everything below it takes one place in the picture; its parts are sorted among themselves.
class SortingGroup : public Component {
public:
    eSortingLayer sortingLayer = eSortingLayer::Default;
    int sortingOrder = 0;

    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class Camera;
    friend class Renderer;
    static SortingGroup* Above(const Transform* from);
    void Take(Renderer& renderer, std::vector<SortingGroup*>& roots);
    void Enter(std::vector<SortingGroup*>& roots);
    void Draw(DrawList& list, const Camera& camera);

    std::vector<Renderer*> renderers;   // of the picture that is being drawn
    std::vector<SortingGroup*> groups;
};
