#pragma once

// One frame of the engine: input and results first, then updates, routines, animation, pictures, and last
// what was destroyed.
void RunFrame();
