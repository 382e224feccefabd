// The whole game, from its first frame to the player's base, with servers of every mood.
#include "Game/Session/BootTexts.h"
#include "Game/UIControllers/System/UserFacingErrorMessage.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/Json.h"
#include "Platform/Device/Secrets.h"
#include "Tests/EndToEnd/GameRun.h"
#include <gtest/gtest.h>

namespace qd {

TEST(StartTest, EndsInTheBaseOrWithAMessage) {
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
        GameRun game([&](server::Rules& rules, server::World&) {
            rules.LoginAnswer = row.Login;
            if (!row.Status.empty()) rules.Web["/service/status"] = {.Type = "application/json", .Body = row.Status};
        });
        EXPECT_EQ(game.Run(), row.Seen) << game.Log.Lines().substr(0, 8000);
        if (std::string_view(row.Seen) == "live") {
            EXPECT_FALSE(Secrets::Get("GuestToken").empty());
            EXPECT_EQ(game.Log.Lines().find(Secrets::Get("GuestToken")), std::string::npos) << "a secret is in the log";
            EXPECT_TRUE(ClientSettingsManager::Inst().HasSetting("interface.sound"));
            EXPECT_NE(Context::Root().GetValueOrElse("clientSettings.interface.sound", -1), -1) << "and so are the settings";
            EXPECT_TRUE(Context::Root().Exists("objects")) << "the definitions are there";
            EXPECT_EQ(Context::Root().Process("[/s.ok:U] [/s.contextbutton_cancel:U]"), "OK CANCEL") << "and the texts";
        }
        else EXPECT_NE(BootTexts::Find(row.Seen), row.Seen) << "the player would read a key";
    }
}

TEST(StartTest, AsksAgainWhenThePlayerWantsTo) {
    GameRun game([](server::Rules& rules, server::World&) { rules.Web["/service/status"] = {.Type = "application/json", .Body = "[]"}; });
    EXPECT_EQ(game.Run(), "pre_failed_maint_long");
    game.Server->Change([](server::Rules& rules, server::World&) { rules.Web.clear(); });
    UserFacingErrorMessage::Inst().PressButton();
    EXPECT_EQ(game.Run(), "live") << game.Log.Lines().substr(0, 8000);
}

}  // namespace qd
