#include "Lib/Engine/Graphics/GfxSprite.h"
#include "Platform/Base/Clock.h"
#include "Platform/Graphics/Texture.h"
#include "Tests/Support/CapturedLog.h"
#include "Tests/Support/GfxStage.h"

namespace qd {
namespace {

struct AtlasTest : testing::Test {
    struct Listener : Disposable {
        void OnLoaded(Ref<GfxTextureAtlas> atlas, std::string_view name) {
            Heard += std::string(name) + ":" + atlas->Name() + (atlas->IsTextureLoaded() ? " " : "(empty) ");
            Held.push_back(atlas);
            if (AsksAgain)
                AtlasLoader::Load("red", GfxTextureAtlas::LoadedCall::Make<&Listener::OnLoaded>(this, "again"));
            AsksAgain = false;
        }

        std::string Heard;
        std::vector<Ref<GfxTextureAtlas>> Held;
        bool AsksAgain = false;
    };

    void Ask(Listener& listener, std::string_view picture) {
        AtlasLoader::Load(picture, GfxTextureAtlas::LoadedCall::Make<&Listener::OnLoaded>(&listener, picture));
    }

    CapturedLog Log;
    World Scene;
};

}  // namespace

// Tries all orders of six out of seven events that can happen to a texture.
TEST_F(AtlasTest, LowResolutionNeverReplacesHighResolution) {
    GfxStage stage;
    const Ref<Texture> low = New<PixelTexture>(1, 1), high = New<PixelTexture>(2, 2);

    enum Step { LOW, NO_LOW, HIGH, NO_HIGH, WANT_LOW, WANT_HIGH, DROP, STEPS };

    constexpr int LENGTH = 6;
    int orders = 1;
    for (int i = 0; i < LENGTH; ++i) orders *= STEPS;
    for (int order = 0; order < orders; ++order) {
        const auto texture = New<GfxStreamedTexture>("atlases/none.png");
        TextureDetail wanted = TextureDetail::High;
        (void)texture->Get(wanted);
        Texture* shown = nullptr;
        std::string steps;
        for (int i = 0, rest = order; i < LENGTH; ++i, rest /= STEPS) {
            const auto step = static_cast<Step>(rest % STEPS);
            steps += ToText(static_cast<int>(step)) + " ";
            switch (step) {
                case LOW: texture->OnLoaded(low, TextureDetail::Low); break;
                case HIGH: texture->OnLoaded(high, TextureDetail::High); break;
                case NO_LOW: texture->OnFailed("", TextureDetail::Low); break;
                case NO_HIGH: texture->OnLoaded(nullptr, TextureDetail::High); break;
                case WANT_LOW: wanted = TextureDetail::Low; break;
                case WANT_HIGH: wanted = TextureDetail::High; break;
                default: texture->Drop(); shown = nullptr;
            }
            Texture* now = texture->Get(wanted).Get();
            const bool isNews = (step == HIGH && wanted == TextureDetail::High)
                || (step == LOW && wanted == TextureDetail::Low);
            ASSERT_TRUE(now || !shown) << steps;
            ASSERT_TRUE(shown != high.Get() || wanted == TextureDetail::Low || now == high.Get()) << steps;
            ASSERT_TRUE(shown != low.Get() || now == low.Get() || now == high.Get()) << steps;
            ASSERT_TRUE(!isNews || now == (step == HIGH ? high : low).Get()) << steps;
            shown = now;
        }
    }
}

TEST_F(AtlasTest, AnswersEachLoadOnce) {
    GfxStage stage;
    const auto listener = New<Listener>(), gone = New<Listener>();
    listener->AsksAgain = true;
    for (std::string_view picture : {"red", "flag", "arrow.png", "nobody", "lost"}) Ask(*listener, picture);
    Ask(*gone, "red");
    gone->Dispose();
    stage.Content.Load();
    const std::string heard = listener->Heard;
    for (std::string_view answer : {"red:atlases/colors.asset ", "flag:atlases/colors.asset ",
             "again:atlases/colors.asset ", "arrow.png:atlases/signs.asset ", "nobody:stand-in ", "lost:stand-in "})
        EXPECT_EQ(heard.find(answer), heard.rfind(answer)) << heard;
    EXPECT_EQ(std::ranges::count(heard, ' '), 6) << heard;
    EXPECT_EQ(gone->Heard, "");
    Ask(*listener, "nobody");
    EXPECT_EQ(Log.Lines().find("No atlas has the picture \"nobody\""),
        Log.Lines().rfind("No atlas has the picture \"nobody\""))
        << Log.Lines();
    listener->Heard.clear();
    Ask(*listener, "green");
    EXPECT_EQ(listener->Heard, "green:atlases/colors.asset ") << "at once";
}

TEST_F(AtlasTest, TriesMissingTexturesAgain) {
    Clock::Manual time;
    auto files = TestAtlasFiles();
    const auto picture = files[0];
    files.erase(files.begin());
    GfxStage stage(files);
    const Ref<GfxTextureAtlas> atlas = stage.Load("red");
    ASSERT_TRUE(atlas);
    const Texture* tile = atlas->GetTexture().Get();
    ASSERT_TRUE(tile) << "a tile stands in for it";
    const std::string folder = testing::TempDir() + "content" + std::to_string(getpid());
    ASSERT_TRUE(WriteFile(folder + "/" + picture.first, picture.second));
    Assets::SetFolder(folder);  // only now the new files are found
    for (float seconds : {1.f, 10.f}) {
        time.Advance(seconds);
        (void)atlas->GetTexture();
        stage.Content.Load();
        EXPECT_EQ(atlas->GetTexture().Get() == tile, seconds == 1) << "it is tried again, but not in each frame";
    }
}

TEST_F(AtlasTest, FindsMirroredPicturesAndPartsOfPictures) {
    GfxStage stage;
    const Ref<GfxTextureAtlas> atlas = stage.Load("green");
    const GfxTextureAtlasInfo* mirrored = atlas->GetInfo("green", Mirroring::YES);
    ASSERT_TRUE(mirrored);
    EXPECT_EQ(atlas->GetInfo("green", Mirroring::YES), mirrored);
    EXPECT_FLOAT_EQ(mirrored->Frames[0].Umin, 0.4f);
    EXPECT_FLOAT_EQ(mirrored->Frames[0].Umax, 0.2f);
    const GfxTextureAtlasInfo* part = atlas->GetInfo("green", Rect(4, 2, 8, 6));
    ASSERT_TRUE(part);
    EXPECT_EQ(atlas->GetInfo("green", Rect(4, 2, 8, 6)), part);
    EXPECT_FLOAT_EQ(part->Frames[0].Umin, 20.0f / 80);
    EXPECT_FLOAT_EQ(part->Frames[0].Vmax, 0.5f);
    EXPECT_EQ(atlas->GetInfo("purple"), nullptr);
}

// On devices with little memory, textures must be released when nothing is drawn with them any more.
TEST_F(AtlasTest, ReleasesTexturesWithTheLastSprite) {
    struct LittleMemory {
        LittleMemory() { GfxQualitySettings::Inst().MemoryLevel = GfxQuality::Level::Medium; }

        ~LittleMemory() { GfxQualitySettings::Inst().MemoryLevel = GfxQuality::Level::High; }
    } little;

    GfxStage stage;
    stage.Action->CreateViewport({.Name = "layer"});
    const Ref<GfxTextureAtlas> atlas = stage.Load("red");
    WeakRef<Texture> texture = atlas->GetTexture();
    DisplayParams params;
    params.Url = "red";
    const auto one = New<GfxSprite>("layer", atlas, params), other = New<GfxSprite>("layer", atlas, params);
    params.Url = "purple";
    New<GfxSprite>("layer", atlas, params)->Dispose();  // it was never drawn, so it has nothing to release
    Gfx::Inst().Render(0);
    one->Dispose();
    one->Dispose();
    Gfx::Inst().Render(0);
    EXPECT_TRUE(texture);
    other->Dispose();
    Gfx::Inst().Render(0);
    Scene.RunFrame();
    EXPECT_FALSE(texture);
    EXPECT_FALSE(atlas->IsTextureLoaded());
    stage.Content.Load();
    EXPECT_TRUE(atlas->IsTextureLoaded()) << "it comes back when it is asked for";
}

}  // namespace qd
