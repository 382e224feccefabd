/*
 * Checks how sprites end up as corners in the batches of a viewport, and how animations choose
 * their frames. A test creates a viewport on the stage, makes sprites that name it, renders, and
 * reads the corners back or asks the sprites for their area, depth and frame. The largest test
 * keeps its own list of what each sprite was told, and builds a second viewport from it to compare
 * the two. The last test drives FrameAnimator alone, without a stage.
 */
#include "Lib/Engine/Graphics/GfxContainer.h"
#include "Lib/Engine/Graphics/GfxSprite.h"
#include "Lib/Engine/Graphics/GfxSpriteAtlasInstance.h"
#include "Platform/Base/Random.h"
#include "Tests/Support/Allocations.h"
#include "Tests/Support/CapturedLog.h"
#include "Tests/Support/GfxStage.h"

namespace qd {
namespace {

DisplayParams ParamsOf(std::string_view picture, DisplayParams::DisplayType type = DisplayParams::DisplayType::Bitmap) {
    DisplayParams params;
    params.Url = picture;
    params.Type = type;
    params.FrameBitmapParams.FrameSpeed = 0.1f;
    return params;
}

struct SpriteTest : testing::Test {
    CapturedLog Log;
    World Scene;
    GfxStage Stage;
};

// The last values that a sprite was given.
struct ToldSprite {
    Ref<GfxSprite> Sprite;
    Vector2 Position{};
    float Depth = 0;
    Color32 Color{255, 255, 255};
    bool IsVisible = true;
    int Frame = 0;

    void Tell(GfxSprite& sprite) const {
        sprite.SetPosition(Position);
        sprite.SetDepth(Depth);
        sprite.SetColor(Color);
        sprite.SetVisible(IsVisible);
        sprite.SetFrame(Frame);
    }
};

// Returns what a batch shows in the view. To keep its sprites in order, a batch gives each a slightly smaller depth
// than the one before. These small differences are checked, but aren't in the result.
std::vector<std::string> SeenOf(const GfxStage& stage, std::string_view batch, bool isSorted) {
    std::vector<std::string> seen;
    const std::vector<SpriteVertex> corners = stage.Shown(batch);
    for (size_t i = 0; i < corners.size(); i += 4) {
        const Vector2 first(corners[i].Position), last(corners[i + 3].Position);
        // A batch can keep sprites beyond the edge of the view, so an old and a new batch may
        // differ there. Only quads that touch the view are compared.
        if (!stage.Action->ViewFrustum.IsAreaVisible(Rect::Between(first, last))) continue;
        std::string& quad = seen.emplace_back();
        for (size_t corner = i; corner < i + 4; ++corner) {
            // In a sorted batch, dividing by ten and rounding removes the small differences: 20.3
            // and 19.8 both become 2. An unsorted batch is compared by its exact depth.
            const SpriteVertex& at = corners[corner];
            // adding 0 turns -0 into 0
            const float depth = isSorted ? std::round(at.Position.z / 10) + 0.f : at.Position.z;
            quad += fmt::format(
                "{} {} {} {} {} {}; ", at.Position.x, at.Position.y, depth, at.Uv.x, at.Uv.y, at.Tint.r);
        }
        // The depth must fall strictly, so an equal one is marked, too. The quad before is the one
        // at i - 4 in the batch, even if that was out of view and left no text.
        if (isSorted && i > 0 && corners[i].Position.z >= corners[i - 4].Position.z) quad += "behind the one before";
    }
    return seen;
}

}  // namespace

// Changes sprites at random. A batch that has existed all the time must show the same as a new one.
TEST_F(SpriteTest, UpdatedBatchesEqualNewOnes) {
    const Ref<GfxTextureAtlas> atlas = Stage.Load("red");
    ASSERT_TRUE(atlas) << Log.Lines();
    const DisplayParams still = ParamsOf("red");
    DisplayParams animated = ParamsOf("flag", DisplayParams::DisplayType::FrameBitmap);
    animated.FrameBitmapParams.FrameSpeed = 0;  // the test chooses the frames itself

    const struct {
        int Sprites, Frames;
        bool Sorts;
    } ROWS[] = {{0, 400, false}, {0, 400, true}, {20000, 4, true}};

    for (const auto& row : ROWS) {
        SCOPED_TRACE(testing::Message() << row.Sprites << (row.Sorts ? " sorted" : ""));
        Random random(7);
        const auto place = [&] { return Vector2(random.Range(-400.f, 400.f), random.Range(-300.f, 300.f)); };
        GfxViewport& old = Stage.Action->CreateViewport({.Name = "old", .DepthFar = 100});
        old.AutoSort = row.Sorts;
        std::vector<ToldSprite> told;
        const auto add = [&] {
            // For whole numbers, Range leaves out its upper bound, as the index into `told` below
            // relies on. So this is 0 or 1, and about half of the sprites are animated.
            const bool isAnimated = random.Range(0, 2) == 0;
            ToldSprite& one = told.emplace_back(New<GfxSprite>("old", atlas, isAnimated ? animated : still));
            one.Position = place();
            one.Depth = static_cast<float>(random.Range(0, 5));
            one.Tell(*one.Sprite);
        };
        for (int i = 0; i < row.Sprites; ++i) add();
        for (int frame = 0; frame < row.Frames; ++frame) {
            for (int change = random.Range(0, 6); change > 0; --change) {
                // The kinds run from 0 to 8: 0 adds a sprite, 1 to 3 move one, 4 to 7 change its
                // depth, color, visibility or frame, and 8 removes it. With no sprites left,
                // adding is the only choice.
                const int kind = random.Range(0, 9);
                if (told.empty() || kind == 0) {
                    add();
                    continue;
                }
                const auto which = static_cast<size_t>(random.Range(0, static_cast<int>(told.size())));
                ToldSprite& one = told[which];
                if (kind <= 3) one.Position = place();
                else if (kind == 4) one.Depth = static_cast<float>(random.Range(0, 5));
                else if (kind == 5) one.Color = {static_cast<uint8_t>(random.Range(0, 256)), 0, 0};
                else if (kind == 6) one.IsVisible = !one.IsVisible;
                else if (kind == 7) one.Frame = random.Range(0, 3);
                else {
                    one.Sprite->Dispose();
                    told.erase(told.begin() + static_cast<ptrdiff_t>(which));
                    // After the erasure `one` refers to another element or to none, so Tell must
                    // not be reached.
                    continue;
                }
                one.Tell(*one.Sprite);
            }
            if (frame % 7 == 0) Stage.Seen->Object().SetPosition({place() * 0.3f, 0});
            // The old batch takes in the changes here, before the new viewport exists. The second
            // Render below lets no time pass, so both batches show the same moment.
            Gfx::Inst().Render(0.01f);

            GfxViewport& fresh = Stage.Action->CreateViewport({.Name = "fresh", .DepthFar = 100});
            fresh.AutoSort = row.Sorts;
            std::vector<Ref<GfxSprite>> sprites;
            // `told` keeps the order in which its sprites were made, and the new batch repeats it.
            // Otherwise sprites of equal depth could come out in a different order.
            for (const ToldSprite& one : told) {
                sprites.push_back(New<GfxSprite>("fresh", atlas, one.Sprite->Animator() ? animated : still));
                one.Tell(*sprites.back());
            }
            Gfx::Inst().Render(0);
            ASSERT_EQ(SeenOf(Stage, "old # atlases/colors.asset", row.Sorts),
                SeenOf(Stage, "fresh # atlases/colors.asset", row.Sorts));
            Stage.Action->RemoveViewport(fresh);
            Ref(&fresh)->Dispose();
            if (HasFatalFailure()) FAIL() << "in frame " << frame;
            EndFrame();
            Scene.RunFrame();  // deletes the objects of the new batch
        }
        Stage.Action->Reset();
        // Reset disposes the sprites although `told` still refers to them. The list can be empty
        // if the random changes have removed them all.
        EXPECT_TRUE(told.empty() || told[0].Sprite->IsDisposed());
        told.clear();
        Scene.RunFrame();
    }
}

// A batch contains sprites slightly outside of the view, so that it needn't be written anew for each small movement of
// the camera.
TEST_F(SpriteTest, SpritesBesideTheViewAppearWhenTheCameraMoves) {
    Stage.Action->CreateViewport({.Name = "layer"});
    const auto sprite = New<GfxSprite>("layer", Stage.Load("red"), ParamsOf("red"));
    sprite->SetPosition({0, 250});
    for (const bool isVisible : {false, true}) {
        sprite->SetVisible(isVisible);
        Gfx::Inst().Render(0.05f);
    }
    Stage.Seen->Object().SetPosition({0, 70, 0});
    Gfx::Inst().Render(0.05f);
    EXPECT_EQ(Stage.Shown("layer # atlases/colors.asset").size(), 4U);
}

TEST_F(SpriteTest, SteadyFramesAllocateNothing) {
    GfxViewport& viewport = Stage.Action->CreateViewport({.Name = "layer"});
    viewport.AutoSort = true;
    const Ref<GfxTextureAtlas> atlas = Stage.Load("red");
    std::vector<Ref<GfxSprite>> sprites;
    for (int i = 0; i < 500; ++i)
        sprites.push_back(New<GfxSprite>("layer", atlas,
            ParamsOf(i % 5 ? "red" : "flag",
                i % 5 ? DisplayParams::DisplayType::Bitmap : DisplayParams::DisplayType::FrameBitmap)));
    size_t before = 0;
    for (int frame = 0; frame < 40; ++frame) {
        for (size_t i = 0; i < sprites.size(); ++i)
            sprites[i]->SetPosition(
                {static_cast<float>((frame + static_cast<int>(i)) % 100), static_cast<float>(i % 90)});
        sprites[static_cast<size_t>(frame)]->SetDepth(static_cast<float>(frame % 4));
        // Frames 0 to 19 may still allocate. From this count on, twenty calls of Render and the
        // setters between them must do without new memory.
        if (frame == 20) before = CountAllocations();
        Gfx::Inst().Render(0.05f);
    }
    EXPECT_EQ(CountAllocations(), before);
}

// When a view ends, devices with little memory must be able to release its pictures.
TEST_F(SpriteTest, ReleasesTheAtlasWhenTheViewEnds) {
    GfxQuality::Level& memory = GfxQualitySettings::Inst().MemoryLevel;
    const GfxQuality::Level before = std::exchange(memory, GfxQuality::Level::Low);
    Stage.Action->CreateViewport({.Name = "layer"});
    const Ref<GfxTextureAtlas> atlas = Stage.Load("red");
    const auto sprite = New<GfxSprite>("layer", atlas, ParamsOf("red"));
    // A weak reference doesn't keep the texture alive. The atlas and the sprite are still held
    // here, so the texture must go although they exist.
    const WeakRef<Texture> texture = atlas->GetTexture();
    Stage.Action->Reset();
    Scene.RunFrame();
    EndFrame();
    // ASSERT would return on failure and leave the low memory level to the tests that follow.
    EXPECT_FALSE(texture);
    memory = before;
}

TEST_F(SpriteTest, IsPlacedByItsHotSpot) {
    Stage.Action->CreateViewport({.Name = "layer"});
    const Ref<GfxTextureAtlas> atlas = Stage.Load("flag");
    DisplayParams sized = ParamsOf("red");
    sized.BitmapParams.HotSpot = {4, 4};
    sized.BitmapParams.Area = {0, 0, 30, 20};
    const auto sprite = New<GfxSprite>("layer", atlas, sized);
    sprite->SetPosAdjustment({1, 2});
    sprite->SetPosition({10, 20});
    // This is position plus adjustment minus hot spot: 10 + 1 - 4 = 7 and 20 + 2 - 4 = 18. The
    // size comes from the given area.
    EXPECT_EQ(sprite->Area(), Rect(7, 18, 30, 20));

    const auto flag = New<GfxSprite>(
        "layer", atlas, ParamsOf("flag", DisplayParams::DisplayType::FrameBitmap), Mirroring::YES);
    flag->SetPosition({10, 20});
    // The mirrored picture of 16 by 16 is centered on its position: 10 - 8 = 2 and 20 - 8 = 12.
    EXPECT_EQ(flag->Area(), Rect(2, 12, 16, 16));

    const struct {
        int Frame, Shown;
    } FRAMES[] = {{1, 1}, {7, 1}, {-1, 2}, {-3, 0}};

    // The flag has three frames, and numbers beyond them wrap around in both directions: 7 is 2 *
    // 3 + 1 and shows 1, -1 shows the last frame, and -3 shows 0.
    for (const auto& row : FRAMES) {
        flag->SetFrame(row.Frame);
        EXPECT_EQ(flag->Animator()->CurrentFrame, row.Shown) << row.Frame;
    }
    flag->SetFrameProgress(0.5f);
    EXPECT_EQ(flag->Animator()->CurrentFrame, 2);
    EXPECT_FLOAT_EQ(sprite->Depth(), 1.0001f);
    // The parent's depth replaces the 1, and the small 0.0001 stays added to it.
    sprite->SetParentDepth(2);
    EXPECT_FLOAT_EQ(sprite->Depth(), 2.0001f);

    EXPECT_EQ(Log.Reports(), "");
    EXPECT_FALSE(New<GfxSprite>("nowhere", atlas, sized)->IsLoaded());
    EXPECT_FALSE(New<GfxSprite>("layer", atlas, ParamsOf("purple"))->IsLoaded());
    EXPECT_NE(Log.Reports().find("GfxSprite.Init failed to get atlas info for [purple]"), std::string::npos)
        << Log.Reports();
}

TEST_F(SpriteTest, AnimationsContinueInTheNextElementWithTheSameUrl) {
    Stage.Action->CreateViewport({.Name = "layer"});
    const Ref<GfxTextureAtlas> atlas = Stage.Load("flag");
    ContainerParams params;
    params.CacheAnimationTimeline = true;
    // All three elements show the same picture, so it is their own Url that connects them with a
    // timeline. Two of them share "a" and must still not be mixed up.
    for (std::string_view url : {"a", "b", "a"}) {
        ContainerElementParams& element = params.Elements.emplace_back();
        element.Url = url;
        element.DisplayParams = ParamsOf("flag", DisplayParams::DisplayType::FrameBitmap);
    }
    const auto framesOf = [](const GfxContainer& container) {
        std::string frames;
        for (const Ref<GfxDisplay>& element : container.Elements())
            frames += ToText(dynamic_cast<GfxSprite&>(*element).Animator()->CurrentFrame);
        return frames;
    };
    const auto first = New<GfxContainer>(params, "layer");
    for (int i = 0; i < 3; ++i) dynamic_cast<GfxSprite&>(*first->Elements()[static_cast<size_t>(i)]).SetFrame(2 - i);
    first->Dispose();
    // The declarations run in order, so `second` takes over the timelines, and `third` is made
    // while `second` is using them.
    const auto second = New<GfxContainer>(params, "layer"), third = New<GfxContainer>(params, "layer");
    EXPECT_EQ(framesOf(*second), "210");
    const std::string others = framesOf(*third);
    Gfx::Inst().Render(0.1f);
    // After one frame time, each element has moved on by one of its three frames: 2 to 0, 1 to 2,
    // and 0 to 1.
    EXPECT_EQ(framesOf(*second), "021") << "not at double speed";
    EXPECT_NE(framesOf(*third), others);
}

TEST(FrameAnimator, AdvancesFramesAndCountsLoops) {
    const struct {
        const char* Name;
        // A value of -1 repeats without end and isn't counted down. Otherwise Loops falls by one
        // when the last frame passes to the first, but the final loop stops on the last frame and
        // leaves Loops at 1.
        int Loops;
        // Speed is the time that a frame lasts. In "several at once", 0.45 seconds hold four whole
        // steps of 0.1, which lead from 3 over 4, 0 and 1 to 2.
        float Speed, Dt;
        int From, Frame, LoopsLeft;
        bool Finished;
    } ROWS[] = {{"too early", -1, 0.1f, 0.05f, 3, 3, -1, false}, {"several at once", -1, 0.1f, 0.45f, 3, 2, -1, false},
        {"one of two loops", 2, 0.1f, 0.15f, 4, 0, 1, false}, {"the last loop", 1, 0.1f, 0.35f, 3, 4, 1, true},
        {"none", 0, 0.1f, 0.15f, 4, 4, 0, true}, {"no speed", -1, 0, 10, 3, 3, -1, false}};

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        FrameBitmapParams params;
        params.Loops = row.Loops;
        params.FrameSpeed = row.Speed;
        FrameAnimator animator;
        animator.Init(params, 5);
        animator.CurrentFrame = row.From;
        // Update returns true for another frame or for a finished animation. With zero loops it is
        // therefore true, though the frame stays at 4.
        EXPECT_EQ(animator.Update(row.Dt), row.Frame != row.From || row.Finished);
        EXPECT_EQ(animator.CurrentFrame, row.Frame);
        EXPECT_EQ(animator.Loops, row.LoopsLeft);
        EXPECT_EQ(animator.Finished, row.Finished);
    }
}

}  // namespace qd
