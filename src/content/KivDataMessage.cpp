/*
 * Turns the findings of a content check into one report for people. The constructor goes through
 * the messages once per severity, errors first, then warnings, then infos; the counts it gets back
 * decide validity, title and status line.
 */
#include "content/KivDataMessage.hpp"
#include "core/Formatted.hpp"

KivDataMessage KivDataErrorMessage(std::string_view pattern, std::initializer_list<TextOf> texts) {
    return {eKivDataMessageSeverity::Error, pattern, texts};
}

// Counts the messages of one severity and appends them below a heading.
static int Collect(const std::vector<KivDataMessage>& messages, eKivDataMessageSeverity severity,
                   const char* heading, std::string& text) {
    int count = 0;
    for (const KivDataMessage& m : messages) {
        if (m.severity != severity) continue;
        // The heading comes with the first match, so a severity without messages leaves no trace
        // in the text.
        if (count++ == 0) text += std::string("--") + heading + "--\n";
        text += m.message + "\n";
    }
    if (count > 0) text += "\n";
    return count;
}

KivDataValidationResults::KivDataValidationResults(const std::vector<KivDataMessage>& messages) {
    std::string sections;
    errors = Collect(messages, eKivDataMessageSeverity::Error, "Errors", sections);
    warnings = Collect(messages, eKivDataMessageSeverity::Warning, "Warnings", sections);
    infos = Collect(messages, eKivDataMessageSeverity::Info, "Info", sections);
    // Warnings do not invalidate: two of them without an error give valid and the title
    // "Verification Issues".
    valid = errors == 0;
    title = errors > 0     ? "Verification Errors"
            : warnings > 0 ? "Verification Issues"
                           : "Verification Complete";
    const char* status = errors > 0     ? "Failed"
                         : warnings > 0 ? "Completed with Minor Issues"
                                        : "Completed Successfully";
    // An empty list still has its title, but no message.
    if (messages.empty()) return;
    message = Formatted("Verification {0}: Errors[{1}], Warnings[{2}], Info[{3}]\n", status, errors, warnings,
                        infos) +
              sections;
}
