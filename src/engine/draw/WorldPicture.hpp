#pragma once

// Where a few cores must draw a busy world, the world is drawn smaller and stretched, and the interface stays sharp.
// The setting world=small or world=full decides in place of the number of cores.
struct WorldPicture {
    static inline bool isBusy = false;   // set by the game, for as long as a battle runs

    static float Share();   // of the screen's width and height; 1 with a graphics card
};
