/*
 * Plays keyframed clips: each frame UpdateAll moves the clock of the enabled animators, and curve
 * values are written into fields of components. Play chooses a state and its clip, Bind looks up
 * once what each track moves, and Show samples the curves at the present time; Advance repeats
 * Show and follows the transition of the state. The state, the clip and the tracks are held as raw
 * pointers into the public lists, so those lists must not be changed while something plays.
 */
#include "engine/anim/Animator.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Log.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/EffectiveList.hpp"
#include "engine/scene/SceneObject.hpp"
#include <zlib.h>

KV_RECORD(ClipTrack, void, path, component, field, value, x, y, z, w)
KV_RECORD(AnimatorClip, void, name, length, tracks)
KV_RECORD(AnimatorState, void, name, clip, loop, next, when)
KV_RECORD(Animator, Component, clips, states, speed)

static EffectiveList<Animator> animators;

template <class List> static auto* Find(List& list, std::string_view name) {
    // When a name is used twice, the first one wins. The result points into the list, and is const
    // when the list is.
    const auto found = std::ranges::find(list, name, &List::value_type::name);
    return found == list.end() ? nullptr : &*found;
}

void Animator::OnEnabled() {
    animators.Add(*this);
    Play();
}

void Animator::OnDisabled() { animators.Remove(*this); }

void Animator::UpdateAll() {
    animators.Walk("Animator", [](Animator& animator) { animator.Advance(Clock::dt * animator.speed); });
}

void Animator::Play(std::string_view name, float from) {
    // With no states an empty name finds nothing, and Play returns without an error. A wrong name
    // is logged, and what played before goes on.
    const AnimatorState* wanted = name.empty() && !states.empty() ? &states[0] : Find(states, name);
    if (!wanted) {
        if (!name.empty()) Log::Error("Animator of " + object->name + " has no state " + std::string(name));
        return;
    }
    state = wanted;
    // Length reads the clip, Bind its tracks and Show the targets, so these steps keep this order.
    // Without a clip the length is 0, Bind leaves no targets and Show does nothing.
    clip = Find(clips, state->clip);
    if (!clip) Log::Error("Animator of " + object->name + " has no clip " + state->clip);
    time = from * Length();
    Bind();
    Show();
}

const std::string& Animator::StateName() const {
    static const std::string none;
    return state ? state->name : none;
}

// The time of a loop is not wrapped: 5 seconds into a clip of 2 give 2.5, two loops over and half
// of the third.
double Animator::NormalizedTime() const { return Length() > 0 ? time / Length() : 0; }
float Animator::Length() const { return clip ? clip->length : 0; }

float Animator::ClipLength(std::string_view name) const {
    const AnimatorClip* found = Find(clips, name);
    return found ? found->length : 0;
}

void Animator::Set(std::string_view parameter, float value, eAnimatorParameter type) {
    if (AnimatorParameter* known = Find(parameters, parameter))
        known->value = value;
    else
        parameters.push_back({std::string(parameter), type, value});
}

float Animator::Get(std::string_view parameter) const {
    const AnimatorParameter* found = Find(parameters, parameter);
    return found ? found->value : 0;
}

int Animator::StringToHash(std::string_view name) {
    // The CRC-32 of the bytes; as an int it can be negative.
    return int(crc32_z(0, reinterpret_cast<const Bytef*>(name.data()), name.size()));
}

int AnimatorParameter::NameHash() const { return Animator::StringToHash(name); }

void Animator::Advance(float dt) {
    if (!state) return;
    // Taken before the clock moves, so the frame that reaches the end still calls Show and later
    // ones do not. With a length of 1, a time of 0.95 and a dt of 0.1, time becomes 1.05, is cut
    // to 1 and shown; from then on the state is over.
    const bool wasOver = !state->loop && time >= Length();
    time += dt;
    if (!state->loop) time = std::min(time, double(Length()));
    if (!wasOver && dt != 0) Show();   // its end too: the next state may leave alone what this one has moved
    // Without a condition a looping state leaves too, after its first round, if it has a next. A
    // parameter that was not set reads as 0 and holds the state.
    const bool leaves = state->when.empty() ? time >= Length() : Get(state->when) != 0;
    // An empty next must not reach Play, which would take it for the first state. The new state
    // starts at 0; time left over from this frame is dropped.
    if (leaves && !state->next.empty()) Play(state->next);
}

// The class of a component may be a base of the one that is there.
static Component* FindComponent(const SceneObject& object, std::string_view name) {
    const TypeInfo* type = TypeInfo::Find(name);
    return type ? object.Find(*type) : nullptr;
}

// Runs once for each Play, so that Show needs no search by name. A track that finds nothing is
// logged here and left out; the others still play.
void Animator::Bind() {
    targets.clear();
    if (!clip) return;
    for (const ClipTrack& track : clip->tracks) {
        const Ref<Transform> place = track.path.empty() ? transform : transform->Find(track.path);
        if (place && track.component.empty()) {
            // The missing type tells Show that the owner is an object to switch, not a component.
            targets.push_back({&track, place->object.Get(), nullptr, nullptr});
            continue;
        }
        Component* component = place ? FindComponent(*place->object, track.component) : nullptr;
        const Field* field = component ? component->Type().FindField(track.field) : nullptr;
        if (field) {
            targets.push_back({&track, component, field->In(component), &field->type()});
        } else {
            Log::Error("Clip " + clip->name + " of " + object->name + " finds no " + track.path + " " +
                       track.component + "." + track.field);
        }
    }
}

// A new value; false when it is the old one.
template <class T> static bool Write(void* at, const T& value) {
    // The pointer must really lead to a T; WriteValue chooses T by the kind of the field.
    T& old = *static_cast<T*>(at);
    // An equal value counts as no change, which spares the component its OnFieldsWritten.
    if (old == value) return false;
    old = value;
    return true;
}

static bool WriteParts(const ClipTrack& track, float time, float* parts, int count) {
    const Curve* const curves[] = {&track.x, &track.y, &track.z, &track.w};
    bool changed = false;
    for (int i = 0; i < count; ++i) {
        // A part's own curve goes before the common one, and a part with neither keeps its value:
        // a colour with keys in w alone changes only its alpha.
        const Curve& curve = curves[i]->HasKeys() ? *curves[i] : track.value;
        if (curve.HasKeys()) changed |= Write(&parts[i], curve.At(time));
    }
    return changed;
}

static bool WriteValue(const ClipTrack& track, float time, const TypeInfo& type, void* at) {
    switch (type.kind) {
    case eKind::Bool: return Write(at, track.value.At(time) > 0.5f);
    case eKind::Int32: return Write(at, RoundToInt(track.value.At(time)));
    case eKind::Float: return Write(at, track.value.At(time));
    case eKind::Vec2: return WriteParts(track, time, static_cast<float*>(at), 2);
    case eKind::Vec3: return WriteParts(track, time, static_cast<float*>(at), 3);
    case eKind::Vec4:
    case eKind::Color:
    case eKind::Rect: return WriteParts(track, time, static_cast<float*>(at), 4);
    case eKind::Quat: {
        // A rotation is written as a whole, so an angle without keys becomes 0 instead of keeping
        // its old value, unlike the parts of a vector. Keys in z replace those in value.
        Vec3 degrees(0);
        if (track.value.HasKeys()) degrees.z = track.value.At(time);
        const Curve* const curves[] = {&track.x, &track.y, &track.z};
        for (int i = 0; i < 3; ++i) {
            if (curves[i]->HasKeys()) degrees[i] = curves[i]->At(time);
        }
        return Write(at, FromEuler(degrees));
    }
    default: return false;
    }
}

void Animator::Show() {
    if (!clip) return;
    // A loop of 2 seconds at time 5 shows second 1. A state that does not loop must skip fmod,
    // which would turn its end, time 2 of 2, into 0 and show the first pose again. A length of 0
    // would give NaN.
    const bool pastEnd = !state->loop || clip->length <= 0;
    const float now = pastEnd ? float(time) : float(std::fmod(time, clip->length));
    for (size_t i = 0; i < targets.size(); ++i) {
        // Index and copy, because SetActive or OnFieldsWritten could run code that calls Play, and
        // Bind then refills this list; a reference into it would dangle.
        const Target target = targets[i];
        // The value lies inside the owner, so it is not touched once the owner is gone.
        if (!target.owner) continue;
        if (!target.type) {
            static_cast<SceneObject*>(target.owner.Get())->SetActive(target.track->value.At(now) > 0.5f);
        } else if (WriteValue(*target.track, now, *target.type, target.value)) {
            static_cast<Component*>(target.owner.Get())->OnFieldsWritten();
        }
    }
}
