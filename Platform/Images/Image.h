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
    std::vector<uint8_t> Pixels;  // rows from the top, without gaps; alpha isn't multiplied in
private:
    size_t Offset(int x, int y) const {
        return RowSize() * static_cast<size_t>(y) + static_cast<size_t>(x) * static_cast<size_t>(Format);
    }
};

constexpr int MAX_IMAGE_SIDE = 8192;

// Reads a PNG, JPEG, WebP or TGA file; the result is RGB, or RGBA when the file has alpha. False when it is broken: the
// image then stays as it was and `problem` says where and why.
[[nodiscard]] bool ReadImage(std::string_view file, Image& image, std::string* problem = nullptr);
// Returns an empty text for an image without pixels.
std::string WritePng(const Image& image);

// A copy in another size: each pixel is mixed from the four nearest ones. The top left pixel keeps its colour.
Image Scaled(const Image& image, int width, int height);

enum class FourthChannel { OPACITY, ANYTHING };  // of a model's surface, the fourth channel may be shine or glow

// The image and its mipmaps, at most so many images in all. Each is half as large as the one before. Colours count by
// their opacity, and clear pixels take the colour of what is near, so that edges don't become darker.
std::vector<Image> WithMipMaps(Image image, int most = 32, FourthChannel fourth = FourthChannel::OPACITY);

// What is shown in place of a picture that can't be read: a chequered tile that nobody takes for art.
const Image& StandInImage();

}  // namespace qd
