// Starts the whole game until the player's base is visible. The servers answer correctly, wrongly or not at all.
#include "Game/Session/BootTexts.h"
#include "Game/UIControllers/System/UserFacingErrorMessage.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Assets/Assets.h"
#include "Platform/Base/Json.h"
#include "Platform/Device/Paths.h"
#include "Platform/Device/Secrets.h"
#include "Tests/EndToEnd/GameRun.h"
#include <filesystem>
#include <gtest/gtest.h>

namespace qd {

TEST(StartTest, EndsInTheBaseOrWithAMessage) {
    const auto status = [](const char* key, const Json& value) {
        Json answer = {{"maintenance", false}, {"minVersion", "v1.v0"}, {"gatewayIP", "127.0.0.1"},
            {"gateway", "localhost"}, {"gatewaySSLIP", "127.0.0.1"}, {"gatewaySSL", "localhost"}};
        answer[key] = value;
        return WriteJson(answer);
    };

    const struct {
        const char* Name;
        std::string Status;
        const char* Seen;
    } ROWS[] = {
        {"a new guest", "", "live"},
        {"maintenance", status("maintenance", true), "pre_maintenance"},
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        GameRun game([&](server::ServerOptions& options, server::World&) {
            if (!row.Status.empty()) options.Web["/service/status"] = {.Type = "application/json", .Body = row.Status};
        });
        EXPECT_EQ(game.Run(), row.Seen) << game.Log.Lines().substr(0, 8000);
        if (std::string_view(row.Seen) == "live") {
            EXPECT_FALSE(Secrets::Get("GuestToken").empty());
            EXPECT_EQ(game.Log.Lines().find(Secrets::Get("GuestToken")), std::string::npos) << "a secret is in the log";
            EXPECT_TRUE(ClientSettingsManager::Inst().HasSetting("interface.sound"));
            EXPECT_NE(Context::Root().GetValueOrElse("clientSettings.interface.sound", -1), -1)
                << "the settings must be in the data tree";
            EXPECT_TRUE(Context::Root().Exists("objects")) << "the definitions must be loaded";
            EXPECT_EQ(Context::Root().Process("[/s.ok:U] [/s.contextbutton_cancel:U]"), "OK CANCEL")
                << "the texts must be loaded";
        } else EXPECT_NE(BootTexts::Find(row.Seen), row.Seen) << "the message must have a text";
    }
}

TEST(StartTest, RetryButtonAsksTheServersAgain) {
    GameRun game([](server::ServerOptions& options, server::World&) {
        options.Web["/service/status"] = {.Type = "application/json", .Body = "[]"};
    });
    EXPECT_EQ(game.Run(), "pre_failed_maint_long");
    game.Server->Change([](server::ServerOptions& options, server::World&) { options.Web.clear(); });
    UserFacingErrorMessage::Inst().PressButton();
    EXPECT_EQ(game.Run(), "live") << game.Log.Lines().substr(0, 8000);
}

TEST(StartTest, ShowsTheAddressOfAPageWithoutABrowser) {
    GameRun game([](server::ServerOptions& options, server::World&) {
        options.Web["/service/status"] = {
            .Body = R"({"maintenance": true, "maintenanceData": {"type": "Maintenance", "url": "news.test/12"}})"};
    });
    const auto reads = [](std::string_view text) { return GameRun::Texts().find(text) != std::string::npos; };
    EXPECT_TRUE(game.RunUntil([&] { return reads("Tap for more"); }));
    const std::string path = std::getenv("PATH");
    setenv("PATH", "/nowhere", 1);
    game.TapText("Tap for more");
    setenv("PATH", path.c_str(), 1);
    EXPECT_TRUE(reads("The page is at https://news.test/12")) << GameRun::Texts();
    game.Picture("no-browser");
    game.TapText("OK");
    EXPECT_FALSE(UserFacingErrorMessage::Inst().IsActive());
}

TEST(StartTest, ReportsMissingContentAtOnce) {
    const std::filesystem::path content = testing::TempDir() + "broken-content" + std::to_string(getpid());
    std::filesystem::copy(Paths::Program() + "/Content", content, std::filesystem::copy_options::recursive);
    for (const char* missing : {"descriptors/config", "descriptors/gamestate_en_US"}) {
        SCOPED_TRACE(missing);
        std::filesystem::rename(content / missing, content / "gone");
        GameRun game;
        Assets::SetFolder(content);
        EXPECT_EQ(game.Run(5), "pre_error") << game.Log.Lines();
        std::filesystem::rename(content / "gone", content / missing);
    }
}

}  // namespace qd
