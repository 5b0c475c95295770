/*
 * Plays a script against the running game. The constructor parses the whole file into a queue;
 * BeforeInput runs the front line once a frame until it says Done, then goes on to the next in the
 * same frame. Commands that take several frames keep their place in `phase`, which is 0 when a
 * step begins. A step can put others ahead of the rest of the queue through Then. One that throws
 * or runs out of time ends the script through Fail.
 */
#include "devtools/Script.hpp"
#include "app/Options.hpp"
#include "content/KivLoc.hpp"
#include "core/Formatted.hpp"
#include "core/StringExtensions.hpp"
#include "devtools/SamplePage.hpp"
#include "devtools/SceneSearch.hpp"
#include "devtools/Statistics.hpp"
#include "engine/Engine.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/Log.hpp"
#include "engine/core/Settings.hpp"
#include "engine/core/WebRequest.hpp"
#include "engine/device/Input.hpp"
#include "engine/draw/Image.hpp"
#include "engine/draw/Screen.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/UICamera.hpp"
#include "engine/ui/UIRoot.hpp"
#include "ui/GAME.hpp"
#include "ui/KivUI.hpp"
#include "ui/OverlayElement.hpp"
#include <cstdio>
#include <malloc.h>
#include <sstream>

constexpr float TIME_LIMIT = 10;   // seconds of game time, unless a line says otherwise
constexpr float TAP_SECONDS = 0.05f;
// Stands in for a number of seconds, and TouchAt compares for exactly this value. Lengths that are
// worked out must not come to -1.
constexpr float UNTIL_RELEASE = -1;
constexpr float PRESS_EDGE = 1, PRESS_WAY = 25;   // units from the edge, and along it
constexpr float WARM_SECONDS = 1;                 // until the graphics driver has everything that it draws

// A static inside the function, since the Added objects of other files are built before main in no
// fixed order. The first of them to call creates the list.
static std::vector<Script::Command>& AddedCommands() {
    static std::vector<Script::Command> commands;
    return commands;
}

Script::Added::Added(Command command) { AddedCommands().push_back(command); }

// As when the player chooses it.
static void UseLanguage(const std::string& code) {
    const auto language = KivLoc::GetAvailableLanguage(code);
    if (!language) throw std::runtime_error("the game does not speak it");
    KivLoc::ChangeLanguage(*language);
    KivUI::LocalizationChanged(*language);
}

// Of the place that begins with that word.
static Vec2 PixelOf(const Script::Line& line, size_t word) {
    // A missing word or one that is no number throws a std::logic_error, which BeforeInput reports
    // as the step's failure.
    const Vec2 units{std::stof(line.words.at(word)), std::stof(line.words.at(word + 1))};
    const Vec2 size = UIRoot::current ? UIRoot::current->ScreenSize() : Vec2(1280, 720);
    // Units count from the middle of the screen, pixels from a corner. On an interface of 1280 by
    // 720, the place 320 -180 becomes 0.75 and 0.25 of the window's width and height.
    return (units / size + 0.5f) * Vec2(Screen::Width(), Screen::Height());
}

const Script::Command Script::COMMANDS[] = {
    {"wait", 1, [](Script& s, const Line& l) { return s.WaitFor(l, true); }},       // NAME [seconds]
    {"gone", 1, [](Script& s, const Line& l) { return s.WaitFor(l, false); }},      // NAME [seconds]
    {"text", 2, [](Script& s, const Line& l) { return s.Text(l); }},                // NAME TEXT [seconds]
    {"log", 1, [](Script& s, const Line& l) { return s.LogLine(l); }},              // TEXT [seconds]
    {"tap", 1, [](Script& s, const Line& l) { return s.Tap(l); }},                  // NAME or X Y
    {"hold", 1, [](Script& s, const Line& l) { return s.Tap(l); }},                 // NAME or X Y, then SECONDS or until `release`
    {"press", 1, [](Script& s, const Line& l) { return s.Press(l); }},              // NAME
    {"move", 2, [](Script&, const Line& l) { Input::MovePointer(PixelOf(l, 0)); return eStep::Done; }},   // X Y
    {"release", 0, [](Script&, const Line&) { Input::SetButton(0, false); return eStep::Done; }},
    {"drag", 5, [](Script& s, const Line& l) { return s.Drag(l); }},                // X Y X Y SECONDS
    {"wheel", 1, [](Script&, const Line& l) { Input::TurnWheel(std::stof(l.words[0])); return eStep::Done; }},
    {"key", 1, [](Script& s, const Line& l) { return s.Key(l); }, 0, "escape enter backspace"},
    {"type", 1, [](Script&, const Line& l) { Input::Type(l.rest); return eStep::Done; }},
    {"size", 1, [](Script&, const Line& l) {                                        // WxH
         int width = 0, height = 0;
         // A runtime_error, so that its own text gets into the failure message; BeforeInput
         // replaces the text of a logic_error.
         if (std::sscanf(l.rest.c_str(), "%dx%d", &width, &height) != 2) throw std::runtime_error("not like 640x360");
         Engine::MainWindow()->Resize(width, height);
         return eStep::Done;
     }},
    {"language", 1, [](Script&, const Line& l) { UseLanguage(l.rest); return eStep::Done; }},   // ja, pt_BR
    {"set", 2, [](Script&, const Line& l) { Options::Set(l.words[0], l.words[1]); return eStep::Done; }},   // NAME VALUE, as --set
    {"focus", 1, [](Script&, const Line& l) { Engine::MainWindow()->SetFocus(l.rest == "on"); return eStep::Done; }, 0, "on off"},
    {"lowmemory", 0, [](Script&, const Line&) { Engine::MainWindow()->lowMemory = true; return eStep::Done; }},
    {"overlay", 1, [](Script&, const Line& l) { GAME::ShowOverlayBits(OverlayElementType(std::stoi(l.rest))); return eStep::Done; }},   // MASK
    {"samplepage", 0, [](Script&, const Line&) { InstallSamplePage(); return eStep::Done; }},
    {"server", 1, [](Script& s, const Line& l) { return s.AskServer(l.rest) ? eStep::Done : eStep::Waits; }, TIME_LIMIT},
    {"sleep", 1, [](Script& s, const Line& l) { return s.StepTime() < std::stof(l.rest) ? eStep::Waits : eStep::Done; }},
    {"shot", 1, [](Script& s, const Line& l) { return s.Shot(l); }},                // FILE
    {"measure", 2, [](Script& s, const Line& l) { return s.Measure(l); }},          // SECONDS WHAT: prints what frames cost
    {"if", 2, [](Script& s, const Line& l) {                                        // NAME STEP: when that is seen now
         if (SceneSearch::FindVisible(l.words[0])) s.ThenRestOf(l);
         return eStep::Done;
     }},
    {"times", 2, [](Script& s, const Line& l) {                                     // COUNT STEP; STEP
         // Each round parses the steps again and queues them behind those of the round before.
         // With a count of 0 nothing is added and the script goes on.
         for (int i = 0; i < std::stoi(l.words[0]); ++i) s.ThenRestOf(l);
         return eStep::Done;
     }},
    {"quit", 0, [](Script&, const Line&) { Engine::Quit(); return eStep::Done; }},
};

const Script::Command* Script::Find(const std::string& name) {
    // The built-in commands come first, so an added one of the same name is not found.
    for (const std::span<const Command> commands : {std::span<const Command>(COMMANDS), {AddedCommands()}})
        for (const Command& command : commands)
            if (command.name == name) return &command;
    return nullptr;
}

// "; " parts the steps of a row. A comment takes all that follows, and so do `times` and `request`.
static std::vector<std::string> StepsOf(std::string_view row) {
    std::vector<std::string> steps;
    for (;;) {
        // In a row that is empty or all blanks the search gives npos, and the minimum keeps
        // remove_prefix within the row. The step is then empty, and Parse drops it.
        row.remove_prefix(std::min(row.find_first_not_of(' '), row.size()));
        const size_t end = row.find("; ");
        const bool takesAll =
            row.starts_with('#') || row.starts_with("times ") || row.starts_with("request ");
        // "wait A; times 2 tap B; sleep 1" gives two steps, "wait A" and "times 2 tap B; sleep 1".
        // The second is split when `times` runs, so the sleep is repeated too.
        steps.emplace_back(row.substr(0, takesAll ? row.npos : end));
        if (takesAll || end == row.npos) return steps;
        row.remove_prefix(end + 2);
    }
}

Script::~Script() = default;

Script::Script(std::string file, std::string shotFolder)
    : file(std::move(file)), shotFolder(std::move(shotFolder)) {
    // The whole file is parsed before any step runs, so a mistyped command in the last line throws
    // from here and not halfway through the game.
    std::istringstream text(Files::ReadText(this->file));
    int number = 0;
    for (std::string row; std::getline(text, row);) {
        ++number;
        for (const std::string& step : StepsOf(row))
            if (auto line = Parse(number, step)) lines.push_back(std::move(*line));
    }
    Log::AddMainThreadHook([this](eLogLevel level, const std::string& logLine, const std::string&) {
        logged.push_back(logLine);
        if (level >= eLogLevel::Error) errors.push_back(logLine);
    });
}

std::optional<Script::Line> Script::Parse(int number, const std::string& row) const {
    std::istringstream words(row);
    Line line{number, row, {}, {}, {}};
    // A blank row has no command to read, so it is skipped like a comment.
    if (!(words >> line.command) || line.command[0] == '#') return std::nullopt;
    // `rest` keeps the blanks between its words as they were written, which `words` loses.
    // Commands that take free text read `rest` for that reason.
    std::getline(words >> std::ws, line.rest);
    std::istringstream rest(line.rest);
    for (std::string word; rest >> word;) line.words.push_back(word);
    const Command* known = Find(line.command);
    const auto isTaken = [&](std::string_view word) {
        return known->firstWords.empty() || std::ranges::count(SplitAt(known->firstWords, ' '), word) > 0;
    };
    // The test for null has to come first, as isTaken and leastWords both read through `known`.
    if (!known || line.words.size() < known->leastWords || (!line.words.empty() && !isTaken(line.words[0])))
        throw std::runtime_error(file + ":" + std::to_string(number) + ": not a command: " + row);
    return line;
}

void Script::Then(const std::vector<std::string>& rows) {
    for (const std::string& row : rows) {
        // Needs a running step: the new lines take the number of the front one, so a failure in
        // them points to the row of the script they came from. They gather in `added` because the
        // caller still holds a reference to the front line, and BeforeInput moves them over.
        if (auto line = Parse(lines.front().number, row)) added.push_back(std::move(*line));
    }
}

// For "if A tap A; sleep 1" the rest begins with "A", and cutting that off leaves " tap A; sleep
// 1". StepsOf drops the leading blank.
void Script::ThenRestOf(const Line& line) { Then(StepsOf(line.rest.substr(line.words[0].size()))); }

void Script::BeforeInput() {
    while (!lines.empty()) {
        const Line& line = lines.front();
        try {
            if (Find(line.command)->run(*this, line) == eStep::Waits) {
                // Looked at after the step has run, so one that gets done in a late frame still
                // counts.
                if (StepTime() > TimeLimit(line))
                    Fail(obstacle.empty() ? "did not happen in time" : obstacle);
                return;
            }
        } catch (const std::logic_error&) {   // of a conversion: its own text would say nothing
            return Fail("a number is missing, or a word that is known");
        } catch (const std::exception& error) {
            return Fail(error.what());
        }
        // `line` dangles from here on. The added steps go in at the front, so a `times` within a
        // `times` plays its own steps before the outer one continues.
        lines.pop_front();
        lines.insert(lines.begin(), added.begin(), added.end());
        added.clear();
        obstacle.clear();
        // Reset for the next step, which may run in this same frame and relies on phase 0 and a
        // StepTime that starts anew.
        phase = 0;
        stepSince = Clock::realtime;
    }
    Engine::Quit();
}

bool Script::HasEnded() {
    shotFolder.clear();   // the window is gone
    // Steps are left, so the game ended before the script did. With the folder's name cleared,
    // SavePicture returns at once when Fail calls it.
    if (!lines.empty()) {
        Fail("the game has quit");
        return false;
    }
    try {
        CheckErrors();
        return true;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s: %s\n", file.c_str(), error.what());
        return false;
    }
}

// Those of the server's misbehaving tell of a request that got no answer, or of the list of files that a refusal does not
// hold.
void Script::CheckErrors() {
    std::erase_if(errors, [](const std::string& error) {
        return error.starts_with("Url: ") || error.starts_with("KivRes::InitializeStaticFileInfo");
    });
    if (!errors.empty()) throw std::runtime_error("an error was logged: " + errors.front());
}

float Script::StepTime() const { return float(Clock::realtime - stepSince); }

// The last word when it is a number and more than the least is given; long steps have their own length on top.
float Script::TimeLimit(const Line& line) const {
    const Command* command = Find(line.command);
    // A limit in the command's table entry wins over any number in the line.
    if (command->seconds > 0) return command->seconds;
    char* end = nullptr;
    const float last = line.words.empty() ? 0 : std::strtof(line.words.back().c_str(), &end);
    // `end` stays null when there are no words. Otherwise the whole word must have been read: "30"
    // is a number, "30s" is not.
    const bool isNumber = end && *end == 0;
    // Here the last number is the step's own length, so "sleep 5" may take 15 seconds. A `hold` on
    // a name without seconds reads 0 and gets the plain limit.
    if (line.command == "sleep" || line.command == "hold" || line.command == "drag")
        return TIME_LIMIT + std::max(last, 0.0f);
    // The seconds come first here, and the last word belongs to the description.
    if (line.command == "measure") return TIME_LIMIT + std::stof(line.words[0]);
    // Whole numbers below 10 are read as text: "text Title Page 1" waits for "Page 1" with the
    // usual limit, while "text Title Page 1 30" has 30 seconds. A final 10 gives the same limit as
    // none, so callers take it for text as well.
    const bool isPartOfText = (line.command == "text" || line.command == "log") && last < TIME_LIMIT &&
                              last == std::floor(last);   // "Page 1"
    // "wait PlayButton 30" has two words where one is the least, so 30 is its limit. The last
    // number of a `tap` can be a coordinate and is never a limit.
    return isNumber && line.words.size() > command->leastWords && line.command != "tap" && !isPartOfText
               ? last
               : TIME_LIMIT;
}

void Script::Fail(const std::string& why) {
    // Reads the front line, so the queue must not be empty here, and it is cleared only further
    // down.
    std::fprintf(stderr, "%s:%d: %s: %s\n", file.c_str(), lines.front().number, why.c_str(),
                 lines.front().text.c_str());
    // A picture that cannot be written is reported but does not keep the program from quitting
    // with status 1.
    try {
        SavePicture("failed");
    } catch (const FileError& error) {
        std::fprintf(stderr, "%s\n", error.what());
    }
    lines.clear();
    Engine::Quit(1);
}

void Script::SavePicture(const std::string& name) const {
    if (shotFolder.empty()) return;
    Files::Write(shotFolder + "/" + name + (name.ends_with(".png") ? "" : ".png"), Screen::Capture().ToPng());
}

Script::eStep Script::WaitFor(const Line& line, bool seen) {
    return bool(SceneSearch::FindVisible(line.words[0])) == seen ? eStep::Done : eStep::Waits;
}

// What a line's words say, should its last one be a number of seconds.
static std::string WithoutTimeLimit(const std::string& text) {
    const size_t last = text.rfind(' ');
    char* end = nullptr;
    // The comma has strtof set `end` before it is read. "Loaded 30" becomes "Loaded"; a text of
    // one word is left whole.
    const bool hasLimit = last != text.npos && (std::strtof(text.c_str() + last + 1, &end), *end == 0);
    return text.substr(0, hasLimit ? last : text.npos);
}

Script::eStep Script::Text(const Line& line) {
    const auto object = SceneSearch::FindVisible(line.words[0]);
    const auto label = object ? object->GetComponentInChildren<Label>() : nullptr;
    if (!label) return eStep::Waits;
    // A label's line breaks become blanks, since a row of the script cannot hold one.
    const std::string shown = Replaced(label->GetText(), "\n", " ");
    std::string wanted = line.rest.substr(line.words[0].size());
    wanted.erase(0, wanted.find_first_not_of(' '));
    const bool hasLimit = TimeLimit(line) != TIME_LIMIT;
    // A last number can be a limit or part of the text, so both readings are accepted: "text Title
    // Score 25" is done when the label shows "Score 25" or "Score".
    return shown == wanted || (hasLimit && shown == WithoutTimeLimit(wanted)) ? eStep::Done : eStep::Waits;
}

Script::eStep Script::LogLine(const Line& line) {
    const std::string wanted = TimeLimit(line) == TIME_LIMIT ? line.rest : WithoutTimeLimit(line.rest);
    const auto holdsIt = [&](const std::string& l) { return l.find(wanted) != l.npos; };
    // `logged` reaches back to the last `log` that was done, so a message that came before this
    // step began still counts.
    if (std::ranges::none_of(logged, holdsIt)) return eStep::Waits;
    // An error that was asked for is expected, and CheckErrors must no longer throw for it.
    std::erase_if(errors, holdsIt);
    logged.clear();
    return eStep::Done;
}

Script::eStep Script::TouchAt(float x, float y, float seconds) {
    // Phase 0 presses, 1 holds and 2 follows the release. A tap presses in one frame, holds for at
    // least 0.05 seconds, lets go, and is done in the frame after that. The place is used in phase
    // 0 alone.
    if (phase == 0) {
        Input::MovePointer({x, y});
        Input::SetButton(0, true);
        phase = 1;
        phaseSince = Clock::realtime;
        return eStep::Waits;
    }
    // Done with the button still down, so that the script can `move` and then `release`.
    if (phase == 1 && seconds == UNTIL_RELEASE) return eStep::Done;
    if (phase == 1 && Clock::realtime - phaseSince < double(seconds)) return eStep::Waits;
    if (phase++ == 1) {
        Input::SetButton(0, false);
        return eStep::Waits;   // until the release has been seen
    }
    return eStep::Done;
}

// Once it stands still: players miss what moves, too.
Ref<SceneObject> Script::Touchable(const std::string& name) {
    const auto object = SceneSearch::FindVisible(name);
    if (!object || !SceneSearch::IsReachedByTouch(*object)) return {};
    const Vec2 at = SceneSearch::PixelAt(*object);
    // Compares with the place of the call before and remembers the new one, so an object that
    // moves gives none until two calls agree. The place outlives the step: a second tap at the
    // same spot need not wait for this.
    return std::exchange(lastPlace, at) == at ? object : Ref<SceneObject>();
}

Script::eStep Script::Tap(const Line& line) {
    // A first word of digits, signs and dots alone is an X, and Y must follow it. Seconds are then
    // the third word, as in "hold 100 200 3", and the second in "hold Button 3".
    const bool isPoint = line.words[0].find_first_not_of("-.0123456789") == std::string::npos;
    const size_t place = isPoint ? 2 : 1;   // words
    const float seconds = line.command == "tap"        ? TAP_SECONDS
                          : line.words.size() <= place ? UNTIL_RELEASE
                                                       : std::stof(line.words[place]);
    // Once pressed, the object is not looked for again: the press may have moved or hidden it, and
    // the button must still be let go.
    if (phase > 0) return TouchAt(0, 0, seconds);
    if (isPoint) {
        const Vec2 at = PixelOf(line, 0);
        return TouchAt(at.x, at.y, seconds);
    }
    const auto object = Touchable(line.words[0]);
    if (!object) return eStep::Waits;
    const Vec2 at = SceneSearch::PixelAt(*object);
    return TouchAt(at.x, at.y, seconds);
}

// As a slow hand does: at the lower edge, for a second, and on the move.
Script::eStep Script::Press(const Line& line) {
    const auto object = Touchable(line.words[0]);
    if (!object) return eStep::Waits;
    const Vec2 at = UICamera::UnitsAt(SceneSearch::BoundsOf(*object).Min()) + PRESS_EDGE;
    // With the lower corner at 100 -50 this queues "drag 101 -49 126 -49 1", which starts after
    // this step is done.
    Then({Formatted("drag {0} {1} {2} {1} 1", at.x, at.y, at.x + PRESS_WAY)});
    return eStep::Done;
}

Script::eStep Script::Drag(const Line& line) {
    const Vec2 from = PixelOf(line, 0), to = PixelOf(line, 2);
    // The least length keeps the division below from one by zero, and a -1 from being taken for
    // UNTIL_RELEASE, which would leave the button down.
    const float seconds = std::max(std::stof(line.words[4]), 0.01f);
    // Before TouchAt, so that in the frame of the release the pointer has moved on before the
    // button goes up.
    if (phase == 1) Input::MovePointer(Lerp(from, to, float(Clock::realtime - phaseSince) / seconds));
    return TouchAt(from.x, from.y, seconds);
}

Script::eStep Script::Key(const Line& line) {
    const eKey key = line.rest == "enter"       ? eKey::Enter
                     : line.rest == "backspace" ? eKey::Backspace
                                                : eKey::Escape;
    // Down in the first frame, up in the second, so the game has a frame in which it sees the key
    // held.
    Input::SetKey(key, phase == 0);
    return phase++ == 0 ? eStep::Waits : eStep::Done;
}

std::optional<std::string> Script::AskServer(const std::string& words) {
    // Called again in every frame of the wait. The request under way is kept, and `words` counts
    // only for the call that starts it.
    if (!asked)
        asked = std::make_unique<WebRequest>(WebRequest::Post(Settings::Get("server") + "/dev",
                                                              Bytes(words.begin(), words.end()),
                                                              {"Content-Type: text/plain"}));
    if (!asked->IsDone()) return std::nullopt;
    // Taken out of the member before anything can throw, so the next call starts a new request
    // after an answer and after a refusal alike.
    const auto request = std::move(asked);
    const std::string answer(AsText(request->Body()));
    // No answer at all is no refusal: the words may have ended the server.
    if (request->IsHttpError()) throw std::runtime_error(request->Error() + ' ' + answer);
    return answer;
}

Script::eStep Script::Measure(const Line& line) {
    // "measure 0 start" has no warming up: it prints the first line below and is done in the same
    // frame. "measure 5 hub" ends after 6 seconds, of which the last 5 count.
    const float seconds = std::stof(line.words[0]), warm = seconds > 0 ? WARM_SECONDS : 0;
    if (phase == 0) {
        const auto heap = mallinfo2();
        std::printf("%s: %.0f ms after the start, the first picture after %.0f ms, %zu kB on the heap\n",
                    line.rest.c_str() + line.words[0].size() + 1, Engine::SecondsSinceStart() * 1000,
                    Engine::firstPictureSeconds * 1000, (heap.uordblks + heap.hblkhd) / 1024);
        drewOnDemand = std::exchange(Screen::drawsOnDemand, false);   // what nobody draws costs nothing
        phase = 1;
    }
    if (StepTime() < warm) return eStep::Waits;
    if (phase == 1) {
        Statistics::Describe();   // forgets what was before
        phase = 2;
    }
    if (StepTime() < warm + seconds) return eStep::Waits;
    // Put back as it was found, which need not have been on.
    Screen::drawsOnDemand = drewOnDemand;
    if (seconds > 0) std::printf("  %s\n", Statistics::Describe().c_str());
    return eStep::Done;
}

Script::eStep Script::Shot(const Line& line) {
    // Waits exactly one frame, then saves in the next.
    if (phase++ == 0) return eStep::Waits;   // what the steps before it changed is in the next picture
    SavePicture(line.rest);
    return eStep::Done;
}
