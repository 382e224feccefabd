/*
 * Covers the order of a frame's phases, timed steps, and the tree of scene objects with its
 * places, copies and searches. Components and phase handlers append words to sTold, and a test
 * compares that text with the exact course it expects. Most tests make their own World and drive
 * it by RunFrame, so nothing happens between their calls. The last test counts allocations to make
 * sure that running frames needs no new memory.
 */
#include "Platform/Base/Clock.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/World.h"
#include "Tests/Support/Allocations.h"
#include "Tests/Support/CapturedConsole.h"
#include <gtest/gtest.h>

namespace qd {

static std::string sTold;

// Tells its hooks with the name of its object. It has no description, which the test of copies
// relies on.
struct Telling : Component {
    void Tell(std::string_view what) { ((sTold += Object().Name()) += what) += ' '; }

    void OnCreated() override { Tell(".created"); }

    void OnEnabled() override { Tell(".enabled"); }

    void OnFirstFrame() override { Tell(".first"); }

    void OnFrame() override { Tell(".frame"); }

    void OnLateFrame() override { Tell(".late"); }

    void OnDisabled() override { Tell(".disabled"); }

    void OnZelDestroy() override {
        Component::OnZelDestroy();
        Tell(".destroyed");
    }
};

// Asks to run before other components. In the test below, the hooks of "game" come before those of
// "a" and "b" in each part of the frame.
struct Leading : Telling {
    static constexpr bool RUNS_FIRST = true;
};

struct Phases : ZelObject {
    explicit Phases(World& world) : mWorld(world) {
        world.During(FramePhase::INPUT).Add<&Phases::OnInput>(this);
        world.During(FramePhase::STEPS).Add<&Phases::OnSteps>(this);
        world.During(FramePhase::CAMERAS).Add<&Phases::OnCameras>(this);
        world.During(FramePhase::FRAME_END).Add<&Phases::OnEnd>(this);
    }

    void OnInput() { sTold += "input "; }

    void OnSteps() {
        sTold += "steps ";
        // Only the first STEPS phase makes an object. Its component comes too late for that
        // frame's OnFrame and OnLateFrame, gets its first-frame call after the late ones, and
        // joins fully in the next frame.
        if (std::exchange(MakesMore, false)) New<SceneObject>("new")->Add<Telling>();
    }

    void OnCameras() { sTold += "cameras "; }

    void OnEnd() { sTold += "end"; }

    World& mWorld;
    bool MakesMore = true;
};

TEST(World, RunsThePhasesOfAFrameInOrder) {
    World world;
    auto phases = New<Phases>(world);
    const auto toldBy = [](auto act) {
        sTold.clear();
        act();
        return sTold;
    };
    auto a = New<SceneObject>("a"), b = New<SceneObject>("b", a.Get()), game = New<SceneObject>("game");
    // Components in an inactive subtree aren't even created, so only "game" tells something at
    // first. When "a" becomes active, both components are created before either is enabled, the
    // parent's first.
    a->SetActive(false);
    EXPECT_EQ(toldBy([&] {
        b->Add<Telling>();
        a->Add<Telling>();
        game->Add<Leading>();
    }),
        "game.created game.enabled ");
    EXPECT_EQ(toldBy([&] { a->SetActive(true); }), "a.created b.created a.enabled b.enabled ");
    EXPECT_EQ(toldBy([&] { world.RunFrame(); }),
        "input game.first a.first b.first game.frame a.frame b.frame steps new.created new.enabled game.late a.late b.late new.first cameras end");
    // Destroy waits: "a" and "b" still take part in the whole next frame and end after its late
    // calls, before the cameras.
    a->Destroy();
    EXPECT_EQ(toldBy([&] { world.RunFrame(); }),
        "input game.frame a.frame b.frame new.frame steps game.late a.late b.late new.late a.disabled b.disabled a.destroyed b.destroyed cameras end");
}

TEST(World, RunsTimedStepsWhenTheyAreDue) {
    // Each frame lasts a quarter of a second.
    const struct {
        const char* Name;
        std::function<Wait()> Ask;
        const char* Told;
    } ROWS[] = {
        {"frames", [] { return Wait::NextFrame(); }, "x|xs|xs|xs|"},
        {"seconds", [] { return Wait::Seconds(0.5); }, "x|s|xs|s|"},
        {"no time", [] { return Wait::Seconds(0); }, "x|xs|xs|xs|"},
        {"once", [] { return Wait::Done(); }, "x|s|s|s|"},
        {"throws", []() -> Wait { throw std::runtime_error("no"); }, "x|s|s|s|"},
    };

    struct Owner : Component {};

    struct Marker : ZelObject {
        void OnSteps() { sTold += 's'; }
    };

    CapturedConsole quiet;
    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        Clock::Manual clock;
        World world;
        auto marker = New<Marker>();
        sTold.clear();
        world.During(FramePhase::STEPS).Add<&Marker::OnSteps>(marker.Get());
        Component& owner = New<SceneObject>("owner")->Add<Owner>();
        // The first step runs inside this call, which is why each expected text begins with "x".
        owner.RunSteps([&] {
            sTold += 'x';
            return row.Ask();
        });
        std::string told = std::exchange(sTold, "") + '|';
        for (int i = 0; i < 3; ++i) {
            clock.Advance(0.25);
            world.RunFrame();
            told += std::exchange(sTold, "") + '|';
        }
        EXPECT_EQ(told, row.Told);
    }
}

// ---- Scene objects ----

static bool IsNear(const Vector3& a, const Vector3& b) { return glm::distance(a, b) < 0.0001f; }

TEST(SceneObject, KeepsItsWorldPositionWhenItsParentChanges) {
    World world;
    auto outer = New<SceneObject>("outer"), inner = New<SceneObject>("inner", outer.Get()),
         moved = New<SceneObject>("moved");
    outer->SetLocalPosition({10, 0, 5});
    outer->SetLocalRotation(FromEuler({0, 0, 90}));
    outer->SetLocalScale(Vector3(2));
    inner->SetLocalPosition({1, 2, 3});
    // Scale, rotation and position apply in this order: (1, 2, 3) doubled is (2, 4, 6), turned by
    // 90 degrees about Z it is (-4, 2, 6), and adding (10, 0, 5) gives (6, 2, 11).
    EXPECT_TRUE(IsNear(inner->Position(), {6, 2, 11}));
    EXPECT_TRUE(IsNear(inner->ToLocal(inner->ToWorld({4, -5, 6})), {4, -5, 6}));
    moved->SetPosition({7, 7, 7});
    const uint32_t moves = moved->MoveCount();
    // Without a second argument, the place in the world is kept, though the new parent is turned
    // and twice as large.
    moved->SetParent(inner.Get());
    EXPECT_TRUE(
        IsNear(moved->Position(), {7, 7, 7}) && IsNear(moved->Scale(), Vector3(1)) && IsNear(moved->Up(), AXIS_Y));
    outer->SetPosition({11, 0, 5});
    EXPECT_TRUE(IsNear(moved->Position(), {8, 7, 7}));
    EXPECT_NE(moved->MoveCount(), moves);
    // An axis with scale 0 can't be divided by, so ToLocal must give 0 for it. The point (9, 0, 5)
    // is 2 away from the object, which lies along the turned Y axis and becomes 1 after halving.
    outer->SetLocalScale({0, 2, 2});  // as models do at first
    moved->SetPosition({11, 1, 5});
    EXPECT_TRUE(IsNear(outer->ToLocal({11, 3, 5}), {0, 0, 0}) && IsNear(outer->ToLocal({9, 0, 5}), {0, 1, 0}));
    // Here the local values stay, and without a parent they are the world's values.
    moved->SetParent(nullptr, Keep::LOCAL_PLACE);
    EXPECT_TRUE(IsNear(moved->Position(), moved->LocalPosition()));
}

class Pointing : public Component {
    DESCRIBED(Pointing, Component)
    FIELD(WeakRef<Pointing>, m_Other);
    FIELD(std::vector<WeakRef<SceneObject>>, m_Objects);
    DESCRIBED_END
public:
    void PointAt(Pointing& other) {
        m_Other = &other;
        m_Objects.emplace_back(&other.Object());
    }

    // Needs a call of PointAt before, as neither target is checked.
    std::string Targets() const { return m_Other->Object().Path() + " " + m_Objects[0]->Path(); }
};
DESCRIBE(Pointing)

TEST(SceneObject, ReferencesInACopyPointIntoTheCopy) {
    CapturedConsole console;
    World world;
    auto top = New<SceneObject>("top"), child = New<SceneObject>("child", top.Get()),
         outside = New<SceneObject>("outside");
    Pointing &a = top->Add<Pointing>(), &b = child->Add<Pointing>(), &c = outside->Add<Pointing>();
    // One reference stays within the copied tree and one leads out of it. The first must point to
    // the copied child, and the second must still point to "outside".
    a.PointAt(b);
    b.PointAt(c);
    child->Add<Telling>();
    child->SetActive(false);
    SceneObject& copy = top->Instantiate({1, 2, 3}, FromEuler({0, 0, 90}), outside.Get());
    EXPECT_EQ(copy.Get<Pointing>()->Targets(), "outside/top(Clone)/child outside/top(Clone)/child");
    EXPECT_EQ(copy.Children()[0]->Get<Pointing>()->Targets(), "outside outside");
    EXPECT_TRUE(!copy.Children()[0]->IsActive() && IsNear(copy.Position(), {1, 2, 3}));
    // Only the component that can't be copied is left out. Its object and the other component on
    // it are copied all the same.
    EXPECT_EQ(console.Lines(), "Scene: top/child: Telling isn't described, so it can't be copied\n");
}

// This isn't a component, so searches for it must recognise classes that also implement an
// interface. The protected destructor keeps anyone from deleting through it.
struct INumbered {
    virtual int Number() const = 0;
protected:
    ~INumbered() = default;
};

struct Numbered : Component, INumbered {
    int Number() const override { return static_cast<int>(Object().Children().size()); }
};

TEST(SceneObject, FindsActiveComponentsInSubtreeAndAncestors) {
    World world;
    const auto make = [](std::string_view name, SceneObject* parent) { return New<SceneObject>(name, parent); };
    auto top = make("top", nullptr), row10 = make("Row 10", top.Get()), row9 = make("Row 9", top.Get()),
         row09 = make("row 1", top.Get()), cell = make("cell", row9.Get());
    row10->Add<Numbered>();
    Numbered& inCell = cell->Add<Numbered>();
    row10->SetActive(false);
    // The first match in the tree is on "Row 10", but that is inactive and so is passed over.
    EXPECT_EQ(top->GetInSubtree<INumbered>(), &inCell);
    EXPECT_EQ(top->GetAllInSubtree<INumbered>(Inactive::INCLUDE).size(), 2u);
    EXPECT_EQ(make("deep", cell.Get())->GetInAncestors<Component>(), &inCell);
    // Paths start at the object's direct children, so "cell" alone finds nothing, although it
    // exists one level deeper.
    EXPECT_EQ(top->FindChild("Row 9/cell"), cell.Get());
    EXPECT_EQ(top->FindChild("cell"), nullptr);
    EXPECT_EQ(world.Find("Row 10"), row10.Get());
    // An index beyond the end means the last place, which is 2 among three children.
    row9->SetIndex(7);
    EXPECT_EQ(row9->Index(), 2u);
    EXPECT_EQ(row10->Index(), 0u);
    top->SetLayer(9);
    EXPECT_EQ(cell->Layer(), 9);
    EXPECT_FALSE(top->IsInSubtreeOf(*cell));
    CapturedConsole console;
    top->SetParent(cell.Get());  // refused, since the object would be below itself
    EXPECT_EQ(top->Parent(), nullptr);
    EXPECT_EQ(console.Lines(), "Scene: top can't go below cell\n");
}

template <int NUMBER> struct OfKind : Component {};
template <int NUMBER> struct NumberedKind : Component, INumbered {
    int Number() const override { return NUMBER; }
};

// Uses far more classes than the search keeps in its cache.
TEST(SceneObject, SearchesForManyClassesDoNotMixThemUp) {
    World world;
    const auto top = New<SceneObject>("top");
    // Adds 100 classes that have a number and then 100 that don't, each on an object of its own,
    // so the results must be exactly the first 100 in order.
    const auto add = [&]<int... NUMBERS>(std::integer_sequence<int, NUMBERS...>) {
        (New<SceneObject>("numbered", top.Get())->Add<NumberedKind<NUMBERS>>(), ...);
        (New<SceneObject>("not", top.Get())->Add<OfKind<NUMBERS>>(), ...);
    };
    add(std::make_integer_sequence<int, 100>());
    // The second round meets whatever the first left in the cache.
    for (int round = 0; round < 2; ++round) {
        std::vector<int> found;
        for (const INumbered* part : top->GetAllInSubtree<INumbered>()) found.push_back(part->Number());
        ASSERT_EQ(found.size(), 100u);
        for (int i = 0; i < 100; ++i) EXPECT_EQ(found[static_cast<size_t>(i)], i);
        EXPECT_EQ(top->GetAllInSubtree<OfKind<7>>().size(), 1u);
    }
}

struct Moving : Component {
    void OnEnabled() override {
        RunSteps([this] {
            Object().SetLocalRotation(FromEuler({0, ++Angle, 0}));
            return Wait::NextFrame();
        });
    }

    void OnFrame() override { Object().SetLocalPosition(Object().LocalPosition() + AXIS_X); }

    // Angle never falls below 0, so this sets the state the object already has. Such a call must
    // not allocate either.
    void OnLateFrame() override { Object().SetActive(Angle < 0 || Object().IsActive()); }

    float Angle = 0;
};

TEST(World, SteadyFramesAllocateNothing) {
    World world;
    auto phases = New<Phases>(world);
    for (int i = 0; i < 50; ++i) New<SceneObject>("moving")->Add<Moving>();
    // Makes room beforehand, so that the growing text of Phases isn't counted as an allocation of
    // the frames.
    sTold.reserve(10000);
    // The first frames may allocate: Phases adds its new object in one of them, and the components
    // have their first frame.
    for (int i = 0; i < 3; ++i) world.RunFrame();
    const size_t before = CountAllocations();
    for (int i = 0; i < 10; ++i) world.RunFrame();
    EXPECT_EQ(CountAllocations(), before);
}

}  // namespace qd
