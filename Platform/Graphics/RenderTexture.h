#pragma once
#include "Platform/Graphics/Framebuffer.h"
#include "Platform/Graphics/Texture.h"

namespace qd {

enum class DepthBuffer { NONE, MADE };

// A texture that cameras draw to. Shown with the sprites' or the interface's shader, it looks as what was drawn would
// look there.
class RenderTexture : public Texture {
public:
    RenderTexture(int width, int height, DepthBuffer depth = DepthBuffer::NONE, std::string_view name = {});

    void Resize(int width, int height);                  // its contents are lost when the size changes
    void SetSmoothing(int samples);                      // 0, 2 or 4 a pixel: edges without steps
    void Release();                                      // gives the memory back until it is used again
    bool IsCreated() const { return mMemory.IsMade(); }  // not after `Release`, nor without a window
    Image ReadPixels();

    // One for this frame only, taken from those that were returned a short while ago.
    static Ref<RenderTexture> Temporary(int width, int height, DepthBuffer depth = DepthBuffer::NONE);
    static void ReturnTemporary(const Ref<RenderTexture>& texture);
    static void EndFrame();  // for the window
    // makes a smoothed picture early: drivers compile at the first one, which would hold up a frame of the game
    static void Reserve();

    Framebuffer* Memory();  // for cameras; none while there is no window

private:
    unsigned Prepare() override;
    bool IsMultiplied() const override { return true; }
    DepthBuffer mDepth;
    int mSamples = 0;
    Framebuffer mMemory;
};

}  // namespace qd
