#include "Platform/Base/Files.h"
#include "Platform/Images/Image.h"
#include <cstdlib>
#include <gtest/gtest.h>

namespace qd {

using namespace std::string_view_literals;

static std::string SavedImage(const std::string& name) {
    std::string file, problem;
    EXPECT_TRUE(ReadFile("Tests/Fuzz/ReadImage/" + name, file, &problem)) << problem;
    return file;
}

// Each file shows four areas: red and green at the top, blue and nothing at the bottom.
TEST(Images, AllFileFormatsGiveTheSamePixels) {
    for (const std::string name :
        {"plain.png", "palette.png", "plain.tga", "packed.tga", "rgb.tga", "plain.jpg", "progressive.jpg"}) {
        SCOPED_TRACE(name);
        Image image;
        std::string problem;
        ASSERT_TRUE(ReadImage(SavedImage(name), image, &problem)) << problem;
        constexpr uint8_t EXPECTED[4][4] = {{255, 0, 0, 255}, {0, 255, 0, 255}, {0, 0, 255, 255}, {0, 0, 0, 0}};
        for (int quarter = 0; quarter < 4; ++quarter) {
            const uint8_t* pixel = image.At(quarter % 2 ? image.Width - 1 : 0, quarter / 2 ? image.Height - 1 : 0);
            for (int channel = 0; channel < static_cast<int>(image.Format); ++channel)
                EXPECT_LE(std::abs(pixel[channel] - EXPECTED[quarter][channel]), 3)
                    << "quarter " << quarter << ", channel " << channel;
        }
    }
}

TEST(Images, PngKeepsEveryPixel) {
    for (PixelFormat format : {PixelFormat::RGB, PixelFormat::RGBA}) {
        Image image(37, 5, format), read;
        for (size_t i = 0; i < image.Pixels.size(); ++i) image.Pixels[i] = static_cast<uint8_t>(i * 89);
        ASSERT_TRUE(ReadImage(WritePng(image), read));
        EXPECT_EQ(read, image);
    }
    EXPECT_EQ(WritePng(Image()), "");
}

TEST(Images, ScalingStartsAtTheFirstPixel) {
    Image image(2, 2, PixelFormat::COVERAGE);
    image.Pixels = {0, 100, 200, 100};
    EXPECT_EQ(Scaled(image, 4, 2).Pixels, (std::vector<uint8_t>{0, 50, 100, 100, 200, 150, 100, 100}));
    EXPECT_EQ(Scaled(image, 1, 1).Pixels, (std::vector<uint8_t>{0}));
    EXPECT_EQ(Scaled(image, 2, 2), image);
}

// A white picture on transparent black. None of its mipmaps may be darker, and neither may transparent pixels at its
// edge.
TEST(Images, MipMapsHaveNoDarkEdges) {
    Image image(37, 20);
    for (int y = 5; y < 14; ++y)
        for (int x = 9; x < 30; ++x) std::fill_n(image.At(x, y), 4, uint8_t(255));
    const std::vector<Image> levels = WithMipMaps(image);
    ASSERT_EQ(levels.size(), 6u);
    EXPECT_EQ(std::pair(levels[2].Width, levels[2].Height), std::pair(9, 5));
    for (const Image& level : levels)
        for (size_t i = 0; i < level.Pixels.size(); i += 4)
            ASSERT_EQ(level.Pixels[i], 255) << level.Width << " wide, at " << i;
    EXPECT_EQ(levels[0].At(8, 5)[3], 0);
    EXPECT_NEAR(levels[5].Pixels[3], 255 * 9 * 21 / (32 * 16), 25);
    EXPECT_EQ(WithMipMaps(image, 2).size(), 2u);
}

TEST(Images, BrokenFilesAreReportedWithTheReason) {
    const auto changed = [](const std::string& name, size_t place, std::string_view bytes) {
        return SavedImage(name).replace(place, bytes.size(), bytes);
    };
    const auto cut = [](const std::string& name, size_t size) { return SavedImage(name).substr(0, size); };

    const struct {
        const char* Name;
        std::string File;
        const char* Problem;
    } CASES[] = {
        {"nothing", "", "neither a PNG"},
        {"a text", "Not found: the server has no such picture", "neither a PNG"},
        {"cut PNG", cut("plain.png", 70), ""},
        {"cut JPEG", cut("plain.jpg", 680), "Premature end"},
        {"cut TGA", cut("plain.tga", 80), "ends before its last pixel"},
        {"cut packed TGA", cut("packed.tga", 40), "ends before its last pixel"},
        {"huge TGA", changed("packed.tga", 12, "\x00\x20\x00\x20"sv), "can't hold 8192 x 8192 pixels"},
        {"wide TGA", changed("packed.tga", 12, "\xFF\xFF"), "more than 8192 a side"},
    };

    for (const auto& row : CASES) {
        SCOPED_TRACE(row.Name);
        Image image(1, 1);
        std::string problem;
        EXPECT_FALSE(ReadImage(row.File, image, &problem));
        EXPECT_NE(problem, "");
        EXPECT_NE(problem.find(row.Problem), std::string::npos) << problem;
        EXPECT_EQ(image.Width, 1);
    }
}

}  // namespace qd
