/*
 * Takes the calls on the stack as bare addresses with libbacktrace, and turns them into owner and
 * function names in a separate step. Both steps share one state, made at first use and kept.
 * Errors are ignored, so a failure shows only as missing frames.
 */
#include "engine/core/CallStack.hpp"
#include <backtrace.h>
#include <cxxabi.h>

static void IgnoreError(void*, const char*, int) {}

// From "void Owner::Function<int>[abi:cxx11](int) const".
static StackFrame FrameOf(const char* symbol) {
    const std::unique_ptr<char, void (*)(void*)> plain(abi::__cxa_demangle(symbol, nullptr, nullptr, nullptr),
                                                       free);
    std::string name;
    int depth = 0;
    for (const char* c = plain ? plain.get() : symbol; *c; ++c) {
        // Only text outside of all brackets is kept. The example becomes "void Owner::Function
        // const", and "Owner::Function" once the trailing const and the return type are cut off
        // below.
        if (*c == '<' || *c == '[' || *c == '(' || *c == '{') ++depth;
        if (depth == 0) name += *c;
        if (depth > 0 && (*c == '>' || *c == ']' || *c == ')' || *c == '}')) --depth;
    }
    while (name.ends_with(' ') || name.ends_with(" const")) name.erase(name.rfind(' '));
    // Without a space rfind gives npos, and npos + 1 is 0, so nothing is erased.
    name.erase(0, name.rfind(' ') + 1);
    const size_t colons = name.rfind("::");
    return colons == name.npos ? StackFrame{"", name}
                               : StackFrame{name.substr(0, colons), name.substr(colons + 2)};
}

static backtrace_state* Symbols() {
    static backtrace_state* const state = backtrace_create_state(nullptr, true, IgnoreError, nullptr);
    return state;
}

std::vector<uintptr_t> Calls() {
    std::vector<uintptr_t> calls;
    const auto onCall = [](void* list, uintptr_t address) {
        static_cast<std::vector<uintptr_t>*>(list)->push_back(address);
        return 0;
    };
    // The 1 skips the frame of Calls itself.
    backtrace_simple(Symbols(), 1, onCall, IgnoreError, &calls);
    return calls;
}

std::vector<StackFrame> CallStack(const std::vector<uintptr_t>& calls) {
    std::vector<StackFrame> frames;
    const auto onSymbol = [](void* list, uintptr_t, const char* symbol, uintptr_t, uintptr_t) {
        if (symbol) static_cast<std::vector<StackFrame>*>(list)->push_back(FrameOf(symbol));
    };
    for (const uintptr_t address : calls)
        backtrace_syminfo(Symbols(), address, onSymbol, IgnoreError, &frames);
    return frames;
}
