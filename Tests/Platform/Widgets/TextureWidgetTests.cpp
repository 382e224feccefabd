#include "Platform/Assets/Assets.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Workers.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Widgets/TextureWidget.h"
#include "Tests/Support/InterfaceStage.h"
#include <gtest/gtest.h>

namespace qd {

TEST(TextureWidget, FadesOutAtItsLowerEdgeAndItsSides) {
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
    EXPECT_NEAR(brightAt(0, -60), 128, 12);  // half of the brightness, in the middle of the part that fades out
    EXPECT_LT(brightAt(0, -97), 20);
    for (const int side : {-1, 1}) {
        EXPECT_NEAR(brightAt(side * 80, 50), 128, 12) << side;
        EXPECT_LT(brightAt(side * 97, 50), 20) << side;
    }
}

TEST(TextureWidget, KeepsALargePictureInMemoryOnlyWhileVisible) {
    const std::string folder = testing::TempDir() + "seen";
    ASSERT_TRUE(WriteFile(folder + "/large.png", WritePng(Image(512, 512))));
    Assets::SetFolder(folder);
    {
        InterfaceStage stage;
        SceneObject& screen = stage.Load(
            R"({"id": "Screen", "size": [9, 9], "children": [{"id": "Large", "texture": {"Texture": "large.png"}}]})");
        const auto isThere = [&] {
            for (int i = 0; i < 3; ++i) stage.Frame(), Workers::Finish();
            return !Assets::ListLoaded(TEXTURE_KIND).empty();
        };
        EXPECT_TRUE(isThere());
        for (const float alpha : {1.f, 0.f, 1.f}) {
            screen.SetActive(false);
            EXPECT_FALSE(isThere());
            screen.SetActive(true);
            screen.Get<InterfaceElement>()->SetAlpha(alpha);
            EXPECT_EQ(isThere(), alpha > 0);
        }
        screen.SetActive(false);
        EXPECT_TRUE(screen.FindChild("Large")->Get<TextureWidget>()->GetTexture()) << "who asks for it gets it";
    }
    Assets::SetFolder("");
}

TEST(TextureWidget, ReleasesItsTextureWhenItIsDestroyed) {
    InterfaceStage stage;
    const auto add = [&](std::string_view name) -> TextureWidget& {
        return New<SceneObject>(name, stage.Root.Get())->Add<TextureWidget>();
    };
    add("First").SetTexture(New<PixelTexture>(1, 1));
    add("Second").SetMaterial(New<Material>("Interface"));
    add("Third").SetTexture(New<PixelTexture>(2, 2));
    const WeakRef<Texture> last = stage.Root->FindChild("Third")->Get<TextureWidget>()->GetTexture();
    stage.Frame();
    for (const char* name : {"Second", "Third"}) stage.Root->FindChild(name)->Destroy();
    for (int i = 0; i < 3; ++i) stage.Frame();
    EXPECT_FALSE(last);
}

}  // namespace qd
