#pragma once
#include "Platform/Graphics/Framebuffer.h"
#include "Platform/Graphics/Texture.h"

namespace qd {

enum class DepthBuffer { NONE, MADE };

// A texture that cameras draw to.
class RenderTexture : public Texture {
public:
    RenderTexture(int width, int height, DepthBuffer depth = DepthBuffer::NONE, std::string_view name = {});

    void Resize(int width, int height);     // its contents are lost when the size changes
    void Release();                         // gives the memory back until it is used again
    bool IsCreated() const { return mMemory.IsMade(); }     // not after `Release`, nor without a window
    Image ReadPixels();

    // One for this frame only, taken from those that were returned a short while ago.
    static Ref<RenderTexture> Temporary(int width, int height, DepthBuffer depth = DepthBuffer::NONE);
    static void ReturnTemporary(const Ref<RenderTexture>& texture);
    static void EndFrame();                 // for the window

    Framebuffer* Memory();                  // for cameras; none while there is no window

private:
    unsigned Prepare() override;
    DepthBuffer mDepth;
    Framebuffer mMemory;
};

}  // namespace qd
