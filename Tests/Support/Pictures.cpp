#include "Tests/Support/Pictures.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Workers.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Widgets/Atlas.h"
#include <cstdlib>
#include <gtest/gtest.h>

namespace qd {

static Ref<Window> sTestWindow;

Ref<Window> OpenTestWindow(int width, int height) {
    std::string problem;
    if (!sTestWindow) sTestWindow = Window::Open({.Width = width, .Height = height, .IsHeadless = true}, problem);
    if (!sTestWindow) throw std::runtime_error(problem);
    Screen::SetSize(width, height);
    Atlas::SetWaitsForPictures(true);
    return sTestWindow;
}

void CloseTestWindow() { sTestWindow = nullptr; }

// Closes the window before the program ends. Later, the driver could already be unloaded, and static objects destroyed.
struct TestWindowEnd : testing::Environment {
    void TearDown() override {
        Workers::Cancel();
        CloseTestWindow();
    }
};

static const testing::Environment* const sTestWindowEnd = testing::AddGlobalTestEnvironment(new TestWindowEnd);

void ExpectPicture(const std::string& name) {
    constexpr int SMALL_DIFFERENCE = 12;  // of a colour, which goes from 0 to 255
    constexpr double FEW = 0.002;         // the share of all pixels that may differ more
    constexpr double PART = 0.1;          // the same share, but only of pixels that aren't background
    const std::string known = "Tests/Pictures/" + name + ".png", drawn = "build/pictures/" + name + ".png";
    const Image image = Screen::ReadPixels();
    std::string file, problem;
    if (std::getenv("UPDATE_PICTURES")) {
        EXPECT_TRUE(WriteFile(known, WritePng(image), &problem)) << problem;
        return;
    }
    Image expected;
    ASSERT_TRUE(ReadFile(known, file, &problem) && ReadImage(file, expected, &problem)) << problem;
    int different = 0, shown = 0;
    const bool hasSameSize = image.Width == expected.Width && image.Height == expected.Height
        && image.Format == expected.Format;
    for (size_t i = 0; hasSameSize && i < image.Pixels.size(); i += 3) {
        int most = 0, own = 0;
        for (size_t channel = 0; channel < 3; ++channel) {
            const int wanted = expected.Pixels[i + channel];
            most = std::max(most, std::abs(image.Pixels[i + channel] - wanted));
            // the colour of the corner counts as the background
            own = std::max(own, std::abs(expected.Pixels[channel] - wanted));
        }
        different += most > SMALL_DIFFERENCE;
        shown += own > SMALL_DIFFERENCE;
    }
    if (hasSameSize && different <= std::min(FEW * image.Width * image.Height, PART * shown)) return;
    EXPECT_TRUE(WriteFile(drawn, WritePng(image), &problem)) << problem;
    ADD_FAILURE() << different << " pixels of " << drawn << " differ from " << known;
}

}  // namespace qd
