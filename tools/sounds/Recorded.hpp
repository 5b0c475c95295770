#pragma once
#include "../common/RecipeLine.hpp"
#include "Sound.hpp"

struct Note;

// An instrument that somebody played, note by note: "recorded program=20:48" of a sound font.
class Recorded {
public:
    explicit Recorded(const RecipeLine& line);
    void Play(const Note& note, Sound& into, size_t at, float gain) const;

private:
    int bank = 0, program = 0;
    int key;   // of a drum among those of its program; 0: the note's pitch
};
