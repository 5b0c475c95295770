/*
 * Turns the program's arguments into an Options record and checks settings before they are stored.
 * Parse walks the arguments once: switches set a bool through one table, and options with a value
 * go to TakeValue, which fills a text field through another table or handles the option itself.
 * The first problem is written to `error` and ends the walk, and what Set throws ends up there
 * too. Settings and the content folder take effect during the walk, so they stay changed even if a
 * later argument is refused.
 */
#include "app/Options.hpp"
#include "core/Formatted.hpp"
#include "core/StringExtensions.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/Settings.hpp"
#include "engine/core/TypeText.hpp"
#include <algorithm>

const char* Options::Help() {
    return R"(Options:
  --offscreen          no window: works without a display
  --size WxH           of the window (1280x720)
  --data DIR           folder of the player's files
  --server URL         play on that server; without it, a local one is started
  --dev                the local server obeys developer controls, as it does for scripts
  --set NAME=VALUE     a setting, such as language=de or store=cancelled
  --link TEXT          start as if that link had been opened
  --show TEMPLATE      one screen or component with sample content
  --script FILE        let a script play; given twice, two games play on one server
  --shots DIR          folder for the script's pictures
  --sound FILE         record what is heard, as a WAV file
  --fixed-step         every frame lasts 1/60 s, as fast as the machine goes
  --seed N             of all random numbers
  --check-templates    name what templates lack, and end; run it in the project's folder
)";
}

// Serves twice: as the mark of settings that take numbers, and as the example shown when such a
// value is refused.
constexpr std::string_view NUMBERS = "0,0,0";
// The settings that somebody asks for, with their values where there are few.
constexpr std::pair<std::string_view, std::string_view> SETTINGS[] = {
    {"SAFE_CODE", ""},
    {"ads", "finished skipped failed none unsupported"},
    {"ads-game-android", ""},
    {"ads-game-ios", ""},
    {"analytics", "Ok NotInitialized AnalyticsDisabled TooManyRequests InvalidData"},
    {"appleTeamId", ""},
    {"chat-page", ""},
    {"console", ""},
    {"consoleLocalPort", ""},
    {"consolePort", ""},
    {"forum-page", ""},
    {"games", ""},
    {"games-page", ""},
    {"graphics", "card"},
    {"keyAliasPassword", ""},
    {"keystorePassword", ""},
    {"language", ""},
    {"link-pages", ""},
    {"network", "none carrier"},
    {"notification", ""},
    {"permission", "deny never"},
    {"privacy-page", ""},
    {"road", NUMBERS},
    {"settingsServer", ""},
    {"social", ""},
    {"social-pictures", ""},
    {"socialKit", "broken"},
    {"statistics", "1"},
    {"steps", "told"},
    {"store", "bought cancelled declined unavailable"},
    {"store-page", ""},
    {"support-mail", ""},
    {"system", "android ios"},
    {"terms-page", ""},
    {"world", "small full"}};

void Options::Set(const std::string& name, const std::string& value) {
    const auto known =
        std::ranges::find(SETTINGS, name, &std::pair<std::string_view, std::string_view>::first);
    // Each name is added with a space before it, which is why the message has none between "only"
    // and the list.
    if (known == std::end(SETTINGS)) {
        std::string names;
        for (const auto& setting : SETTINGS) names += Formatted(" {0}", setting.first);
        throw std::runtime_error(Formatted("There is no setting {0}, only{1}", name, names));
    }
    const std::string_view values = known->second;
    // An empty list of values accepts anything. With NUMBERS only the characters are checked:
    // "4,0,12" passes, "1.5" fails at the dot, and an empty value passes. Otherwise the value must
    // equal one whole word: for `world`, "small" passes and "sma" does not.
    const bool isKnown =
        values.empty() || (values == NUMBERS ? value.find_first_not_of("0123456789,") == value.npos
                                             : std::ranges::count(SplitAt(values, ' '), value) > 0);
    // With world=big the message reads "world cannot be big, only small full".
    if (!isKnown)
        throw std::runtime_error(Formatted("{0} cannot be {1}, only {2}{3}", name, value,
                                           values == NUMBERS ? "numbers like " : "", values));
    Settings::Set(name, value);
}

static bool ParseSize(std::string_view text, int& width, int& height) {
    // Splits at the first x: "1280x720" gives 1280 and 720. Both sides must lie between 64 and
    // 8192, limits included. The width may already be overwritten when the height is refused, so
    // the numbers count only if this returns true.
    const size_t x = text.find('x');
    const auto number = [](std::string_view part, int& value) {
        return ParseValue(part, value) && value >= 64 && value <= 8192;
    };
    return x != text.npos && number(text.substr(0, x), width) && number(text.substr(x + 1), height);
}

// Every request carries what the account belongs to.
static bool IsSafeAddress(std::string_view url) {
    constexpr std::string_view PLAIN = "http://";
    if (!url.starts_with(PLAIN)) return url.starts_with("https://");
    url.remove_prefix(PLAIN.size());
    // Cuts off port and path before the comparison: "localhost:8080/play" leaves "localhost".
    // Without either, find_first_of gives npos and the whole rest is the host.
    const std::string_view host = url.substr(0, url.find_first_of(":/"));
    return host == "127.0.0.1" || host == "localhost";
}

// Each name leads to the field it sets, so a new switch needs a field and a row here, but no new
// branch in Parse. Two names may share a field, as --help and -h do.
constexpr std::pair<std::string_view, bool Options::*> SWITCHES[] = {
    {"--help", &Options::help},
    {"-h", &Options::help},
    {"--offscreen", &Options::offscreen},
    {"--fixed-step", &Options::fixedStep},
    {"--dev", &Options::dev},
    {"--check-templates", &Options::checkTemplates}};
constexpr std::pair<std::string_view, std::string Options::*> TEXTS[] = {
    {"--data", &Options::data},   {"--server", &Options::server}, {"--shots", &Options::shots},
    {"--sound", &Options::sound}, {"--link", &Options::link},     {"--show", &Options::show}};

// Serves both tables, as nullptr turns into a null member pointer of either kind. Callers test the
// result before they use it.
template <class Member, size_t COUNT>
static Member Find(const std::pair<std::string_view, Member> (&table)[COUNT], std::string_view name) {
    for (const auto& [known, member] : table)
        if (known == name) return member;
    return nullptr;
}

static void TakeValue(Options& o, const std::string& name, const std::string& value) {
    if (const auto text = Find(TEXTS, name)) {
        // A text option given twice keeps its last value. The loop below it removes every slash
        // from the end of the server's address; after any other option there is none left to
        // remove.
        o.*text = value;
        while (o.server.ends_with('/')) o.server.pop_back();
        if (name == "--server" && !IsSafeAddress(value))
            o.error = "--server needs an address with https://, or http:// for a server of this machine";
    } else if (name == "--script") {
        // Scripts add up instead of replacing each other; Parse checks their number at the end.
        o.scripts.push_back(value);
    } else if (name == "--content") {
        Files::SetContentFolder(value);
    } else if (name == "--seed") {
        // emplace() gives the seed a value before the text is read, so after a failure the
        // optional is filled. `error` is what tells that it must not be used.
        if (!ParseValue(value, o.seed.emplace())) o.error = "--seed needs a number";
    } else if (name == "--size") {
        if (!ParseSize(value, o.width, o.height)) o.error = "--size needs something like 1280x720";
    } else if (name == "--set") {
        // Only the first = separates, so a value may contain more of them: "a=b=c" is the name "a"
        // with the value "b=c". "a=" gives an empty value.
        const size_t equals = value.find('=');
        if (equals == value.npos)
            o.error = "--set needs NAME=VALUE";
        else
            Options::Set(value.substr(0, equals), value.substr(equals + 1));
    } else {
        o.error = "Unknown option: " + name;
    }
}

// The try covers the whole body, so an exception from Set in the depth of TakeValue also comes
// back as an error text.
Options Options::Parse(std::span<char* const> arguments) try {
    Options o;
    for (size_t i = 0; i < arguments.size() && o.error.empty(); ++i) {
        const std::string name = arguments[i];
        // Switches are looked up first because they take no value, and because -h would fail the
        // test for "--" below. For all others the next argument must exist, be neither empty nor
        // begin with "--", and is then skipped by ++i. So "--data --dev" is reported as a missing
        // value instead of using "--dev" as a folder.
        if (const auto isOn = Find(SWITCHES, name))
            o.*isOn = true;
        else if (!name.starts_with("--"))
            o.error = "Unknown argument: " + name;
        else if (i + 1 == arguments.size() || !*arguments[i + 1] ||
                 std::string_view(arguments[i + 1]).starts_with("--"))
            o.error = "Unknown option, or one without its value: " + name;
        else
            TakeValue(o, name, arguments[++i]);
    }
    if (o.scripts.size() > 2) o.error = "Two games at most can play at once";
    return o;
} catch (const std::runtime_error& error) {
    // What was read so far is lost with `o`: the caller gets the defaults and the error.
    return {.error = error.what()};
}
