/*
 * Allocates pictures in the graphics device's memory, to be drawn to, used as textures or copied
 * back to the CPU. Without smoothing, drawing goes straight into the texture. With it, drawing
 * goes into a multisampled renderbuffer, and `Resolve` averages that into the texture through a
 * second framebuffer, so it has to run after drawing and before the texture or `ReadImage` is
 * used.
 */
#include "Platform/Graphics/Framebuffer.h"
#include "Platform/Graphics/Gl.h"
#include "Platform/Images/Image.h"

namespace qd {
namespace {

GlObject NewFramebuffer() {
    GLuint name = 0;
    glGenFramebuffers(1, &name);
    return {name, [](unsigned freed) {
                GlState::ForgetFramebuffer(freed);
                glDeleteFramebuffers(1, &freed);
            }};
}

GlObject NewRenderbuffer(GLenum format, const Framebuffer::Format& size, int samples) {
    GLuint name = 0;
    glGenRenderbuffers(1, &name);
    glBindRenderbuffer(GL_RENDERBUFFER, name);
    // With 0 samples, this allocates an ordinary renderbuffer, so one call serves both cases.
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples > 1 ? samples : 0, format, size.Width, size.Height);
    return {name, [](unsigned freed) { glDeleteRenderbuffers(1, &freed); }};
}

}  // namespace

bool Framebuffer::Make(const Format& format) {
    // `IsMade` is also false if the window has been closed since, because `GlObject` compares
    // contexts, so an equal format is then allocated again.
    if (IsMade() && format == mFormat) return true;
    Free();
    GLint largest = 0, mostSamples = 0;
    glGetIntegerv(GL_MAX_RENDERBUFFER_SIZE, &largest);
    glGetIntegerv(GL_MAX_SAMPLES, &mostSamples);
    if (format.Width < 1 || format.Height < 1 || format.Width > largest || format.Height > largest) return false;
    mFormat = format;
    IsDepthClear = IsResolved = false;
    const int samples = std::min(format.Samples, mostSamples);

    mTexture = NewGlTexture();
    GlState::BindTexture(GlState::FILLED_UNIT, GL_TEXTURE_2D, mTexture.Name());
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, format.Width, format.Height);

    mDrawn = NewFramebuffer();
    GlState::BindForDrawing(mDrawn.Name());
    if (samples > 1) {
        mSmoothed = NewRenderbuffer(GL_RGBA8, format, samples);
        glFramebufferRenderbuffer(GL_DRAW_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, mSmoothed.Name());
    } else {
        glFramebufferTexture2D(GL_DRAW_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, mTexture.Name(), 0);
    }
    if (format.HasDepth) {
        mDepth = NewRenderbuffer(GL_DEPTH24_STENCIL8, format, samples);
        glFramebufferRenderbuffer(GL_DRAW_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, mDepth.Name());
    }
    bool isWhole = glCheckFramebufferStatus(GL_DRAW_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
    static constexpr float CLEAR[4] = {};
    glClearBufferfv(GL_COLOR, 0, CLEAR);
    if (samples > 1) {
        mRead = NewFramebuffer();
        GlState::BindForDrawing(mRead.Name());
        glFramebufferTexture2D(GL_DRAW_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, mTexture.Name(), 0);
        isWhole = isWhole && glCheckFramebufferStatus(GL_DRAW_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
    }
    if (!isWhole) Free();
    return isWhole;
}

void Framebuffer::Free() {
    // Assigning swaps the old number into the temporary, whose destructor deletes it.
    mDrawn = {};
    mRead = {};
    mTexture = {};
    mSmoothed = {};
    mDepth = {};
}

void Framebuffer::Resolve() {
    if (!mRead || std::exchange(IsResolved, true)) return;
    glBindFramebuffer(GL_READ_FRAMEBUFFER, mDrawn.Name());
    GlState::BindForDrawing(mRead.Name());
    // From a multisampled buffer, OpenGL ES copies only between equal rectangles and equal colour
    // formats, which is why the texture and the renderbuffer are both GL_RGBA8.
    glBlitFramebuffer(
        0, 0, mFormat.Width, mFormat.Height, 0, 0, mFormat.Width, mFormat.Height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

void Framebuffer::ReadImage(Image& image) const {
    std::vector<uint8_t> pixels(static_cast<size_t>(mFormat.Width) * static_cast<size_t>(mFormat.Height) * 4);
    // `glReadPixels` can't read a multisampled framebuffer, so this is the resolved copy if there
    // is one.
    glBindFramebuffer(GL_READ_FRAMEBUFFER, Read());
    glReadPixels(0, 0, mFormat.Width, mFormat.Height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    const uint8_t* from = pixels.data();  // the bottom row comes first
    // With a height of 3, the rows go to y = 2, 1 and 0. An RGB image takes three of the four
    // bytes of each pixel.
    for (int y = mFormat.Height; y-- > 0;)
        for (int x = 0; x < mFormat.Width; ++x, from += 4)
            std::copy_n(from, static_cast<size_t>(image.Format), image.At(x, y));
}

}  // namespace qd
