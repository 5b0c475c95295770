/*
 * A record whose members try out what the inspector shows and what it hides: plain fields, a list
 * of its own kind, an optional, and properties with and without a marker or a setter.
 */
#pragma once
#include "core/SerializableDictionary.hpp"
#include "devtools/inspector/KNetAttributes.hpp"
#include "engine/core/Array.hpp"

// Members of every kind, shown and not. With its record lines: for one source file of a program.
struct Specimen {
    int count = 3;
    std::string name = "Bob";
    std::vector<Ptr<Specimen>> others;
    std::optional<float> weight;
    Rect box{1, 2, 3, 4};
    char mark = 'A';
    Array<uint8_t> raw{7, 8};
    // Kept from the console: secret by its marker, old as obsolete.
    int secret = 1, old = 0;
    std::vector<SerializableDictionary<int, int>> tables;

    // Multiplied unsigned, so a large count wraps instead of overflowing.
    int Twice() const { return int(2u * count); }
    // Halving drops the remainder: after SetTwice(7) count is 3 and Twice gives 6.
    void SetTwice(int value) { count = value / 2; }
    Vec3 Place() const { return Vec3(0); }
    void Bump() { name += "!"; }
};
KV_RECORD(Specimen, void, count, name, others, weight, box, mark, raw, secret, (old, Obsolete), tables)
KV_MEMBERS(Specimen, Marked("secret", KNetIgnore()), Method("Bump", &Specimen::Bump, KNetFun()),
           Property("Twice", &Specimen::Twice, &Specimen::SetTwice, KNetFun()),
           Property("Unmarked", &Specimen::Twice, &Specimen::SetTwice),
           Property("Guarded", &Specimen::Twice, &Specimen::SetTwice, KNetFun(), eAccess::NonPublicSetter),
           Property("Place", &Specimen::Place, nullptr, KNetFun()))
