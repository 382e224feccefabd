/*
 * Passes settings to the graphics driver and remembers them, so that calls that would change
 * nothing are left out. `Begin` sets the memory to the state of a fresh context. After that, it
 * stays true only while bindings are made here and deleted objects are forgotten, because a
 * skipped call relies on it. The counts of the current frame grow until `EndFrame` stores them as
 * those of the last frame.
 */
#include "Platform/Graphics/Gl.h"
#include "Platform/Base/Console.h"
#include "Platform/Base/Text.h"

namespace qd {
namespace {

struct Bound {
    GLuint Textures[GlState::UNITS] = {};
    int Unit = 0;
    GLuint Framebuffer = 0, Mesh = 0, Program = 0;
    bool IsStateKnown = false;
    RenderState State;
    bool IsMirrored = true;  // OpenGL begins with this setting, `GL_CCW`
};

Bound sBound;
DrawCounts sCounts, sLastCounts;

GLenum BlendFactor(uint8_t code) {
    // Codes without a case of their own, 1 among them, mean GL_ONE.
    switch (code) {
        case 0: return GL_ZERO;
        case 2: return GL_DST_COLOR;
        case 3: return GL_SRC_COLOR;
        case 4: return GL_ONE_MINUS_DST_COLOR;
        case 5: return GL_SRC_ALPHA;
        case 6: return GL_ONE_MINUS_SRC_COLOR;
        case 7: return GL_DST_ALPHA;
        case 8: return GL_ONE_MINUS_DST_ALPHA;
        case 9: return GL_SRC_ALPHA_SATURATE;
        case 10: return GL_ONE_MINUS_SRC_ALPHA;
        default: return GL_ONE;
    }
}

void Switch(GLenum what, bool isOn) { isOn ? glEnable(what) : glDisable(what); }

}  // namespace

DrawCounts& GlState::Counts() { return sCounts; }

void GlState::EndFrame() { sLastCounts = std::exchange(sCounts, {}); }

DrawCounts Graphics::LastFrame() { return sLastCounts; }

static GraphicsDevice sDevice;
static GLint sLargestViewport[2];

const GraphicsDevice& Graphics::Device() { return sDevice; }

void GlState::Begin() {
    sBound = {};
    sCounts = {};
    auto text = [](GLenum name) { return reinterpret_cast<const char*>(glGetString(name)); };
    GLint major = 0, minor = 0;
    glGetIntegerv(GL_MAJOR_VERSION, &major);
    glGetIntegerv(GL_MINOR_VERSION, &minor);
    glGetIntegerv(GL_MAX_VIEWPORT_DIMS, sLargestViewport);
    sDevice = {text(GL_RENDERER), text(GL_VENDOR), text(GL_VERSION), major * 100 + minor * 10};
}

int GlState::LargestViewport() { return std::min(sLargestViewport[0], sLargestViewport[1]); }

bool GlState::BindTexture(int unit, GLenum target, GLuint texture) {
    // The unit is switched even if the texture is bound already, because texture calls that
    // follow, such as `glTexStorage2D`, act on the active unit.
    if (sBound.Unit != unit) glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(sBound.Unit = unit));
    if (sBound.Textures[unit] == texture) return false;
    glBindTexture(target, sBound.Textures[unit] = texture);
    return true;
}

void GlState::ForgetTexture(GLuint texture) {
    // The driver unbinds a deleted texture, so 0 is the true state. If 7 stayed here and a new
    // texture got the number 7, `BindTexture` would skip binding it.
    for (GLuint& bound : sBound.Textures)
        if (bound == texture) bound = 0;
}

void GlState::ForgetFramebuffer(GLuint framebuffer) {
    if (sBound.Framebuffer == framebuffer) sBound.Framebuffer = 0;
}

void GlState::ForgetMesh(GLuint vertexArray) {
    if (sBound.Mesh == vertexArray) sBound.Mesh = 0;
}

void GlState::BindForDrawing(GLuint framebuffer) {
    if (sBound.Framebuffer != framebuffer) glBindFramebuffer(GL_DRAW_FRAMEBUFFER, sBound.Framebuffer = framebuffer);
}

void GlState::BindMesh(GLuint vertexArray) {
    if (sBound.Mesh != vertexArray) glBindVertexArray(sBound.Mesh = vertexArray);
}

void GlState::Use(GLuint program) {
    if (sBound.Program == program) return;
    glUseProgram(sBound.Program = program);
    ++sCounts.ShaderChanges;
}

void GlState::Set(const RenderState& state) {
    if (sBound.IsStateKnown && state == sBound.State) return;
    sBound.IsStateKnown = true;
    sBound.State = state;
    // Adding the source times one and the target times zero is the same as not blending.
    const bool isBlended = state.BlendOperation != 0 || state.BlendSource != 1 || state.BlendTarget != 0;
    Switch(GL_BLEND, isBlended);
    if (isBlended) {
        glBlendEquation(state.BlendOperation == 4 ? GL_MAX : GL_FUNC_ADD);
        // The target may be drawn over other pictures later, so it becomes opaque where something is drawn. Only added
        // light leaves the target's opacity as it is.
        glBlendFuncSeparate(BlendFactor(state.BlendSource), BlendFactor(state.BlendTarget),
            state.IsLight() ? GL_ZERO : GL_ONE, BlendFactor(state.BlendTarget));
    }
    // OpenGL writes no depth while the test is off, so a state that writes depth needs it on even
    // if each pixel passes.
    Switch(GL_DEPTH_TEST, state.DepthTest != 8 || state.WritesDepth);
    // The constants from GL_NEVER to GL_ALWAYS are consecutive: 4 becomes GL_NEVER + 3, which is
    // GL_LEQUAL, and 8 becomes GL_ALWAYS.
    glDepthFunc(GL_NEVER + std::clamp<GLenum>(state.DepthTest, 1, 8) - 1);
    glDepthMask(state.WritesDepth);
    Switch(GL_CULL_FACE, state.Cull != 0);
    glCullFace(state.Cull == 1 ? GL_FRONT : GL_BACK);
}

void GlState::SetMirrored(bool value) {
    if (sBound.IsMirrored != value) glFrontFace((sBound.IsMirrored = value) ? GL_CCW : GL_CW);
}

GlObject NewGlTexture() {
    GLuint name = 0;
    glGenTextures(1, &name);
    // Rows are packed without gaps. By default, OpenGL expects them to begin at multiples of 4
    // bytes and would misread rows of 5 bytes.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    return {name, [](unsigned freed) {
                GlState::ForgetTexture(freed);
                glDeleteTextures(1, &freed);
            }};
}

void ReportGlErrors(std::string_view where) {
    // A call returns one error and clears it, and several may be waiting.
    while (GLenum error = glGetError())
        Console::Problem(FillPlaceholders("The graphics driver refuses a call ({0}) in {1}.", error, where));
}

}  // namespace qd
