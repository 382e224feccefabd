#pragma once
#include "Platform/Graphics/Framebuffer.h"
#include "Platform/Graphics/Texture.h"

namespace qd {

enum class DepthBuffer { NONE, MADE };

// A texture that cameras draw to. Shown with the sprites' or the interface's shader, it looks as if its content were
// drawn right there.
class RenderTexture : public Texture {
public:
    RenderTexture(int width, int height, DepthBuffer depth = DepthBuffer::NONE, std::string_view name = {});

    void Resize(int width, int height);                  // its contents are lost when the size changes
    void SetSmoothing(int samples);                      // 0, 2 or 4 samples a pixel: more make smoother edges
    void Release();                                      // gives the memory back until it is used again
    bool IsCreated() const { return mMemory.IsMade(); }  // false after `Release`, or without a window
    Image ReadPixels();

    // A texture for this frame only, mostly one that was returned a short while ago.
    static Ref<RenderTexture> Temporary(int width, int height, DepthBuffer depth = DepthBuffer::NONE);
    static void ReturnTemporary(const Ref<RenderTexture>& texture);
    static void EndFrame();  // called by the window
    // Makes a smoothed picture while the game starts. Drivers compile shaders for the first one, which would hold up a
    // frame later.
    static void Reserve();

    Framebuffer* Memory();  // what cameras draw to; null while there is no window

private:
    unsigned Prepare() override;
    bool IsMultiplied() const override { return true; }
    DepthBuffer mDepth;
    int mSamples = 0;
    Framebuffer mMemory;
};

}  // namespace qd
