// Pictures as plain pixels. Any thread.
#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace qd {

enum class PixelFormat { COVERAGE = 1, RGB = 3, RGBA = 4 };  // the number of bytes a pixel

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
    std::vector<uint8_t> Pixels;  // rows from the top, without gaps; colours aren't multiplied by alpha
private:
    size_t Offset(int x, int y) const {
        return RowSize() * static_cast<size_t>(y) + static_cast<size_t>(x) * static_cast<size_t>(Format);
    }
};

constexpr int MAX_IMAGE_SIDE = 8192;

// Reads a PNG, JPEG, WebP or TGA file as RGB, or as RGBA if the file has alpha. Returns false if it is broken: `image`
// is then unchanged, and `problem` says where and why.
[[nodiscard]] bool ReadImage(std::string_view file, Image& image, std::string* problem = nullptr);
// Returns an empty text for an image without pixels.
std::string WritePng(const Image& image);

// Returns a copy with another size. Each pixel is mixed from the four nearest ones. The top left pixel keeps its
// colour.
Image Scaled(const Image& image, int width, int height);

// In a model's texture, the fourth channel can mean how much the surface reflects or glows.
enum class FourthChannel { OPACITY, ANYTHING };

// Returns the image and its mipmaps, at most so many images in all. Each is half as large as the one before. Colours
// are weighted by their opacity, and transparent pixels take the colour of pixels nearby, so that edges don't become
// darker.
std::vector<Image> WithMipMaps(Image image, int most = 32, FourthChannel fourth = FourthChannel::OPACITY);

// The picture that replaces one that can't be read: a chequered pattern that looks like no other picture.
const Image& StandInImage();

}  // namespace qd
