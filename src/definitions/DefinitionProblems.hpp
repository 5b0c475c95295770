#pragma once
#include "content/KivDataMessage.hpp"
#include "content/KivDefinition.hpp"
#include "core/Formatted.hpp"
#include <set>

enum class eCardType;

// What the check of a record or file finds.
class DefinitionProblems {
public:
    template <class... A> void Unless(bool fine, std::string_view problem, const A&... arguments) {
        if (!fine) found.push_back(Formatted(problem, arguments...));
    }
    // Unless a record of that type has the id and is enabled. An id of -1 names none, where that is allowed.
    template <class T> void UnlessEnabled(int id, std::string_view field) {
        std::vector<KivDataMessage> messages;
        KivDefinition::CheckIfDefExistsAndEnabled<T>("it", id, messages, field);
        for (auto& m : messages) found.push_back(std::move(m.message));
    }
    template <class T> void UnlessNoneOrEnabled(int id, std::string_view field) {
        if (id != -1) UnlessEnabled<T>(id, field);
    }
    // The same for records that may be switched off.
    template <class T> void UnlessThere(int id, std::string_view field) {
        Unless(bool(KivDefinition::LookupDefinition<T>(id)), "{0}: there is no {1} {2}", field,
               TypeOf<T>().name, id);
    }
    template <class T> void UnlessNoneOrThere(int id, std::string_view field) {
        if (id != -1) UnlessThere<T>(id, field);
    }
    // Unless it is an enabled card of one of these types.
    void UnlessCard(int id, std::string_view field, std::initializer_list<eCardType> types);
    // What a script calls a status, prop or the like must be one.
    void UnlessScriptKnows(std::string_view number, float id);
    // Of plain records, which may be held by Ptr. The ids of definitions are checked with the definitions.
    void UnlessIdsDiffer(const auto& records, std::string_view list) {
        std::set<int> seen;
        for (const auto& record : records) {
            int id;
            if constexpr (requires { record.id; })
                id = record.id;
            else
                id = record->id;
            Unless(seen.insert(id).second, "{0} has the id {1} twice", list, id);
        }
    }
    void Add(std::vector<std::string> more) {
        for (auto& problem : more) found.push_back(std::move(problem));
    }

    std::vector<std::string> found;
};
