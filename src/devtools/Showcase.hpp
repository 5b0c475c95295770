#pragma once
#include <string>

// Shows one template on its own, with the contents that it has in its file.
struct Showcase {
    static void Open(const std::string& templatePath);
};
