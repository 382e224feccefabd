/*
 * Compresses an image to JPEG in memory with libjpeg, after turning each row into three bytes per
 * pixel.
 */
#include "Platform/Images/Jpeg.h"
#include <cstdio>
#include <cstdlib>
#include <jpeglib.h>

namespace qd {

std::string WriteJpeg(const Image& image, int quality) {
    jpeg_compress_struct jpeg{};
    jpeg_error_mgr trouble{};
    jpeg.err = jpeg_std_error(&trouble);
    jpeg_create_compress(&jpeg);
    unsigned char* bytes = nullptr;
    unsigned long size = 0;
    jpeg_mem_dest(&jpeg, &bytes, &size);
    jpeg.image_width = JDIMENSION(image.Width);
    jpeg.image_height = JDIMENSION(image.Height);
    jpeg.input_components = 3;
    jpeg.in_color_space = JCS_RGB;
    jpeg_set_defaults(&jpeg);
    jpeg_set_quality(&jpeg, quality, TRUE);
    jpeg_start_compress(&jpeg, TRUE);
    std::vector<uint8_t> row(size_t(image.Width) * 3);
    // The format's value serves as the number of bytes per pixel. Below 3, the first byte is
    // repeated for red, green and blue; otherwise the first three are copied.
    const size_t step = size_t(image.Format);
    for (int y = 0; y < image.Height; ++y) {
        for (size_t x = 0; x < size_t(image.Width); ++x)
            for (size_t c = 0; c < 3; ++c) row[x * 3 + c] = image.At(0, y)[x * step + (step < 3 ? 0 : c)];
        uint8_t* line = row.data();
        jpeg_write_scanlines(&jpeg, &line, 1);
    }
    // Sets the final `bytes` and `size`, so the copy must come later.
    jpeg_finish_compress(&jpeg);
    std::string file(reinterpret_cast<char*>(bytes), size);
    jpeg_destroy_compress(&jpeg);
    // libjpeg leaves this buffer to the caller, even after `jpeg_destroy_compress`.
    std::free(bytes);
    return file;
}

}  // namespace qd
