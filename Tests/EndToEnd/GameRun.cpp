#include "Tests/EndToEnd/GameRun.h"
#include "Game/Accounts/GameLoginController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Game/Entity/Combat/Ship.h"
#include "Game/UIControllers/ContextMenu/ContextMenuController.h"
#include "Game/UIControllers/System/UserFacingErrorMessage.h"
#include "Game/Views/Base/BaseView.h"
#include "Game/Views/Battle/CombatView.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Core/GfxQualitySettings.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/Comms/InternetConnectionTest.h"
#include "Lib/Engine/Components/Button/SimpleButton.h"
#include "Lib/Engine/Entity/EntityManager.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/Event/Scheduler.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "LocalServer/Base/BaseChange.h"
#include "LocalServer/Base/News.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Random.h"
#include "Platform/Base/Text.h"
#include "Platform/Base/Workers.h"
#include "Platform/Device/Paths.h"
#include "Platform/Device/Preferences.h"
#include "Platform/Device/Secrets.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/GraphicsAssets.h"
#include "Platform/Graphics/RenderTexture.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Http/Transfer.h"
#include "Platform/Input/Input.h"
#include "Platform/Net/Network.h"
#include "Platform/Sound/Mixer.h"
#include "Platform/Templates/Template.h"
#include "Platform/Widgets/Atlas.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/MisclickGuard.h"
#include "Platform/Widgets/Motion.h"
#include "Platform/Widgets/Pointer.h"
#include "Tests/LocalServer/Veteran.h"
#include "Tests/Support/InterfaceStage.h"
#include <filesystem>
#include <gtest/gtest.h>

namespace qd {

static int64_t Wish(const char* name, int64_t always) {
    const char* wish = std::getenv(name);
    return wish ? std::atoll(wish) : always;
}

// Replaces the browser by a program that only logs which pages it should open.
static void InstallBrowser() {
    const std::filesystem::path folder = std::filesystem::canonical("/proc/self/exe").parent_path() / "browser";
    std::error_code isThere;
    std::filesystem::create_directories(folder, isThere);
    std::filesystem::create_symlink("/bin/true", folder / "xdg-open", isThere);
    const std::string path = std::getenv("PATH");
    if (!path.starts_with(folder.string())) setenv("PATH", (folder.string() + ":" + path).c_str(), 1);
}

GameRun::GameRun(const Change& change, const server::LocalServer::Settings& settings, Who who) : mSettings(settings) {
    InstallBrowser();
    // Begins at a whole second, so that times are rounded in the same way in each run.
    for (double now = Clock::Seconds(); now != std::ceil(now); now = Clock::Seconds())
        Time.Advance(std::ceil(now) - now);
    Time.SetDate(Wish("DATE", 1'798'267'500) * 1000);
    Random::Shared().SetSeed(static_cast<uint64_t>(Wish("SEED", 1)));
    const char* guest = std::getenv("GUEST");  // the key of a guest who already plays on another device
    Secrets::Set("GuestToken", guest ? guest : "");
    Config::RecreateSingleton();
    DataManager::RecreateSingleton();
    Scheduler::RecreateSingleton();
    UIManager::RecreateSingleton();
    ClientSettingsManager::RecreateSingleton();
    UserFacingErrorMessage::RecreateSingleton();
    UserAccountManager::RecreateSingleton();
    GameLoginController::RecreateSingleton();
    Preferences::Close();  // settings are only kept in memory
    std::string problem, configuration, certificate;
    if (const char* way = std::getenv("JOIN")) {
        if (!ReadFile(way, configuration, &problem)) throw std::runtime_error(problem);
        certificate = configuration.substr(configuration.find('\n') + 1);
        configuration.resize(configuration.find('\n'));
    } else {
        Server = server::LocalServer::Open(settings, problem);
        if (!Server) throw std::runtime_error(problem);
        if (who == Who::VETERAN)
            Server->Change([](server::ServerOptions&, server::World& world) { BeginAsVeteran(world.Starter()); });
        if (const char* latency = std::getenv("LATENCY"))
            Server->Change(
                [&](server::ServerOptions& options, server::World&) { options.Latency = std::atof(latency); });
        if (change) Server->Change(change);
        configuration = Server->ClientConfiguration();
        certificate = Server->Certificate();
    }
    SetRootCertificates(certificate);
    HttpTransfer::SetRootCertificates(certificate);
    ReadPicturesWhenDrawn(!std::getenv("LOOK"));
    Assets::SetFolder(Paths::Program() + "/Content");
    Assets::KeepUnused(96 << 20);  // as on an average device
    Config::Inst().WAIT_FOR_CDN_PATH = false;
    DataManager::Inst().Init("Content");
    DesktopSettings device;
    device.ServerConfiguration = configuration;
    device.StoreAddress = "https://store.test/game";
    mDevice = New<Desktop>(device);
    mDevice->PostFirstMessages();
    InternetConnectionTest::KnownServers = {"127.0.0.1"};
    int width = 1024, height = 768;
    if (const char* size = std::getenv("SIZE")) std::sscanf(size, "%dx%d", &width, &height);
    mWindow = OpenTestWindow(width, height);
    Scene = std::make_unique<World>();
    InterfaceRoot::Open();
    Scene->During(FramePhase::FRAME).Add<&DataManager::Update>(&DataManager::Inst());
    Scene->During(FramePhase::LATE_FRAME).Add<&Mixer::Update>(Mixer::Shared().Get());
    Scene->During(FramePhase::INPUT).Add<&InputFrames::EndFrame>(mInputFrames.Get());
    Pointer::Shared().Follow(*Scene, Input::Shared());
    if (const char* look = std::getenv("LOOK")) {
        if (*look == 'w') {
            Atlas::SetWaitsForPictures(false), RenderTexture::Reserve(), Motion::SetOn(true),
                MisclickGuard::SetOn(true);
            Device::SetProfile(DESKTOP_WINDOW);
            GfxQualitySettings::Inst().UpdateBatteryMode(GfxQuality::BatteryMode::MaximizePerformance);
        }
        if (*look != 's') mDrawing = New<SceneRenderer>(*Scene);
        // The driver only frees what it has drawn when a frame is shown.
        Scene->During(FramePhase::FRAME_END).Add<&Window::Present>(mWindow.Get());
    }
    Game::Start();
}

GameRun::~GameRun() {
    mDrawing = nullptr;
    Log.Clear();
    Scene = nullptr;
    // No error may occur when the scene ends, no matter what the player was doing. Parts that are left over would
    // disturb the next session.
    EXPECT_EQ(Log.Reports().find("CRITICAL."), std::string::npos) << Log.Reports();
    mDevice = nullptr;
    if (Server) Server->Close();
    SetRootCertificates({});
    Template::ForgetAll();
    EndFrame();
    Workers::Finish();  // its work may use static objects, and the next game may need its results
}

bool GameRun::RunUntil(const std::function<bool()>& isDone, double seconds) {
    for (double left = seconds; !isDone(); left -= FRAME) {
        if (left <= 0) return false;
        RunFrame();
    }
    return true;
}

// Waits until the server has saved everything, since it answers some orders only then.
static void Settle(server::LocalServer* server) {
    bool isWriting = false;
    do {
        Lockstep::Settle();
        if (server)
            Network::Run([&] {
                isWriting = server->GetWorld().IsWriting();
                if (isWriting) server->GetWorld().FinishSaving();
            });
    } while (isWriting);
}

void GameRun::RunFrame() {
    const auto time = [](clockid_t clock) {
        timespec now{};
        clock_gettime(clock, &now);
        return static_cast<double>(now.tv_sec) * 1e3 + static_cast<double>(now.tv_nsec) / 1e6;
    };
    if (BeforeFrame) BeforeFrame();
    Time.Advance(FRAME * Speed);
    Settle(Server.Get());
    const double worked = time(CLOCK_THREAD_CPUTIME_ID), begin = time(CLOCK_MONOTONIC),
                 byAll = time(CLOCK_PROCESS_CPUTIME_ID);
    Scene->RunFrame();
    const double work = time(CLOCK_THREAD_CPUTIME_ID) - worked;
    ++mPace.Frames, mPace.Worked += work, mPace.ByAllThreads += time(CLOCK_PROCESS_CPUTIME_ID) - byAll;
    if (work > mPace.Longest) mPace.Longest = work, mPace.LongestAt = begin;
}

void GameRun::RunFrames(int count) {
    for (int i = 0; i < count; ++i) RunFrame();
}

void GameRun::Wait(double seconds) {
    RunUntil([] { return false; }, seconds);
}

std::string GameRun::Pace::Text() const {
    return fmt::format(
        "{:.2f} ms worked in {} frames, {:.2f} each, {:.1f} at most (at {:.4f}); {:.1f} each by all threads", Worked,
        Frames, Worked / Frames, Longest, LongestAt / 1e3, ByAllThreads / Frames);
}

std::string GameRun::Texts() {
    std::string texts;
    for (Label* label : InterfaceRoot::All().front()->Object().GetAllInSubtree<Label>())
        (texts += label->ProcessedText()) += '\n';
    return texts;
}

std::string GameRun::Look() const {
    constexpr std::string_view PREFIX = "GenericPopup_";
    if (Game::Inst()->IsDisconnecting()) return {};
    if (UserFacingErrorMessage::Inst().IsActive()) return UserFacingErrorMessage::Inst().Text();
    const std::string popup = UIManager::Inst().GetCurrentVisibleFullscreenDialogTag();
    if (!popup.empty()) return popup.starts_with(PREFIX) ? popup.substr(PREFIX.size()) : popup;
    return Game::Inst()->IsLive() ? "live" : "";
}

std::string GameRun::Run(double seconds) {
    RunUntil([this] { return !Look().empty(); }, seconds);
    return Look();
}

void GameRun::Press(std::string_view id) {
    const auto find = [&]() -> SimpleButton* {
        for (SimpleButton* button : InterfaceRoot::All().front()->Object().GetAllInSubtree<SimpleButton>())
            if (button->Object().Name() == id) return button;
        return nullptr;
    };
    ASSERT_TRUE(RunUntil(find)) << "there is no button " << id;
    find()->Button->OnClick();
    RunFrames(2);
}

void GameRun::InputFrames::EndFrame() { Input::Shared().NextFrame(); }

void GameRun::Tap(const Vector2& pixel) {
    Input::Shared().PressFinger(1, pixel);
    RunFrames(1);
    Input::Shared().ReleaseFinger(1, pixel);
    RunFrames(3);
}

// Seconds to wait before a tap. Something may still be moving, and what has appeared by itself ignores taps at first.
constexpr double SEEN = 0.55;

// Waits for the end of the loading screen, which would receive the tap.
static void WaitForView(GameRun& game) {
    constexpr double LONGEST = 5;  // seconds; a message can keep the loading screen open
    (void)game.RunUntil([] { return !doors::Hud::IsLoadingScreenActive(); }, LONGEST);
}

void GameRun::TapPart(std::string_view path) {
    WaitForView(*this);
    ASSERT_TRUE(RunUntil([&] { return InterfaceStage::Find(path) != nullptr; })) << "there is no " << path << "\n"
                                                                                 << Log.Lines();
    Wait(SEEN);
    const SceneObject* part = InterfaceStage::Find(path);
    ASSERT_TRUE(part && part->Get<InterfaceElement>()) << path << " has disappeared, or has no area";
    Tap(PixelOf(*part));
}

Vector2 GameRun::PixelOf(const SceneObject& part) {
    return Vector2(InterfaceRoot::All().front()->GetCamera()->WorldToScreen(
        {part.Get<InterfaceElement>()->WorldRect().Center(), 0}));
}

void GameRun::TapText(std::string_view text) {
    WaitForView(*this);
    ASSERT_TRUE(RunUntil([&] { return InterfaceStage::FindText(text) != nullptr; }))
        << "no text contains " << text << "; the screen shows\n"
        << Texts();
    Wait(SEEN);
    if (Label* label = InterfaceStage::FindText(text)) Tap(PixelOf(label->Object()));
}

void GameRun::Drag(const Vector2& from, const Vector2& to) {
    constexpr int STEPS = 10;
    Input::Shared().PressFinger(1, from);
    RunFrames(1);
    for (int i = 1; i <= STEPS; ++i)
        Input::Shared().MoveFinger(1, mix(from, to, static_cast<float>(i) / STEPS)), RunFrames(1);
    Input::Shared().ReleaseFinger(1, to);
    RunFrames(3);
}

void GameRun::Raid(Lasts lasts) {
    Server->Change([&](server::ServerOptions& options, server::World& world) {
        options.AreBattlesShort = lasts == Lasts::NO_TIME;
        for (const auto& player : world.Players()) {
            constexpr int GUN = 90000;
            if (server::BaseObject* bridge = player->Base.Find(Start::BRIDGE); bridge && bridge->Fitted.empty()) {
                player->Base.Objects.push_back({.Id = GUN, .Type = "WEA_REB_MOD_GRP_01_01"});
                bridge->Fitted = {GUN}, bridge->Slots = {"HI_01"};
            }
            player->Base.Fights.push_back({.Fleet = 0, .Enemy = "FLT_22", .Seed = 1});
        }
    });
    Network::Run([&] { Server->RunDueWork(); });
}

void GameRun::Fight(std::string_view enemy) {
    doors::RootView::BaseComms()->Command(Id::FIRST_FLEET, "fight," + std::string(enemy));
    const auto hasCome = [](const WeakRef<Ship>& ship) { return ship && !ship->IsFlyingIn(); };
    ASSERT_TRUE(RunUntil([&] {
        const CombatView* view = CombatView::Current();
        return view && !doors::Hud::IsLoadingScreenActive() && view->InitShipWarped()
            && view->AllShips().size() == view->BattleController().Ships().size()
            && std::ranges::all_of(view->AllShips(), hasCome);
    })) << Log.Lines();
    RunFrames(10);
    Network::Run([&] {
        for (const auto& ship : Server->GetBattles().Find(doors::RootView::Combat()->BattleId())->Fight.Ships)
            ship->Health = ship->Full = 1e6f, ship->Speed = 1;
    });
}

void GameRun::ComeBack() {
    Server->Change([&](server::ServerOptions&, server::World& world) {
        for (const auto& player : world.Players()) {
            server::BaseChange change(player->Base, Server->GetDefinitions());
            server::BaseObject& raid = change.Make("BattleResult");
            raid.Values = {{"outcome", "0"}, {"winnerId", "2004"}, {"winner", "Corvin_Hale"},
                {"loserId", ToText(player->Id)}, {"loser", "Me"}};
            const int64_t now = Clock::UnixMilliseconds() + 1;
            change.Tell("vp", now, 1, '|', -1, "bxr", raid.Id);
            change.Tell("vp", now, 1, '|', 33, "rc", "RES_WEA_REB_HUL_GRA_01_02");
            change.Tell("vp", now, 1, '|', 30, "uc", "MOD_REB_POP_01");
            change.Tell("vp", now + 1, 1, '|', 34, "uc", "OreMineA");
            for (const char* type : {"CMD_REB_02", "BLU_TAC_REB_HUL_SPD_01"}) change.Grant(type, 1);
            server::KeepNews(*player, change.Lines);
        }
    });
    JoinAnew();
}

void GameRun::JoinAnew() {
    RunUntil([] { return !doors::Hud::IsLoadingScreenActive(); });  // a loading screen may still be there from before
    Server->ForPlayers([](server::GatewaySession& session) { session.SendLines("v,0,rv\n"); });
    RunUntil([] { return doors::Hud::IsLoadingScreenActive(); }, 5);
    EXPECT_TRUE(RunUntil([] { return !doors::Hud::IsLoadingScreenActive(); }));
    RunFrames(60);
}

void GameRun::RestartServer(double secondsOff) {
    mSettings.WebPort = Server->WebPort(), mSettings.GatewayPort = Server->GatewayPort();
    mSettings.BattlePort = Server->BattlePort(), mSettings.PagePort = Server->PagePort();
    Server->Change([&](const server::ServerOptions& options, server::World&) { mSettings.Options = options; });
    Server->Close();
    Time.Advance(secondsOff);
    std::string problem;
    Server = server::LocalServer::Open(mSettings, problem);
    if (!Server) throw std::runtime_error(problem);
    SetRootCertificates(Server->Certificate());
    HttpTransfer::SetRootCertificates(Server->Certificate());
}

void GameRun::TapBuilding(std::string_view id) {
    const auto* view = dynamic_cast<const BaseView*>(ISceneView::Current());
    const auto entity = [&]() -> const ControlledEntity* {
        // finds asteroids, too
        const auto* module = view ? doors::RootView::Base()->FindObj<ObjectController>(id) : nullptr;
        return module ? view->GetEntityFromController(*module) : nullptr;
    };
    ASSERT_TRUE(RunUntil([&] { return entity() && entity()->HasDisplay(); })) << "there is no building " << id << "\n"
                                                                              << Log.Lines();
    TapAtRest([&]() -> std::optional<Vector2> {
        const Rect seen = *view->OnScreen(*entity());
        Vector2 pixel = seen.Center();
        // If something covers the middle of the building, tries places above it.
        const auto isBehind = [&] { return EntityManager::Inst().EntityRoot()->FindAt(pixel) != entity(); };
        for (float up = 0; up < 1.5f && isBehind(); up += 0.1f) pixel.y = seen.Center().y + up * seen.height;
        return pixel;
    });
}

void GameRun::TapAtRest(const std::function<std::optional<Vector2>()>& find) {
    constexpr int FRAMES = 8;
    std::optional<Vector2> rest;
    int frames = 0;
    ASSERT_TRUE(RunUntil([&] {
        const std::optional<Vector2> pixel = find();
        if (!pixel || !rest || distance(*pixel, *rest) > 0.5f) rest = pixel, frames = 0;
        return rest && ++frames > FRAMES;
    })) << Log.Lines();
    Tap(*rest);
}

static std::vector<ContextMenuButton*> MenuButtons() {
    const auto* menu = InterfaceRoot::All().front()->Object().GetInSubtree<ContextMenuController>(Inactive::INCLUDE);
    std::vector<ContextMenuButton*> buttons;
    if (menu) buttons = menu->ShownButtons();
    std::erase_if(buttons, [](const ContextMenuButton* button) { return !button->Object().IsActiveInHierarchy(); });
    return buttons;
}

static const ContextMenuButton* FindMenuButton(std::string_view kind) {
    for (const ContextMenuButton* button : MenuButtons())
        if (EnumName(button->ButtonType()) == kind) return button;
    return nullptr;
}

static std::string ListMenu() {
    std::string all;
    for (const ContextMenuButton* button : MenuButtons())
        all += fmt::format(
            "{}{}{}", all.empty() ? "" : ", ", EnumName(button->ButtonType()), button->IsEnabled() ? "" : " (off)");
    return all.empty() ? "nothing" : all;
}

bool GameRun::MenuOffers(std::string_view kind) {
    const ContextMenuButton* button = FindMenuButton(kind);
    return button && button->IsEnabled();
}

void GameRun::PressMenu(std::string_view kind) {
    ASSERT_TRUE(RunUntil([&] { return MenuOffers(kind); }))
        << "the menu has no " << kind << " to press, but " << ListMenu();
    TapAtRest([&] {
        return MenuOffers(kind) ? std::optional(PixelOf(FindMenuButton(kind)->mButton->Object())) : std::nullopt;
    });
}

void GameRun::Film(const std::string& name, int count) {
    if (!mDrawing) return;
    std::vector<Image> pictures;  // saved at the end, since that takes long
    for (int i = 0; i < count; ++i) {
        pictures.push_back(Screen::ReadPixels());
        Wait(0.1);
    }
    std::string problem;
    for (const Image& picture : pictures)
        EXPECT_TRUE(WriteFile(
            "build/pictures/" + name + ToText(&picture - pictures.data()) + ".png", WritePng(picture), &problem))
            << problem;
}

void GameRun::Picture(std::string name) {
    const char* look = std::getenv("LOOK");
    // with LOOK=seldom, only frames that are saved are drawn, for slow machines
    const bool isSeldom = !mDrawing && look;
    if (isSeldom) mDrawing = New<SceneRenderer>(*Scene), RunFrames(8);
    if (!mDrawing) return;
    std::ranges::replace(name, '/', '-');
    EXPECT_TRUE(Screen::SavePng("build/pictures/" + name + ".png"));
    if (isSeldom) mDrawing = nullptr;
}

size_t GameRun::CountInSession(std::string_view part) const {
    const std::string heard = Server->GetTranscript().Text();
    // the number of the base follows, and then a quote; other orders go on after a number
    constexpr std::string_view JOINS = "{msg=\"c ";
    size_t start = heard.rfind(JOINS), count = 0;
    while (
        start != heard.npos && start > 0 && heard[heard.find_first_not_of("0123456789", start + JOINS.size())] != '"')
        start = heard.rfind(JOINS, start - 1);
    for (size_t at = start; (at = heard.find(part, at)) != heard.npos; ++at) ++count;
    return count;
}

}  // namespace qd
