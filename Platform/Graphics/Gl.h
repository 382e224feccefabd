// Includes the system's header for OpenGL ES. Only source files of this folder include this file, no header does.
#pragma once
#include "Platform/Graphics/GlObject.h"
#include "Platform/Graphics/Graphics.h"
#include "Platform/Graphics/RenderState.h"
#include <GLES3/gl3.h>

namespace qd {

// Remembers the settings of the graphics driver, so that none is set twice. All source files of this folder bind
// textures and buffers through this class.
class GlState {
public:
    // New textures are filled in the unit `FILLED_UNIT`, so that the textures in the other units stay bound.
    static constexpr int UNITS = 16, FILLED_UNIT = 15;
    // returns false if the texture was bound there already
    static bool BindTexture(int unit, GLenum target, GLuint texture);
    static void BindForDrawing(GLuint framebuffer);
    static void BindMesh(GLuint vertexArray);
    static void Use(GLuint program);
    static void Set(const RenderState& state);
    static void SetMirrored(bool value);
    // Must be called when something is deleted, since the driver may use its number for something new.
    static void ForgetTexture(GLuint texture);
    static void ForgetFramebuffer(GLuint framebuffer);
    static void ForgetMesh(GLuint vertexArray);
    static void Begin();  // called for a new context: forgets all settings
    static int LargestViewport();
    static DrawCounts& Counts();
    static void EndFrame();
};

GlObject NewGlTexture();

// Logs the errors that the driver has reported since the last call. They are always mistakes in the client's code.
void ReportGlErrors(std::string_view where);

}  // namespace qd
