#pragma once
#include "Problems.hpp"

class Definitions;
class Texts;

// Every text, picture, sound, tune and effect that the definitions name has to exist.
void CheckUses(const Definitions& definitions, const Texts& texts, const std::string& resources,
               const std::string& effects, Problems& problems);

// Texts, pictures and files that the code and the templates ask for and the content lacks, and what the catalogues of
// sounds and effects name and nobody has made.
Problems FindMissingNames(const std::string& project, const Texts& texts);
