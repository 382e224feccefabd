#include "Platform/Graphics/ScreenCopy.h"
#include "Platform/Graphics/Gl.h"
#include "Platform/Graphics/RenderTexture.h"
#include "Platform/Graphics/Screen.h"

namespace qd {

void CopyScreen(RenderTexture& texture) {
    Framebuffer* screen = Screen::Target();
    if (!screen) return;
    const int width = screen->GetFormat().Width, height = screen->GetFormat().Height;
    texture.Resize(width, height);
    Framebuffer* memory = texture.Buffer();
    if (!memory) return;
    screen->Resolve();
    glBindFramebuffer(GL_READ_FRAMEBUFFER, screen->Read());
    GlState::BindForDrawing(memory->Drawn());
    glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    memory->IsResolved = false;
}

}  // namespace qd
