/*
 * Exercises the entity tree together with the input that runs through it: child order, lookup by
 * path, hit tests, enter and leave events, the order in which actions are offered, and input
 * locks. Ships, the view and the stand-alone handlers append short marks to one shared string, so
 * a test compares a whole course of events at once. Frames moves the clock and then updates input,
 * scheduler, input manager and drawing in a fixed order, and Press builds a complete tap on it.
 * The managers are singletons, so the fixture sets them up and tears them down around each test.
 */
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Entity/Entity.h"
#include "Lib/Engine/Entity/EntityManager.h"
#include "Lib/Engine/Entity/InputMode.h"
#include "Lib/Engine/Entity/ISceneView.h"
#include "Lib/Engine/Entity/LockInputToEntity.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Lib/Engine/Event/Scheduler.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/Clock.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Input/Input.h"
#include "Platform/Scene/World.h"
#include "Tests/Support/Allocations.h"
#include "Tests/Support/CapturedLog.h"
#include <gtest/gtest.h>
#include <random>

namespace qd {
namespace {

// Shared by all handlers, so that the order between different receivers is recorded too. Helpers
// that return it also empty it, so each result holds just the events since the last reading.
std::string sTold;

struct EntityTest : testing::Test {
    // An entity that notes what reaches it as a mark followed by its Id: + for enter, - for leave,
    // ! for Activate and < for GoBackDialog.
    struct Ship : Entity {
        bool OnEnter() override { return Note("+"); }

        bool OnLeave() override { return Note("-"); }

        // Noting an action does not take it: the result is true only if Takes holds this very
        // action, and an empty Takes equals none.
        bool OnInputChanged(ACTION_TYPE action) override {
            if (action == ACTION_TYPE::Activate || action == ACTION_TYPE::GoBackDialog)
                Note(action == ACTION_TYPE::Activate ? "!" : "<");
            return Takes == action;
        }

        void Render(const Vector2&) override {
            if (OnRender) OnRender();
        }

        // Does runs after the mark is written, so a handler that disposes entities, even this one,
        // cannot lose the record of its own event. The result is false, so enter and leave are not
        // claimed and the parent can hear of them too.
        bool Note(std::string_view what) {
            ((sTold += what) += Id) += ' ';
            if (Does) Does();
            return false;
        }

        std::optional<ACTION_TYPE> Takes;
        std::function<void()> Does, OnRender;
    };

    struct View : ZelObject, ISceneView {
        ScrollCamera* GetScrollCamera() const override { return Scroll.Get(); }

        void InitCameraPosition(SceneObject&) override {}

        void SetScrollPos(Vector2&, SceneObject&) override {}

        // Game places lie 1000 below screen places on both axes, so a test can tell which of the
        // two a hit test has used: screen (1125, 1105) is (125, 105) in the game.
        Vector2 ScreenToGamePos(const Vector2& screen, const Camera&) const override { return screen - Vector2(1000); }

        bool AcceptsNearTouch(const Entity& entity) const override {
            return dynamic_cast<const Ship*>(&entity) != nullptr;
        }

        bool IsMap() const override { return IsMapShown; }

        bool OnSystemAction(ACTION_TYPE action) override {
            return action == ACTION_TYPE::GoBackDialog && Note("system");
        }

        bool OnEmptySpaceAction(ACTION_TYPE action) override {
            return action == ACTION_TYPE::SelectFleetTab && Note("empty");
        }

        // The comma operator makes the result true, so unlike a Ship the view takes each action it
        // notes.
        static bool Note(std::string_view what) { return (sTold += what) += ' ', true; }

        Ref<ScrollCamera> Scroll;
        bool IsMapShown = false;
    };

    // Static because CurrentView is bound as a plain function and has no fixture to read it from.
    inline static View* sView;

    static ISceneView* CurrentView() { return sView; }

    // The scheduler and the input manager are recreated before the tree is initialised, so the
    // tree starts with the new instances. The marks are cleared last, which drops whatever the
    // setup has caused.
    EntityTest() {
        GameInputMap::Init(Pointing::FINGERS);
        Scheduler::RecreateSingleton();
        InputManager::RecreateSingleton();
        Tree.Init();
        TimeManager::Update();  // earlier frames have used another clock
        ISceneView::Current.SetFunction<&CurrentView>();
        sTold.clear();
    }

    // The finger is lifted and two frames run first, while the tree and the managers that handle
    // the release still exist.
    ~EntityTest() override {
        UserInput.LoseFocus();
        Frames(2);
        sView = nullptr;
        ISceneView::Current.Clear();
        Tree.DeInit();
        InputManager::RecreateSingleton();
        Scheduler::RecreateSingleton();
        EndFrame();
    }

    void Frames(int count) {
        for (int i = 0; i < count; ++i) {
            Time.Advance(1.0 / 60);
            TimeManager::Update();
            UserInput.NextFrame();
            Scheduler::Inst().Update();
            InputManager::Inst().Update();
            Tree.GfxUpdate();
        }
    }

    // The area is relative to the parent: a turret at (40, 40) in a ship at (100, 100) lies at
    // (140, 140).
    template <class T = Entity> static Ref<T> Make(std::string_view id, const Rect& area = {}) {
        auto entity = New<T>();
        entity->Id = id;
        entity->SetArea(area);
        return entity;
    }

    // Writes each Id with its depth in hundredths. Children lie 0.01 apart, so "c2" is a child c
    // at depth 0.02, the third place.
    static std::string IdsOf(const Entity& parent) {
        std::string ids;
        for (const Ref<Entity>& child : parent.Children())
            ids += child->Id + ToText(std::lround(child->Depth() * 100)) + " ";
        return ids;
    }

    // Holds the finger for three frames and lets go for two. An entity stays entered after the
    // release, so its "-" shows up in the string of a later press elsewhere.
    std::string Press(const Vector2& position) {
        UserInput.PressFinger(1, position);
        Frames(3);
        UserInput.LoseFocus();
        Frames(2);
        return std::exchange(sTold, {});
    }

    // As a member it is built before the constructor's body, so the TimeManager update there
    // already reads this clock.
    Clock::Manual Time;
    Input& UserInput = Input::Shared();
    EntityManager& Tree = EntityManager::Inst();
};

}  // namespace

TEST_F(EntityTest, KeepsItsChildrenInOrder) {
    auto parent = New<Entity>(), other = New<Entity>();
    for (std::string_view id : {"a", "b", "c"}) parent->AddChild(Make(id));
    EXPECT_EQ(IdsOf(*parent), "a0 b1 c2 ");
    other->AddChild(parent->Children()[1]);  // moves the child to another parent
    parent->AddChild(Make("d"));
    EXPECT_EQ(IdsOf(*parent) + IdsOf(*other), "a0 c1 d2 b0 ");
    // Top means the first place: d moves to depth 0 and the others shift back by one.
    parent->SetChildTop(parent->Children()[2].Get());
    EXPECT_EQ(IdsOf(*parent), "d0 a1 c2 ");

    auto sorted = New<Entity>();
    // The letter in the Id tells when an entity was inserted and the digit its order at that time.
    // Among equal orders the later one goes behind, so 1b stays before 1f.
    for (const int order : {3, 1, 3, 2, 3, 1}) {
        auto entity = Make(ToText(order) + "abcdef"[sorted->NumChildren()]);
        entity->SetOrder(order);
        sorted->InsertChild(entity, &Entity::CompareOrder);
    }
    EXPECT_EQ(IdsOf(*sorted), "1b0 1f1 2d2 3a3 3c4 3e5 ");
    // Inserting 1b again puts it behind its equal 1f, as if it were new.
    sorted->ReInsertChild(sorted->Children()[0], &Entity::CompareOrder);
    EXPECT_EQ(IdsOf(*sorted), "1f0 1b1 2d2 3a3 3c4 3e5 ");
    // The Id keeps its old digit, so "1f" with order 9 ends up last, while the equal 3a, 3c and 3e
    // keep their sequence.
    sorted->Children()[0]->SetOrder(9);
    sorted->Sort(&Entity::CompareOrder);
    EXPECT_EQ(IdsOf(*sorted), "1b0 2d1 3a2 3c3 3e4 1f5 ");
}

TEST_F(EntityTest, IsFoundByPathAndReadsItsOwnData) {
    Context::Init();
    Context::Root().SetItem("x.c.name", "Lance");
    auto top = Make("top"), a = Make("a"), between = Make(""), b = Make("b"), laterB = Make("b");
    top->AddChild(a);
    a->AddChild(between);
    between->AddChild(b);
    top->AddChild(laterB);

    // The search starts with the entity itself and goes deep first, so "b" is the one below a and
    // not the later sibling. Entities without an Id are skipped within a path, which is why "a.b"
    // matches across the unnamed one. A path of several names does not start at the entity itself,
    // so "top.a" finds nothing.
    const struct {
        std::string_view Path;
        Entity* Found;
    } ROWS[] = {{"top", top.Get()}, {"a", a.Get()}, {"b", b.Get()}, {"a.b", b.Get()}, {"b.a", nullptr}, {"", nullptr},
        {"a.", nullptr}, {"top.a", nullptr}};

    for (const auto& row : ROWS) EXPECT_EQ(top->FindChild(row.Path), row.Found) << row.Path;

    EXPECT_EQ(b->FullContextStr(), "");
    top->SetContextStr("x");
    b->SetContextStr("c");
    EXPECT_EQ(b->FullContextStr(), "x.c");
    EXPECT_TRUE(b->HasAudioProperty("name", "Lance"));
    // A leading slash makes the path absolute: the "x" from above is dropped, while "c" from below
    // is still appended. There is no data at y.z.c, so the current context is null.
    a->SetContextStr("/y.z");
    EXPECT_EQ(b->FullContextStr(), "/y.z.c");
    EXPECT_FALSE(b->CurrentContext());
    top->AddChild(b);  // with the new parent, its path changes
    EXPECT_EQ(b->FullContextStr(), "x.c");
    // Reading the context again while the path is unchanged must not allocate.
    const size_t allocations = CountAllocations();
    for (int i = 0; i < 10; ++i) EXPECT_TRUE(b->CurrentContext());
    EXPECT_EQ(CountAllocations(), allocations);
}

TEST_F(EntityTest, IsHitWhereItIsVisible) {
    Root& root = *Tree.EntityRoot();
    auto layer = New<Layer>("ships");
    // Ship and "behind" overlap at (100, 100), where the ship is hit: the earlier child lies in
    // front. The turret reaches to 160, past the ship's edge at 150.
    auto ship = Make("ship", {100, 100, 50, 50}), turret = Make("turret", {40, 40, 20, 20}),
         behind = Make("behind", {90, 90, 200, 200});
    root.AddChild(layer);
    layer->AddChild(ship);
    layer->AddChild(behind);
    ship->AddChild(turret);
    const auto at = [&](float x, float y) {
        Entity* hit = root.FindAt({x, y});
        return hit ? hit->Id : "none";
    };
    EXPECT_EQ(at(100, 100), "ship");
    EXPECT_EQ(at(150, 100), "behind") << "its right side is beside it";
    EXPECT_EQ(at(155, 155), "turret") << "what hangs over belongs to it";
    EXPECT_EQ(at(20, 20), "root");
    // Disabling affects the ship alone, and its turret can still be hit. Hiding the layer takes
    // out everything in it.
    ship->SetOption(Entity::Disabled);
    EXPECT_EQ(at(100, 100), "behind");
    EXPECT_EQ(at(155, 155), "turret");
    layer->Hide();
    EXPECT_EQ(at(155, 155), "root");
    layer->Show();
    EXPECT_EQ(turret->AbsArea(), Rect(140, 140, 20, 20));

    // The area is a square of side 10 around the point. Around 295 it reaches to 300, where the
    // ships begin, and around 294 only to 299. Ten ships match, but the last argument limits the
    // result to 6.
    for (int i = 0; i < 10; ++i) layer->AddChild(Make<Ship>("s", {300, 300, 10, 10}));
    EXPECT_EQ(root.FindAllInArea<Ship>({295, 295}, 10, 6).size(), 6) << "touching is enough";
    EXPECT_EQ(root.FindAllInArea<Ship>({294, 294}, 10, 6).size(), 0);
    EXPECT_NEAR(ship->FindThisCoverageAt({100, 120}, -4, 4), 0, 0) << "disabled";
    // Of the nine columns from x 86 to 94, the five from 90 on lie inside, and all rows from 116
    // to 124 do, which gives 5 / 9.
    EXPECT_NEAR(behind->FindThisCoverageAt({90, 120}, -4, 4), 5.0 / 9, 0.001);
}

TEST_F(EntityTest, ReportsWhenThePointerEntersAndLeaves) {
    Root& root = *Tree.EntityRoot();
    auto fleet = Make<Ship>("fleet", {100, 100, 100, 100}), one = Make<Ship>("one", {0, 0, 20, 20}),
         two = Make<Ship>("two", {30, 0, 20, 20});
    root.AddChild(fleet);
    fleet->AddChild(one);
    fleet->AddChild(two);
    const auto moveTo = [&](float x) {
        UserInput.MoveFinger(1, {x, 110});
        Frames(2);
        return std::exchange(sTold, {});
    };
    // The finger starts outside the fleet and the marks so far are dropped, so the first move is a
    // clean entry.
    UserInput.PressFinger(1, {300, 110});
    Frames(2);
    sTold.clear();
    EXPECT_EQ(moveTo(110), "+one +fleet ");
    // On the screen one spans 100 to 120 and two 130 to 150, both within the fleet, so moving
    // between them does not leave the parent.
    EXPECT_EQ(moveTo(140), "-one +two ");
    EXPECT_EQ(moveTo(190), "-two ");
    EXPECT_EQ(moveTo(140), "+two ");
    two->Dispose();
    EXPECT_EQ(moveTo(141), "") << "the pointer is still on what was above it";
    EXPECT_EQ(moveTo(300), "-fleet ");
    EXPECT_EQ(Tree.CurrentMode()->InputCurrentTarget(), &root);
}

// Names the handler that is to take the action. An empty name matches none of them, and "nobody"
// switches maintenance on.
static std::string_view sTaker;

struct Above {
    // Notes the handler as asked whether or not it then takes the action.
    static bool Say(std::string_view who) { return (sTold += who) += ' ', sTaker == who; }

    static bool IsInMaintenance() { return sTaker == "nobody"; }

    static bool Dialog(ACTION_TYPE action) { return action == ACTION_TYPE::GoBackDialog && Say("dialog"); }

    static bool Message() { return Say("message"); }

    static void Close() { Say("close"); }
};

TEST_F(EntityTest, OffersActionsToEntityThenDialogsMessageAndView) {
    Normal::IsInMaintenance.SetFunction<&Above::IsInMaintenance>();
    Normal::ProcessDialogInput.SetFunction<&Above::Dialog>();
    Normal::OnBackButtonPress.SetFunction<&Above::Message>();
    Normal::CloseCurrentVisibleFullscreenDialog.SetFunction<&Above::Close>();
    auto ship = Make<Ship>("ship", {100, 100, 100, 100});
    Tree.EntityRoot()->AddChild(ship);
    // The ship is asked first because the pointer is on it, so the finger stays down during all
    // rows.
    UserInput.PressFinger(1, {150, 150});
    Frames(2);
    auto view = New<View>();

    // From the second row on, each taker sits one step further along, so the string shows everyone
    // asked before it and nobody after it. In maintenance no one is asked and the action is not
    // taken. Without a view, the last resort is to close the fullscreen dialog.
    const struct {
        std::string_view Taker;
        View* Shown;
        std::string_view Asked;
    } ROWS[] = {{"nobody", view.Get(), ""}, {"ship", view.Get(), "<ship "}, {"dialog", view.Get(), "<ship dialog "},
        {"message", view.Get(), "<ship dialog message "}, {"", view.Get(), "<ship dialog message system "},
        {"", nullptr, "<ship dialog message close "}};

    for (const auto& row : ROWS) {
        sTaker = row.Taker;
        sView = row.Shown;
        ship->Takes.reset();
        if (row.Taker == "ship") ship->Takes = ACTION_TYPE::GoBackDialog;
        sTold.clear();
        EXPECT_EQ(Tree.CurrentMode()->OnInputChanged(ACTION_TYPE::GoBackDialog), row.Taker != "nobody");
        EXPECT_EQ(sTold, row.Asked);
    }
    // These hooks are static and outlive the fixture, so they must be cleared or later tests would
    // still call the handlers above.
    Normal::IsInMaintenance.Clear();
    Normal::ProcessDialogInput.Clear();
    Normal::OnBackButtonPress.Clear();
    Normal::CloseCurrentVisibleFullscreenDialog.Clear();
}

TEST_F(EntityTest, AcceptsTouchesSlightlyBesideIt) {
    World world;
    auto object = New<SceneObject>("Camera");
    Camera& camera = object->Add<Camera>();
    auto view = New<View>();
    view->Scroll = &object->Add<ScrollCamera>();
    view->Scroll->Init({.View = *view, .GameCamera = camera});
    sView = view.Get();
    auto layer = New<Layer>("ships");
    layer->SetCamera(&camera);
    Tree.EntityRoot()->AddChild(layer);
    layer->AddChild(Make<Ship>("far", {120, 100, 10, 10}));
    layer->AddChild(Make<Ship>("near", {85, 100, 10, 10}));
    EXPECT_EQ(Press({1125, 1105}), "!far +far ") << "the layer has its own places";
    EXPECT_EQ(Press({1100, 1105}), "-far ") << "no map";
    // The press is at 100 in the game, 5 beside "near", which ends at 95, and 20 before "far". It
    // counts only while a map is shown, and the nearer ship gets it.
    view->IsMapShown = true;
    EXPECT_EQ(Press({1100, 1105}), "!near ");
    EXPECT_EQ(Press({1500, 1105}), "");
    view->Scroll->SetZoom(0);
    EXPECT_FLOAT_EQ(InputManager::Inst().MetaHitDistInches(), 15 * view->Scroll->CurrentZoomSizeMultiplier())
        << "in units of the game";
    object->DestroyNow();
}

TEST_F(EntityTest, LocksInputToEntitiesNamedByAScript) {
    Root& root = *Tree.EntityRoot();
    auto bar = Make<Ship>("bar", {0, 0, 1000, 100}), button = Make<Ship>("button", {10, 10, 50, 50}),
         other = Make<Ship>("other", {100, 10, 50, 50});
    auto ship = Make<Ship>("ship", {100, 200, 100, 100}), turret = Make<Ship>("turret", {10, 10, 20, 20});
    root.AddChild(bar);
    bar->AddChild(button);
    bar->AddChild(other);
    root.AddChild(ship);
    ship->AddChild(turret);
    const Ref<Entity> made = Tree.CreateBlankEntity("lock", "LockInputToEntity");
    auto& lock = dynamic_cast<LockInputToEntity&>(*made);
    // The first place puts the lock in front of its siblings, so it catches what it does not let
    // through.
    Tree.ScriptDialogEntity()->AddChildAt(made, 0);
    const auto at = [&](const Vector2& point) { return root.FindAt(point)->Id; };
    // The point on the ship avoids the turret, which spans 110 to 130 and 210 to 230, so the two
    // can be told apart.
    const Vector2 onButton(20, 20), onOther(110, 20), onShip(190, 290), onTurret(115, 215), onNothing(900, 900);
    EXPECT_EQ(at(onShip) + at(onNothing), "locklock");
    lock.SetLockedEntities({ship});
    EXPECT_EQ(at(onShip) + at(onTurret) + at(onButton), "shiplocklock");
    lock.SetIncludeChildren(true);
    EXPECT_EQ(at(onTurret), "turret");
    lock.SetLockedEntities({button});
    // With a restriction the lock works only inside the bar: ship and root are reachable again,
    // while "other" in the bar stays blocked.
    lock.SetInputLockParentRestrictions(std::vector<Ref<Entity>>{bar});
    EXPECT_EQ(at(onShip) + at(onNothing) + at(onButton) + at(onOther), "shiprootbuttonlock");
    lock.Dispose();
    EXPECT_EQ(at(onOther), "other");
}

TEST_F(EntityTest, HandlersMayDisposeAnyEntity) {
    // The fixed seed repeats the same sequence in each run, so a failure can be reproduced.
    std::mt19937 random(3);
    for (int round = 0; round < 300; ++round) {
        Tree.CleanEntityRoot();
        auto layer = New<Layer>("ships", Layer::Draws::YES);
        Tree.EntityRoot()->AddChild(layer);
        // These references keep disposed ships alive, so a handler may well pick one that is
        // already disposed.
        std::vector<Ref<Ship>> ships;
        for (int i = 0; i < 12; ++i) {
            auto ship = Make<Ship>("", {0, 0, 100, 100});
            // Ships 0, 3, 6 and 9 go straight onto the layer. The others hang below a random
            // earlier ship, which gives varied depths and cannot form a cycle.
            if (i > 0 && i % 3) ships[random() % ships.size()]->AddChild(ship);
            else layer->AddChild(ship);
            ships.push_back(ship);
        }
        const auto disturb = [&] {
            Ship& ship = *ships[random() % ships.size()];
            // Seven of the twelve values change something; the rest leave the tree alone, so that
            // events also get through undisturbed.
            switch (random() % 12) {
                case 0: ship.Dispose(); break;
                case 1:
                    if (Entity* parent = ship.Parent()) parent->Dispose();
                    break;
                case 2: ship.Unlink(); break;
                case 3:
                    if (!layer->IsDisposed()) layer->AddChildAt(ships[0], 0);
                    break;
                case 4: InputManager::Inst().LockCurrent(); break;
                case 5: InputManager::Inst().SetLocked(&ship); break;
                case 6: Tree.CleanEntityRoot(); break;
                default: break;
            }
        };
        for (const Ref<Ship>& ship : ships) {
            ship->Does = disturb;
            ship->OnRender = [&] {
                if (random() % 10 == 0) disturb();
            };
        }
        UserInput.PressFinger(1, {50, 50});
        Frames(3);
        UserInput.MoveFinger(1, {60, 50});
        Frames(3);
        UserInput.ReleaseFinger(1, {60, 50});
        Frames(3);
        InputManager::Inst().SetLocked(nullptr);
        // The handlers refer to locals of this round, so they must be gone before these are, even
        // if a ship lives on in the tree.
        for (const Ref<Ship>& ship : ships) ship->Does = ship->OnRender = nullptr;
        EndFrame();
    }
    // Everything must still work afterwards.
    Tree.CleanEntityRoot();
    Tree.EntityRoot()->AddChild(Make<Ship>("last", {0, 0, 100, 100}));
    sTold.clear();
    EXPECT_EQ(Press({50, 50}), "+last !last ");
}

TEST_F(EntityTest, ActionsArriveOnceAfterTheTreeIsRecreated) {
    // The fixture has already initialised the tree once. A registration left over from any of
    // these calls would show as a second "!ship ", and a missing one as none.
    Tree.Init();
    Tree.Init();
    Scheduler::RecreateSingleton();
    Tree.OnSchedulerRecreated();
    Tree.EntityRoot()->AddChild(Make<Ship>("ship", {0, 0, 100, 100}));
    EXPECT_EQ(Press({50, 50}), "+ship !ship ");
    CapturedLog log;
    // An unknown type yields null and a single error line.
    EXPECT_FALSE(Tree.CreateBlankEntity("x", "Submarine"));
    EXPECT_EQ(log.Lines(), "[ERROR] [EntityManager] entity type [Submarine] not defined\n");
}

}  // namespace qd
