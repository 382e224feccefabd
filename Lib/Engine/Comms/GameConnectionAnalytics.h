#pragma once
#include "QDProto/Gateway.h"
#include <span>

namespace qd {

// Records how a connection was made: each look-up of the host name, and each address with its result. The client sends
// this to the server when it signs in.
class GameConnectionAnalytics {
public:
    static constexpr std::string_view STAGE_HOSTNAME_RESOLVE = "resolve", STAGE_CONNECT = "connect";
    static constexpr int MAX_RESOLVE_COUNT = 5, MAX_CONNECT_COUNT = 20;

    void Log_HostnameResolveStage(bool result, std::string_view hostname, std::span<const std::string> ips);
    void Log_ConnectStage(bool result, std::string_view ip, std::string_view hostname);
    // Everything since the connection was started. Empty if there are more entries than the server accepts.
    const std::vector<proto::ConnectFunnel>& GetData();
private:
    void Add(std::string_view stage, bool result, std::string_view hostname, std::string_view ip);
    int mResolveCounter = 0, mConnectCounter = 0;
    std::vector<proto::ConnectFunnel> mFunnelList;
};

}  // namespace qd
