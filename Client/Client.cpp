#include "Client/Client.h"
#include "Client/LocalServerProcess.h"
#include "Client/Options.h"
#include "Game/Doors/Session.h"
#include "Game/Session/BootTexts.h"
#include "Game/Session/Game.h"
#include "Game/Test/SampleData.h"
#include "Game/Test/Scenes/SceneFile.h"
#include "Game/UIControllers/System/UserFacingErrorMessage.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Core/GfxQualitySettings.h"
#include "Lib/Core/Logger.h"
#include "Lib/Core/Logging/Targets/FileLogTarget.h"
#include "Lib/Core/Logging/Targets/HockeyAppLogTarget.h"
#include "Lib/Core/Process/ThreadManager.h"
#include "Lib/Engine/Components/Values/Labels.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Assets/Assets.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/FileLock.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Base/Workers.h"
#include "Platform/Device/Application.h"
#include "Platform/Device/Desktop.h"
#include "Platform/Device/Device.h"
#include "Platform/Device/Paths.h"
#include "Platform/Device/Phone.h"
#include "Platform/Device/Preferences.h"
#include "Platform/Device/Secrets.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/RenderTexture.h"
#include "Platform/Graphics/SceneRenderer.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Input/Input.h"
#include "Platform/Input/KeyCode.h"
#include "Platform/Input/WindowInput.h"
#include "Platform/Scene/World.h"
#include "Platform/Sound/Mixer.h"
#include "Platform/Widgets/Atlas.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/MisclickGuard.h"
#include "Platform/Widgets/Motion.h"
#include "Platform/Widgets/Pointer.h"
#include <csignal>
#include <filesystem>
#include <fmt/format.h>
#include <set>
#include <thread>

namespace qd {

constexpr std::string_view NAME = "ivrawar";
constexpr const char* TITLE = "Ivra War";
constexpr int HEADLESS_FRAMES = 90, FRAMES_A_PICTURE = 30, SMALLEST_SIDE = 64, LARGEST_SIDE = 8192, FARTHEST = 32767;

// Makes a new folder for a headless run. Several such runs can take place at the same time, and be compared later.
static std::string MakeRunFolder() {
    std::filesystem::create_directories("out");
    for (int i = 1;; ++i)
        if (std::string folder = fmt::format("out/run-{}", i); std::filesystem::create_directory(folder)) return folder;
}

Client::Client(const Options& options) : mOptions(options) {}

Client::~Client() = default;

bool Client::Refuse(const std::string& problem) const {
    std::fprintf(stderr, "%s\n", problem.c_str());
    if (!mOptions.IsHeadless) Window::ShowProblem(TITLE, problem);
    return false;
}

// Only one client can use the player's settings. If the player starts a second one, it sends a signal to the first
// client, which then shows its window. If the second client was started with a link, the first one reads this link from
// `PassedLinkFile` and opens it.
static std::atomic<bool> sIsCalled = false;
static std::string PassedLinkFile() { return Paths::Settings + "/call"; }

// Makes sure that no other client uses the same settings, since each would overwrite what the other has saved.
Client::Start Client::TakeSettings() {
    constexpr double MAX_WAIT = 1;  // seconds; another client may be about to end
    std::signal(SIGUSR1, [](int) { sIsCalled = true; });
    const bool isPlaying = mOptions.Scene.empty() && mOptions.ShownTemplate.empty(),
               // A headless run gets a new settings folder, unless the command line names one.
        isNew = mOptions.IsHeadless && mOptions.SettingsFolder.empty();
    if (!isPlaying || isNew) return Start::GOES_ON;
    std::string problem;
    int first = 0;
    mLock = FileLock::Take(Paths::Settings + "/lock", MAX_WAIT, problem, &first);
    if (!mLock && first && !mOptions.IsHeadless && Call(first)) {
        std::puts("The game is running already; its window comes to the front.");
        return Start::IS_DONE;
    }
    if (mLock) return Start::GOES_ON;
    if (!first) Refuse("The game can't keep anything in its folder. " + problem);
    else
        Refuse(mOptions.IsHeadless ? "The game is running already, with the same settings."
                                   : "The game is running already, but doesn't answer.");
    return Start::FAILS;
}

// Asks the client that is already running to show its window. Returns whether it has answered. If it ends instead, this
// function takes the lock of the settings.
bool Client::Call(int first) {
    constexpr double MAX_WAIT = 15, A_MOMENT = 0.1;  // seconds; the first client may still be starting
    const std::string call = PassedLinkFile();
    if (!WriteFile(call, mOptions.Link) || kill(first, SIGUSR1) != 0) return false;
    std::error_code ignored;
    for (const double end = Clock::Seconds() + MAX_WAIT; !mLock && Clock::Seconds() < end;) {
        std::string problem;
        mLock = FileLock::Take(Paths::Settings + "/lock", A_MOMENT, problem);
        if (!mLock && !std::filesystem::exists(call, ignored)) return true;
    }
    std::filesystem::remove(call, ignored);
    return false;
}

void Client::ResponseOnCall() {
    std::string link;
    std::error_code ignored;
    if (!ReadFile(PassedLinkFile(), link)) return;  // the client that called has given up
    std::filesystem::remove(PassedLinkFile(), ignored);
    mWindow->BringToFront();
    if (!link.empty()) Phone::Post("HandleDeepLink", link);
}

// Reads a saved size or position of the window. Ignores a value that would put the window out of the player's reach.
static void ReadWindowBound(const char* key, int least, int most, int& value) {
    if (const int kept = Preferences::GetInt(key, value); kept >= least && kept <= most) value = kept;
}

bool Client::OpenWindow() {
    WindowSettings settings{.Title = TITLE, .IsHeadless = mOptions.IsHeadless};
    if (!settings.IsHeadless) {
        Preferences::Open(Paths::Settings + "/preferences.json");
        ReadWindowBound("window.x", -FARTHEST, FARTHEST, settings.X);
        ReadWindowBound("window.y", -FARTHEST, FARTHEST, settings.Y);
        ReadWindowBound("window.width", SMALLEST_SIDE, LARGEST_SIDE, settings.Width);
        ReadWindowBound("window.height", SMALLEST_SIDE, LARGEST_SIDE, settings.Height);
        settings.IsFullScreen = Preferences::GetInt("window.full") != 0;
    }
    if (mOptions.Width) {
        settings.Width = mOptions.Width;
        settings.Height = mOptions.Height;
        settings.IsFullScreen = false;
    }
    std::string problem;
    mWindow = Window::Open(settings, problem);
    if (!mWindow) std::fprintf(stderr, "%s\n", problem.c_str());
    return mWindow != nullptr;
}

void Client::KeepWindowPlace() const {
    const WindowSettings place = mWindow->Placement();
    Preferences::SetInt("window.x", place.X);
    Preferences::SetInt("window.y", place.Y);
    Preferences::SetInt("window.width", place.Width);
    Preferences::SetInt("window.height", place.Height);
    Preferences::SetInt("window.full", place.IsFullScreen);
}

// Shows a few messages in the terminal, such as those about the start and the end of the game. The log file contains
// all messages.
struct TerminalTarget : ZelObject, ILogTarget {
    void LogMessage(Log::LogLevels, std::string_view line) override {
        for (const std::string_view teller : {"[StartSequence]", "[Game]", "[Teardown]", "[SessionPopups]"})
            if (line.find(teller) != line.npos) fmt::print("{}\n", line);
    }

    void LogRemote(std::string_view, std::string_view) override {}
};

void Client::OpenFiles() {
    mFolder = Paths::Settings;
    // A headless run plays as a new player, and mustn't change the real player's settings.
    if (mWindow->IsHeadless()) {
        mFolder = MakeRunFolder();
        if (mOptions.SettingsFolder.empty()) Paths::Settings = mFolder + "/settings";
        Paths::Cache = mFolder + "/cache";
        Preferences::Open(Paths::Settings + "/preferences.json");
    }
    std::error_code ignored;  // if this fails, opening the log below reports the reason
    std::filesystem::create_directories(mFolder, ignored);

    static constexpr Log::LogLevels LEVELS[] = {Log::INFO, Log::WARN, Log::ERROR, Log::ERROR};
    Log::AddTarget(New<TerminalTarget>());
    // Sends the first errors of each run to the developers, if a crash service is configured.
    Log::AddTarget(New<HockeyAppLogTarget>());
    auto log = New<FileLogTarget>(mFolder + "/client.log");
    if (!log->IsOpen()) return Console::Warning("There is no log: " + mFolder + "/client.log can't be written.");
    Log::AddTarget(log);
    Console::AddListener([log](Console::Level level, std::string_view text, std::string_view stack) {
        log->LogMessage(
            LEVELS[static_cast<int>(level)], fmt::format("[Engine] {}{}{}", text, stack.empty() ? "" : "\n", stack));
    });
}

bool Client::ReadServers(std::string& configuration) const {
    const std::string path = mOptions.ServersFile.empty() ? Paths::Settings + "/servers.json" : mOptions.ServersFile;
    std::string problem;
    if (ReadFile(path, configuration, &problem)) return true;
    if (!mOptions.ServersFile.empty())
        return std::fprintf(stderr, "The servers aren't known: %s\n", problem.c_str()), false;
    Console::Warning("Nobody says where the servers are: name them by --servers, or play by --local.");
    return true;
}

// Starts the local server if the player wants one. Then creates the `Desktop`, which does for the game what a phone's
// operating system would do.
bool Client::OpenPhone() {
    DesktopSettings settings;
    settings.Link = mOptions.Link;
    const std::string folder = Paths::Settings + (mOptions.IsLocal ? "/local" : "");
    if (mOptions.IsLocal || mWindow->IsHeadless()) Secrets::Open(Secrets::Storage::FILE, folder + "/secrets.json");
    else Secrets::Open(Secrets::Storage::KEYRING);
    if (mOptions.IsLocal) {
        std::string problem;
        mLocalServer = LocalServerProcess::Start(folder, problem);
        if (!mLocalServer) return Refuse(problem);
        if (!mLocalServer->GuestToken.empty()) (void)Secrets::Set("GuestToken", mLocalServer->GuestToken);
        settings.SupportAddress = mLocalServer->PageAddress + "/page/support";
        settings.ServerConfiguration = mLocalServer->ClientConfiguration;
    } else if (mOptions.ShownTemplate.empty() && mOptions.Scene.empty() && !ReadServers(settings.ServerConfiguration))
        return false;
    mDesktop = New<Desktop>(settings);
    mDesktop->PostFirstMessages();
    return true;
}

// Names the visible labels for which a value is missing: its path is misspelled, or the sample data lacks it.
static void NameMissingValues(const SceneObject& shown) {
    std::set<std::string> named;  // names the rows of a list only once
    shown.VisitSubtree(Inactive::SKIP, [&](const SceneObject& object) {
        const auto* label = object.Get<ContextLabelComponent>();
        bool isMissing = false;
        if (label && label->IsBound()) (void)label->BoundContext()->Process(label->GetText(), isMissing);
        if (isMissing && named.insert(label->GetText()).second)
            fmt::print(stderr, "{} lacks a value for \"{}\"\n", object.Path(), label->GetText());
        return false;
    });
}

int Client::Run() {
    ThreadManager::Init();
    Paths::Content = mOptions.DataFolder.empty() ? Paths::Program() + "/Content" : mOptions.DataFolder;
    Paths::Settings = mOptions.SettingsFolder.empty() ? Paths::UserData(NAME) : mOptions.SettingsFolder;
    Paths::Cache = Paths::UserCache(NAME);
    if (!std::filesystem::is_directory(Paths::Content + "/UIAssets"))
        return !Refuse("The game's content isn't in " + Paths::Content + ".");
    if (const Start start = TakeSettings(); start != Start::GOES_ON) return start == Start::FAILS;
    if (!OpenWindow()) return 1;
    Motion::SetOn(!mWindow->IsHeadless());
    MisclickGuard::SetOn(!mWindow->IsHeadless());
    OpenFiles();
    std::jthread sound;  // opens the sound device while the window opens, since both take equally long
    if (!mWindow->IsHeadless()) sound = std::jthread([] { Mixer::Shared()->OpenDevice(); });
    if (!OpenPhone()) return 1;
    Atlas::SetWaitsForPictures(mWindow->IsHeadless());
    if (!mWindow->IsHeadless()) RenderTexture::Reserve();
    Device::SetProfile(mWindow->IsHeadless() ? PLAIN_TABLET : DESKTOP_WINDOW);
    GfxQualitySettings::Inst().UpdateBatteryMode(GfxQuality::BatteryMode::MaximizePerformance);
    Assets::SetFolder(Paths::Content);
    Config::Inst().WAIT_FOR_CDN_PATH = false;  // all content lies beside the client, so nothing is downloaded
    DataManager::Inst().Init(Paths::Content);
    mLastFrame = mOptions.Frames || !mWindow->IsHeadless() ? mOptions.Frames : HEADLESS_FRAMES;

    {
        World world;
        const auto renderer = New<SceneRenderer>(world);
        const auto windowInput = New<WindowInput>(*mWindow, Input::Shared());
        mWindow->OnCloseRequested.Add<&Client::OnCloseRequested>(this);
        world.During(FramePhase::INPUT).Add<&Client::ReadInput>(this);
        Pointer::Shared().Follow(world, Input::Shared());
        InterfaceRoot& interface = InterfaceRoot::Open();
        if (!mOptions.ShownTemplate.empty()) mIsWhole = ShowTemplate(interface);
        world.During(FramePhase::FRAME).Add<&DataManager::Update>(&DataManager::Inst());
        world.During(FramePhase::LATE_FRAME).Add<&Mixer::Update>(Mixer::Shared().Get());
        world.During(FramePhase::FRAME_END).Add<&Client::ShowPicture>(this);
        if (sound.joinable()) sound.join();
        if (!mOptions.Scene.empty()) StartScene();
        else if (mOptions.ShownTemplate.empty()) Game::Start();
        while (!Application::IsExiting()) {
            world.RunFrame();
            WaitForNextFrame();
        }
        mIsWhole &= !HasFatalMessage();
        if (!mOptions.ShownTemplate.empty()) NameMissingValues(interface.Object());
    }
    Workers::Cancel();
    Mixer::Shared()->CloseDevice();
    if (!mWindow->IsHeadless()) KeepWindowPlace();
    mIsWhole = Preferences::Save() && mIsWhole;
    if (mWindow->IsHeadless()) fmt::print("{} pictures and the log are in {}\n", mPictures, mFolder);
    return mIsWhole ? 0 : 1;
}

// A message that stops the game waits until the player presses its button. Off screen nobody can press it, so the run
// ends with an error that names the message.
bool Client::HasFatalMessage() const {
    const Game* game = Game::Inst();
    if (!mWindow->IsHeadless() || !game) return false;
    const bool isStopped = UserFacingErrorMessage::Inst().IsActive(),
               isLost = !game->IsLive() && game->CurrentStep().empty();
    const std::string dialog = UIManager::Inst().GetCurrentVisibleFullscreenDialogTag();
    if (isStopped)
        fmt::print(stderr, "The game has stopped: {}\n", BootTexts::Find(UserFacingErrorMessage::Inst().Text()));
    else if (isLost && !dialog.empty())
        fmt::print(stderr, "There is no session any more. The player reads {}.\n", dialog);
    return isStopped || (isLost && !dialog.empty());
}

void Client::StartScene() {
    const Ref<ZelObject> made = MakeByName(mOptions.Scene);
    if (auto* scene = dynamic_cast<Component*>(made.Get())) return New<SceneObject>(mOptions.Scene)->Add(scene);
    if (const std::string file = SceneFile::Find(mOptions.Scene); !file.empty()) {
        if (New<SceneObject>(mOptions.Scene)->Add<SceneFile>().Open(file)) return;
    }
    fmt::print(stderr, "There is no scene \"{}\".\n", mOptions.Scene);
    mIsWhole = false;
    Application::Exit();
}

bool Client::ShowTemplate(InterfaceRoot& interface) const {
    // The game isn't running here, so no other camera clears the picture.
    interface.GetCamera()->SetClearing(Clearing::COLOR_AND_DEPTH);
    BootTexts::Load("en_US");
    std::vector<std::string> problems;
    if (const std::string problem = SampleData::LoadDefinitions(); !problem.empty()) problems.push_back(problem);
    const bool isShown = SampleData::Show(mOptions.ShownTemplate, interface.Object(), problems);
    for (const std::string& problem : problems) std::fprintf(stderr, "%s\n", problem.c_str());
    if (isShown) return problems.empty();
    std::fprintf(stderr, "There is no template \"%s\".\n", mOptions.ShownTemplate.c_str());
    Application::Exit();
    return false;
}

void Client::OnCloseRequested() { Application::Exit(); }

// Reloads the game after a laptop was closed for a while. The servers have gone on meanwhile, but the countdowns in the
// client haven't.
void Client::ReloadAfterSleep() {
    constexpr double LONG = 60;  // seconds
    const double ahead = static_cast<double>(Clock::UnixMilliseconds()) / 1000 - Clock::Seconds();
    const bool hasSlept = ahead > std::exchange(mAhead, ahead) + LONG;
    if (const Game* game = Game::Inst(); hasSlept && game && game->IsLive())
        doors::Session::ReloadGame("The device has slept");
}

void Client::ReadInput() {
    const bool wasVisible = mWindow->IsVisible();
    mWindow->PumpEvents();
    if (mWindow->IsVisible() != wasVisible) Application::OnPause.Raise(wasVisible);
    if (!Application::IsExiting() && sIsCalled.exchange(false)) ResponseOnCall();
    if (std::string problem; mLocalServer && !mLocalServer->RestartIfEnded(problem)) Refuse(problem);
    ReloadAfterSleep();
    Input::Shared().NextFrame();
    if (Input::Shared().WasKeyPressed(KeyCode::F11)) mWindow->SetFullScreen(!mWindow->IsFullScreen());
}

void Client::ShowPicture() {
    const bool isLast = ++mFrame == mLastFrame;
    if (mWindow->IsHeadless() && (isLast || mFrame % FRAMES_A_PICTURE == 0))
        mIsWhole = Screen::SavePng(fmt::format("{}/picture-{:03}.png", mFolder, ++mPictures)) && mIsWhole;
    mWindow->Present();
    if (mFrame == 1) Console::Info(fmt::format("The first frame is shown after {:.2f} s.", Clock::Seconds()));
    if (isLast) Application::Exit();
}

// Draws fewer frames than the game asks for while the window is minimised or behind other windows, to save a laptop's
// battery.
static int FramesPerSecond(const Window& window) {
    constexpr int MINIMISED = 10, BESIDE_OTHERS = 30;
    const int wanted = Application::FramesPerSecond();
    if (!window.IsVisible()) return std::min(wanted, MINIMISED);
    return window.HasFocus() ? wanted : std::min(wanted, BESIDE_OTHERS);
}

// Waits until the next frame is due. With vertical sync, `Present` has already waited for the display, so a frame that
// is due within a millisecond starts at once.
void Client::WaitForNextFrame() {
    const double now = Clock::Seconds();
    mNextFrame += 1.0 / FramesPerSecond(*mWindow);
    if (mNextFrame - now > 0.001) std::this_thread::sleep_for(std::chrono::duration<double>(mNextFrame - now));
    else mNextFrame = now;
}

}  // namespace qd
