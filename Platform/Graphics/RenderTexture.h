#pragma once
#include "Platform/Graphics/Framebuffer.h"
#include "Platform/Graphics/Texture.h"

namespace qd {

enum class DepthBuffer { NONE, MADE };

// A texture to which cameras draw. When it is drawn with the shader of sprites or of the interface, it looks as if its
// content were drawn directly there.
class RenderTexture : public Texture {
public:
    RenderTexture(int width, int height, DepthBuffer depth = DepthBuffer::NONE, std::string_view name = {});

    void Resize(int width, int height);  // if the size changes, the content is lost
    void SetSmoothing(int samples);      // 0, 2 or 4 samples for each pixel; more samples make smoother edges
    void Release();                      // frees the memory until the texture is used again
    bool IsCreated() const { return mMemory.IsMade(); }  // false after `Release`, or without a window
    Image ReadPixels();

    // Returns a texture for this frame only. Usually that is one which was returned shortly before.
    static Ref<RenderTexture> Temporary(int width, int height, DepthBuffer depth = DepthBuffer::NONE);
    static void ReturnTemporary(const Ref<RenderTexture>& texture);
    static void EndFrame();  // called by the window
    // Makes a smoothed picture while the game starts. For the first such picture, drivers compile shaders, which would
    // delay a frame later.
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
