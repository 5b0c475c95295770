/*
 * Sets up the state that the other drawing code takes for granted once the window has a context:
 * whether the processor does the drawing, where driver errors go, how pixel rows are packed and
 * how colours blend.
 */
#include "engine/draw/Gl.hpp"
#include "engine/core/Log.hpp"
#include "engine/core/Settings.hpp"
#include "engine/draw/GraphicsDriver.hpp"
#include <algorithm>
#include <array>

static void Report(GLenum, GLenum type, GLuint, GLenum, GLsizei, const GLchar* text, const void*) {
    if (type == GL_DEBUG_TYPE_ERROR) Log::Error(std::string("Graphics driver: ") + text);
}

// No driver says so but by its name.
static bool IsSoftwareDriver() {
    const std::string_view name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    return std::ranges::any_of(std::array{"llvmpipe", "softpipe", "SwiftShader", "Software", "Basic Render"},
                               [&](const char* word) { return name.find(word) != name.npos; });
}

void Gl::Start() {
    hasContext = true;
    GraphicsDriver::isSoftware = IsSoftwareDriver() && Settings::Get("graphics") != "card";
    if (epoxy_has_gl_extension("GL_KHR_debug")) {
        glEnable(GL_DEBUG_OUTPUT_KHR);
        glDebugMessageCallbackKHR(Report, nullptr);
    }
    // By default GL expects rows to start at multiples of four bytes, which tightly packed rows
    // of, say, three one-byte pixels don't.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glEnable(GL_BLEND);
    // This suits colours that already have their alpha multiplied in.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
}

void Gl::End() { hasContext = false; }
