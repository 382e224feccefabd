#include "Tests/EndToEnd/GameRun.h"
#include "Game/Accounts/GameLoginController.h"
#include "Game/UIControllers/System/UserFacingErrorMessage.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/Components/Button/SimpleButton.h"
#include "Lib/Engine/Comms/InternetConnectionTest.h"
#include "Lib/Engine/Event/Scheduler.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/Workers.h"
#include "Platform/Device/Paths.h"
#include "Platform/Device/Preferences.h"
#include "Platform/Device/Secrets.h"
#include "Platform/Http/Transfer.h"
#include "Platform/Sound/Mixer.h"
#include "Platform/Templates/Template.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/Label.h"
#include "Tests/Support/Pictures.h"
#include <chrono>
#include <gtest/gtest.h>
#include <thread>

namespace qd {

GameRun::GameRun(const Change& change) {
    Secrets::Set("GuestToken", "");
    Config::RecreateSingleton();
    DataManager::RecreateSingleton();
    Scheduler::RecreateSingleton();
    UIManager::RecreateSingleton();
    ClientSettingsManager::RecreateSingleton();
    UserFacingErrorMessage::RecreateSingleton();
    UserAccountManager::RecreateSingleton();
    GameLoginController::RecreateSingleton();
    Preferences::Close();                               // they are in memory only
    std::string problem;
    Server = server::LocalServer::Open({}, problem);
    if (!Server) throw std::runtime_error(problem);
    if (change) Server->Change(change);
    SetRootCertificates(Server->Certificate());
    HttpTransfer::SetRootCertificates(Server->Certificate());
    Assets::SetFolder(Paths::Program() + "/Content");
    Config::Inst().WAIT_FOR_CDN_PATH = false;
    DataManager::Inst().Init("Content");
    DesktopSettings settings;
    settings.ServerConfiguration = Server->ClientConfiguration();
    mDevice = New<Desktop>(settings);
    mDevice->PostFirstMessages();
    InternetConnectionTest::KnownServers = {"127.0.0.1"};
    int width = 1024, height = 768;
    if (const char* size = std::getenv("LOOK_SIZE")) {                  // "1280x800", for pictures to look at
        const auto sides = Split(size, 'x');
        if (sides.size() != 2 || !FromText(sides[0], width) || !FromText(sides[1], height)) throw std::runtime_error("LOOK_SIZE is no size");
    }
    mWindow = OpenTestWindow(width, height);
    Scene = std::make_unique<World>();
    InterfaceRoot::Open();
    Scene->During(FramePhase::FRAME).Add<&DataManager::Update>(&DataManager::Inst());
    Scene->During(FramePhase::LATE_FRAME).Add<&Mixer::Update>(Mixer::Shared().Get());
    Game::Start();
}
GameRun::~GameRun() {
    Scene = nullptr;
    mDevice = nullptr;
    Server->Close();
    SetRootCertificates({});
    Template::ForgetAll();
    EndFrame();
    Workers::Finish();                                  // before the statics go; what the next game waits for must come
}

bool GameRun::RunUntil(const std::function<bool()>& isDone, double seconds) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);         // the game's clock may stand still
    while (!isDone() && std::chrono::steady_clock::now() < end) {
        Scene->RunFrame();
        std::this_thread::yield();
    }
    return isDone();
}
void GameRun::RunFrames(int count) {
    for (int i = 0; i < count; ++i) Scene->RunFrame();
}
std::string GameRun::Texts() {
    std::string texts;
    for (Label* label : InterfaceRoot::All().front()->Object().GetAllBelow<Label>()) (texts += label->ProcessedText()) += '\n';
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
        for (SimpleButton* button : InterfaceRoot::All().front()->Object().GetAllBelow<SimpleButton>())
            if (button->Object().Name() == id) return button;
        return nullptr;
    };
    ASSERT_TRUE(RunUntil(find)) << "there is no button " << id;
    find()->Button->OnClick();
    RunFrames(2);
}

size_t GameRun::CountInSession(std::string_view part) const {
    const std::string heard = Server->GetTranscript().Text();
    constexpr std::string_view JOINS = "{msg=\"c ";      // and the base's number; orders to an object go on after that
    size_t start = heard.rfind(JOINS), count = 0;
    while (start != heard.npos && start > 0 && heard[heard.find_first_not_of("0123456789", start + JOINS.size())] != '"') start = heard.rfind(JOINS, start - 1);
    for (size_t at = start; (at = heard.find(part, at)) != heard.npos; ++at) ++count;
    return count;
}

}  // namespace qd
