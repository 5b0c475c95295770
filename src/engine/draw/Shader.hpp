#pragma once
#include "engine/core/Math.hpp"
#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

class Properties;

// A shader compiled for one set of switches.
class Program {
public:
    Program(std::string_view switches, const char* source);

    void Use() const;
    // A value that the program already has costs nothing, and neither does a property that it does not read.
    void Set(int property, const Vec4& value) const;
    void Set(int property, const Mat4& value) const;
    void SetMaterial(const Properties& values, const Properties* overrides) const;

private:
    struct Uniform {
        int property, location;
        bool isOfMaterial;   // its name begins with "_"; the engine sets the others
        Vec4 standard;       // when no material sets it
        mutable Mat4 sent;   // a vector lies in its first column
    };
    const Uniform* Find(int property) const;

    unsigned id = 0;
    std::vector<Uniform> uniforms;
};

// One of the engine's shaders. Materials name them.
class Shader {
public:
    Shader(const char* name, const char* source, const char* part) : name(name), source(source), part(part) {}
    static const Shader* Find(std::string_view name);

    const Program& With(uint32_t switches) const;   // compiled at its first use

    const char* const name;

private:
    struct Variant {
        uint32_t switches;
        std::unique_ptr<Program> program;
    };
    const char* source;
    const char* part;   // of a source that several shaders share
    mutable std::vector<Variant> variants;
};

// The bit of a word that the sources test with #ifdef.
uint32_t ShaderSwitch(std::string_view word);
