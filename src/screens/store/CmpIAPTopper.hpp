#pragma once
#include "engine/scene/Component.hpp"
#include <string>

class KivLabel;
class Label;

// The snippet StoreTopper: the title of a section or an offer, and below it a sentence or a time.
class CmpIAPTopper : public Component {
public:
    void SetDescriptrionText(const std::string& text);
    void SetDescriptrionToken(const std::string& token);
    void SetTimeString(const std::string& timeLeft);

    void OnCreated() override;

private:
    Ref<Transform> descContainer_Transform, timeContainer_Transform, Hourglass_Transform;
    Ref<KivLabel> descLabel_KivLabel;
    Ref<Label> timeCaption_Label, timeVal_Label;
};
