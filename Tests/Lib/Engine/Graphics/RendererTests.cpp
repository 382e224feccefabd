/*
 * Checks the order in which viewports draw batches, models, particles and texts, which areas a
 * view counts as visible, and how texts lay out and refresh their glyphs. Most tests create
 * viewports through Stage.Action, call Render, and then read what it left behind: notes from
 * NotingBatch, material queues or vertices. The render has to come before the reading, since
 * changes show up there only after it. One test changes texts at random, repeats the recorded
 * changes on fresh texts and compares the two batches.
 */
#include "Lib/Core/Math/Hermite2d.h"
#include "Lib/Engine/Graphics/GfxRenderActionDebug.h"
#include "Lib/Engine/Graphics/GfxText.h"
#include "Platform/Base/Random.h"
#include "Platform/Graphics/ParticleSystem.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Text/Font.h"
#include "Tests/Support/CapturedLog.h"
#include "Tests/Support/GfxStage.h"
#include "Tests/Support/PictureScene.h"

namespace qd {
namespace {

// Members are destroyed in reverse order, so Stage goes first, then Scene, and Log still captures
// what the other two report while they end.
struct RendererTest : testing::Test {
    CapturedLog Log;
    World Scene;
    GfxStage Stage;
};

// Records when and how it was drawn.
struct NotingBatch : GfxInstanceBase {
    explicit NotingBatch(GfxViewport& viewport) : GfxInstanceBase(viewport, "note", New<Material>("VertexColor")) {}

    // All instances add to one string, so it shows the order of updates across viewports too. It
    // has to be cleared before a frame, or earlier notes stay in it.
    void Update(const GfxFrameInfo& frame) override { sNotes += GetNote(frame); }

    std::string GetNote(const GfxFrameInfo& frame) const {
        return std::string(1, Mark) + ToText(frame.Order) + (frame.IsRefreshed ? "! " : " ");
    }

    bool IsFull() const override { return IsCrowded; }

    char Mark = '?';
    bool IsCrowded = false;
    static inline std::string sNotes;
};

}  // namespace

// Each viewport starts its orders at a multiple of 1000 and counts up by one for each batch drawn.
// The batches are added as font, shape, sprite but come out as sprite, shape, font, so their kind
// decides and not their creation.
TEST_F(RendererTest, DrawsBatchesInTheOrderOfTheirKinds) {
    GfxViewport &back = Stage.Action->CreateViewport({.Name = "back"}),
                &front = Stage.Action->CreateViewport({.Name = "front"});
    const auto add = [](GfxViewport& viewport, GfxBatchKind kind, std::string_view key, char mark) -> NotingBatch& {
        NotingBatch& batch = viewport.FindOrMake<NotingBatch>(kind, key, [&] { return New<NotingBatch>(viewport); });
        batch.Mark = mark;
        return batch;
    };
    const auto frame = [] {
        NotingBatch::sNotes.clear();
        Gfx::Inst().Render(0);
        return NotingBatch::sNotes;
    };
    add(back, GfxBatchKind::Font, "a", 'f');
    NotingBatch& shape = add(back, GfxBatchKind::Shape, "a", 's');
    add(back, GfxBatchKind::Sprite, "a", 'p');
    add(front, GfxBatchKind::Sprite, "a", 'q');
    EXPECT_EQ(&add(back, GfxBatchKind::Shape, "a", 's'), &shape);
    EXPECT_EQ(frame(), "p0! s1! f2! q1000! ");
    // With s full, the same key gives a second batch t. It is drawn right after s, and the font
    // moves from 2 to 3.
    shape.IsCrowded = true;
    add(back, GfxBatchKind::Shape, "a", 't');
    EXPECT_EQ(frame(), "p0! s1! t2! f3! q1000! ");
    back.SetShapeVisibility(false);
    EXPECT_EQ(frame(), "p0! f1! q1000! ");
    // A viewport that is not in front goes before the existing ones. It has no batches but still
    // takes the range from 0, which moves back to 1000 and front to 2000.
    Stage.Action->CreateViewport({.Name = "first", .IsInFront = false});
    EXPECT_EQ(frame(), "p1000! f1001! q2000! ");
    EXPECT_THROW(Stage.Action->CreateViewport({.Name = "front"}), Error);
    EXPECT_EQ(Gfx::Inst().GetViewport("front"), &front);
    EXPECT_NE(Log.Reports().find("Viewport is already registered: front"), std::string::npos);
    Stage.Action->Reset();
    EXPECT_EQ(Gfx::Inst().GetViewport("front"), nullptr);
}

// With a frequency of 3, a viewport refreshes in one frame out of three. The three have to spread
// out, so that an ordinary frame has exactly one refresh.
TEST_F(RendererTest, ViewportsWithRareRefreshesTakeTurns) {
    std::vector<GfxViewport*> viewports;
    for (std::string_view name : {"a", "b", "c"}) {
        GfxViewport& viewport = Stage.Action->CreateViewport({.Name = name, .RefreshFrequency = 3});
        viewport.FindOrMake<NotingBatch>(GfxBatchKind::Sprite, "", [&] { return New<NotingBatch>(viewport); }).Mark =
            name[0];
    }
    std::string renewed;
    for (int frame = 0; frame < 6; ++frame) {
        NotingBatch::sNotes.clear();
        if (frame == 5) Gfx::Inst().ForceViewportRefresh();
        Gfx::Inst().Render(0);
        const std::string& notes = NotingBatch::sNotes;
        const auto count = std::ranges::count(notes, '!');
        EXPECT_EQ(count, frame == 5 ? 3 : 1) << notes;
        // Takes the mark of the refreshed batch. In "a0 b1000! c2000 " the '!' is at 8 and the
        // last space before it at 2, so the mark is at 3. If the first note is the refreshed one,
        // rfind gives npos, and adding 1 wraps to 0, which is again the mark.
        if (frame < 3) renewed += notes[notes.rfind(' ', notes.find('!')) + 1];
    }
    std::ranges::sort(renewed);
    EXPECT_EQ(renewed, "abc");
}

TEST_F(RendererTest, RenderActionsAreSortedByOrder) {
    std::string order;
    for (float depth : {3.f, -1.f, 2.f}) {
        GfxRenderAction& action = New<SceneObject>("Pass")->Add<GfxRenderAction>();
        action.Name = ToText(depth);
        action.SetOrder(depth);
        Gfx::Inst().RegisterRenderAction(action);
    }
    for (const GfxRenderAction* action : Gfx::Inst().GetRenderActions()) order += action->Name + " ";
    EXPECT_EQ(order, "-1 Game 2 3 ");
    EXPECT_EQ(Gfx::Inst().GetRenderAction("nobody"), nullptr);
}

TEST_F(RendererTest, DrawsModelsBehindBatchesAndParticlesInFront) {
    Stage.Action->CreateViewport({.Name = "back"});
    // Being created second, this viewport has the queues from 1000 to 1999. Models take the first
    // of them and particles the last, which leaves the numbers between for batches.
    GfxViewport& front = Stage.Action->CreateViewport({.Name = "front", .CullingLayer = 4});
    const auto model = New<SceneObject>("Model"), smoke = New<SceneObject>("Smoke", model.Get());
    model->Add<MeshRenderer>().SetMaterial(New<Material>("TexturedMesh"));
    smoke->Add<ParticleSystem>().SetMaterial(New<Material>("TexturedColorSprite"));
    front.AddEngineMesh(*model, GfxViewport::Whole::WITH_SUBTREE);
    Gfx::Inst().Render(0);
    EXPECT_EQ(model->Get<Renderer>()->SharedMaterial()->Queue(), 1000);
    EXPECT_EQ(smoke->Get<Renderer>()->SharedMaterial()->Queue(), 1999);
    EXPECT_EQ(smoke->Layer(), 4);
    EXPECT_TRUE(model->Parent());
    front.RemoveEngineMesh(*model, GfxViewport::Whole::WITH_SUBTREE);
    EXPECT_TRUE(front.EngineMeshes().empty());
    EXPECT_FALSE(model->Parent());
}

// If two models cross each other, the later one must be completely in front.
TEST(GfxViewport, CrossingModelsDoNotCutThroughEachOther) {
    // The two quads are turned by 40 and -40 degrees about the vertical axis and cross in the
    // middle. By depth alone, each would be in front on one side, and one side of the picture
    // would be red.
    PictureScene scene(60, 20);
    Camera& camera = scene.AddCamera(10);
    auto& pass = camera.Object().Add<GfxRenderAction>();
    pass.SetCamera(&camera);
    GfxViewport& ships = pass.CreateViewport({.Name = "crossing", .DepthNear = -500, .DepthFar = -400});
    const auto add = [&](Color32 tint, float degrees) {
        const auto top = New<SceneObject>("Bone");
        MeshRenderer& shape = scene.Add("TexturedMesh", nullptr, 0);
        const ModelVertex corners[] = {{{-30, -10, 0}, -AXIS_Z, {}, {}, tint}, {{30, -10, 0}, -AXIS_Z, {}, {}, tint},
            {{-30, 10, 0}, -AXIS_Z, {}, {}, tint}, {{30, 10, 0}, -AXIS_Z, {}, {}, tint}};
        shape.GetMesh()->SetVertices(std::span<const ModelVertex>(corners));
        shape.GetMesh()->SetTriangles(std::array<uint32_t, 12>{0, 1, 2, 2, 1, 3, 0, 2, 1, 2, 3, 1});
        shape.GetMesh()->CalculateBounds();
        shape.Object().SetParent(top.Get());
        shape.Object().SetRotation(AngleAxis(degrees, AXIS_Y));
        ships.AddEngineMesh(*top, GfxViewport::Whole::WITH_SUBTREE);
        return shape.SharedMaterial();
    };
    add({255, 0, 0}, 40);
    const Ref<Material> last = add({0, 255, 0}, -40);
    for (int frame = 0; frame < 2; ++frame) pass.Render(0);
    scene.Draw();
    const Image image = Screen::ReadPixels();
    for (int x : {15, 29, 45}) EXPECT_GT(image.At(x, 10)[1], 100) << x;
    camera.Object().DestroyNow();
}

TEST(GfxViewFrustum, FindsAreasThatAreVisibleAndLargeEnough) {
    const GfxViewFrustum view{.MinX = 0, .MaxX = 100, .MinY = 0, .MaxY = 50, .MinWorldSize = 2};

    // Touching an edge counts as visible: an area from -5 with width 5 ends at 0 and passes, one
    // from -6 ends at -1 and does not. An area of 1 by 1 is too small for the minimum of 2, but 1
    // by 3 passes, so a narrow width alone does not rule it out.
    const struct {
        Rect Area;
        bool IsVisible, IsWorthIt;
    } ROWS[] = {{{10, 10, 5, 5}, true, true}, {{-5, 0, 5, 5}, true, true}, {{-6, 0, 5, 5}, false, false},
        {{100, 50, 5, 5}, true, true}, {{10, 10, 1, 1}, true, false}, {{10, 10, 1, 3}, true, true}};

    for (const auto& row : ROWS) {
        EXPECT_EQ(view.IsAreaVisible(row.Area), row.IsVisible) << ToText(row.Area.Min());
        EXPECT_EQ(view.IsLargerAreaVisible(row.Area), row.IsWorthIt) << ToText(row.Area.Min());
    }
    // The margin is a part of each extent: 0.1 of the width 100 lifts x from -20 to 10, and 0.1 of
    // the height 50 lowers y from 49 to 45.
    EXPECT_EQ(view.ClampToFrustum({-20, 49}, 0.1f), Vector2(10, 45));
    EXPECT_EQ(view.ClampToFrustum({50, 20}, 0.1f), Vector2(50, 20));
}

// ---- Texts ----

TEST_F(RendererTest, TextsUseSeveralPagesOfTheFont) {
    Stage.Action->CreateViewport({.Name = "labels"});
    const auto pages = [] { return GlyphPages::Shared()->Pages().size(); };
    std::vector<Ref<GfxText>> texts;
    size_t letters = 0;
    // Adds letters in more and more sizes until the font's first page is full.
    for (int size = 150; pages() < 2 || texts.size() < 4; ++size) {
        texts.push_back(Gfx::Inst().CreateText(static_cast<float>(size), "labels"));
        texts.back()->SetText("ABCDEFGH");
        texts.back()->SetPosition({-100, 0});
        letters += 8;
        Gfx::Inst().Render(0);
    }
    Gfx::Inst().Render(0);
    size_t shown = 0;
    // Counts quads over the meshes of all pages, four vertices to a letter. A letter lost or drawn
    // twice at the change of page would show in the sum.
    for (const MeshRenderer* renderer : Gfx::Inst().RenderActionsObject().GetAllInSubtree<MeshRenderer>())
        shown += renderer->GetMesh()->VertexCount() / 4;
    EXPECT_EQ(shown, letters);
}

// Changes texts at random. A batch that has existed all the time must show the same as a new one.
TEST_F(RendererTest, UpdatedBatchesOfTextsEqualNewOnes) {
    Stage.Action->CreateViewport({.Name = "old"});
    // Each entry holds a text and the changes made through Tell, so that TellTheSame can repeat
    // them. A change made on Shown directly would be missing from the replay.
    std::vector<Told<GfxText>> told;
    Random random(11);
    for (int frame = 0; frame < 300; ++frame) {
        for (int change = random.Range(0, 5); change > 0; --change) {
            const auto which = static_cast<size_t>(random.Range(0, static_cast<int>(told.size())));
            // The changes copy place and number, because they run again in later frames when these
            // locals are gone.
            const Vector2 place(random.Range(-300.f, 300.f), random.Range(-250.f, 250.f));
            const int kind = told.empty() ? 0 : random.Range(0, 10), number = random.Range(0, 100);
            if (kind == 0) told.push_back({Gfx::Inst().CreateText(20, "old")});
            else if (kind == 1) {
                told[which].Shown->Dispose();
                told.erase(told.begin() + static_cast<ptrdiff_t>(which));
            } else if (kind <= 3) told[which].Tell([=](GfxText& text) { text.SetText("Fleet " + ToText(number)); });
            else if (kind <= 5) told[which].Tell([=](GfxText& text) { text.SetPosition(place); });
            else if (kind == 6)
                told[which].Tell([=](GfxText& text) { text.SetScale(0.5f + static_cast<float>(number % 3)); });
            else if (kind == 7) told[which].Tell([=](GfxText& text) { text.SetAlignment(1 << number % 8); });
            else if (kind == 8) told[which].Tell([=](GfxText& text) { text.SetVisible(number % 2 == 0); });
            else told[which].Tell([=](GfxText& text) { text.SetAlphaOverride(number % 9 - 1, 100); });
        }
        if (frame % 9 == 0) Stage.Seen->Object().SetPosition({random.Range(-80.f, 80.f), 0, 0});
        Gfx::Inst().Render(0.01f);

        // The old batch is brought up to date before this viewport exists. The second render
        // passes 0 seconds, so it fills the fresh batch without moving time on.
        GfxViewport& fresh = Stage.Action->CreateViewport({.Name = "fresh"});
        std::vector<Ref<GfxText>> texts;
        for (const Told<GfxText>& one : told) {
            texts.push_back(Gfx::Inst().CreateText(20, "fresh"));
            one.TellTheSame(*texts.back());
        }
        Gfx::Inst().Render(0);
        Stage.ExpectSame("old # dynamic font", "fresh # dynamic font");
        Stage.Action->RemoveViewport(fresh);
        Ref(&fresh)->Dispose();
        // A fatal failure inside a helper returns only from the helper, so the loop has to ask for
        // it to stop at the first bad frame.
        if (HasFatalFailure()) FAIL() << "in frame " << frame;
        Scene.RunFrame();
    }
}

TEST_F(RendererTest, TextsFollowTheirDataContext) {
    Context::Init();
    Context::Root().SetItem("fleet.name", "Ore");
    Stage.Action->CreateViewport({.Name = "labels"});
    const Ref<GfxText> text = Gfx::Inst().CreateText(20, "labels");
    text->SetText("[name] &#91;1&#93;");
    text->SetContext(Context::Root().Exists("fleet"));
    EXPECT_EQ(text->Text(), "Ore [1]");
    // Renders first, so that changes to the text have reached the mesh. Spaces have no quad: "Ore
    // [1]" has seven characters and six glyphs, "Gold ore [1]" has twelve and ten.
    const auto glyphs = [&] {
        Gfx::Inst().Render(0);
        return Stage.Shown("labels # dynamic font").size() / 4;
    };
    EXPECT_EQ(glyphs(), 6u);
    Context::Root().SetItem("fleet.name", "Gold ore");
    EXPECT_EQ(text->Text(), "Gold ore [1]");
    EXPECT_EQ(glyphs(), 10u);
    text->SetPosition({5000, 0});
    EXPECT_EQ(glyphs(), 0u) << "out of view";
    text->SetPosition({});
    EXPECT_EQ(glyphs(), 10u);
    // The loop pushes the text left in steps of 5 until nothing of it is in view. It then moves on
    // by half its width, little enough that doubling the scale must bring it back without a new
    // position.
    float x = 0;
    while (glyphs()) text->SetPosition({x -= 5, 0});
    const float width = text->AlignedArea().width;
    text->SetPosition({x - width / 2, 0});
    EXPECT_EQ(glyphs(), 0u);
    text->SetScale(2);
    EXPECT_EQ(glyphs(), 10u) << "it has grown into the view";
    EXPECT_NEAR(text->AlignedArea().width, 2 * width, width / 20);
    text->Dispose();
    EXPECT_EQ(glyphs(), 0u);
    Context::Root().SetItem("fleet.name", "nobody listens");
}

TEST_F(RendererTest, TextsAreAlignedInTheirBox) {
    Stage.Action->CreateViewport({.Name = "labels"});
    const Ref<GfxText> text = Gfx::Inst().CreateText(20, "labels");
    text->SetText("MMM");
    text->SetSize({100, 40});
    text->SetIndent({10, 0, 10, 0});
    text->SetPosition({-50, -20});
    Gfx::Inst().Render(0);
    const Vector2 size = text->AlignedArea().Size();
    EXPECT_GT(size.x, 30);
    EXPECT_GT(size.y, 10);

    // The box spans -50 to 50 and -20 to 20. The indents take 10 from the left and right, so
    // left-aligned text starts at -40 and right-aligned text ends at 40. Centred text begins at
    // minus half its size, because the box is centred on the origin.
    const struct {
        int Alignment;
        Vector2 Corner;
    } ROWS[] = {{GfxText::AlignLeft, {-40, -20}}, {GfxText::AlignRight, {40 - size.x, -20}},
        {GfxText::AlignCenter | GfxText::AlignCenterVertical, size * -0.5f}};

    for (const auto& row : ROWS) {
        text->SetAlignment(row.Alignment);
        EXPECT_LT(distance(text->AlignedArea().Min(), row.Corner), 0.01f) << row.Alignment;
        Gfx::Inst().Render(0);
        float left = 1000, right = -1000;
        for (const SpriteVertex& vertex : Stage.Shown("labels # dynamic font")) {
            left = std::min(left, vertex.Position.x);
            right = std::max(right, vertex.Position.x);
        }
        EXPECT_NEAR(left, row.Corner.x, 3);
        EXPECT_NEAR(right, row.Corner.x + size.x, 3);
    }
}

}  // namespace qd
