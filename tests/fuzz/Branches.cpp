#include <cstdint>

// GCC calls this at every branch of the files that are searched. It counts where libFuzzer looks for counters.
[[gnu::section("__libfuzzer_extra_counters")]] static uint8_t branches[1 << 16];
extern "C" [[gnu::no_sanitize_coverage, gnu::no_sanitize("address", "undefined")]] void
__wrap___sanitizer_cov_trace_pc() {
    ++branches[uintptr_t(__builtin_return_address(0)) % sizeof branches];
}
