#include "app/Options.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/Settings.hpp"
#include <charconv>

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
  --check-templates    name what templates lack, and end
)";
}

static bool ParseSize(std::string_view text, int& width, int& height) {
    const size_t x = text.find('x');
    const auto number = [](std::string_view part, int& value) {
        const auto [end, error] = std::from_chars(part.data(), part.data() + part.size(), value);
        return error == std::errc() && end == part.data() + part.size() && value >= 64 && value <= 8192;
    };
    return x != text.npos && number(text.substr(0, x), width) && number(text.substr(x + 1), height);
}

// Every request carries what the account belongs to.
static bool IsSafeAddress(std::string_view url) {
    constexpr std::string_view PLAIN = "http://";
    if (!url.starts_with(PLAIN)) return url.starts_with("https://");
    url.remove_prefix(PLAIN.size());
    const std::string_view host = url.substr(0, url.find_first_of(":/"));
    return host == "127.0.0.1" || host == "localhost";
}

Options Options::Parse(std::span<char* const> arguments) {
    Options o;
    for (size_t i = 0; i < arguments.size() && o.error.empty(); ++i) {
        const std::string name = arguments[i];
        if (name == "--help" || name == "-h")
            o.help = true;
        else if (name == "--offscreen")
            o.offscreen = true;
        else if (name == "--fixed-step")
            o.fixedStep = true;
        else if (name == "--dev")
            o.dev = true;
        else if (name == "--check-templates")
            o.checkTemplates = true;
        else if (name.rfind("--", 0) != 0)
            o.error = "Unknown argument: " + name;
        else if (i + 1 == arguments.size())
            o.error = "Unknown option, or one without its value: " + name;
        else {
            const std::string value = arguments[++i];
            if (name == "--data")
                o.data = value;
            else if (name == "--server") {
                o.server = value;
                if (!IsSafeAddress(value))
                    o.error = "--server needs https, except for a server of this machine";
            } else if (name == "--shots")
                o.shots = value;
            else if (name == "--sound")
                o.sound = value;
            else if (name == "--link")
                o.link = value;
            else if (name == "--show")
                o.show = value;
            else if (name == "--script")
                o.scripts.push_back(value);
            else if (name == "--content")
                Files::SetContentFolder(value);
            else if (name == "--seed")
                o.seed = uint32_t(std::strtoul(value.c_str(), nullptr, 10));
            else if (name == "--size") {
                if (!ParseSize(value, o.width, o.height)) o.error = "--size needs something like 1280x720";
            } else if (name == "--set") {
                const size_t equals = value.find('=');
                if (equals == value.npos)
                    o.error = "--set needs NAME=VALUE";
                else
                    Settings::Set(value.substr(0, equals), value.substr(equals + 1));
            } else
                o.error = "Unknown option: " + name;
        }
    }
    if (o.scripts.size() > 2) o.error = "Two games at most can play at once";
    return o;
}
