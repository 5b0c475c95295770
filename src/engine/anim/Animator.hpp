#pragma once
#include "engine/core/Curve.hpp"
#include "engine/scene/Component.hpp"

// Moves one field of a component, or switches an object on and off when no component is named.
struct ClipTrack {
    std::string path;        // of the object, from that of the animator; empty = that one
    std::string component;   // class
    std::string field;       // a rotation takes degrees
    Curve value;             // a number; of a vector or colour all parts, of a rotation the one about z
    Curve x, y, z, w;        // single parts; of a colour red, green, blue, alpha
};

struct AnimatorClip {
    std::string name;
    float length = 1;   // seconds
    std::vector<ClipTrack> tracks;
};

struct AnimatorState {
    std::string name, clip;
    bool loop = false;
    std::string next;   // goes there at the end of the clip, or, when `when` is set, as soon as that is true
    std::string when;
};

enum class eAnimatorParameter { Float, Int, Bool };

struct AnimatorParameter {
    std::string name;
    eAnimatorParameter type = eAnimatorParameter::Float;
    float value = 0;

    int NameHash() const;
};

// Plays clips on the object and what lies below it. When it is switched on, it begins with its first state.
class Animator : public Component {
public:
    std::vector<AnimatorClip> clips;
    std::vector<AnimatorState> states;
    float speed = 1;   // 0 stands still and still shows the pose

    // At once, from that share of the clip; an empty name is the first state.
    void Play(std::string_view state = {}, float from = 0);

    const std::string& StateName() const;            // empty before anything was played
    double NormalizedTime() const;                   // loops that are over, and the share of the present one
    float Length() const;                            // of the present state, seconds at speed 1
    float ClipLength(std::string_view clip) const;   // 0 when there is none of that name

    // What transitions ask for; anything but 0 is true.
    void Set(std::string_view parameter, float value, eAnimatorParameter type = eAnimatorParameter::Float);
    float Get(std::string_view parameter) const;
    // In the order in which they were first set.
    const std::vector<AnimatorParameter>& Parameters() const { return parameters; }
    static int StringToHash(std::string_view name);   // of states and parameters; 0 for an empty name

    void OnEnabled() override;
    void OnDisabled() override;
    static void UpdateAll();   // called by the frame loop

private:
    // A track of the present clip with what it moves.
    struct Target {
        const ClipTrack* track;
        Ref<Object> owner;
        void* value;
        const TypeInfo* type;
    };
    void Advance(float dt);
    void Bind();
    void Show();

    const AnimatorState* state = nullptr;
    const AnimatorClip* clip = nullptr;
    double time = 0;
    std::vector<Target> targets;
    std::vector<AnimatorParameter> parameters;
};
