// The system's drawing library, for the sources of this room only; no header includes it.
#pragma once
#include "Platform/Graphics/GlObject.h"
#include "Platform/Graphics/Graphics.h"
#include "Platform/Graphics/RenderState.h"
#include <GLES3/gl3.h>

namespace qd {

// What the driver is set to, so that it isn't told twice. All sources of this room bind through this class.
class GlState {
public:
    // Textures are filled through the last unit, so that this disturbs no drawing.
    static constexpr int UNITS = 16, FILLED_UNIT = 15;
    static bool BindTexture(int unit, GLenum target, GLuint texture);  // false when it was bound there already
    static void BindForDrawing(GLuint framebuffer);
    static void BindMesh(GLuint vertexArray);
    static void Use(GLuint program);
    static void Set(const RenderState& state);
    static void SetMirrored(bool value);  // then triangles turn the other way round
    // Called when something is freed: the driver may soon give its name to something new.
    static void ForgetTexture(GLuint texture);
    static void ForgetFramebuffer(GLuint framebuffer);
    static void ForgetMesh(GLuint vertexArray);
    static void Begin();  // forgets everything, as a new context has begun
    static int LargestViewport();
    static DrawCounts& Counts();  // what was drawn in the current frame
    static void EndFrame();
};

GlObject NewGlTexture();

// Reports what the driver has refused since the last call; each such report is a fault of ours.
void ReportGlErrors(std::string_view where);

}  // namespace qd
