/*
 * Reads the parameters out of a link, and passes text to the clipboard and addresses to the system
 * through SDL. Only addresses that pass the checks in OpenLink get that far.
 */
#include "engine/device/Services.hpp"
#include "engine/core/Log.hpp"
#include <SDL.h>

LinkActivation LinkActivation::Read(const std::string& address) {
    LinkActivation link{address, {}, {}};
    const size_t question = address.find('?');
    if (question == address.npos) return link;
    link.query = address.substr(question + 1, address.find('#', question) - question - 1);
    for (size_t from = 0; from < link.query.size();) {
        const size_t end = std::min(link.query.find('&', from), link.query.size());
        // Limited to end, so that a pair without "=" does not borrow one from the next. The query
        // a=1&b&c=x=y gives a as 1, b as empty and c as x=y; a pair without a name is skipped, and
        // of equal names the last wins.
        const size_t equals = std::min(link.query.find('=', from), end);   // the value may hold further ones
        if (equals > from)
            link.parameters[link.query.substr(from, equals - from)] =
                link.query.substr(std::min(equals + 1, end), end - std::min(equals + 1, end));
        from = end + 1;
    }
    return link;
}

void Services::Share(const std::string& text) {
    SDL_SetClipboardText(text.c_str());
    Log::Info("Copied to share: " + text);
}

bool Services::OpenLink(const std::string& address) {
    bool isKnown = false;
    for (const char* scheme : {"https://", "http://", "mailto:"}) isKnown |= address.rfind(scheme, 0) == 0;
    for (const char c : address) isKnown &= c > ' ' && c != 127;   // no blanks and no control characters
    if (!isKnown) {
        Log::Warning("Not opened, because it is no web address: " + address);
        return false;
    }
    Log::Info("Opening " + address);
    const char* display = SDL_GetCurrentVideoDriver();
    // Without a real display nothing is opened, yet the answer is still true, as it tells only
    // about the address.
    if (display && std::string_view(display) != "offscreen")
        SDL_OpenURL(address.c_str());   // one argument, no shell
    return true;
}
