#include "Platform/Base/ByteReader.h"
#include "Platform/Base/Text.h"
#include "Platform/Images/ImageUpTo.h"
#include <csetjmp>
#include <cstdio>
#include <jerror.h>
#include <jpeglib.h>
#include <png.h>
#include <webp/decode.h>

namespace qd {

// The most pixels that one byte of a file can describe. If a file is too short for the size that its picture claims to
// have, it is refused before memory is allocated.
constexpr uint64_t PNG_PIXELS_A_BYTE = 8 * 1032, JPEG_PIXELS_A_BYTE = 8 * 64 * 4;

static std::string CheckSize(
    uint64_t width, uint64_t height, uint64_t fileSize, uint64_t pixelsAByte, uint64_t longestSide) {
    if (width == 0 || height == 0) return "the picture has no pixels";
    if (width > longestSide || height > longestSide)
        return FillPlaceholders("{0} x {1} pixels are more than {2} a side", width, height, longestSide);
    if (width * height / pixelsAByte > fileSize)
        return FillPlaceholders("{0} bytes can't hold {1} x {2} pixels", fileSize, width, height);
    return {};
}

// ---- PNG ----

static std::string ReadPng(std::string_view file, Image& image, uint64_t longestSide) {
    png_image png = {};
    png.version = PNG_IMAGE_VERSION;

    struct Freeing {
        ~Freeing() { png_image_free(&Png); }

        png_image& Png;
    } freeing{png};

    if (!png_image_begin_read_from_memory(&png, file.data(), file.size())) return png.message;
    std::string problem = CheckSize(png.width, png.height, file.size(), PNG_PIXELS_A_BYTE, longestSide);
    if (!problem.empty()) return problem;
    const bool hasAlpha = png.format & PNG_FORMAT_FLAG_ALPHA;
    png.format = hasAlpha ? PNG_FORMAT_RGBA : PNG_FORMAT_RGB;
    png.flags |= PNG_IMAGE_FLAG_16BIT_sRGB;
    image = Image(
        static_cast<int>(png.width), static_cast<int>(png.height), hasAlpha ? PixelFormat::RGBA : PixelFormat::RGB);
    if (!png_image_finish_read(&png, nullptr, image.Pixels.data(), 0, nullptr)) return png.message;
    return {};
}

std::string WritePng(const Image& image) {
    png_image png = {};
    png.version = PNG_IMAGE_VERSION;
    png.width = static_cast<png_uint_32>(image.Width);
    png.height = static_cast<png_uint_32>(image.Height);
    if (image.Format == PixelFormat::RGBA) png.format = PNG_FORMAT_RGBA;
    else png.format = image.Format == PixelFormat::RGB ? PNG_FORMAT_RGB : PNG_FORMAT_GRAY;
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(png);
    std::string file(image.Pixels.empty() ? 0 : size, '\0');
    if (file.empty() || !png_image_write_to_memory(&png, file.data(), &size, 0, image.Pixels.data(), 0, nullptr))
        return {};
    file.resize(size);
    return file;
}

// ---- JPEG ----

// For errors in JPEG files. The library's error function mustn't return, so it writes `Text` and jumps to `Back`.
struct JpegTrouble : jpeg_error_mgr {
    std::jmp_buf Back;
    char Text[JMSG_LENGTH_MAX] = "";
};

// `longjmp` calls no destructors, so this function mustn't have local objects that need one.
static bool DecodeJpeg(std::string_view file, jpeg_decompress_struct& jpeg, JpegTrouble& trouble, Image& image,
    std::string& problem, uint64_t longestSide) {
    if (setjmp(trouble.Back)) return false;
    jpeg_mem_src(&jpeg, reinterpret_cast<const unsigned char*>(file.data()), file.size());
    jpeg_read_header(&jpeg, TRUE);
    problem = CheckSize(jpeg.image_width, jpeg.image_height, file.size(), JPEG_PIXELS_A_BYTE, longestSide);
    if (!problem.empty()) return false;
    jpeg.out_color_space = JCS_RGB;
    jpeg_start_decompress(&jpeg);
    image = Image(static_cast<int>(jpeg.output_width), static_cast<int>(jpeg.output_height), PixelFormat::RGB);
    while (jpeg.output_scanline < jpeg.output_height) {
        JSAMPROW row = image.At(0, static_cast<int>(jpeg.output_scanline));
        jpeg_read_scanlines(&jpeg, &row, 1);
    }
    jpeg_finish_decompress(&jpeg);
    return true;
}

static std::string ReadJpeg(std::string_view file, Image& image, uint64_t longestSide) {
    jpeg_decompress_struct jpeg = {};
    JpegTrouble trouble;
    jpeg.err = jpeg_std_error(&trouble);
    trouble.error_exit = [](j_common_ptr info) {
        auto& back = static_cast<JpegTrouble&>(*info->err);
        back.format_message(info, back.Text);
        std::longjmp(back.Back, 1);
    };
    // The library only warns about missing or damaged parts. Here, such a file counts as broken.
    trouble.emit_message = [](j_common_ptr info, int) {
        const int message = info->err->msg_code;
        if (message == JWRN_JPEG_EOF || message == JWRN_HIT_MARKER || message == JWRN_HUFF_BAD_CODE)
            info->err->error_exit(info);
    };
    jpeg_create_decompress(&jpeg);
    std::string problem;
    const bool decoded = DecodeJpeg(file, jpeg, trouble, image, problem, longestSide);
    jpeg_destroy_decompress(&jpeg);
    if (decoded) return {};
    return problem.empty() ? trouble.Text : problem;
}

// ---- WebP ----

static std::string ReadWebp(std::string_view file, Image& image, uint64_t longestSide) {
    const auto* data = reinterpret_cast<const uint8_t*>(file.data());
    WebPBitstreamFeatures features;
    if (WebPGetFeatures(data, file.size(), &features) != VP8_STATUS_OK) return "the file's head is broken";
    const auto width = static_cast<uint64_t>(features.width), height = static_cast<uint64_t>(features.height);
    if (width > longestSide || height > longestSide) return "the picture is too large";
    image = Image(features.width, features.height, features.has_alpha ? PixelFormat::RGBA : PixelFormat::RGB);
    const auto decode = features.has_alpha ? &WebPDecodeRGBAInto : &WebPDecodeRGBInto;
    const bool isWhole = decode(
        data, file.size(), image.Pixels.data(), image.Pixels.size(), static_cast<int>(image.RowSize()));
    return isWhole ? "" : "the file ends before its last pixel";
}

// ---- TGA ----

// Reads pictures with 8, 24 or 32 bits per pixel, packed or not. Pictures with a colour table aren't supported.
static std::string ReadTga(std::string_view file, Image& image, uint64_t longestSide) {
    enum { COLOUR = 2, GREY = 3, PACKED = 8, FROM_TOP = 0x20, FROM_RIGHT = 0x10 };

    ByteReader reader(file);
    const auto nameSize = reader.Read<uint8_t>(), colourTable = reader.Read<uint8_t>(), kind = reader.Read<uint8_t>();
    reader.Skip(9);  // skips the colour table's description and the picture's position on the screen
    const auto width = reader.Read<uint16_t>(), height = reader.Read<uint16_t>();
    const auto bits = reader.Read<uint8_t>(), flags = reader.Read<uint8_t>();
    reader.Skip(nameSize);
    const bool packed = kind & PACKED, grey = (kind & ~PACKED) == GREY;
    if (colourTable || !(grey ? bits == 8 : (kind & ~PACKED) == COLOUR && (bits == 24 || bits == 32)))
        return FillPlaceholders(
            "neither a PNG, a JPEG nor a TGA file with 8, 24 or 32 bits a pixel (kind {0}, {1} bits)", kind, bits);
    if (reader.HasFailed()) return "the file ends in its header";
    const uint64_t pixelSize = bits / 8;
    std::string problem = CheckSize(width, height, reader.Left(), packed ? 128 : 1, longestSide);
    if (!problem.empty()) return problem;

    image = Image(width, height, bits == 32 ? PixelFormat::RGBA : PixelFormat::RGB);
    const uint64_t count = uint64_t(width) * height;
    for (uint64_t place = 0; place < count && !reader.HasFailed();) {
        const int head = packed ? reader.Read<uint8_t>() : 0;
        const uint64_t run = packed ? std::min<uint64_t>((head & 127) + 1, count - place) : count;
        const bool repeats = head & 128;
        const std::string_view source = reader.Take(repeats ? pixelSize : run * pixelSize);
        for (uint64_t i = 0; i < run && !source.empty(); ++i, ++place) {
            const char* from = source.data() + (repeats ? 0 : i * pixelSize);
            int x = static_cast<int>(place % width), y = static_cast<int>(place / width);
            if (flags & FROM_RIGHT) x = width - 1 - x;
            if (!(flags & FROM_TOP)) y = height - 1 - y;
            uint8_t* to = image.At(x, y);
            for (int channel = 0; channel < 3; ++channel)
                to[channel] = static_cast<uint8_t>(from[grey ? 0 : 2 - channel]);
            if (pixelSize == 4) to[3] = static_cast<uint8_t>(from[3]);
        }
    }
    return reader.HasFailed() ? "the file ends before its last pixel" : "";
}

// ---- All formats ----

bool ReadImage(std::string_view file, Image& image, std::string* problem) {
    return ReadImageUpTo(MAX_IMAGE_SIDE, file, image, problem);
}

bool ReadImageUpTo(int longestSide, std::string_view file, Image& image, std::string* problem) {
    Image read;
    auto kind = &ReadTga;
    if (file.starts_with("\x89PNG")) kind = &ReadPng;
    else if (file.starts_with("\xff\xd8")) kind = &ReadJpeg;
    else if (file.starts_with("RIFF")) kind = &ReadWebp;
    const std::string found = kind(file, read, static_cast<uint64_t>(longestSide));
    if (found.empty()) image = std::move(read);
    else if (problem) *problem = found;
    return found.empty();
}

Image Scaled(const Image& image, int width, int height) {
    Image scaled(width, height, image.Format);
    if (image.Pixels.empty()) return scaled;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const float fromX = static_cast<float>(x) * static_cast<float>(image.Width) / static_cast<float>(width);
            const float fromY = static_cast<float>(y) * static_cast<float>(image.Height) / static_cast<float>(height);
            const int left = static_cast<int>(fromX), top = static_cast<int>(fromY);
            const int right = std::min(left + 1, image.Width - 1), bottom = std::min(top + 1, image.Height - 1);
            for (int channel = 0; channel < static_cast<int>(image.Format); ++channel) {
                const auto mix = [&](int row) {
                    return std::lerp(
                        float(image.At(left, row)[channel]), float(image.At(right, row)[channel]), fromX - float(left));
                };
                scaled.At(x, y)[channel] = static_cast<uint8_t>(
                    std::lerp(mix(top), mix(bottom), fromY - float(top)) + 0.5f);
            }
        }
    return scaled;
}

static Image Halved(const Image& image, bool hasOpacity) {
    Image half(std::max(image.Width / 2, 1), std::max(image.Height / 2, 1), image.Format);
    const auto channels = static_cast<size_t>(image.Format);
    const size_t right = image.Width > 1 ? channels : 0, below = image.Height > 1 ? image.RowSize() : 0;
    for (int y = 0; y < half.Height; ++y) {
        const uint8_t* from = image.At(0, image.Height > 1 ? y * 2 : 0);
        uint8_t* to = half.At(0, y);
        for (int x = 0; x < half.Width; ++x, from += 2 * channels, to += channels) {
            const uint8_t* four[] = {from, from + right, from + below, from + right + below};
            if (!hasOpacity) {
                for (size_t i = 0; i < channels; ++i)
                    to[i] = static_cast<uint8_t>((four[0][i] + four[1][i] + four[2][i] + four[3][i] + 2) / 4);
                continue;
            }
            const int alpha = four[0][3] + four[1][3] + four[2][3] + four[3][3];
            if (alpha == 0) continue;
            for (size_t i = 0; i < 3; ++i)
                to[i] = static_cast<uint8_t>((four[0][i] * four[0][3] + four[1][i] * four[1][3]
                                                 + four[2][i] * four[2][3] + four[3][i] * four[3][3] + alpha / 2)
                    / alpha);
            to[3] = static_cast<uint8_t>((alpha + 2) / 4);
        }
    }
    return half;
}

std::vector<Image> WithMipMaps(Image image, int most, FourthChannel fourth) {
    const bool hasOpacity = image.Format == PixelFormat::RGBA && fourth == FourthChannel::OPACITY;
    std::vector<Image> levels;
    levels.push_back(std::move(image));
    // Transparent areas get their colours from the smallest mipmaps. Therefore all mipmaps are made first, even if the
    // caller wants only a few.
    while (levels.back().Width > 1 || levels.back().Height > 1) levels.push_back(Halved(levels.back(), hasOpacity));
    if (hasOpacity)
        for (size_t i = levels.size() - 1; i-- > 0;) {
            Image& level = levels[i];
            const Image& next = levels[i + 1];
            for (int y = 0; y < level.Height; ++y) {
                uint8_t* pixel = level.At(0, y);
                for (int x = 0; x < level.Width; ++x, pixel += 4)
                    if (pixel[3] == 0)
                        std::copy_n(
                            next.At(std::min(x / 2, next.Width - 1), std::min(y / 2, next.Height - 1)), 3, pixel);
            }
        }
    if (static_cast<int>(levels.size()) > most) levels.resize(static_cast<size_t>(std::max(most, 1)));
    return levels;
}

const Image& StandInImage() {
    static const Image image = [] {
        Image tile(32, 32, PixelFormat::RGB);
        for (int y = 0; y < tile.Height; ++y)
            for (int x = 0; x < tile.Width; ++x) {
                const bool bright = (x / 8 + y / 8) % 2;
                uint8_t* pixel = tile.At(x, y);
                pixel[0] = bright ? 255 : 30;
                pixel[1] = bright ? 0 : 30;
                pixel[2] = bright ? 220 : 30;
            }
        return tile;
    }();
    return image;
}

}  // namespace qd
