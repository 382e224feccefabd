#pragma once
#include "Game/Comms/Framework/FrameworkGatewayConnection.h"

namespace qd {

// A friend's code, which both get something for. It counts once.
namespace InviteCode {
// At once refused when there is no connection. The player also asks `friendId` to be friends, if that is known.
void Redeem(std::string_view code, FrameworkCallback onAnswer, std::string_view friendId = {});
void LogSubmitted(std::string_view code);
}  // namespace InviteCode

}  // namespace qd
