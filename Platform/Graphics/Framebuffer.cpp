#include "Platform/Graphics/Framebuffer.h"
#include "Platform/Graphics/Gl.h"

namespace qd {

bool Framebuffer::Make(const Format& format) {
    if (IsMade() && format == mFormat) return true;
    Free();
    GLint largest = 0, mostSamples = 0;
    glGetIntegerv(GL_MAX_RENDERBUFFER_SIZE, &largest);
    glGetIntegerv(GL_MAX_SAMPLES, &mostSamples);
    if (format.Width < 1 || format.Height < 1 || format.Width > largest || format.Height > largest) return false;
    mFormat = format;
    const int samples = std::min(format.Samples, mostSamples);

    glGenTextures(1, &mTexture);
    glBindTexture(GL_TEXTURE_2D, mTexture);
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, format.Width, format.Height);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);

    glGenFramebuffers(1, &mDrawn);
    glBindFramebuffer(GL_FRAMEBUFFER, mDrawn);
    if (samples > 1) {
        glGenRenderbuffers(1, &mSmoothed);
        glBindRenderbuffer(GL_RENDERBUFFER, mSmoothed);
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_RGBA8, format.Width, format.Height);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, mSmoothed);
    } else {
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, mTexture, 0);
    }
    if (format.HasDepth) {
        glGenRenderbuffers(1, &mDepth);
        glBindRenderbuffer(GL_RENDERBUFFER, mDepth);
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples > 1 ? samples : 0, GL_DEPTH24_STENCIL8, format.Width, format.Height);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, mDepth);
    }
    bool isWhole = glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
    if (samples > 1) {
        glGenFramebuffers(1, &mRead);
        glBindFramebuffer(GL_FRAMEBUFFER, mRead);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, mTexture, 0);
        isWhole = isWhole && glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
    }
    if (!isWhole) Free();
    return isWhole;
}

void Framebuffer::Free() {
    glDeleteFramebuffers(1, &mDrawn);       // a 0 is ignored
    glDeleteFramebuffers(1, &mRead);
    glDeleteRenderbuffers(1, &mSmoothed);
    glDeleteRenderbuffers(1, &mDepth);
    glDeleteTextures(1, &mTexture);
    mDrawn = mRead = mSmoothed = mDepth = mTexture = 0;
}

void Framebuffer::Resolve() {
    if (!mRead) return;
    glBindFramebuffer(GL_READ_FRAMEBUFFER, mDrawn);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, mRead);
    glBlitFramebuffer(0, 0, mFormat.Width, mFormat.Height, 0, 0, mFormat.Width, mFormat.Height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

void Framebuffer::ReadPixels(uint8_t* pixels) const {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, Read());
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, mFormat.Width, mFormat.Height, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
}

}  // namespace qd
