#include "Lib/Core/Config.h"
#include "Lib/Core/Encryption/XorEncryption.h"
#include "Platform/Base/MainThread.h"
#include "Platform/Device/Preferences.h"
#include "Tests/Support/CapturedLog.h"
#include <gtest/gtest.h>

namespace qd {

struct ConfigTest : testing::Test {
    ConfigTest() {
        MainThread::SetHere();
        Preferences::Close();
        Config::RecreateSingleton();
    }

    ~ConfigTest() override {
        Preferences::Close();
        Config::RecreateSingleton();
    }

    static Config& Now() { return Config::Inst(); }

    CapturedLog Log;
};

TEST_F(ConfigTest, ServersChangeOnlyTheSettingsTheySend) {
    Now().FORCE_EXTERNAL_WEBVIEW = true;
    Now().InitServerConfigData(
        R"({"EXTERNAL_FRAMEWORK_API_HOST": "https://api.test", "NO_SKULLS": "TRUE", "CHINESE_FILTERING": true,
        "CLIENT_SOFT_VERSION": 7, "CLIENT_HARD_VERSION": "new", "CLIENT_GATEWAY_PORTS": "1,x", "CLIENT_GATEWAY_PORTS_SSL": "9000, 9001", "COMBAT_SERVER_PORTS": 9002,
        "ALLOW_LOGIN_GUEST": "maybe", "BUILD_ENV": null, "BUILD_MARK": {"a": 1}, "USER_ID": "5", "GPL_LEADERBOARD_ID": "CLIENT_GOOGLE_LEADERBOARD_ID", "AUTH_DATA": "stolen", "CDN_URL": "https://other"})");
    EXPECT_EQ(Now().MAINTENANCE_URL, "https://api.test/service/status");
    EXPECT_EQ(Now().FACEBOOK_LOGIN_URL, "https://api.test/login/facebook");
    EXPECT_TRUE(Now().NO_SKULLS && Now().CHINESE_FILTERING && Now().ALLOW_LOGIN_GUEST && !Now().FORCE_EXTERNAL_WEBVIEW);
    EXPECT_EQ(Now().CLIENT_SOFT_VERSION, 7);
    EXPECT_EQ(Now().CLIENT_HARD_VERSION, 1);
    EXPECT_EQ(Now().GATEWAY_SERVER_PORTS().size(), 7u);
    EXPECT_EQ(Now().GATEWAY_SERVER_PORTS_SSL(), (std::vector{9000, 9001}));
    EXPECT_EQ(Now().COMBAT_SERVER_PORTS, std::vector{9002});
    EXPECT_EQ(Now().BUILD_ENV + Now().USER_ID + Now().AUTH_DATA + Now().CDN_URL, "prod10001000");
    EXPECT_EQ(Now().GPL_LEADERBOARD_ID, "") << "the player is offered none";
    EXPECT_TRUE(Now().BUILD_MARK.starts_with("release"));
    EXPECT_NE(Log.Lines().find("value for CLIENT_GATEWAY_PORTS isn't"), std::string::npos);
}

TEST_F(ConfigTest, ReadsEncryptedDocuments) {
    Now().ENCRYPTION_KEY = "not much of a secret";
    Now().InitServerConfigData(XorEncryption::Process(R"({"FB_APPNAME": "Sterne über uns"})"));
    EXPECT_EQ(Now().FB_APPNAME, "Sterne über uns");
    Now().InitServerConfigData("neither");
    EXPECT_NE(Log.Lines().find("[ERROR] [Config] InitServerConfigData input string was not a valid json format"),
        std::string::npos);
}

TEST_F(ConfigTest, ChecksTheLowestAndHighestClientVersion) {
    const struct {
        const char* Text;
        bool IsMinimum, IsMaximum;
    } ROWS[] = {{"v1.v141050", true, true}, {"v1.v141051", false, true}, {"v0.v200000", false, false},
        {"v1.v141049", true, false}, {"v2.v0", false, true}, {"1.2", false, true}, {"latest", false, true},
        {".", false, true}, {"", false, true}};

    for (const auto& row : ROWS) {
        EXPECT_EQ(Now().IsClientVersionValid(row.Text), row.IsMinimum) << row.Text;
        EXPECT_EQ(Now().IsClientMaxVersionValid(row.Text), row.IsMaximum) << row.Text;
    }
}

TEST_F(ConfigTest, FindsThePortsOfServers) {
    Now().SetServerPorts("", "9000,9001");
    EXPECT_EQ(Now().COMBAT_SERVER_PORTS, (std::vector{9000, 9001}));
    EXPECT_EQ(Now().GATEWAY_SERVER_PORTS().size(), 7u);
    Now().LocalMonolithId = 3;
    EXPECT_EQ(Now().GATEWAY_SERVER_PORTS(), std::vector{8129});
    EXPECT_EQ(Now().GATEWAY_SERVER_PORTS_SSL(), std::vector{8229});
}

TEST_F(ConfigTest, SavesPlayerAndLanguages) {
    EXPECT_TRUE(Now().IsUserIdLastKnown());
    Now().SetPlayerId("4711");
    EXPECT_EQ(Now().NumberOfLanguagesToTranslate(), 12);
    Now().SetShouldTranslateLanguage("fr_FR", false);
    Now().SetShouldTranslateLanguage("xx_XX", false);
    Now().DEFAULT_LANGUAGE = "de_DE";
    Now().SetChatLanguage("unset");

    Config::RecreateSingleton();  // as in the next run of the program
    Now().Init();
    EXPECT_EQ(Now().USERID_OrLastKnown, "4711");
    EXPECT_EQ(Now().ChatLanguage(), "de_DE");
    EXPECT_FALSE(Now().ShouldTranslateLanguage("de_DE") || Now().ShouldTranslateLanguage("fr_FR")
        || Now().ShouldTranslateLanguage("sv_SE"));
    EXPECT_FALSE(Now().ShouldTranslateLanguage("de") || Now().ShouldTranslateLanguage("fr")
        || Now().ShouldTranslateLanguage("sv"));
    EXPECT_TRUE(Now().ShouldTranslateLanguage("it"));
    EXPECT_EQ(Now().NumberOfLanguagesToTranslate(), 10);
}

}  // namespace qd
