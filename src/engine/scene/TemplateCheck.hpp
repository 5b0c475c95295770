#pragma once
#include <string>

// Reads every packaged template, snippet and scene and binds every class to its own, without a window. Each fault
// is an error line of the log: unknown classes, attributes, assets, sprites and paths, wrong values, and children
// that a class binds but its template lacks. The result is their number.
int CheckTemplates();

// A field that is named like a child but missing from its class's record line is never bound, and only the sources can
// tell. Reports those of all files in and below a folder, which may be missing.
int CheckRecordLines(const std::string& sourceFolder);
