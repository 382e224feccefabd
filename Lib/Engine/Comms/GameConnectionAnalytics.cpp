/*
 * Collects one entry for each logged look-up and connection result, in the order in which they are
 * logged, and returns the list on request. Each logging method counts its own stage and leaves the
 * entry to a shared helper. The two counts then decide whether the list is handed over or emptied.
 */
#include "Lib/Engine/Comms/GameConnectionAnalytics.h"
#include "Lib/Core/Logger.h"
#include <fmt/ranges.h>

namespace qd {

static constexpr Logger funnelLog = Log::GetLoggerForClass<GameConnectionAnalytics>();

void GameConnectionAnalytics::Log_HostnameResolveStage(
    bool result, std::string_view hostname, std::span<const std::string> ips) {
    // The addresses of one look-up share a single entry: "a" and "b" become "a,b".
    const std::string joined = result ? fmt::format("{}", fmt::join(ips, ",")) : "";
    funnelLog.Trace("Log_HostnameResolveStage result: ", result, ", hostname: ", hostname, ", IPs: ", joined);
    ++mResolveCounter;
    Add(STAGE_HOSTNAME_RESOLVE, result, hostname, joined);
}

void GameConnectionAnalytics::Log_ConnectStage(bool result, std::string_view ip, std::string_view hostname) {
    funnelLog.Trace("Log_ConnectStage result: ", result, ", IP: ", ip, ", Hostname: ", hostname);
    ++mConnectCounter;
    Add(STAGE_CONNECT, result, hostname, ip);
}

void GameConnectionAnalytics::Add(std::string_view stage, bool result, std::string_view hostname, std::string_view ip) {
    auto& entry = mFunnelList.emplace_back();
    entry.stage = stage;
    entry.result = result;
    entry.hostname = hostname;
    // The field stays unset if there is no address, as after a failed look-up.
    if (!ip.empty()) entry.ip = ip;
}

const std::vector<proto::ConnectFunnel>& GameConnectionAnalytics::GetData() {
    // A count equal to the limit still passes: five look-ups are kept, while a sixth empties the
    // whole list, including the entries of the other stage. The counters are never reset, so later
    // calls return an empty list too.
    auto dropIfAbove = [this](int most, int count, const char* key, const char* stage) {
        if (count <= most) return;
        funnelLog.Remote(key, stage, " was logged ", count, " times. Nothing has been sent to Analytics");
        mFunnelList.clear();
    };
    dropIfAbove(
        MAX_RESOLVE_COUNT, mResolveCounter, "GameConnectionAnalytics.Resolve.Error Too Many Resolves", "ResolveStage");
    dropIfAbove(
        MAX_CONNECT_COUNT, mConnectCounter, "GameConnectionAnalytics.Connect.Error Too Many Connects", "ConnectStage");
    return mFunnelList;
}

}  // namespace qd
