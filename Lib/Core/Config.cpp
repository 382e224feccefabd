#include "Lib/Core/Config.h"
#include "Lib/Core/Encryption/XorEncryption.h"
#include "Lib/Core/Logger.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/Value.h"
#include "Platform/Device/Device.h"
#include "Platform/Device/Paths.h"
#include "Platform/Device/Preferences.h"
#include <variant>

namespace qd {

static constexpr Logger configLog = Log::GetLoggerForClass<Config>();

// ---- The configuration that the server sends ----

struct ConfigKey {
    std::string_view Name;
    std::variant<std::string Config::*, bool Config::*, int Config::*, void (*)(Config&, std::vector<int>)> Value;
};

#define SAME_NAME(name) {#name, &Config::name}
static const ConfigKey CONFIG_KEYS[] = {
    SAME_NAME(BUILD_ENV), SAME_NAME(BUILD_MARK), SAME_NAME(COMBAT_SERVER_HOST), SAME_NAME(AWS_ROOT_URL),
    SAME_NAME(AWS_TARGET_BUCKET), SAME_NAME(AVATARS_S3_BUCKET), SAME_NAME(GOOGLE_CLIENT_ID),
    SAME_NAME(GOOGLE_STORE_KEY), SAME_NAME(FB_APPNAME), SAME_NAME(FB_APPID), SAME_NAME(FB_CLIENTTOKEN),
    SAME_NAME(HOCKEY_APP_APPVERSION), SAME_NAME(HOCKEY_APP_BUNDLEID), SAME_NAME(HOCKEY_APP_ID),
    {"EXTERNAL_FRAMEWORK_API_HOST", &Config::FRAMEWORK_EXTERNAL_API_HOST_ROOT}, SAME_NAME(ZML_LOGIN_PAGE_URL),
    SAME_NAME(SUPPORT_API_URL), SAME_NAME(COMMUNITY_URL), SAME_NAME(LICENSE_AGREEMENT_URL),
    SAME_NAME(PRIVACY_POLICY_URL), SAME_NAME(FACEBOOK_PAGE_URL), SAME_NAME(TWITTER_PAGE_URL),
    SAME_NAME(GPL_LEADERBOARD_ID), SAME_NAME(GPL_FCMSENDER_ID), SAME_NAME(CHINESE_FILTERING), SAME_NAME(NO_SKULLS),
    SAME_NAME(FALLBACK_LANGUAGE), SAME_NAME(ENFORCE_SINGLE_LANGUAGE),
    {"SUPERSONIC_APP_KEY_ANDROID", &Config::SUPERSONIC_APP_KEY},
    // clang-format off
    SAME_NAME(ALLOW_ACCOUNT_LINKING), SAME_NAME(ALLOW_FACEBOOK_APP_EVENTS), SAME_NAME(ALLOW_LOGIN_FACEBOOK), SAME_NAME(ALLOW_LOGIN_GOOGLE),
    SAME_NAME(ALLOW_LOGIN_GAMECENTER), SAME_NAME(ALLOW_LOGIN_ZELMORA_LIVE), SAME_NAME(ALLOW_LOGIN_GUEST), SAME_NAME(ALLOW_LOGIN_STEAM),
    SAME_NAME(FORCE_USERNAME_PASSWORD_LOGIN), SAME_NAME(ALLOW_ROMAN_NUMERALS), SAME_NAME(FORCE_EXTERNAL_WEBVIEW),
    SAME_NAME(CLIENT_HARD_VERSION), SAME_NAME(CLIENT_SOFT_VERSION),
    {"CLIENT_GATEWAY_PORTS", +[](Config& config, std::vector<int> ports) { config.SetGatewayPorts(std::move(ports)); }},
    {"COMBAT_SERVER_PORTS", +[](Config& config, std::vector<int> ports) { config.COMBAT_SERVER_PORTS = std::move(ports); }},
    {"CLIENT_GATEWAY_PORTS_SSL", +[](Config& config, std::vector<int> ports) { config.SetGatewayPortsSsl(std::move(ports)); }},
    // clang-format on
};
#undef SAME_NAME

static bool ReadFlag(std::string_view text, bool& flag) {
    if (!EqualIgnoringCase(text, "true") && !EqualIgnoringCase(text, "false")) return false;
    flag = EqualIgnoringCase(text, "true");
    return true;
}

static bool ReadPorts(std::string_view text, std::vector<int>& ports) {
    std::vector<int> read;
    for (std::string_view piece : Split(text, ',')) {
        while (piece.starts_with(' ')) piece.remove_prefix(1);
        uint16_t port = 0;
        if (!FromText(piece, port) || port == 0) return false;
        read.push_back(port);
    }
    ports = std::move(read);
    return true;
}

static bool ParseObject(std::string_view text, Json& json) { return ParseJson(text, json) && json.is_object(); }

void Config::InitServerConfigData(std::string_view text) {
    if (text.empty()) return;
    configLog.Info("InitServerConfigData");
    Json document;
    if (!ParseObject(text, document)) {
        configLog.Trace("ParsePossiblyEncryptedTextToDict could not parse original text. Attemtping decryption");
        if (!ParseObject(XorEncryption::Process(text), document))
            return configLog.Error("InitServerConfigData input string was not a valid json format");
    }
    FORCE_EXTERNAL_WEBVIEW = false;
    for (const ConfigKey& key : CONFIG_KEYS) {
        const auto found = document.find(key.Name);
        if (found == document.end() || !found->is_primitive() || found->is_null()) continue;
        const std::string value = ToText(ToValue(*found));
        const bool fits = std::visit(
            [&]<class T>(T member) {
                if constexpr (std::same_as<T, std::string Config::*>) return this->*member = value, true;
                else if constexpr (std::same_as<T, bool Config::*>) return ReadFlag(value, this->*member);
                else if constexpr (std::same_as<T, int Config::*>) return FromText(value, this->*member);
                else {
                    std::vector<int> ports;
                    if (!ReadPorts(value, ports)) return false;
                    return member(*this, std::move(ports)), true;
                }
            },
            key.Value);
        if (!fits) configLog.Error("The server's value for ", key.Name, " isn't of its kind; the old one stays");
        if (key.Name == "ENFORCE_SINGLE_LANGUAGE")
            configLog.Info("Chinese filtering - ", CHINESE_FILTERING, " and skulls ", NO_SKULLS);
    }
    // a placeholder in the build's settings, which nobody has replaced
    if (GPL_LEADERBOARD_ID == "CLIENT_GOOGLE_LEADERBOARD_ID") GPL_LEADERBOARD_ID.clear();
    SetFrameworkRoot(std::string(FRAMEWORK_EXTERNAL_API_HOST_ROOT));
    configLog.Info("InitServerConfigData downloaded - ", BUILD_MARK, " ", CLIENT_HARD_VERSION, " ", FB_APPID);
}

// ---- Build ----

bool Config::ParseVersionString(std::string_view text, int& hard, int& soft) {
    configLog.Info("ParseVersionString: ", text);
    hard = soft = 0;
    const auto parts = Split(text, '.');
    int readHard = 0, readSoft = 0;
    if (parts.size() != 2 || parts[0].empty() || parts[1].empty() || !FromText(parts[0].substr(1), readHard)
        || !FromText(parts[1].substr(1), readSoft)) {
        configLog.Info("Could not parse version string");
        return false;
    }
    hard = readHard;
    soft = readSoft;
    configLog.Info("ParseVersionString hard version: [", hard, "], soft version: [", soft, "]");
    return true;
}

bool Config::IsClientVersionValid(std::string_view minimum) const {
    configLog.Info("IsClientVersionValid: ", minimum);
    int hard, soft;
    return ParseVersionString(minimum, hard, soft) && IsClientVersionValid(hard, soft);
}

bool Config::IsClientVersionValid(int minimumHard, int minimumSoft) const {
    configLog.Info("IsClientVersionValid: minimum hard: [", minimumHard, "] soft: [", minimumSoft, "]");
    const bool isValid = CLIENT_HARD_VERSION >= minimumHard && CLIENT_SOFT_VERSION >= minimumSoft;
    if (isValid)
        configLog.Info("Current client version v", CLIENT_HARD_VERSION, ".v", CLIENT_SOFT_VERSION, " is valid");
    else
        configLog.Info("Client version: v", CLIENT_HARD_VERSION, ".v", CLIENT_SOFT_VERSION,
            " is less than Minimum Version: v", minimumHard, ".v", minimumSoft);
    return isValid;
}

bool Config::IsClientMaxVersionValid(std::string_view maximum) const {
    configLog.Info("IsClientMaxVersionValid: ", maximum);
    int hard, soft;
    return !ParseVersionString(maximum, hard, soft)
        || std::pair(CLIENT_HARD_VERSION, CLIENT_SOFT_VERSION) <= std::pair(hard, soft);
}

// ---- Addresses ----

void Config::SetFrameworkRoot(std::string_view root) {
    FRAMEWORK_EXTERNAL_API_HOST_ROOT = root;
    MAINTENANCE_URL = FRAMEWORK_EXTERNAL_API_HOST_ROOT + "/service/status";
    STEAM_LOGIN_URL = FRAMEWORK_EXTERNAL_API_HOST_ROOT + "/login/steam";
    GOOGLE_PLAY_LOGIN_URL = FRAMEWORK_EXTERNAL_API_HOST_ROOT + "/login/google";
    APPLE_LOGIN_URL = FRAMEWORK_EXTERNAL_API_HOST_ROOT + "/login/apple";
    FACEBOOK_LOGIN_URL = FRAMEWORK_EXTERNAL_API_HOST_ROOT + "/login/facebook";
}

std::string Config::GetCDNPath() const {
    const std::string path = CDN_URL.empty() ? Paths::Content
                                             : CDN_URL + "assets/bundles/" + std::string(PLATFORM_TOKEN) + "/";
    configLog.Info("bundle url = ", path);
    return path;
}

std::vector<int> Config::NodePorts(int first, const std::vector<int>& configured) const {
    constexpr int NODES = 5, PORTS_A_NODE = 3;
    if (LocalMonolithId < 1 || LocalMonolithId > NODES) return configured;
    return {first + (LocalMonolithId - 1) * PORTS_A_NODE};
}

void Config::SetServerHosts(std::string_view gateway, std::string_view combatHost, std::string_view cdn) {
    configLog.Info("SetServerHosts. CDNURL: ", cdn, " | GatewayHost: ", gateway, " | CombatHost: ", combatHost);
    CDN_URL = cdn;
    GATEWAY_SERVER_IP = gateway;
    COMBAT_SERVER_HOST = combatHost;
}

void Config::SetCombatHost(std::string_view host) {
    configLog.Info("SetCombatHost: ", host);
    COMBAT_SERVER_HOST = host;
}

void Config::SetCDN(std::string_view cdn) {
    configLog.Info("SetCDN. CDNURL: ", cdn);
    CDN_URL = cdn;
}

void Config::SetGatewayIP(std::string_view ip, std::string_view hostname) {
    configLog.Info("SetGatewayIP - ", ip);
    GATEWAY_SERVER_IP = ip;
    GATEWAY_SERVER_HOSTNAME = hostname;
}

void Config::SetGatewaySSL_IP_Hostname(std::string_view ip, std::string_view hostname) {
    configLog.Info("SetGatewaySSL_IP_Hostname. ip - ", ip, " | hostname - ", hostname);
    GATEWAY_SERVER_IP_SSL = ip;
    GATEWAY_SERVER_HOSTNAME_SSL = hostname;
}

void Config::SetServerPorts(std::string_view gatewayPorts, std::string_view combatPorts) {
    configLog.Info("SetServerPorts. GatewayPort: ", gatewayPorts, " | combatPorts: ", combatPorts);
    for (auto [text, ports] : {std::pair(gatewayPorts, &mGatewayPorts), {combatPorts, &COMBAT_SERVER_PORTS}})
        if (!text.empty() && !ReadPorts(text, *ports)) configLog.Error("These aren't ports: ", text);
}

void Config::SetEnvironment(std::string_view environment, std::string_view crashReportAppId) {
    BUILD_ENV = environment;
    HOCKEY_APP_ID = crashReportAppId;
    HOCKEY_APP_BUNDLEID = APPLICATION_ID + "." + BUILD_ENV + ".fixtheclientcode";
}

void Config::SetAWS(std::string_view rootUrl, std::string_view bucket) {
    AWS_ROOT_URL = rootUrl;
    AWS_TARGET_BUCKET = bucket;
}

void Config::OverrideDefaultStoreUrl(std::string_view url) {
    configLog.Warn("OverrideDefaultStoreUrl [", STORE_URL, "] -> [", url, "]");
    STORE_URL = url;
}

// ---- Player ----

void Config::Init() { USERID_OrLastKnown = ToText(Preferences::GetInt("LastKnownUserId")); }

void Config::SetPlayerId(std::string_view playerId) {
    configLog.Info("SetPlayerId to ", playerId);
    int number = 0;
    if (!FromText(playerId, number)) return configLog.Error("That is no player's id; the old one stays");
    USER_ID = USERID_OrLastKnown = playerId;
    USER_ID_INT = number;
    Preferences::SetInt("LastKnownUserId", USER_ID_INT);
    Preferences::Save();
}

void Config::SetPlayerIdentity(proto::AuthPlatform network, std::string_view authType, std::string_view authData) {
    configLog.Info("SetPlayerIdentity. AuthPlatform: ", network, " | authType: ", authType);
    SOCIAL_NETWORK = network;
    AUTH_TYPE = authType;
    AUTH_DATA = authData;
}

// ---- Languages ----

std::span<const Config::Language> Config::AllLanguageList() {
    static constexpr Language LANGUAGES[] = {{"en_US", "English", "English"}, {"fr_FR", "Français", "French"},
        {"de_DE", "Deutsch", "German"}, {"ja_JP", "日本語", "Japanese"}, {"it_IT", "Italiano", "Italian"},
        {"es_ES", "Español", "Spanish"}, {"pt_BR", "Português", "Portuguese"}, {"ko_KR", "한국어", "Korean"},
        {"ru_RU", "Русский", "Russian"}, {"zh_CN", "简体中文", "Chinese"}, {"zh_TW", "繁體中文", "ChineseTraditional"},
        {"tr_TR", "Türkçe", "Turkish"}};
    return LANGUAGES;
}

const Config::Language& Config::GetSystemLanguage() {
    const auto languages = AllLanguageList();
    const auto found = std::ranges::find(languages, std::string_view(Device::Language()), &Language::DeviceName);
    return found == languages.end() ? languages[0] : *found;
}

const std::string& Config::ChatLanguage() {
    if (mChatLanguage.empty()) {
        mChatLanguage = Preferences::GetText("game.chatlang", DEFAULT_LANGUAGE);
        configLog.Info("The chat language of the preferences is ", mChatLanguage);
    }
    return mChatLanguage;
}

void Config::SetChatLanguage(std::string_view language) {
    configLog.Info("ChatLanguage -> ", language);
    const bool isUnset = language == "unset";
    mChatLanguage = isUnset ? DEFAULT_LANGUAGE : std::string(language);
    Preferences::SetText("game.chatlang", mChatLanguage);
    if (isUnset) OnSendChatLanguage.Raise();
}

constexpr std::string_view OTHER_LANGUAGES = "unknown", TRANSLATION_PREFERENCE = "game.chattrans.";

std::map<std::string, bool, std::less<>>& Config::Translations() {
    const auto read = [&](std::string_view language) {
        const std::string key = std::string(TRANSLATION_PREFERENCE) + std::string(language);
        if (!Preferences::Has(key)) Preferences::SetInt(key, 1);
        mTranslations.emplace(language, Preferences::GetInt(key) == 1);
    };
    if (mTranslations.empty()) {
        for (const Language& language : AllLanguageList()) read(language.Code);
        read(OTHER_LANGUAGES);
    }
    return mTranslations;
}

// Whether two codes mean the same language. "de" and "de_DE" do, as only one of them has a country.
static bool IsLanguage(std::string_view one, std::string_view other) {
    if (one == other) return true;
    if (one.size() < other.size()) std::swap(one, other);
    return !other.empty() && one.starts_with(other) && one[other.size()] == '_';
}

bool Config::ShouldTranslateLanguage(std::string_view language) {
    if (IsLanguage(language, ChatLanguage())) return false;
    const auto& choices = Translations();
    const auto choice = std::ranges::find_if(
        choices, [&](const auto& each) { return IsLanguage(language, each.first); });
    return choice != choices.end() ? choice->second : choices.find(OTHER_LANGUAGES)->second;
}

void Config::SetShouldTranslateLanguage(std::string_view language, bool translate) {
    auto& choices = Translations();
    if (!choices.contains(language)) language = OTHER_LANGUAGES;
    choices.find(language)->second = translate;
    Preferences::SetInt(std::string(TRANSLATION_PREFERENCE) + std::string(language), translate ? 1 : 0);
}

int Config::NumberOfLanguagesToTranslate() {
    return static_cast<int>(std::ranges::count_if(
        Translations(), [&](const auto& choice) { return ShouldTranslateLanguage(choice.first); }));
}

Config::Config() { SetFrameworkRoot("https://localhost"); }

Config::~Config() = default;

}  // namespace qd
