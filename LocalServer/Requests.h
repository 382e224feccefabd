#pragma once
#include "QDProto/GameService.h"

namespace qd::server {

class GatewaySession;

// A client's requests about its account, its payments and the like: each gets one answer. Network's thread.
class Requests {
public:
    explicit Requests(GatewaySession& session) : mSession(session) {}
    proto::OBFrameworkApiResponse Handle(const proto::OBFrameworkApiMessage& request);
private:
    GatewaySession& mSession;
};

}  // namespace qd::server
