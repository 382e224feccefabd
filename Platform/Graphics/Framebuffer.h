#pragma once
#include "Platform/Graphics/GlObject.h"

namespace qd {

struct Image;

// Memory of the graphics device that can be drawn to. Its colours can be used as a texture. Only the sources of this
// folder use it.
class Framebuffer {
public:
    struct Format {
        int Width = 0;
        int Height = 0;
        bool HasDepth = false;
        // If above 1, edges are smoothed, and `Resolve` must be called before the picture is read or shown.
        int Samples = 0;
        bool operator==(const Format&) const = default;
    };

    // Keeps the memory if it has this format already. Returns false if the device can't have that size.
    [[nodiscard]] bool Make(const Format& format);
    void Free();
    void Resolve();  // copies a smoothed picture to the memory from which it can be read, if it has changed
    bool IsMade() const { return static_cast<bool>(mDrawn); }
    const Format& GetFormat() const { return mFormat; }

    unsigned Drawn() const { return mDrawn.Name(); }                   // the framebuffer to draw to
    unsigned Read() const { return (mRead ? mRead : mDrawn).Name(); }  // the one to read and copy from
    unsigned Texture() const { return mTexture.Name(); }
    bool IsResolved = false;             // nothing was drawn since the last `Resolve`
    bool IsDepthClear = false;           // whether nothing was written to the depth since it was cleared
    void ReadImage(Image& image) const;  // `image` must have the same size, and be RGB or RGBA

private:
    Format mFormat;
    GlObject mDrawn;
    GlObject mRead;
    GlObject mTexture;
    GlObject mSmoothed;
    GlObject mDepth;
};

}  // namespace qd
