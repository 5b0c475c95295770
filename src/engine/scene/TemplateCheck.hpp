#pragma once

// Reads every packaged template, snippet and scene and binds every class to its own, without a window. Each fault
// is an error line of the log: unknown classes, attributes, assets, sprites and paths, wrong values, and children
// that a class binds but its template lacks. The result is their number.
int CheckTemplates();
