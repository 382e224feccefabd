#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Widgets/TextureWidget.h"
#include "Tests/Support/InterfaceStage.h"
#include <gtest/gtest.h>

namespace qd {

TEST(TextureWidget, FadesTowardsItsLowerEdgeAndItsSides) {
    InterfaceStage stage;
    New<SceneObject>("Ground")->Add<Camera>().SetDepth(-1);
    auto& bust = New<SceneObject>("Bust", stage.Root.Get())->Add<TextureWidget>();
    bust.SetSize(200, 200);
    const auto texture = New<PixelTexture>(1, 1);
    texture->SetPixels(std::vector{Color32(255, 255, 255)});
    bust.SetTexture(texture);
    bust.SetFade({0.2f, 0.4f});
    stage.Frame();
    const Image image = Screen::ReadPixels();
    const auto brightAt = [&](int x, int y) { return int(*image.At(512 + x, 384 - y)); };
    EXPECT_EQ(brightAt(0, 90), 255);
    EXPECT_EQ(brightAt(0, -10), 255);
    EXPECT_NEAR(brightAt(0, -60), 128, 12);  // the middle of what fades
    EXPECT_LT(brightAt(0, -97), 20);
    for (const int side : {-1, 1}) {
        EXPECT_NEAR(brightAt(side * 80, 50), 128, 12) << side;
        EXPECT_LT(brightAt(side * 97, 50), 20) << side;
    }
}

}  // namespace qd
