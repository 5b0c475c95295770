#pragma once
#include <cstdint>
#include <string>
#include <vector>

struct StackFrame {
    std::string owner;   // its class or namespace, if it has one
    std::string function;
};

// The calls that led here, the caller first.
std::vector<uintptr_t> Calls();
// Their names. The first time reads the program's symbols, which takes a moment: 150 ms.
std::vector<StackFrame> CallStack(const std::vector<uintptr_t>& calls = Calls());
