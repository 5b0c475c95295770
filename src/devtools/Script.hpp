#pragma once
#include "engine/core/Math.hpp"
#include <functional>
#include <memory>
#include <string>
#include <vector>

// Plays the game through its real input: one command a line, see COMMANDS in Script.cpp. A step that fails ends the
// program with status 1, its line and a picture.
class Script {
public:
    // Sends a developer's command to the local server; the result tells when it was carried out.
    using ServerCommand = std::function<std::function<bool()>(const std::string& words)>;

    Script(std::string file, std::string shotFolder, ServerCommand serverCommand);

    void BeforeInput();   // called once a frame

private:
    struct Line {
        int number;
        std::string text, command, rest;
        std::vector<std::string> words;   // of the rest
    };
    enum class eStep { Done, Waits };
    struct Command;
    static const Command COMMANDS[];

    eStep WaitFor(const Line& line, bool seen);
    eStep Text(const Line& line);
    eStep LogLine(const Line& line);
    eStep Tap(const Line& line);
    eStep Drag(const Line& line);
    eStep Key(const Line& line);
    eStep Server(const Line& line);
    eStep Shot(const Line& line);
    eStep Measure(const Line& line);
    eStep TouchAt(float x, float y, float seconds);
    float StepTime() const;
    float TimeLimit(const Line& line) const;
    void SavePicture(const std::string& name) const;
    void Fail(const std::string& why);

    std::string file, shotFolder;
    ServerCommand serverCommand;
    std::vector<Line> lines;
    size_t next = 0;
    double stepSince = 0;
    int phase = 0;   // within a step that takes several frames
    double phaseSince = 0;
    Vec2 lastPlace{-1};          // of what is to be tapped
    bool drewOnDemand = false;   // before the measurement
    std::function<bool()> serverDone;
    std::vector<std::string> logged;   // since the last `log`
};
