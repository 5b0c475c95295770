#pragma once
#include <cstddef>

extern "C" size_t __sanitizer_get_current_allocated_bytes() __attribute__((weak));

// Bytes that the program holds at this moment. Only builds with sanitizers count them, others answer 0.
inline size_t AllocatedBytes() {
    return __sanitizer_get_current_allocated_bytes ? __sanitizer_get_current_allocated_bytes() : 0;
}
