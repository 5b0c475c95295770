#include "engine/draw/Gl.hpp"
#include "engine/core/Log.hpp"

static void Report(GLenum, GLenum type, GLuint, GLenum, GLsizei, const GLchar* text, const void*) {
    if (type == GL_DEBUG_TYPE_ERROR) Log::Error(std::string("Graphics driver: ") + text);
}

void Gl::Start() {
    hasContext = true;
    if (epoxy_has_gl_extension("GL_KHR_debug")) {
        glEnable(GL_DEBUG_OUTPUT_KHR);
        glDebugMessageCallbackKHR(Report, nullptr);
    }
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
}

void Gl::End() { hasContext = false; }
