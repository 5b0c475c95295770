#pragma once
#include "engine/core/Type.hpp"

// Values of every type as people write them in templates, settings and scripts:
//
//   true, 1                       bool
//   Hero                          enumeration, by name or number; several flags are joined with ","
//   140 20 0                      vector, rectangle or any record: its fields in order; what is left out stays
//   1.5                           for a vector: that on every axis
//   0 0 90                        rotation in degrees; one number turns in the picture's plane
//   #FFCC00, #FFCC0080, 1 .8 0 1  colour
//   0 0, 0.6 1.1, 1 1             curve through points; or each with its slope, or those before and after it
//   0 #FF0000, 1 #FF000000        gradient
//   #FFFFFF | #FF0000             colour range between two colours or gradients
//   a, b, c                       list
//   UI/Kit, fx:Spark              asset
//   2026-01-31 18:30:00           date
//
// References are paths that only a template can follow: see `finder`.
using ReferenceFinder = std::function<Object*(std::string_view path, const TypeInfo& wanted)>;

// False when the text is no value of that type, which is then half written at worst.
bool ParseValue(std::string_view text, const TypeInfo& type, void* value,
                const ReferenceFinder* finder = nullptr);
template <class T> bool ParseValue(std::string_view text, T& value) {
    return ParseValue(text, TypeOf<T>(), &value);
}

// The same text again. References have none.
std::string PrintValue(const TypeInfo& type, const void* value);
template <class T> std::string PrintValue(const T& value) { return PrintValue(TypeOf<T>(), &value); }
