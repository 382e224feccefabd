#pragma once
#include "Lib/Core/Singleton.h"
#include "Platform/Base/Culture.h"
#include "Platform/Base/Event.h"
#include "QDProto/Enumerations.h"
#include <map>
#include <string>
#include <vector>

namespace qd {

// The client's settings, from the build, from the server and from the sign-in. They can change at any time, so keep no
// copies. Main thread.
class Config : public Singleton<Config> {
public:
    Config();
    ~Config() override;
    void Init();  // reads the values that earlier runs have stored; the preferences must be open

    // ---- Build ----

    std::string BUILD_MARK = "release-candidate-v1-v141050";
    std::string BUILD_ENV = "prod";  // "prod", or "sandbox" for the development environment
    int CLIENT_HARD_VERSION = 1;
    int CLIENT_SOFT_VERSION = 141050;
    int CLIENT_VERSION = 14;  // the version of the network messages
#ifdef QD_RELEASE
    static constexpr bool IS_DEVELOPMENT_BUILD = false;
#else
    static constexpr bool IS_DEVELOPMENT_BUILD = true;
#endif
    // the folder on the content server with the files for this client
    static constexpr std::string_view PLATFORM_TOKEN = "apk_etc";
    static std::string_view GetBuildVariant() { return "final/android"; }

    // Reads versions such as "v1.v141050".
    static bool ParseVersionString(std::string_view text, int& hard, int& soft);
    bool IsClientVersionValid(std::string_view minimum) const;
    // true if neither number of the client's version is lower than its minimum
    bool IsClientVersionValid(int minimumHard, int minimumSoft) const;
    bool IsClientMaxVersionValid(std::string_view maximum) const;

    // ---- Addresses ----

    std::string FRAMEWORK_EXTERNAL_API_HOST_ROOT;  // scheme and host
    // `SetFrameworkRoot` makes these addresses from `FRAMEWORK_EXTERNAL_API_HOST_ROOT`.
    std::string MAINTENANCE_URL, STEAM_LOGIN_URL, GOOGLE_PLAY_LOGIN_URL, APPLE_LOGIN_URL, FACEBOOK_LOGIN_URL;
    void SetFrameworkRoot(std::string_view root);

    // The address of the content server, with a "/" at its end, or "" if the client uses the content that it was built
    // with.
    std::string CDN_URL;
    // If true, content is only loaded once the server has sent `CDN_URL`.
    bool WAIT_FOR_CDN_PATH = true;
    std::string GetCDNPath() const;

    std::string GATEWAY_SERVER_IP = "127.0.0.1", GATEWAY_SERVER_HOSTNAME = "localhost";
    std::string GATEWAY_SERVER_IP_SSL = "127.0.0.1", GATEWAY_SERVER_HOSTNAME_SSL = "localhost";
    std::string COMBAT_SERVER_HOST;  // "" for the client's own machine
    std::vector<int> COMBAT_SERVER_PORTS = {8045, 80, 8080};
    // For developers: the number, from 1 to 5, of one of several servers on the same machine, or -1.
    int LocalMonolithId = -1;
    std::vector<int> GATEWAY_SERVER_PORTS() const { return NodePorts(8123, mGatewayPorts); }
    std::vector<int> GATEWAY_SERVER_PORTS_SSL() const { return NodePorts(8223, mGatewayPortsSsl); }
    void SetGatewayPorts(std::vector<int> ports) { mGatewayPorts = std::move(ports); }
    void SetGatewayPortsSsl(std::vector<int> ports) { mGatewayPortsSsl = std::move(ports); }

    std::string AWS_ROOT_URL;  // the host that stores replays and avatars
    // The folders of replays and of avatars on `AWS_ROOT_URL`. The first one begins with a "/".
    std::string AWS_TARGET_BUCKET, AVATARS_S3_BUCKET;
    std::string SUPPORT_API_URL, STORE_URL, LICENSE_AGREEMENT_URL, PRIVACY_POLICY_URL, ZML_LOGIN_PAGE_URL;
    std::string COMMUNITY_URL, FACEBOOK_PAGE_URL, TWITTER_PAGE_URL;
    std::vector<std::string> DNS_TEST_HOSTS;  // looked up when the player can't connect, to report whether DNS works
    // The client's address as the server sees it. At first this is an address that is reserved for examples.
    std::string CLIENT_IP = "192.0.2.1";

    void SetServerHosts(std::string_view gateway, std::string_view combatHost, std::string_view cdn);
    void SetCombatHost(std::string_view host);
    void SetCDN(std::string_view cdn);
    void SetGatewayIP(std::string_view ip, std::string_view hostname);
    void SetGatewaySSL_IP_Hostname(std::string_view ip, std::string_view hostname);
    // Each text is a list of ports such as "8123,80". An empty text leaves the ports as they are.
    void SetServerPorts(std::string_view gatewayPorts, std::string_view combatPorts);
    void SetEnvironment(std::string_view environment, std::string_view crashReportAppId);
    void SetAWS(std::string_view rootUrl, std::string_view bucket);
    void OverrideDefaultStoreUrl(std::string_view url);

    // ---- Services ----

    std::string APPLICATION_ID = "com.zelmora.ivrawar";
    std::string GOOGLE_CLIENT_ID, GOOGLE_STORE_KEY, GPL_LEADERBOARD_ID, GPL_FCMSENDER_ID;
    std::string FB_APPID, FB_APPNAME = "ivrawar", FB_CLIENTTOKEN, SUPERSONIC_APP_KEY;
    // How this client identifies itself to the service that collects crash reports. Without a bundle id no report is
    // sent.
    std::string HOCKEY_APP_APPVERSION = "1.141050";
    std::string HOCKEY_APP_BUNDLEID;
    std::string HOCKEY_APP_ID;
    std::string HOCKEY_APP_DEVELOPMENT_BUNDLEID;
    std::string HOCKEY_APP_DEVELOPMENT_ID;
    std::string HOCKEY_APP_SERVICE;  // the address of the service: scheme and host
    // The key for scrambled configuration files, in ASCII. Without a key the client can't read them.
    std::string ENCRYPTION_KEY;

    // ---- Features that the server can switch on and off ----

    bool ALLOW_ACCOUNT_LINKING = true, ALLOW_FACEBOOK_APP_EVENTS = true, ALLOW_ROMAN_NUMERALS = true;
    bool ALLOW_LOGIN_FACEBOOK = true, ALLOW_LOGIN_GOOGLE = true, ALLOW_LOGIN_GAMECENTER = true,
         ALLOW_LOGIN_ZELMORA_LIVE = true;
    bool ALLOW_LOGIN_GUEST = true, ALLOW_LOGIN_STEAM = true;
    bool FORCE_USERNAME_PASSWORD_LOGIN = false, FORCE_EXTERNAL_WEBVIEW = false;
    bool CHINESE_FILTERING = false, NO_SKULLS = false, ENFORCE_SINGLE_LANGUAGE = false;
    bool LOG_INCLUDE_TIMESTAMP = true;

    // Reads the configuration that the server sends, a JSON object, which may be scrambled. Only the settings in
    // `CONFIG_KEYS` can be set. A value of the wrong type is logged and ignored.
    void InitServerConfigData(std::string_view text);

    // ---- Player ----

    std::string INSTALL_ID;        // empty until the client has started
    std::string USER_ID = "1000";  // "1000" before the sign-in
    int USER_ID_INT = -1;
    std::string USERID_OrLastKnown = "0";  // before the sign-in, the id from the last run
    bool IsUserIdLastKnown() const { return USER_ID == "1000"; }
    void SetPlayerId(std::string_view playerId);

    proto::AuthPlatform SOCIAL_NETWORK = proto::AuthPlatform::mock;
    std::string AUTH_TYPE = "mockid";  // the kind of credential in `AUTH_DATA`
    std::string AUTH_DATA = "1000";    // the player's credential; never log it
    std::string SESSION_ID, SIGNED_REQUEST, PUSH_TOKEN;
    void SetPlayerIdentity(proto::AuthPlatform network, std::string_view authType, std::string_view authData);

    std::string COMBAT_SERVER_TEST_COMBAT = "1", COMBAT_SERVER_TEST_COMBAT2 = "2", COMBAT_SERVER_TEST_COMBAT3 = "3";

    // ---- Languages ----

    struct Language {
        std::string_view Code, DisplayName;  // for example "de_DE" and "Deutsch"
        std::string_view DeviceName;         // the name that the device uses, such as "German"
    };
    static std::span<const Language> AllLanguageList();
    // English if the device's language isn't in `AllLanguageList`
    static const Language& GetSystemLanguage();
    static std::string GetSystemLanguageCode() { return std::string(GetSystemLanguage().Code.substr(0, 2)); }

    std::string DEFAULT_LANGUAGE = "en_US";
    std::string FALLBACK_LANGUAGE = "en_US";  // the only language if `ENFORCE_SINGLE_LANGUAGE` is set
    // how numbers are written, and how the case of letters changes
    const Culture* CURRENT_CULTURE = &FindCulture("en-US");

    const std::string& ChatLanguage();
    // "unset" chooses the language of the interface, and raises `OnSendChatLanguage` to tell the server.
    void SetChatLanguage(std::string_view language);
    Event<> OnSendChatLanguage;

    // Whether chat messages in this language are translated. All languages that aren't in `AllLanguageList` share one
    // setting.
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
