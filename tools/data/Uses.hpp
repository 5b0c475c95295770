#pragma once
#include "Problems.hpp"

class Definitions;
class Texts;

// Every text, picture, sound, tune, skeleton and effect that the definitions name has to exist.
void CheckUses(const Definitions& definitions, const Texts& texts, const std::string& resources,
               const std::string& effects, Problems& problems);

// Texts, pictures, files, effects and sounds that the code and the templates ask for and the content lacks: told, not
// refused, so that a screen can be written before its words.
Problems FindMissingNames(const std::string& project, const Texts& texts);
