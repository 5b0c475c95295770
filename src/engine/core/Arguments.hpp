#pragma once
#include "engine/core/TypeText.hpp"
#include <span>

// The arguments of a program, one option after the other. Where they are wrong, and after --help, it ends.
class Arguments {
public:
    Arguments(int count, char** words, const char* usage)
        : left(words + 1, size_t(count - 1)), usage(usage) {}

    bool Next();   // to the next option; false behind the last
    bool Is(std::string_view name) const { return option == name; }

    // What stands behind the option: a text, a number, or the name of an enumeration's value.
    template <class T> void Take(T& value) {
        const std::string text = TakeText();
        bool isRead = true;
        if constexpr (std::is_enum_v<T>) {
            const auto known = ValueOf<T>(text);
            if ((isRead = bool(known))) value = *known;
        } else if constexpr (std::is_same_v<T, std::string>) {
            value = text;
        } else {
            isRead = ParseValue(text, value);
        }
        if (!isRead) Fail(option + " cannot be " + text);
    }
    [[noreturn]] void Fail(const std::string& why) const;
    [[noreturn]] void FailAsUnknown() const { Fail("There is no option " + option); }

private:
    std::string TakeText();

    std::span<char*> left;
    const char* usage;
    std::string option;
};
