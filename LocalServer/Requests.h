#pragma once
#include "QDProto/GameService.h"

namespace qd::server {

class GatewaySession;

// Handles a client's requests about its account, payments and the like. Each one gets an answer. Network's thread.
class Requests {
public:
    explicit Requests(GatewaySession& session) : mSession(session) {}
    proto::OBFrameworkApiResponse Handle(const proto::OBFrameworkApiMessage& request);
private:
    GatewaySession& mSession;
};

}  // namespace qd::server
