/*
 * Gathers facts about the device, the application and the current session into nested maps with
 * fixed names. `DeviceInfoDictionary` describes the hardware and the client, and
 * `SessionInfoDictionary` the user, the connections and the time. Both read the current values
 * anew on each call, except for the session's GUID, which stays the same while the process runs.
 */
#include "Lib/Core/Utils/Services.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Logging/Targets/HockeyAppLogTarget.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Random.h"
#include "Platform/Device/Device.h"
#include "Platform/Graphics/Graphics.h"
#include <ctime>
#include <fmt/format.h>
#include <malloc.h>

namespace qd {

const std::string& Services::CLIENT_SESSION_GUID() {
    // Made at the first call; C++ guarantees that this happens only once, even with several
    // threads.
    static const std::string guid = MakeGuid();
    return guid;
}

static Ref<ValueMap> Map(std::initializer_list<std::pair<const char*, Value>> values) {
    auto map = New<ValueMap>();
    // Entries keep the order in which they are listed, and empty values stay in the map.
    for (const auto& [name, value] : values) map->Items.emplace_back(name, value);
    return map;
}

Ref<ValueMap> Services::DeviceInfoDictionary() {
    const GraphicsDevice& graphics = Graphics::Device();
    // A device counts as a desktop only if its model equals that of `DESKTOP_WINDOW`. Facts that
    // can't be found out are sent as empty values, so their names are still present.
    return Map({
        {"model", Device::Profile().Model},
        {"os", Device::OperatingSystem()},
        {"network_type", NetworkType},
        {"carrier", MobileCarrier},
        {"platform", DevicePlatform()},
        {"device",
            Map({{"type", Device::Profile().Model == DESKTOP_WINDOW.Model ? "Desktop" : "Handheld"},
                {"memory", Device::MemoryMegabytes()}, {"cpu", Device::Processor()},
                {"cores", Device::ProcessorCount()}})},
        {"gpu",
            Map({{"id", {}},  // OpenGL doesn't tell the id or the memory
                {"name", graphics.Name}, {"vendor", graphics.Vendor}, {"version", graphics.Version}, {"memory", {}},
                {"shaderLevel", graphics.ShaderLevel}})},
        {"application",
            Map({{"engine_player", "Linux"}, {"bundleId", HockeyAppLogTarget::GetAppInfo().BundleID},
                {"genuine", " N/A"},
                // the engine is a part of the client
                {"EngineVersion", Config::Inst().BUILD_MARK}, {"systemLanguage", Device::Language()},
                {"appLanguage", Config::Inst().DEFAULT_LANGUAGE}})},
    });
}

std::string Services::UpTimeText(double seconds) {
    // Rounds to whole milliseconds, but the hundredths below are cut off: 93784.567 seconds become
    // "1.02:03:04.56". The days and their dot are left out if there are none.
    const auto milliseconds = static_cast<int64_t>(seconds * 1000 + 0.5);
    const int64_t days = milliseconds / 86'400'000;
    return (days ? fmt::format("{}.", days) : "")
        + fmt::format("{:02}:{:02}:{:02}.{:02}", milliseconds / 3'600'000 % 24, milliseconds / 60'000 % 60,
            milliseconds / 1000 % 60, milliseconds % 1000 / 10);
}

static Ref<ValueMap> TimeInfo() {
    // All dates below come from this one reading, so they can't disagree about the second.
    const int64_t now = Clock::UnixMilliseconds();
    const time_t seconds = now / 1000;
    tm utc{}, local{};
    gmtime_r(&seconds, &utc);
    // Only needed for the offset from UTC; the dates themselves are in UTC.
    localtime_r(&seconds, &local);
    const std::string date = fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}", utc.tm_year + 1900, utc.tm_mon + 1,
        utc.tm_mday, utc.tm_hour, utc.tm_min, utc.tm_sec);
    // `date_o` adds the milliseconds and four zeros, which makes seven decimals. `tm_gmtoff` is in
    // seconds, so the offset is in minutes: 120 for two hours east of UTC.
    return Map({
        {"gameUpTime", Services::UpTimeText(TimeManager::GetTimeSeconds())},
        {"date", date},
        {"date_o", fmt::format("{}.{:03}0000Z", date, now % 1000)},
        {"timeZoneOffset", local.tm_gmtoff / 60},
    });
}

Ref<ValueMap> Services::SessionInfoDictionary() {
    const Config& config = Config::Inst();
    // Decides on both the id and its type, which must match: the last known id is marked "Last",
    // that of the current user "Logged".
    const bool isLast = config.IsUserIdLastKnown();
    // `uordblks` counts the allocated bytes of the heap, and the shift by 20 turns them into whole
    // mebibytes.
    return Map({
        // clang-format off
        {"client_ip", config.CLIENT_IP},
        {"game_user_id", isLast ? config.USERID_OrLastKnown : config.USER_ID},
        {"game_user_id_type", isLast ? "Last" : "Logged"},
        {"game_user_level", PlayerLevel()},
        {"locale", config.CURRENT_CULTURE->Name},
        {"social_network", SocialNetwork()},
        {"client_sessionGUID", CLIENT_SESSION_GUID()},
        {"tutorialState", TutorialState()},
        {"time", TimeInfo()},
        {"system", Map({{"usedMemory", mallinfo2().uordblks >> 20}, {"internetReachability", ToText(Device::Network())}})},
        {"connection", Map({{"gateway", GatewayConnection()}, {"combat", CombatConnection()}})},
        // clang-format on
    });
}

}  // namespace qd
