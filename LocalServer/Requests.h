#pragma once
#include "QDProto/GameService.h"

namespace qd::server {

class GatewaySession;

// Handles a client's requests about accounts, payments and similar things. Every request gets an answer. Used only on
// the network's thread.
class Requests {
public:
    explicit Requests(GatewaySession& session) : mSession(session) {}
    proto::OBFrameworkApiResponse Handle(const proto::OBFrameworkApiMessage& request);
private:
    GatewaySession& mSession;
};

}  // namespace qd::server
