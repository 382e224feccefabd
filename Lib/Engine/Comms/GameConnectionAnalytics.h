#pragma once
#include "QDProto/Gateway.h"
#include <span>

namespace qd {

// How one connection was made: each look-up of its host, and each address with its result. The login sends this to the
// server.
class GameConnectionAnalytics {
public:
    static constexpr std::string_view STAGE_HOSTNAME_RESOLVE = "resolve", STAGE_CONNECT = "connect";
    static constexpr int MAX_RESOLVE_COUNT = 5, MAX_CONNECT_COUNT = 20;

    void Log_HostnameResolveStage(bool result, std::string_view hostname, std::span<const std::string> ips);
    void Log_ConnectStage(bool result, std::string_view ip, std::string_view hostname);
    // All entries since the connection was made. Empty if there were more than the server accepts.
    const std::vector<proto::ConnectFunnel>& GetData();
private:
    void Add(std::string_view stage, bool result, std::string_view hostname, std::string_view ip);
    int mResolveCounter = 0, mConnectCounter = 0;
    std::vector<proto::ConnectFunnel> mFunnelList;
};

}  // namespace qd
