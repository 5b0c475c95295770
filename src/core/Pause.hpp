#pragma once

// Something of that name rests for as long as one of these lives, or a copy of it: in a flow, also when that is stopped;
// in a callback, until that is dropped.
template <class What> class Pause {
public:
    Pause() { ++count; }
    Pause(const Pause&) { ++count; }
    Pause& operator=(const Pause&) { return *this; }
    ~Pause() { --count; }

    static bool IsOn() { return count > 0; }

private:
    static inline int count = 0;
};
