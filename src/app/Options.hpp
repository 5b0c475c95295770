#pragma once
#include <optional>
#include <span>
#include <string>
#include <vector>

// What the program was started with. Settings go to `Settings` at once.
struct Options {
    bool help = false, offscreen = false, fixedStep = false, checkTemplates = false, dev = false;
    int width = 1280, height = 720;
    std::string data;     // folder of the player's files
    std::string server;   // address; none: start our own
    std::string shots;    // folder for pictures
    std::string sound;    // file to record to
    std::string link;     // deep link that started the game
    std::string show;     // template to show on its own
    std::optional<uint32_t> seed;
    std::vector<std::string> scripts;
    std::string error;   // what is wrong with the arguments

    static Options Parse(std::span<char* const> arguments);   // without the program's name
    // As `--set`. Throws std::runtime_error for a name or value that nobody asks for.
    static void Set(const std::string& name, const std::string& value);
    static const char* Help();
};
