#pragma once
#include <string>
#include <vector>

struct StackFrame {
    std::string owner;   // its class or namespace, if it has one
    std::string function;
};

// The calls that led here, the caller first. The first call reads the program's symbols, which takes a moment.
std::vector<StackFrame> CallStack();
