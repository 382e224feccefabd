#pragma once
#include "Platform/Base/Object.h"
#include "Platform/Graphics/GlObject.h"
#include "Platform/Images/Image.h"
#include "Platform/Math/Color.h"
#include <array>
#include <functional>
#include <span>
#include <string>
#include <vector>

namespace qd {

enum class TextureFilter { POINT, SMOOTH };
enum class TextureWrap { CLAMP, REPEAT };
enum class MipMaps { NONE, MADE };

// A picture that shaders read. Its coordinates begin at the bottom left. Main thread only.
class Texture : public ZelObject {
public:
    int Width() const { return mWidth; }
    int Height() const { return mHeight; }
    const std::string& Name() const { return mName; }
    void SetName(std::string_view name) { mName = name; }
    void SetFilter(TextureFilter value);
    void SetWrap(TextureWrap value);
    // Sets the smallest mipmap that may be used. In smaller ones, neighbouring pictures of an atlas would mix.
    void SetMaxMipMap(int level);
    TextureFilter Filter() const { return mFilter; }
    // Whether its colours are multiplied by its opacity, as in textures to which cameras draw.
    virtual bool IsMultiplied() const { return false; }

    // Grows whenever any texture changes. Textures to which cameras draw don't count.
    static uint32_t Changes() { return sChanges.load(std::memory_order_relaxed); }

    // Binds the texture to one of the shader's texture units. Returns false if the graphics device can't create the
    // texture.
    bool Bind(int unit);

protected:
    void CountChange() { sChanges.fetch_add(!IsMultiplied(), std::memory_order_relaxed); }
    Texture(int width, int height) : mWidth(width), mHeight(height) {}
    // Copies the texture to the graphics device if needed. Returns its number there, or 0 if that isn't possible.
    virtual unsigned Prepare() = 0;
    virtual unsigned Target() const;

    int mWidth;
    int mHeight;
    MipMaps mMipMaps = MipMaps::NONE;
    bool mSettingsChanged = true;  // also true when the graphics device has just created the texture

private:
    void ApplySettings();
    template <class T> void Change(T& setting, T value) {
        if (std::exchange(setting, value) == value) return;
        mSettingsChanged = true;
        CountChange();
    }
    static inline std::atomic<uint32_t> sChanges = 0;  // atomic, since worker threads create textures, too
    std::string mName;
    TextureFilter mFilter = TextureFilter::SMOOTH;
    TextureWrap mWrap = TextureWrap::CLAMP;
    int mMaxMipMap = 1000;
};

// A texture made of pixels. It needs no window until it is first drawn. After that, the pixels are only in the graphics
// device's memory.
class PixelTexture : public Texture {
public:
    explicit PixelTexture(const Image& image, MipMaps mipMaps = MipMaps::NONE);
    // `levels` are a picture and its mipmaps, as `WithMipMaps` returns them.
    explicit PixelTexture(std::vector<Image> levels);
    // `read` returns the picture and its mipmaps. It is called when the texture is first drawn.
    PixelTexture(int width, int height, std::function<std::vector<Image>()> read);
    PixelTexture(int width, int height, PixelFormat format = PixelFormat::RGBA, MipMaps mipMaps = MipMaps::NONE);

    void SetImage(const Image& image);  // also changes the texture's size and format to those of the image
    // Copies some rows of the image. The image must have the texture's size and format.
    void SetRows(const Image& image, int from, int to);

    // Sets all pixels of one level, beginning with the bottom row. Level 0 is the texture itself, the others are its
    // mipmaps.
    void SetPixels(std::span<const Color32> pixels, int level = 0);
    void SetPixels(std::span<const Color> pixels, int level = 0);
    std::vector<Color32> GetPixels(int level = 0);
    int Levels() const;

private:
    using Rows = std::vector<uint8_t>;  // begins with the bottom row
    unsigned Prepare() override;
    Rows* LevelToFill(int level, size_t pixels);
    void Take(std::vector<Image> levels);
    void ReadLate();
    int LevelWidth(int level) const { return std::max(mWidth >> level, 1); }
    int LevelHeight(int level) const { return std::max(mHeight >> level, 1); }
    size_t LevelPixels(int level) const {
        return static_cast<size_t>(LevelWidth(level)) * static_cast<size_t>(LevelHeight(level));
    }
    size_t PixelSize() const { return static_cast<size_t>(mFormat); }

    PixelFormat mFormat;
    std::vector<Rows> mWaiting;  // for each level, rows that weren't copied to the graphics device yet
    std::function<std::vector<Image>()> mRead;
    GlObject mTexture;
};

// A square texture that is filled piece by piece. Each piece has its own mipmaps, and only this piece is copied to the
// graphics device.
class PiecewiseTexture : public Texture {
public:
    PiecewiseTexture(int side, int levels);
    // Writes a picture and its mipmaps in the format RGBA. Its top left corner is at `x` and `y`. With three mipmaps,
    // `x` and `y` must be multiples of 8.
    void Fill(int x, int y, std::span<const Image> levels);
    bool IsLost() const { return mWasMade && !mTexture; }  // whether its content was lost when the window closed
private:
    struct Piece {
        int X, Y, Level;
        Image Pixels;
    };
    unsigned Prepare() override;
    void Send(int x, int y, int level, const Image& pixels);
    const int mLevels;
    std::vector<Piece> mWaiting;
    bool mWasMade = false;
    GlObject mTexture;
};

// Six pictures of the surroundings, in the order right, left, top, bottom, front, back.
class CubeMap : public Texture {
public:
    // The image has the six pictures side by side.
    explicit CubeMap(const Image& image);
    const Image& Face(int face) const { return mFaces[static_cast<size_t>(face)]; }

private:
    unsigned Prepare() override;
    unsigned Target() const override;
    std::array<Image, 6> mFaces;
    GlObject mTexture;
};

}  // namespace qd
