/*
 * Turns shared GLSL sources into programs, one for each set of switches that is asked for.
 * ShaderSwitch gives a word its bit; Shader::With turns a combination of bits into #define lines
 * and keeps the linked Program for the next time. A Program lists its vector and matrix uniforms
 * and remembers what it last sent to them. Use has to come before Set, because the values go to
 * the program that is current.
 */
#include "engine/draw/Shader.hpp"
#include "engine/core/Log.hpp"
#include "engine/draw/Gl.hpp"
#include "engine/draw/Properties.hpp"

constexpr char SPRITE[] =
#include "engine/draw/shaders/Sprite.glsl"
    ;
constexpr char FILTER[] =
#include "engine/draw/shaders/Filter.glsl"
    ;

static const Shader SHADERS[] = {
    {"Sprite", SPRITE, ""},
    {"Mesh", SPRITE, "DEPTH"},
    {"Backdrop", SPRITE, "BACKDROP"},
    {"Copy", FILTER, ""},
    {"Blur", FILTER, "BLUR"},
    {"Glow", FILTER, "GLOW"},
    {"Unlit/CinematicPostProcess", FILTER, "CINEMATIC"},
};

static std::vector<std::string> switchWords;

// A word's place in the list is its bit: the first gets 1, the third gets 4. Words are never
// removed, so a bit keeps its meaning for the variants already compiled.
uint32_t ShaderSwitch(std::string_view word) {
    const auto found = std::find(switchWords.begin(), switchWords.end(), word);
    const auto bit = found - switchWords.begin();
    if (found == switchWords.end()) switchWords.emplace_back(word);
    return 1u << bit;
}

const Shader* Shader::Find(std::string_view name) {
    for (const Shader& shader : SHADERS) {
        if (name == shader.name) return &shader;
    }
    return nullptr;
}

const Program& Shader::With(uint32_t switches) const {
    for (const Variant& variant : variants) {
        if (variant.switches == switches) return *variant.program;
    }
    std::string words = *part ? std::string("#define ") + part + "\n" : "";
    for (size_t i = 0; i < switchWords.size(); ++i) {
        if (switches >> i & 1) words += "#define " + switchWords[i] + "\n";
    }
    // The programs lie behind pointers, so references handed out earlier stay good when this list
    // grows.
    variants.push_back({switches, std::make_unique<Program>(words, source)});
    return *variants.back().program;
}

static unsigned Compile(GLenum stage, std::string_view switches, const char* source) {
    // #version has to stand first in the text, so the switches follow it. One source holds both
    // stages and tells them apart by VERTEX and FRAGMENT.
    const std::string text = "#version 300 es\nprecision highp float;\n" + std::string(switches) +
                             (stage == GL_VERTEX_SHADER ? "#define VERTEX\n" : "#define FRAGMENT\n") + source;
    const char* lines = text.c_str();
    const unsigned shader = glCreateShader(stage);
    glShaderSource(shader, 1, &lines, nullptr);
    glCompileShader(shader);
    int worked = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &worked);
    if (!worked) {
        char message[2000] = "";
        glGetShaderInfoLog(shader, sizeof message, nullptr, message);
        Log::Error("A shader does not compile: " + std::string(switches) + message);
    }
    return shader;
}

// Colours that multiply are white unless a material sets them.
static Vec4 StandardValue(std::string_view name) {
    return Vec4(name == "_TintColor" || name == "_Color" ? 1 : 0);
}

Program::Program(std::string_view switches, const char* source) : id(glCreateProgram()) {
    for (GLenum stage : {GL_VERTEX_SHADER, GL_FRAGMENT_SHADER}) {
        const unsigned shader = Compile(stage, switches, source);
        glAttachShader(id, shader);
        // An attached shader is only marked here; GL frees it together with the program.
        glDeleteShader(shader);
    }
    glLinkProgram(id);
    int count = 0;
    glGetProgramiv(id, GL_ACTIVE_UNIFORMS, &count);
    for (int i = 0; i < count; ++i) {
        char name[64];
        int size;
        GLenum type;
        glGetActiveUniform(id, GLuint(i), sizeof name, nullptr, &size, &type, name);
        // Samplers are passed over too, so Set does nothing for them.
        if (type != GL_FLOAT_VEC4 && type != GL_FLOAT_MAT4) continue;
        // What no frame sends makes the first one go out.
        uniforms.push_back({PropertyId(name), glGetUniformLocation(id, name), name[0] == '_',
                            StandardValue(name), Mat4(NAN)});
    }
}

void Program::Use() const { glUseProgram(id); }

const Program::Uniform* Program::Find(int property) const {
    for (const Uniform& uniform : uniforms) {
        if (uniform.property == property) return &uniform;
    }
    return nullptr;
}

void Program::Set(int property, const Vec4& value) const {
    const Uniform* uniform = Find(property);
    if (!uniform || uniform->sent[0] == value) return;
    uniform->sent[0] = value;
    glUniform4fv(uniform->location, 1, &value.x);
}

void Program::Set(int property, const Mat4& value) const {
    const Uniform* uniform = Find(property);
    if (!uniform || uniform->sent == value) return;
    uniform->sent = value;
    glUniformMatrix4fv(uniform->location, 1, GL_FALSE, &value[0].x);
}

// Takes the value from the overrides, then from the material, then the standard one. The standard
// one is sent too, because a uniform keeps what the previous material left in it.
void Program::SetMaterial(const Properties& values, const Properties* overrides) const {
    for (const Uniform& uniform : uniforms) {
        if (!uniform.isOfMaterial) continue;
        const Vec4* value = overrides ? overrides->Find(uniform.property) : nullptr;
        if (!value) value = values.Find(uniform.property);
        Set(uniform.property, value ? *value : uniform.standard);
    }
}
