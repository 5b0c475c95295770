#pragma once
#include "engine/scene/Component.hpp"

// What a track of a timeline does between two moments.
struct TimelineItem {
    float start = 0, length = 1;   // seconds
    std::string animation;         // of a skeleton or animator
    bool loop = false;
    float speed = 1;
};

// Acts on one object: its skeleton or animator plays the items' animations, its sound source its clip, and any other
// object is there during its items alone.
struct TimelineTrack {
    std::string name;
    bool muted = false;
    Ref<SceneObject> target;
    std::vector<TimelineItem> items;
};

// Plays a scene that was written beforehand.
class Timeline : public Component {
public:
    std::vector<TimelineTrack> tracks;
    bool playOnEnabled = false;

    float Duration() const;   // seconds, to the end of the last item
    void Rebuild();           // back to the start; muted tracks take no part from now on
    void Play();
    bool IsPlaying() const { return playing; }

    void OnEnabled() override;
    void OnDisabled() override;
    static void UpdateAll();   // called by the frame loop

private:
    void Advance(float dt);

    bool playing = false;
    float time = 0;
};
