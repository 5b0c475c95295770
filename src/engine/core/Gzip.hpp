#pragma once
#include "engine/core/Bytes.hpp"

struct Gzip {
    static constexpr size_t MAX_UNPACKED = 256 << 20;

    static Bytes Pack(ByteView plain);   // equal bytes give equal results
    // Throws ArchiveError when the bytes are damaged, end too early, or hold more than the limit.
    static Bytes Unpack(ByteView packed, size_t limit = MAX_UNPACKED);
};
