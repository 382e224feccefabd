#pragma once
#include "Platform/Graphics/GlObject.h"

namespace qd {

struct Image;

// Memory of the graphics device to which pictures are drawn. They can then be used as textures. Only source files of
// this folder use this class.
class Framebuffer {
public:
    struct Format {
        int Width = 0;
        int Height = 0;
        bool HasDepth = false;
        // If above 1, edges are smoothed. `Resolve` must then be called before the picture is read or shown.
        int Samples = 0;
        bool operator==(const Format&) const = default;
    };

    // Allocates the memory, unless it has this format already. Returns false if that fails.
    [[nodiscard]] bool Make(const Format& format);
    void Free();
    // copies a smoothed picture into the memory from which it can be read; does nothing if it hasn't changed
    void Resolve();
    bool IsMade() const { return static_cast<bool>(mDrawn); }
    const Format& GetFormat() const { return mFormat; }

    unsigned Drawn() const { return mDrawn.Name(); }
    // the framebuffer from which pictures are read and copied
    unsigned Read() const { return (mRead ? mRead : mDrawn).Name(); }
    unsigned Texture() const { return mTexture.Name(); }
    bool IsResolved = false;
    bool IsDepthClear = false;           // whether nothing was drawn to the depth buffer since it was cleared
    void ReadImage(Image& image) const;  // `image` must have the framebuffer's size, and be RGB or RGBA

private:
    Format mFormat;
    GlObject mDrawn;
    GlObject mRead;
    GlObject mTexture;
    GlObject mSmoothed;
    GlObject mDepth;
};

}  // namespace qd
