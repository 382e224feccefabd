// Lets a test check what the renderer draws, with cameras, viewports and atlases.
#pragma once
#include "Lib/Core/Data/AtlasManifestLoader.h"
#include "Lib/Core/GfxQualitySettings.h"
#include "Lib/Engine/Graphics/AtlasLoader.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxRenderAction.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/QuadWriter.h"
#include "Platform/Scene/World.h"
#include "Platform/Text/Font.h"
#include "Tests/Support/BuiltInContent.h"
#include <cstring>
#include <functional>

namespace qd {

// Returns the files of two atlases, "colors" and "signs". Their pictures have 16 x 16 pixels: "red", "green", "flag"
// with three frames, and "arrow" with a white top left corner.
inline std::vector<std::pair<std::string, std::string>> TestAtlasFiles() {
    constexpr int SIDE = 16;
    const auto draw = [](std::initializer_list<Color32> colors, bool hasCorners) {
        Image image(SIDE * static_cast<int>(colors.size()), SIDE);
        for (int x = 0; x < image.Width; ++x)
            for (int y = 0; y < SIDE; ++y) {
                const Color32 color = hasCorners && x % SIDE < 6 && y < 6 ? Color32(255, 255, 255)
                                                                          : colors.begin()[x / SIDE];
                std::copy_n(&color.r, 4, image.At(x, y));
            }
        return WritePng(image);
    };
    const auto frame = [](int number, int count) {
        return FillPlaceholders(R"({"Umin": {0}, "Umax": {1}, "Vmin": 0, "Vmax": 1, "HotspotX": 8, "HotspotY": 8})",
            static_cast<double>(number) / count, static_cast<double>(number + 1) / count);
    };
    return {{"atlases/colors.png",
                draw({{220, 40, 30}, {40, 190, 60}, {60, 90, 230}, {230, 200, 60}, {200, 80, 220}}, false)},
        {"atlases/signs.png", draw({{70, 80, 100}}, true)},
        {"atlases/colors.asset",
            R"({"is": "AtlasFrameParams", "Size": [80, 16], "Url": "atlases/colors.png", "Frames": [{"Key": "red", "FrameInfo": [)"
                + frame(0, 5) + R"(]}, {"Key": "green", "FrameInfo": [)" + frame(1, 5)
                + R"(]}, {"Key": "flag", "FrameInfo": [)" + frame(2, 5) + ", " + frame(3, 5) + ", " + frame(4, 5)
                + "]}]}"},
        {"atlases/signs.asset",
            R"({"is": "AtlasFrameParams", "Size": [16, 16], "Url": "atlases/signs.png", "Frames": [{"Key": "arrow", "FrameInfo": [)"
                + frame(0, 1) + "]}]}"},
        {"data/atlasmanifest.txt",
            "atlases/colors.asset:red\natlases/colors.asset:green\natlases/colors.asset:flag\natlases/signs.asset:arrow\natlases/none.asset:lost\n"}};
}

// An object that a batch draws, with all changes so far. The same changes can be made to a new object, to compare both.
template <class T> struct Told {
    void Tell(std::function<void(T&)> change) {
        change(*Shown);
        Changes.push_back(std::move(change));
    }
    void TellTheSame(T& other) const {
        for (const auto& change : Changes) change(other);
    }
    Ref<T> Shown;
    std::vector<std::function<void(T&)>> Changes = {};
};

// Begins with empty pages for glyphs, as a new program does. Other tests may have filled the first page, so that a text
// lies on two pages and needs two batches.
inline void BeginNewGlyphPages() {
    GlyphPages& pages = *GlyphPages::Shared();
    if (pages.Pages().size() < 2) return;
    const std::vector<uint8_t> row(GlyphPages::SIDE);
    while (pages.Pages().size() <= GlyphPages::KEPT) {
        Glyph large{.Width = GlyphPages::SIDE - 2, .Height = GlyphPages::SIDE - 2};
        pages.Add(large, row.data(), 0);
    }
    pages.EndFrame();
}

// Draws with one camera, which sees 200 units up and down from (0, 0). There must be a `World` already.
class GfxStage {
public:
    explicit GfxStage(const std::vector<std::pair<std::string, std::string>>& files = TestAtlasFiles())
        : Content(files) {
        BeginNewGlyphPages();
        AtlasManifestLoader::RecreateSingleton();
        Gfx::RecreateSingleton();
        Gfx::Inst().Init();
        Seen = &New<SceneObject>("Camera")->Add<Camera>();
        Seen->SetSize(200);
        Seen->SetNearAndFar(-1000, 1000);
        Action = &Seen->Object().Add<GfxRenderAction>();
        Action->Name = "Game";
        Action->SetCamera(Seen.Get());
        Gfx::Inst().RegisterRenderAction(*Action);
    }
    ~GfxStage() {
        if (Seen) Seen->Object().DestroyNow();
        AtlasManifestLoader::RecreateSingleton();
        EndFrame();
    }
    // Returns the atlas that contains a picture, with its texture loaded.
    Ref<GfxTextureAtlas> Load(std::string_view picture) {
        struct Waiting : ZelObject {
            void OnLoaded(Ref<GfxTextureAtlas> atlas) { Atlas = atlas; }
            Ref<GfxTextureAtlas> Atlas;
        };
        const auto waiting = New<Waiting>();
        AtlasLoader::Load(picture, GfxTextureAtlas::LoadedCall::Make<&Waiting::OnLoaded>(waiting.Get()));
        Content.Load();
        return waiting->Atlas;
    }
    // Returns what a batch draws. It is found by its object's name, such as "layer # atlases/colors.asset".
    std::vector<SpriteVertex> Shown(std::string_view batch) const {
        for (const MeshRenderer* renderer : Gfx::Inst().RenderActionsObject().GetAllInSubtree<MeshRenderer>()) {
            if (renderer->Object().Name() != batch) continue;
            const auto vertices = renderer->GetMesh()->Vertices<SpriteVertex>();
            return {vertices.begin(), vertices.end()};
        }
        return {};
    }

    // The test fails if the two batches draw something different.
    void ExpectSame(std::string_view old, std::string_view fresh) const {
        const std::vector<SpriteVertex> seen = Shown(old), expected = Shown(fresh);
        ASSERT_EQ(seen.size(), expected.size());
        ASSERT_TRUE(seen.empty() || std::memcmp(seen.data(), expected.data(), seen.size() * sizeof(SpriteVertex)) == 0);
    }

    BuiltInContent Content;
    WeakRef<Camera> Seen;
    WeakRef<GfxRenderAction> Action;
};

}  // namespace qd
