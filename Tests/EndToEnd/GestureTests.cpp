// Tests what the player can do in the base with fingers, in the running game.
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/ItemDialogs.h"
#include "Game/Doors/MapDialogs.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/ModuleDialogs.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ShipDialogs.h"
#include "Game/Doors/Views.h"
#include "Game/Doors/ViewType.h"
#include "Game/Entity/BaseModule.h"
#include "Game/UIControllers/Common/SpendConfirmation.h"
#include "Game/Views/Base/BaseView.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/Random.h"
#include "Platform/Base/Text.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Input/Input.h"
#include "Platform/Widgets/Panel.h"
#include "Platform/Widgets/Widget.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/Support/InterfaceStage.h"
#include <fmt/format.h>
#include <gtest/gtest.h>
#include <set>

namespace qd {

class Gestures : public testing::Test {
protected:
    explicit Gestures(const GameRun::Change& change = {}) : mGame(change) {}

    void SetUp() override {
        ASSERT_EQ(mGame.Run(), "live") << mGame.Log.Lines();
        mView = dynamic_cast<BaseView*>(ISceneView::Current());
        ASSERT_TRUE(mView);
        ASSERT_TRUE(mGame.RunUntil([] { return !doors::Hud::IsLoadingScreenActive(); }));
        mGame.RunFrames(20);
        mPlace = Vector2(Screen::Width(), Screen::Height()) * Vector2(0.2f, 0.5f);  // a place without buildings
    }

    Camera& GameCamera() { return *mView->GetScrollCamera()->GameCamera(); }

    Vector2 Under(const Vector2& pixel) { return Vector2(GameCamera().ScreenToWorld({pixel, 0})); }

    Vector2 CameraPlace() { return Vector2(GameCamera().Object().Position()); }

    void GoBack() {
        constexpr int BACK = 27;
        Input::Shared().AddKeyEvent({.IsDown = true, .Key = BACK});
        mGame.RunFrames(2);
        Input::Shared().AddKeyEvent({.IsDown = false, .Key = BACK});
        mGame.RunFrames(3);
    }

    GameRun mGame;
    BaseView* mView = nullptr;
    Vector2 mPlace;
};

TEST_F(Gestures, TwoFingersZoomAroundTheirMiddle) {
    const float height = GameCamera().Size();
    const Vector2 under = Under(mPlace);
    const auto put = [&](float apart) {
        Input::Shared().MoveFinger(1, mPlace - Vector2(apart, 0)),
            Input::Shared().MoveFinger(2, mPlace + Vector2(apart, 0));
    };
    Input::Shared().PressFinger(1, mPlace - Vector2(40, 0));
    Input::Shared().PressFinger(2, mPlace + Vector2(40, 0));
    mGame.RunFrames(2);
    for (float apart = 40; apart < 120; apart += 8) put(apart), mGame.RunFrames(1);
    Input::Shared().ReleaseFinger(1, mPlace - Vector2(112, 0));
    Input::Shared().ReleaseFinger(2, mPlace + Vector2(112, 0));
    EXPECT_TRUE(mGame.RunUntil([&] { return GameCamera().Size() < height * 0.85f; })) << GameCamera().Size();
    EXPECT_LT(distance(Under(mPlace), under), 25) << "the place between the fingers must stay where it is";
}

TEST_F(Gestures, BaseGlidesOnAfterAQuickDragWithinItsBounds) {
    const Vector2 start = CameraPlace(), step(22, 0);
    Input::Shared().PressFinger(1, mPlace);
    mGame.RunFrames(1);
    for (float i = 1; i <= 8; ++i) Input::Shared().MoveFinger(1, mPlace + step * i), mGame.RunFrames(1);
    Input::Shared().ReleaseFinger(1, mPlace + step * 8.f);
    mGame.RunFrames(1);
    const Vector2 released = CameraPlace();
    EXPECT_LT(released.x, start.x - 50) << "the ground must follow the finger";
    mGame.RunFrames(10);
    EXPECT_LT(CameraPlace().x, released.x) << "the ground must move on after the drag";
    Vector2 last;
    EXPECT_TRUE(mGame.RunUntil([&] { return distance(std::exchange(last, CameraPlace()), CameraPlace()) < 0.01f; }))
        << "the ground must come to rest";
    const Rect bounds = doors::RootView::Base()->Bounds();
    for (int i = 0; i < 12; ++i) {  // until the limit is reached
        Input::Shared().PressFinger(1, mPlace);
        mGame.RunFrames(1);
        Input::Shared().MoveFinger(1, mPlace + Vector2(600, 0));
        mGame.RunFrames(2);
        Input::Shared().ReleaseFinger(1, mPlace + Vector2(600, 0));
        mGame.RunFrames(2);
    }
    EXPECT_GE(CameraPlace().x, bounds.x);
}

TEST_F(Gestures, DoubleTapDoesNotMoveABuilding) {
    const auto* bridge = doors::RootView::Base()->FindObj<ModuleController>(Id::BRIDGE);
    const auto* entity = dynamic_cast<const BaseModule*>(mView->GetEntityFromController(*bridge));
    ASSERT_TRUE(entity);
    const Vector2 pixel(GameCamera().WorldToScreen({entity->Area().Center(), 0}));
    for (int i = 0; i < 2; ++i) mGame.Tap(pixel);
    mGame.Wait(0.5);
    EXPECT_FALSE(entity->IsMoving());
    EXPECT_EQ(mGame.CountInSession("c 30 m"), 0u);
}

// If its menu is open, a building follows a finger at once. That mustn't happen when two fingers zoom.
TEST_F(Gestures, ZoomingDoesNotMoveTheSelectedBuilding) {
    const auto* mine = doors::RootView::Base()->FindObj<ModuleController>("34");
    const Entity* entity = mine ? mView->GetEntityFromController(*mine) : nullptr;
    ASSERT_TRUE(entity);
    const Vector2 pixel(GameCamera().WorldToScreen({entity->Area().Center(), 0})), thumb = pixel - Vector2(0, 120);
    mGame.Tap(pixel);
    ASSERT_TRUE(mGame.RunUntil([&] { return entity->IsSelected(); }));
    mGame.Wait(1);
    const Vector2 now(GameCamera().WorldToScreen({entity->Area().Center(), 0}));
    const float height = GameCamera().Size();
    Input& input = Input::Shared();
    input.PressFinger(1, now), mGame.RunFrames(2);
    input.MoveFinger(1, now + Vector2(1, 0)), mGame.RunFrames(2);  // a finger always moves a little
    input.PressFinger(2, thumb), mGame.RunFrames(2);
    for (float down = 8; down <= 96; down += 8) input.MoveFinger(1, now + Vector2(0, down)), mGame.RunFrames(1);
    input.ReleaseFinger(1, now + Vector2(0, 96)), mGame.RunFrames(1);
    input.ReleaseFinger(2, thumb);
    EXPECT_TRUE(mGame.RunUntil([&] { return GameCamera().Size() < height; }));
    mGame.Wait(0.3);
    EXPECT_EQ(mGame.CountInSession("c 34 m"), 0u);
}

TEST_F(Gestures, SecondFingerRotatesTheHeldBuilding) {
    mGame.Server->ForPlayers([](server::GatewaySession& session) {
        session.SendLines("t,901,StorageA\np,901,8,0\ni,901,powered,1\nf,901,health,1\n");
    });
    const auto storage = [] { return doors::RootView::Base()->FindObj<ModuleController>("901"); };
    const auto entity = [&] {
        return storage() ? dynamic_cast<BaseModule*>(mView->GetEntityFromController(*storage())) : nullptr;
    };
    ASSERT_TRUE(mGame.RunUntil([&] { return entity() && entity()->HasDisplay(); })) << mGame.Log.Lines();
    EXPECT_EQ(storage()->GridSize(), Vector2(3, 2));
    mView->ScrollToBaseObject(*entity(), 0);
    mGame.RunFrames(5);

    const Vector2 middle(GameCamera().WorldToScreen({entity()->Area().Center(), 0})), aside = middle + Vector2(120, 0);
    Input::Shared().PressFinger(1, middle);
    ASSERT_TRUE(mGame.RunUntil([&] { return entity()->IsMoving(); }));
    Input::Shared().PressFinger(2, aside);
    mGame.RunFrames(2);
    Input::Shared().ReleaseFinger(2, aside);
    EXPECT_TRUE(mGame.RunUntil([&] { return storage()->GridSize() == Vector2(2, 3); }))
        << "the second finger must rotate the building";
    const auto look = [&] {
        return entity() && entity()->GetVisualParams() ? entity()->GetVisualParams()->ResourceName : std::string();
    };
    EXPECT_TRUE(mGame.RunUntil([&] { return look().find("storage_turned_1") != std::string::npos; }))
        << look() << mGame.Log.Lines();
    EXPECT_TRUE(entity()->IsMoving()) << "the first finger must still hold the building";
    Input::Shared().ReleaseFinger(1, middle);
    EXPECT_TRUE(mGame.RunUntil([&] { return !entity()->IsMoving(); }));
    EXPECT_TRUE(mGame.RunUntil([&] { return mGame.CountInSession("c 901 m") == 1; })) << mGame.Log.Lines();
}

// A question can open under a finger that is still tapping. Such a tap mustn't answer it.
TEST_F(Gestures, LateSecondTapConfirmsNoQuestion) {
    const std::pair<std::string, void (*)()> questions[] = {
        {"Buttons/Confirm",
            [] { UIManager::Inst().QueueDialog(New<SpendConfirmInitData>(10, nullptr, nullptr, "test")); }},
        {"Buttons/Recycle", [] { UIManager::Inst().QueueDialog(New<RecycleModuleInitData>(ToText(Id::LAB))); }},
        {"Buttons/stop",
            [] {
                doors::Popups::Show({.Tag = "stop",
                    .Title = "Stop?",
                    .Buttons = {popups::CANCEL, {.Label = "Stop it", .Id = "stop", .Type = ButtonType::Red}}});
            }},
    };
    for (const auto& [answer, ask] : questions) {
        SCOPED_TRACE(answer);
        const auto isOpen = [&] { return InterfaceStage::Find(answer) != nullptr; };
        ask();
        ASSERT_TRUE(mGame.RunUntil(isOpen)) << GameRun::Texts();
        mGame.Wait(1);
        const Vector2 place = GameRun::PixelOf(*InterfaceStage::Find(answer));
        GoBack();
        ASSERT_TRUE(mGame.RunUntil([&] { return !isOpen(); }));
        mGame.Wait(2);
        mGame.Tap(place);
        ask();
        mGame.Wait(0.7);
        mGame.Tap(place);
        mGame.Wait(1.1);
        EXPECT_TRUE(isOpen()) << "the question must stay open until the player has had time to read it";
        mGame.Tap(place);
        EXPECT_TRUE(mGame.RunUntil([&] { return !isOpen(); }));
    }
}

TEST_F(Gestures, PressingBackTwiceOnAMapStopsAtTheBase) {
    doors::Views::RequestMetaView(doors::Maps::HomePlanet(), nullptr);
    const auto isAtRest = [] { return !doors::Views::ChangeViewPending() && !doors::Hud::IsLoadingScreenActive(); };
    ASSERT_TRUE(mGame.RunUntil([&] { return isAtRest() && !BaseView::Current(); })) << mGame.Log.Lines();
    GoBack();
    ASSERT_TRUE(mGame.RunUntil([] { return BaseView::Current() != nullptr; })) << mGame.Log.Lines();
    GoBack();
    ASSERT_TRUE(mGame.RunUntil(isAtRest)) << mGame.Log.Lines();
    EXPECT_EQ(mGame.Look(), "live");
}

// After any taps in the base, at most one object may be chosen, the menu must belong to it, and the Back key must lead
// home.
TEST_F(Gestures, RandomTapsSelectOneObjectAndBackLeadsHome) {
    constexpr int TAPS = 60;
    Random random(11);
    mGame.Log.Clear();
    for (const auto& [width, height] : {std::pair(1024, 768), {1280, 800}, {1280, 1024}}) {
        Screen::SetSize(width, height);
        mGame.RunFrames(5);
        for (int i = 0; i < TAPS; ++i) {
            const Vector2 pixel(random.Range(0.2f, 0.8f) * static_cast<float>(width),
                random.Range(0.15f, 0.85f) * static_cast<float>(height));
            const std::string where = fmt::format("{} x {}, tap {} at {}, {}", width, height, i, pixel.x, pixel.y);
            for (int taps = random.Range(1, 3); taps > 0; --taps) mGame.Tap(pixel);
            mGame.RunFrames(5);
            for (int backs = 0; mGame.Look() != "live" && backs < 8; ++backs) GoBack(), mGame.Wait(0.1);
            ASSERT_EQ(mGame.Look(), "live") << where;
            const auto* chosen = dynamic_cast<const ControlledEntity*>(mView->SelectedEntity());
            EXPECT_TRUE(!chosen || doors::Hud::IsCurrentContextTarget(*chosen->Controller())) << where;
            int selected = 0;
            for (const Ref<Entity>& child : mView->ModuleEntityLayer().Children()) selected += child->IsSelected();
            EXPECT_EQ(selected, chosen ? 1 : 0) << where;
        }
    }
    EXPECT_EQ(mGame.Log.Lines().find("ERROR"), std::string::npos) << mGame.Log.Lines();
}

// Returns the buttons of the front dialog that look usable but are covered, or lie outside of the screen.
static std::string CoveredButtons() {
    const DialogController* dialog = UIManager::Inst().FrontDialog();
    std::string covered;
    for (MultiStateButton* button :
        dialog ? dialog->Object().GetAllInSubtree<MultiStateButton>() : std::vector<MultiStateButton*>()) {
        const auto* widget = button->Object().Get<Widget>();
        if (!widget || !widget->GetPanel() || !button->ButtonEnabled() || widget->FinalAlpha() <= 0) continue;
        const Vector3 middle(widget->WorldRect().Center(), 0);
        if (!widget->GetPanel()->IsVisible(middle)) continue;  // hidden because the list is scrolled
        const HitArea* hit = HitArea::FindAt(middle);
        const SceneObject* at = hit ? &hit->Object() : nullptr;
        while (at && at != &button->Object()) at = at->Parent();
        const Vector2 pixel = GameRun::PixelOf(button->Object()), screen(Screen::Width(), Screen::Height());
        if (!at || clamp(pixel, Vector2(0), screen) != pixel)
            covered += button->Object().Name() + " under " + (hit ? hit->Object().Name() : "nothing") + "; ";
    }
    return covered;
}

// Returns orders that were sent more than once, although a quick series of taps should give only one.
static std::string OrdersGivenTwice(const std::string& log) {
    constexpr std::string_view ORDER = "BaseGatewayConnection: c ";
    std::set<std::string_view> given;
    std::string twice;
    for (const std::string_view line : Split(log, '\n'))
        if (line.find(ORDER) != line.npos && !given.insert(line).second) (twice += line) += '\n';
    return twice;
}

// Opens all dialogs of the base, each in several states of the game and window sizes, and taps at random. All buttons
// must be reachable, a quick series of taps may give only one order, and the Back key must lead home.
struct Trouble {
    int Width, Height;
    std::string_view Name;
    void (*Begin)(GameRun& game);
};

struct RandomTaps : Gestures, testing::WithParamInterface<Trouble> {
    RandomTaps() : Gestures(&GiveWorkshop) {}

    static void GiveWorkshop(server::ServerOptions&, server::World& world) {
        server::Base& base = world.Starter();
        base.Objects.push_back(
            {.Id = 90, .Type = "MOD_REB_WOR_01", .At = {16, 1}, .Values = {{"powered", 1}, {"health", 1.f}}});
        for (const char* type :
            {"Scrap", "PAR_FRAME", "PAR_CHIP", "PAR_PLATE", "BOX_MISS_01", "BOX_CRAFT_02", "TimeTokenResearch"})
            base.Types.push_back({type, {{"cur", 5}}});
    }
};

TEST_P(RandomTaps, LeaveDialogsUsable) {
    using Record = Ref<DialogInitProperties>;

    static constexpr struct {
        std::string_view Name;
        Record (*Make)();
    } DIALOGS[] = {
        {"build", [] { return Record(New<ConstructInitData>()); }},
        {"upgrade the bridge", [] { return Record(New<UpgradeModuleInitData>(Id::BRIDGE)); }},
        {"recycle a storage", [] { return Record(New<RecycleModuleInitData>(Id::ORE_MINE)); }},
        {"research", [] { return Record(New<ResearchDialogInitData>(Id::LAB)); }},
        {"workshop", [] { return Record(New<CraftingInitData>(OPEN_TO_TAB::CRAFTING)); }},
        {"inventory", [] { return Record(New<CraftingInitData>(OPEN_TO_TAB::INVENTORY)); }},
        {"ship factory", [] { return Record(New<EditNewShipInitData>()); }},
        {"refit", [] { return Record(New<RefitShipInitData>("57")); }},
        {"versions of a hull", [] { return Record(New<HullVersionsInitData>("/objects.HUL_REB_LBR_MET_01")); }},
        {"fleets", [] { return Record(New<FleetManagerInitData>()); }},
        {"commanders", [] { return Record(New<FleetCommanderInitData>(Id::FIRST_FLEET)); }},
        {"blueprints", [] { return Record(New<BlueprintsInitData>()); }},
        {"an item", [] { return Record(New<ItemPopupInitData>("/objects.WEA_REB_HUL_GRA_01_01")); }},
        {"missions", [] { return Record(New<MissionHubInitData>()); }},
        {"settings", [] { return Record(New<PlayerSettingsInitData>()); }},
        {"news", [] { return Record(New<FeedInitData>()); }},
        {"star chart", [] { return Record(New<StarChartInitData>()); }},
        {"bookmarks", [] { return Record(New<BookmarksInitData>()); }},
        {"friends", [] { return Record(New<InviteFriendsInitData>()); }},
        {"accounts", [] { return Record(New<AccountsInitData>()); }},
    };

    constexpr int TAPS = 8;
    const Vector2 size(GetParam().Width, GetParam().Height);
    Random random(59);
    Screen::SetSize(GetParam().Width, GetParam().Height);
    GetParam().Begin(mGame);
    mGame.Log.Clear();
    std::string said;
    for (const auto& dialog : DIALOGS) {
        const auto isHome = [] {  // a tap may have opened a map
            if (doors::Hud::IsLoadingScreenActive() || doors::Views::ChangeViewPending()) return false;
            if (!BaseView::Current()) doors::Views::RequestBaseView(nullptr);
            return BaseView::Current() != nullptr;
        };
        ASSERT_TRUE(mGame.RunUntil(isHome)) << dialog.Name << '\n' << mGame.Log.Lines();
        UIManager::Inst().QueueDialog(dialog.Make());
        ASSERT_TRUE(mGame.RunUntil([&] { return mGame.Look() != "live" && UIManager::Inst().FrontDialog(); }))
            << dialog.Name << '\n'
            << mGame.Log.Lines();
        mGame.Wait(0.7);  // until the dialog has stopped moving
        EXPECT_EQ(CoveredButtons(), "") << dialog.Name;
        for (int i = 0; i < TAPS; ++i) {
            said += mGame.Log.Lines();
            mGame.Log.Clear();
            const Vector2 pixel = Vector2(random.Range(0.02f, 0.98f), random.Range(0.02f, 0.98f)) * size;
            for (int taps = random.Range(1, 3); taps > 0; --taps) mGame.Tap(pixel);
            EXPECT_EQ(OrdersGivenTwice(mGame.Log.Lines()), "") << dialog.Name << '\n' << mGame.Log.Lines();
            // The Back key isn't pressed in the base itself, where it would offer to quit.
            if (random.Range(0, TAPS) == 0 && mGame.Look() != "live") GoBack();
        }
        for (int backs = 0; mGame.Look() != "live" && backs < 10; ++backs) GoBack(), mGame.Wait(0.2);
        ASSERT_EQ(mGame.Look(), "live") << dialog.Name;
    }
    said += mGame.Log.Lines();
    EXPECT_EQ(said.find("ERROR"), std::string::npos) << said;
}

static void LeaveARaid(GameRun& game) {  // the raid goes on, so the server refuses some orders
    game.Raid(GameRun::Lasts::AS_USUAL);
    ASSERT_TRUE(game.RunUntil([] {
        return doors::RootView::CurrentViewType() == ViewType::BaseCombat && !doors::Hud::IsLoadingScreenActive();
    })) << game.Log.Lines();
    doors::Views::LeaveBattle();
    ASSERT_TRUE(game.RunUntil([] { return BaseView::Current() && !doors::Hud::IsLoadingScreenActive(); }))
        << game.Log.Lines();
    EXPECT_TRUE(doors::RootView::BaseInCombat());
}

static void CutPower(GameRun& game) {
    std::string lines;
    for (const int id : {31, 32, 33, 34, 90}) lines += fmt::format("i,{},powered,0\n", id);
    game.Server->ForPlayers([&](server::GatewaySession& session) { session.SendLines(lines); });
    EXPECT_TRUE(
        game.RunUntil([] { return !doors::RootView::Base()->FindObj<ModuleController>(Id::LAB)->IsPowered(); }));
}

INSTANTIATE_TEST_SUITE_P(Screens, RandomTaps,
    testing::Values(Trouble{1024, 768, "AsUsual", [](GameRun&) {}}, Trouble{1280, 800, "DuringARaid", &LeaveARaid},
        Trouble{1280, 1024, "WithoutPower", &CutPower}, Trouble{1920, 1080, "OnALargeScreen", [](GameRun&) {}}),
    [](const auto& trouble) { return std::string(trouble.param.Name); });

}  // namespace qd
