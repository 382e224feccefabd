#pragma once
#include "Platform/Graphics/Framebuffer.h"
#include "Platform/Graphics/Texture.h"

namespace qd {

enum class DepthBuffer { NONE, MADE };

// A texture to which cameras draw. It can be shown like any other picture.
class RenderTexture : public Texture {
public:
    RenderTexture(int width, int height, DepthBuffer depth = DepthBuffer::NONE, std::string_view name = {});

    void Resize(int width, int height);  // a new size clears the picture
    void SetSmoothing(int samples);      // 0, 2 or 4 samples per pixel; more samples make smoother edges
    void Release();                      // frees its memory until it is used again
    bool IsCreated() const { return mMemory.IsMade(); }  // false after `Release`, or if there is no window
    Image ReadPixels();

    // Returns a texture that the caller may use until it calls `ReturnTemporary`. Textures that were returned
    // recently are used again.
    static Ref<RenderTexture> Temporary(int width, int height, DepthBuffer depth = DepthBuffer::NONE);
    static void ReturnTemporary(const Ref<RenderTexture>& texture);
    static void EndFrame();  // called by `Window`
    // Draws a picture with smoothed edges at the game's start. Drivers compile their shaders at the first such picture,
    // which would otherwise delay a later frame.
    static void Reserve();

    Framebuffer* Buffer();  // what cameras draw to; null if there is no window

private:
    unsigned Prepare() override;
    bool IsMultiplied() const override { return true; }
    DepthBuffer mDepth;
    int mSamples = 0;
    Framebuffer mMemory;
};

}  // namespace qd
