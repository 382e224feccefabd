// The system's drawing library. Only the sources of this folder include it, no header does.
#pragma once
#include "Platform/Graphics/GlObject.h"
#include "Platform/Graphics/Graphics.h"
#include "Platform/Graphics/RenderState.h"
#include <GLES3/gl3.h>

namespace qd {

// Remembers the driver's settings, so that none is sent twice. All sources of this folder bind textures and buffers
// through this class.
class GlState {
public:
    // Textures are filled through the last unit, so that units used for drawing keep their textures.
    static constexpr int UNITS = 16, FILLED_UNIT = 15;
    static bool BindTexture(int unit, GLenum target, GLuint texture);  // returns false if it was bound there already
    static void BindForDrawing(GLuint framebuffer);
    static void BindMesh(GLuint vertexArray);
    static void Use(GLuint program);
    static void Set(const RenderState& state);
    static void SetMirrored(bool value);  // triangles then have the opposite orientation
    // Call these when something is freed, since the driver may reuse its name for something new.
    static void ForgetTexture(GLuint texture);
    static void ForgetFramebuffer(GLuint framebuffer);
    static void ForgetMesh(GLuint vertexArray);
    static void Begin();  // forgets all settings, since a new context has other ones
    static int LargestViewport();
    static DrawCounts& Counts();  // what was drawn in the current frame
    static void EndFrame();
};

GlObject NewGlTexture();

// Logs the errors that the driver has reported since the last call. Each of them is a mistake in our code.
void ReportGlErrors(std::string_view where);

}  // namespace qd
