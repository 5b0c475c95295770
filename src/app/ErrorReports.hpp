#pragma once
#include <string>

enum class eLogLevel;

// Tells the server of errors that players' devices have logged, and of memory that is short.
class ErrorReports {
public:
    void Tick(float dt);
    void HandleLog(eLogLevel level, const std::string& text, const std::string& stack);

private:
    void SubmitError(const std::string& text, const std::string& stack);
    void HandleLowMemory();

    float totalRunningTime = 0;                             // seconds, as the next two
    float submitErrorTimer = 0, submitLowMemoryTimer = 0;   // until the next one is reported
    bool reportingError = false;
};
