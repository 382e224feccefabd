#pragma once
#include <cstdint>
#include <string>

namespace qd {

// Memory of the graphics device that can be drawn to; its colours are a texture. For the sources of this room.
class Framebuffer {
public:
    struct Format {
        int Width = 0;
        int Height = 0;
        bool HasDepth = false;
        int Samples = 0;                    // above 1, edges are smoothed and `Resolve` comes before reading
        bool operator==(const Format&) const = default;
    };

    Framebuffer() = default;
    Framebuffer(const Framebuffer&) = delete;
    ~Framebuffer() { Free(); }

    // Keeps what is there when nothing changes. False when the device refuses the size.
    [[nodiscard]] bool Make(const Format& format);
    void Free();
    void Resolve();
    bool IsMade() const { return mDrawn != 0; }
    const Format& GetFormat() const { return mFormat; }

    unsigned Drawn() const { return mDrawn; }               // what cameras bind
    unsigned Read() const { return mRead ? mRead : mDrawn; } // what is copied and read
    unsigned Texture() const { return mTexture; }
    void ReadPixels(uint8_t* pixels) const;                 // four bytes each, the bottom row first

private:
    Format mFormat;
    unsigned mDrawn = 0;
    unsigned mRead = 0;
    unsigned mTexture = 0;
    unsigned mSmoothed = 0;
    unsigned mDepth = 0;
};

}  // namespace qd
