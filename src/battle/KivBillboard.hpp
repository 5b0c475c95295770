#pragma once
#include "engine/scene/Component.hpp"

// Leans a flat picture back towards the camera that looks down on the field. It never turns sideways.
class KivBillboard : public Component {
public:
    void OnWillRender(Camera& camera) override;
};
