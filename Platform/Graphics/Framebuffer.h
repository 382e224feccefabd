#pragma once
#include "Platform/Graphics/GlObject.h"

namespace qd {

struct Image;

// Memory of the graphics device that can be drawn to; its colours are a texture. For the sources of this room.
class Framebuffer {
public:
    struct Format {
        int Width = 0;
        int Height = 0;
        bool HasDepth = false;
        int Samples = 0;  // above 1, edges are smoothed and `Resolve` comes before reading or showing
        bool operator==(const Format&) const = default;
    };

    // Keeps what is there when nothing changes. False when the device refuses the size.
    [[nodiscard]] bool Make(const Format& format);
    void Free();
    void Resolve();  // does nothing when nothing was drawn since
    bool IsMade() const { return static_cast<bool>(mDrawn); }
    const Format& GetFormat() const { return mFormat; }

    unsigned Drawn() const { return mDrawn.Name(); }                   // what cameras bind
    unsigned Read() const { return (mRead ? mRead : mDrawn).Name(); }  // what is copied and read
    unsigned Texture() const { return mTexture.Name(); }
    bool IsResolved = false;             // since something was drawn
    bool IsDepthClear = false;           // since nothing has written to it
    void ReadImage(Image& image) const;  // which has its size; RGB or RGBA

private:
    Format mFormat;
    GlObject mDrawn;
    GlObject mRead;
    GlObject mTexture;
    GlObject mSmoothed;
    GlObject mDepth;
};

}  // namespace qd
