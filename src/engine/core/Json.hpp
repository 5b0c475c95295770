#pragma once
#include "engine/core/Ptr.hpp"
#include "engine/core/Type.hpp"

// Records to and from JSON objects whose keys are the names of the fields, those of the base first.
//
// Keys that are absent or null leave the value of the constructor, unknown keys are passed over, and so are
// values of the wrong kind. Enumerations are written as numbers; where people write the file, names do as well.
struct Json {
    // False when the text is no JSON object. The record is half filled then, and `problem` says what and where.
    static bool Read(std::string_view text, void* record, const TypeInfo& type,
                     std::string* problem = nullptr);
    template <class T> static bool Read(std::string_view text, T& record, std::string* problem = nullptr) {
        return Read(text, &record, TypeOf<T>(), problem);
    }
    template <class T> static Ptr<T> Make(std::string_view text, std::string* problem = nullptr) {
        auto record = Ptr<T>::Make();
        return Read(text, *record, problem) ? record : nullptr;
    }

    enum class eLayout { Compact, Indented };
    static std::string Write(const void* record, const TypeInfo& type, eLayout layout = eLayout::Compact);
    template <class T> static std::string Write(const T& record, eLayout layout = eLayout::Compact) {
        return Write(&record, TypeOf<T>(), layout);
    }

    // What reading would pass over: unknown keys and wrong values, each with its place ("cards[3].rarity: ...").
    static std::vector<std::string> Check(std::string_view text, const TypeInfo& type);
};
