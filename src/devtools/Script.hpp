#pragma once
#include "engine/core/Math.hpp"
#include "engine/core/Object.hpp"
#include <deque>
#include <memory>
#include <optional>
#include <string>
#include <vector>

class SceneObject;
class WebRequest;

// Plays the game through its real input: one command a line, see COMMANDS in Script.cpp and Script::Added. A step that fails ends the
// program with status 1, its line and a picture.
class Script {
public:
    struct Line {
        int number;
        std::string text, command, rest;
        std::vector<std::string> words;   // of the rest
    };
    enum class eStep { Done, Waits };
    struct Command {
        const char* name;
        size_t leastWords;
        eStep (*run)(Script& script,
                     const Line& line);   // in every frame until it is done; may throw to fail the script
        float seconds = 0;                // its time limit; without one the line's last number can be it
        std::string_view firstWords{};    // when it takes only these
    };
    // A command in a file of its own subject: static const Script::Added CLOCK({"clock", 1, MoveClocks});
    struct Added {
        explicit Added(Command command);
    };

    Script(std::string file, std::string shotFolder);
    ~Script();

    void BeforeInput();   // called once a frame
    bool HasEnded();      // once the game has quit; says so when steps are left, or an unexpected error

    // For commands: has the server obey a developer's words. None until it has answered; throws when it refuses.
    std::optional<std::string> AskServer(const std::string& words);
    void Then(const std::vector<std::string>& rows);   // these steps come before the script's next line
    void ThenRestOf(const Line& line);                 // what follows its first word, parted by "; "
    float StepTime() const;
    void CheckErrors();     // throws for one that was logged and that no `log` has asked for
    int phase = 0;          // within a step that takes several frames
    std::string obstacle;   // what a step that waits is waiting for, should its time run out

private:
    static const Command COMMANDS[];
    static const Command* Find(const std::string& name);
    std::optional<Line> Parse(int number, const std::string& row) const;   // none for a comment

    eStep WaitFor(const Line& line, bool seen);
    eStep Text(const Line& line);
    eStep LogLine(const Line& line);
    Ref<SceneObject> Touchable(const std::string& name);
    eStep Tap(const Line& line);
    eStep Press(const Line& line);
    eStep Drag(const Line& line);
    eStep Key(const Line& line);
    eStep Shot(const Line& line);
    eStep Measure(const Line& line);
    eStep TouchAt(float x, float y, float seconds);
    float TimeLimit(const Line& line) const;
    void SavePicture(const std::string& name) const;
    void Fail(const std::string& why);

    std::string file, shotFolder;
    std::deque<Line> lines;    // from the one that runs
    std::vector<Line> added;   // by it
    double stepSince = 0;
    double phaseSince = 0;
    Vec2 lastPlace{-1};                  // of what is to be tapped
    bool drewOnDemand = false;           // before the measurement
    std::unique_ptr<WebRequest> asked;   // of the server
    std::vector<std::string> logged;     // since the last `log`
    std::vector<std::string> errors;     // error lines that no `log` has asked for
};
