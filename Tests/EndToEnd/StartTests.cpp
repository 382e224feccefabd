// The whole game, from its first frame to the player's base, with servers of every mood.
#include "Game/Doors/Session.h"
#include "Game/Session/BootTexts.h"
#include "Game/Session/Game.h"
#include "Game/UIControllers/System/UserFacingErrorMessage.h"
#include "Lib/Core/ClientProperties.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Lib/Engine/Event/Scheduler.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "LocalServer/LocalServer.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/Workers.h"
#include "Platform/Device/Desktop.h"
#include "Platform/Device/Paths.h"
#include "Platform/Device/Secrets.h"
#include "Platform/Graphics/SceneRenderer.h"
#include "Platform/Http/Transfer.h"
#include "Platform/Scene/World.h"
#include "Platform/Templates/Template.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Tests/Support/CapturedLog.h"
#include "Tests/Support/Pictures.h"
#include <gtest/gtest.h>
#include <thread>

namespace qd {

struct StartTest : testing::Test {
    void Begin(const std::function<void(server::Rules&, server::World&)>& change) {
        Config::RecreateSingleton();
        DataManager::RecreateSingleton();
        Scheduler::RecreateSingleton();
        UIManager::RecreateSingleton();
        ClientSettingsManager::RecreateSingleton();
        UserFacingErrorMessage::RecreateSingleton();
        std::string problem;
        Server = server::LocalServer::Open({}, problem);
        ASSERT_TRUE(Server) << problem;
        Server->Change(change);
        SetRootCertificates(Server->Certificate());
        HttpTransfer::SetRootCertificates(Server->Certificate());
        Assets::SetFolder(Paths::Program() + "/Content");
        Config::Inst().WAIT_FOR_CDN_PATH = false;
        DataManager::Inst().Init("Content");
        DesktopSettings settings;
        settings.ServerConfiguration = Server->ClientConfiguration();
        Device = New<Desktop>(settings);
        Device->PostFirstMessages();
        Shown = OpenTestWindow(1024, 768);
        Scene = std::make_unique<World>();
        InterfaceRoot::Open();
        Scene->During(FramePhase::FRAME).Add<&DataManager::Update>(&DataManager::Inst());
        Game::Start();
    }
    // What the player sees in the end: "live", or the text of a message.
    std::string Run(double seconds = 30) {
        for (const double end = Clock::Seconds() + seconds; Clock::Seconds() < end;) {
            Scene->RunFrame();
            if (Game::Inst()->IsLive()) return "live";
            if (UserFacingErrorMessage::Inst().IsActive()) return UserFacingErrorMessage::Inst().Text();
            std::this_thread::yield();
        }
        return "nothing";
    }
    void End() {
        Scene = nullptr;
        Device = nullptr;
        Server->Close();
        SetRootCertificates({});
        Template::ForgetAll();
        EndFrame();
    }
    CapturedLog Log;
    Ref<server::LocalServer> Server;
    Ref<Desktop> Device;
    Ref<Window> Shown;
    std::unique_ptr<World> Scene;
};

TEST_F(StartTest, EndsInTheBaseOrWithAMessage) {
    const auto status = [](const char* key, const Json& value) {
        Json answer = {{"maintenance", false}, {"minVersion", "v1.v0"}, {"gatewayIP", "127.0.0.1"}, {"gateway", "localhost"}, {"gatewaySSLIP", "127.0.0.1"}, {"gatewaySSL", "localhost"}};
        answer[key] = value;
        return WriteJson(answer);
    };
    const struct { const char* Name; std::string Login, Status; const char* Seen; } ROWS[] = {
        {"a new guest", "", "", "live"},
        {"a wrong login", "INVALID_LOGIN", "", "accountlink_loginfail"},
        {"a suspended player", "SUSPENDED", "", "user_banned_title"},
        {"not invited", "CLOSED_BETA|{}", "", "login_fail_closed_beta"},
        {"maintenance", "", status("maintenance", true), "pre_maintenance"},
        {"maintenance is what an empty answer means", "", "{}", "pre_maintenance"},
        {"an old client", "", status("minVersion", "v2.v0"), "pre_new_version_details"},
        {"a new client", "", status("maxVersion", "v1.v1"), "pre_max_version_exceeded"},
        {"no gateway", "", status("gateway", ""), "pre_error_long"},
        {"no object", "", "[]", "pre_failed_maint_long"},
    };
    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        Secrets::Set("GuestToken", "");
        Begin([&](server::Rules& rules, server::World&) {
            rules.LoginAnswer = row.Login;
            if (!row.Status.empty()) rules.Web["/service/status"] = {.Type = "application/json", .Body = row.Status};
        });
        EXPECT_EQ(Run(), row.Seen) << Log.Lines().substr(0, 8000);
        if (std::string_view(row.Seen) == "live") {
            EXPECT_FALSE(Secrets::Get("GuestToken").empty());
            EXPECT_EQ(Log.Lines().find(Secrets::Get("GuestToken")), std::string::npos) << "a secret is in the log";
            EXPECT_TRUE(ClientSettingsManager::Inst().HasSetting("interface.sound"));
            EXPECT_NE(Context::Root().GetValueOrElse("clientSettings.interface.sound", -1), -1) << "and so are the settings";
            EXPECT_TRUE(Context::Root().Exists("objects")) << "the definitions are there";
            EXPECT_EQ(Context::Root().Process("[/s.ok:U] [/s.contextbutton_cancel:U]"), "OK CANCEL") << "and the texts";
        }
        else EXPECT_NE(BootTexts::Find(row.Seen), row.Seen) << "the player would read a key";
        End();
        Log.Clear();
    }
}

TEST_F(StartTest, AsksAgainWhenThePlayerWantsTo) {
    Secrets::Set("GuestToken", "");
    Begin([](server::Rules& rules, server::World&) { rules.Web["/service/status"] = {.Type = "application/json", .Body = "[]"}; });
    EXPECT_EQ(Run(), "pre_failed_maint_long");
    Server->Change([](server::Rules& rules, server::World&) { rules.Web.clear(); });
    UserFacingErrorMessage::Inst().PressButton();
    EXPECT_EQ(Run(), "live") << Log.Lines().substr(0, 8000);
    End();
}

// A session is lost or ended in every way while the player is in the base.
TEST_F(StartTest, ComesBackToTheBase) {
    Secrets::Set("GuestToken", "");
    Begin([](server::Rules&, server::World&) {});
    ASSERT_EQ(Run(), "live") << Log.Lines();
    const auto requests = [this] {
        const std::string heard = Server->GetTranscript().Text();
        size_t count = 0;
        for (size_t at = 0; (at = heard.find("vb 1", at)) != heard.npos; ++at) ++count;
        return count;
    };
    EXPECT_EQ(requests(), 1u);
    doors::Session::ReloadGame("a test");
    Scene->RunFrame();
    EXPECT_FALSE(Game::Inst()->IsLive());
    ASSERT_EQ(Run(), "live") << Log.Lines();
    EXPECT_EQ(requests(), 2u);
    End();
}

}  // namespace qd
