#pragma once
#include <cstddef>

// How often this thread has called operator new.
size_t NewCalls();

// What the program got from operator new and still holds.
size_t AllocatedBytes();
