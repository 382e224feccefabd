#pragma once
#include "Lib/Core/Singleton.h"
#include "Platform/Base/Culture.h"
#include "Platform/Base/Event.h"
#include "QDProto/Enumerations.h"
#include <map>
#include <string>
#include <vector>

namespace qd {

// What the build, the server and the sign-in say about this client. Values may arrive at any time, so read them when
// you need them. Nothing is reset during a run. Values that are empty here, such as hosts, services and keys, come from
// the server or the start-up. Main thread.
class Config : public Singleton<Config> {
public:
    Config();
    ~Config() override;
    void Init();  // reads the values that earlier runs have stored; call it once the preferences are open

    // ---- Build ----

    std::string BUILD_MARK = "release-candidate-v1-v141050";
    std::string BUILD_ENV = "prod";  // "sandbox" is the development environment
    int CLIENT_HARD_VERSION = 1;
    int CLIENT_SOFT_VERSION = 141050;
    int CLIENT_VERSION = 14;  // the version of the wire messages
#ifdef NDEBUG
    static constexpr bool IS_DEVELOPMENT_BUILD = false;
#else
    static constexpr bool IS_DEVELOPMENT_BUILD = true;
#endif
    static constexpr std::string_view PLATFORM_TOKEN = "apk_etc";  // names the content that is made for this client
    static std::string_view GetBuildVariant() { return "final/android"; }

    // Reads versions such as "v1.v141050".
    static bool ParseVersionString(std::string_view text, int& hard, int& soft);
    bool IsClientVersionValid(std::string_view minimum) const;
    bool IsClientVersionValid(int minimumHard, int minimumSoft) const;  // both parts must be at least the minimum
    bool IsClientMaxVersionValid(std::string_view maximum) const;

    // ---- Addresses ----

    std::string FRAMEWORK_EXTERNAL_API_HOST_ROOT;  // scheme and host
    // Addresses that `SetFrameworkRoot` makes from `FRAMEWORK_EXTERNAL_API_HOST_ROOT`.
    std::string MAINTENANCE_URL, STEAM_LOGIN_URL, GOOGLE_PLAY_LOGIN_URL, APPLE_LOGIN_URL, FACEBOOK_LOGIN_URL;
    void SetFrameworkRoot(std::string_view root);

    // The address of the content, with a "/" at its end. Empty when the built-in content is used.
    std::string CDN_URL;
    // Whether loading waits until `CDN_URL` is known. False for the built-in content.
    bool WAIT_FOR_CDN_PATH = true;
    std::string GetCDNPath() const;

    std::string GATEWAY_SERVER_IP = "127.0.0.1", GATEWAY_SERVER_HOSTNAME = "localhost";
    std::string GATEWAY_SERVER_IP_SSL = "127.0.0.1", GATEWAY_SERVER_HOSTNAME_SSL = "localhost";
    std::string COMBAT_SERVER_HOST;  // empty: this machine
    std::vector<int> COMBAT_SERVER_PORTS = {8045, 80, 8080};
    int LocalMonolithId = -1;  // 1 to 5: the number of a server on a developer's machine; -1: none
    std::vector<int> GATEWAY_SERVER_PORTS() const { return NodePorts(8123, mGatewayPorts); }
    std::vector<int> GATEWAY_SERVER_PORTS_SSL() const { return NodePorts(8223, mGatewayPortsSsl); }
    void SetGatewayPorts(std::vector<int> ports) { mGatewayPorts = std::move(ports); }
    void SetGatewayPortsSsl(std::vector<int> ports) { mGatewayPortsSsl = std::move(ports); }

    std::string AWS_ROOT_URL;                          // host of stored replays and avatars
    std::string AWS_TARGET_BUCKET, AVATARS_S3_BUCKET;  // the folders of replays (with a "/" in front) and of avatars
    std::string SUPPORT_API_URL, STORE_URL, LICENSE_AGREEMENT_URL, PRIVACY_POLICY_URL, ZML_LOGIN_PAGE_URL;
    std::string COMMUNITY_URL, FACEBOOK_PAGE_URL, TWITTER_PAGE_URL;  // pages where players read about the game
    std::vector<std::string> DNS_TEST_HOSTS;  // looked up for a report when the player can't connect
    // the client's address as the server sees it; until that is known, an example address that no device has
    std::string CLIENT_IP = "192.0.2.1";

    void SetServerHosts(std::string_view gateway, std::string_view combatHost, std::string_view cdn);
    void SetCombatHost(std::string_view host);
    void SetCDN(std::string_view cdn);
    void SetGatewayIP(std::string_view ip, std::string_view hostname);
    void SetGatewaySSL_IP_Hostname(std::string_view ip, std::string_view hostname);
    // Each text is a list such as "8123,80"; an empty one leaves the ports as they are.
    void SetServerPorts(std::string_view gatewayPorts, std::string_view combatPorts);
    void SetEnvironment(std::string_view environment, std::string_view crashReportAppId);
    void SetAWS(std::string_view rootUrl, std::string_view bucket);
    void OverrideDefaultStoreUrl(std::string_view url);

    // ---- Services ----

    std::string APPLICATION_ID = "com.zelmora.ivrawar";
    std::string GOOGLE_CLIENT_ID, GOOGLE_STORE_KEY, GPL_LEADERBOARD_ID, GPL_FCMSENDER_ID;
    std::string FB_APPID, FB_APPNAME = "ivrawar", FB_CLIENTTOKEN, SUPERSONIC_APP_KEY;
    // How the crash-report service knows this client. Without a bundle id no report is sent.
    std::string HOCKEY_APP_APPVERSION = "1.141050";
    std::string HOCKEY_APP_BUNDLEID;
    std::string HOCKEY_APP_ID;
    std::string HOCKEY_APP_DEVELOPMENT_BUNDLEID;  // the same for development builds
    std::string HOCKEY_APP_DEVELOPMENT_ID;
    std::string HOCKEY_APP_SERVICE;  // scheme and host of the service
    // The key of scrambled configuration files, in ASCII. While it is empty, such files aren't read.
    std::string ENCRYPTION_KEY;

    // ---- Switches ----

    bool ALLOW_ACCOUNT_LINKING = true, ALLOW_FACEBOOK_APP_EVENTS = true, ALLOW_ROMAN_NUMERALS = true;
    bool ALLOW_LOGIN_FACEBOOK = true, ALLOW_LOGIN_GOOGLE = true, ALLOW_LOGIN_GAMECENTER = true,
         ALLOW_LOGIN_ZELMORA_LIVE = true;
    bool ALLOW_LOGIN_GUEST = true, ALLOW_LOGIN_STEAM = true;
    bool FORCE_USERNAME_PASSWORD_LOGIN = false, FORCE_EXTERNAL_WEBVIEW = false;
    bool CHINESE_FILTERING = false, NO_SKULLS = false, ENFORCE_SINGLE_LANGUAGE = false;
    bool LOG_INCLUDE_TIMESTAMP = true;

    // Reads the server's configuration: a JSON object, scrambled or not. Sets only what `CONFIG_KEYS` lists; a value of
    // the wrong kind is logged and changes nothing.
    void InitServerConfigData(std::string_view text);

    // ---- Player ----

    std::string INSTALL_ID;        // empty until the start-up has read or made the id
    std::string USER_ID = "1000";  // "1000" means "not known yet"
    int USER_ID_INT = -1;
    std::string USERID_OrLastKnown = "0";  // the id of an earlier run, until the player has signed in
    bool IsUserIdLastKnown() const { return USER_ID == "1000"; }
    void SetPlayerId(std::string_view playerId);

    proto::AuthPlatform SOCIAL_NETWORK = proto::AuthPlatform::mock;
    std::string AUTH_TYPE = "mockid";  // the kind of credential
    std::string AUTH_DATA = "1000";    // the player's credential; never log it
    std::string SESSION_ID, SIGNED_REQUEST, PUSH_TOKEN;
    void SetPlayerIdentity(proto::AuthPlatform network, std::string_view authType, std::string_view authData);

    std::string COMBAT_SERVER_TEST_COMBAT = "1", COMBAT_SERVER_TEST_COMBAT2 = "2", COMBAT_SERVER_TEST_COMBAT3 = "3";

    // ---- Languages ----

    struct Language {
        std::string_view Code, DisplayName;  // "de_DE", "Deutsch"
        std::string_view DeviceName;         // "German", as the device calls it
    };
    static std::span<const Language> AllLanguageList();
    // the device's language, or English if `AllLanguageList` doesn't have it
    static const Language& GetSystemLanguage();
    static std::string GetSystemLanguageCode() { return std::string(GetSystemLanguage().Code.substr(0, 2)); }

    std::string DEFAULT_LANGUAGE = "en_US";   // the language of the interface
    std::string FALLBACK_LANGUAGE = "en_US";  // the only language when `ENFORCE_SINGLE_LANGUAGE` is set
    // how the interface writes numbers and changes the case of letters
    const Culture* CURRENT_CULTURE = &FindCulture("en-US");

    const std::string& ChatLanguage();
    // "unset" chooses the language of the interface and raises `OnSendChatLanguage`
    void SetChatLanguage(std::string_view language);
    Event<> OnSendChatLanguage;

    // Whether chat in a language is translated. All languages that aren't in `AllLanguageList` share one choice.
    bool ShouldTranslateLanguage(std::string_view language);
    void SetShouldTranslateLanguage(std::string_view language, bool translate);
    int NumberOfLanguagesToTranslate();
    static int TotalNumberOfLanguagesToTranslate() { return static_cast<int>(AllLanguageList().size()) + 1; }

private:
    std::vector<int> NodePorts(int first, const std::vector<int>& configured) const;
    std::map<std::string, bool, std::less<>>& Translations();

    std::vector<int> mGatewayPorts = {8123, 8124, 8080, 8000, 50000, 443, 80};
    std::vector<int> mGatewayPortsSsl = {8223, 8224, 8080, 8000, 50000, 443, 80};
    std::string mChatLanguage;
    std::map<std::string, bool, std::less<>> mTranslations;
};

}  // namespace qd
