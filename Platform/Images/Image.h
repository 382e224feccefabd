// Pictures as uncompressed pixels. Any thread can use them.
#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace qd {

enum class PixelFormat { COVERAGE = 1, RGB = 3, RGBA = 4 };  // the values are the number of bytes per pixel

struct Image {
    Image() = default;
    Image(int width, int height, PixelFormat format = PixelFormat::RGBA)
        : Width(width), Height(height), Format(format), Pixels(RowSize() * static_cast<size_t>(height)) {}
    size_t RowSize() const { return static_cast<size_t>(Width) * static_cast<size_t>(Format); }
    uint8_t* At(int x, int y) { return Pixels.data() + Offset(x, y); }
    const uint8_t* At(int x, int y) const { return Pixels.data() + Offset(x, y); }
    bool operator==(const Image&) const = default;

    int Width = 0;
    int Height = 0;
    PixelFormat Format = PixelFormat::RGBA;
    // begins with the top row, without gaps between rows; colours aren't multiplied by alpha
    std::vector<uint8_t> Pixels;
private:
    size_t Offset(int x, int y) const {
        return RowSize() * static_cast<size_t>(y) + static_cast<size_t>(x) * static_cast<size_t>(Format);
    }
};

constexpr int MAX_IMAGE_SIDE = 8192;

// Reads a PNG, JPEG, WebP or TGA file. The format is RGBA if the file has alpha, else RGB. For a broken file it returns
// false and the reason in `problem`, and `image` stays as it is.
[[nodiscard]] bool ReadImage(std::string_view file, Image& image, std::string* problem = nullptr);
// Returns an empty text if the image has no pixels.
std::string WritePng(const Image& image);

// Returns a copy in another size. Each new pixel is a mix of the four nearest old ones.
Image Scaled(const Image& image, int width, int height);

// What the fourth channel of a picture means. In textures of models it isn't opacity, but how much the surface reflects
// or glows.
enum class FourthChannel { OPACITY, ANYTHING };

// Returns the image and its mipmaps, at most `most` images in all. Each is half as large as the one before. Colours are
// weighted by their opacity, and transparent pixels take the colour of their neighbours, so that edges don't become
// darker.
std::vector<Image> WithMipMaps(Image image, int most = 32, FourthChannel fourth = FourthChannel::OPACITY);

// The picture that is shown if a picture can't be read: a bright chequered pattern.
const Image& StandInImage();

}  // namespace qd
