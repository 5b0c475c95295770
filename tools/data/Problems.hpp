#pragma once
#include <string>
#include <vector>

// What is wrong with the content, each with its file and place: all of it is told at once.
using Problems = std::vector<std::string>;
