#include "Samples.hpp"
#include "content/serializer/KS_Generator.hpp"
#include "engine/core/Files.hpp"

// Writes the converters of the samples to the file that is named.
int main(int count, char** arguments) {
    if (count != 2) return 2;
    KS_Generator::Options = KS_GeneratorOptions::GenerateReadable;
    KS_Generator::GenerateTypesCode({&TypeOf<Potion>()}, {"tests/serializer/Samples.hpp"});
    KS_Generator::GenerateFromToString<Potion>();
    Files::Write(arguments[1], KS_Generator::GeneratedCode());
}
