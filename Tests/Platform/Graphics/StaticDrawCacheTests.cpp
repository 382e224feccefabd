#include "Platform/Graphics/Graphics.h"
#include "Platform/Graphics/Screen.h"
#include "Tests/Support/PictureScene.h"
#include <functional>
#include <gtest/gtest.h>

using namespace qd;

// Draws ten sprites that partly cover each other over one that always changes. Every third sprite is added as light.
class StaticDrawCacheTests : public testing::Test {
protected:
    StaticDrawCacheTests() {
        Moving = &Scene.Add("VertexColor", nullptr, -1);
        for (int i = 0; i < 10; ++i) {
            const auto place = static_cast<float>(i * 8);
            MeshRenderer& sprite = Scene.Add("TexturedColorSprite", Picture, i);
            SpriteWriter(*sprite.GetMesh()).Add({place - 45, -15, 20, 30}, {0, 0, 1, 1}, {255, 160, 80, 150});
            if (i % 3 == 0) sprite.SharedMaterial()->Set("_AlphaDstBlend", RenderState::ONE);
            Sprites.push_back(&sprite);
        }
    }
    Image Draw(int frames) {
        for (int i = 0; i < frames; ++i) {
            SpriteWriter(*Moving->GetMesh()).Add({-50, -20, 100, 40}, {}, {40, 70, 100});
            Scene.Draw();
        }
        return Screen::ReadPixels();
    }
    static int Difference(const Image& a, const Image& b) {
        int most = 0;
        for (size_t i = 0; i < a.Pixels.size(); ++i) most = std::max(most, std::abs(a.Pixels[i] - b.Pixels[i]));
        return most;
    }
    PictureScene Scene{100, 40};
    Camera& Seen = Scene.AddCamera(20);
    const Ref<PixelTexture> Picture = New<PixelTexture>(1, 1);
    MeshRenderer* Moving;
    std::vector<MeshRenderer*> Sprites;
};

TEST_F(StaticDrawCacheTests, ReplacesSpritesByAPictureUntilOneChanges) {
    constexpr int ENOUGH = 12;
    const std::pair<const char*, std::function<void()>> CHANGES[] = {
        {"place", [&] { Sprites[4]->Object().SetPosition({0, 5, 0}); }},
        {"corners", [&] { Sprites[5]->GetMesh()->Change<SpriteVertex>(0, 1)[0].Tint = {0, 0, 0}; }},
        {"material", [&] { Sprites[7]->SharedMaterial()->Set("_AlphaDstBlend", RenderState::ONE); }},
        {"texture", [&] { Picture->SetPixels(std::vector{Color32(90, 90, 200)}); }},
        {"camera", [&] { Seen.Object().SetPosition({3, 0, -100}); }},
        {"another one between them",
            [&] { SpriteWriter(*Scene.Add("VertexColor", nullptr, 5).GetMesh()).Add({-9, -9, 9, 9}, {}, {9, 9, 9}); }},
    };
    Picture->SetPixels(std::vector{Color32(255, 255, 255)});
    Draw(2);  // the first frame still counts what was drawn before the window was opened
    EXPECT_EQ(Graphics::LastFrame().Calls, 11);
    for (const auto& [name, change] : CHANGES) {
        SCOPED_TRACE(name);
        const Image plain = Draw(1);
        const Image kept = Draw(ENOUGH);
        EXPECT_EQ(Graphics::LastFrame().Calls, 2);
        EXPECT_LE(Difference(plain, kept), 3);
        change();
        EXPECT_GT(Difference(kept, Draw(1)), 20);
    }
}

// Sprites that write to the depth buffer can't be replaced by a cached picture. The picture has no depth, so things
// behind them would become visible.
TEST_F(StaticDrawCacheTests, DoesNotCacheSpritesThatWriteDepth) {
    Picture->SetPixels(std::vector{Color32(255, 255, 255)});
    Sprites[3]->SharedMaterial()->Set("_ZWrite", 1.f);
    MeshRenderer& behind = Scene.Add("VertexColor", nullptr, 20, {0, 0, 50});
    behind.SharedMaterial()->Set("_ZTest", 4.f);
    SpriteWriter(*behind.GetMesh()).Add({-50, -20, 100, 40}, {}, {200, 0, 0});
    const Image plain = Draw(1);
    EXPECT_LE(Difference(plain, Draw(20)), 3);
}
