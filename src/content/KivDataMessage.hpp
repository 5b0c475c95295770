#pragma once
#include "core/Formatted.hpp"
#include <string>
#include <vector>

enum class eKivDataMessageSeverity { Info = 0, Warning = 1, Error = 2 };

// What a check of content found.
struct KivDataMessage {
    eKivDataMessageSeverity severity;
    std::string message;

    KivDataMessage(eKivDataMessageSeverity severity, std::string message)
        : severity(severity), message(std::move(message)) {}
    // The texts take the places {0}, {1} ... of the pattern.
    KivDataMessage(eKivDataMessageSeverity severity, std::string_view pattern,
                   std::initializer_list<TextOf> texts)
        : severity(severity), message(Formatted(pattern, texts)) {}
};

KivDataMessage KivDataErrorMessage(std::string_view pattern, std::initializer_list<TextOf> texts = {});

// All findings of a check in one text for people.
struct KivDataValidationResults {
    explicit KivDataValidationResults(const std::vector<KivDataMessage>& messages);

    bool valid = true;   // no errors
    int infos = 0, warnings = 0, errors = 0;
    std::string title, message;   // no message when there is nothing to say
};
