#pragma once
#include "engine/core/Type.hpp"
#include <concepts>

// A value on its way into a text. Numbers follow one culture, whatever the machine's: 1,234.5
class TextOf {
public:
    TextOf(std::string_view text) : text(text) {}
    TextOf(const std::string& text) : text(text) {}
    TextOf(const char* text) : text(text) {}
    TextOf(bool value) : text(value ? "True" : "False") {}
    TextOf(float value) : real(double(value)), kind(eKind::Float) {}
    TextOf(double value) : real(value), kind(eKind::Double) {}
    template <std::signed_integral T> TextOf(T value) : whole(value), kind(eKind::Int64) {}
    template <std::unsigned_integral T> TextOf(T value) : whole(int64_t(value)), kind(eKind::UInt64) {}
    template <class E>
    requires std::is_enum_v<E> TextOf(E value)
        : text(NameOf(value)), whole(int64_t(value)), kind(text.empty() ? eKind::Int64 : eKind::Text) {}
    template <class T>
    requires requires(const T& t) { t.ToString(); }
    TextOf(const T& value) : own(value.ToString()) {}

    // "n0" 1,234; "N2" 1,234.50; "P1" 12.5%; "D2" 07; "X2" 0F; "0.0#" one or two decimals. Halves are rounded
    // away from 0. Without a format there are as many digits as the value needs.
    void AppendTo(std::string& result, std::string_view format = {}) const;

private:
    std::string own;
    std::string_view text;
    int64_t whole = 0;
    double real = 0;
    eKind kind = eKind::Text;
};

// {0}, {1:n0}, {2,-8} ... become the texts of the arguments, {{ and }} are braces. An item without an argument stays
// as it is, and so does a whole text when there are no arguments at all.
std::string Formatted(std::string_view text, std::initializer_list<TextOf> arguments);
template <class... A> std::string Formatted(std::string_view text, const A&... arguments) {
    return Formatted(text, std::initializer_list<TextOf>{TextOf(arguments)...});
}
