#pragma once
#include "Game/Comms/Framework/FrameworkGatewayConnection.h"

namespace qd {

// A friend's code, which both get something for. It counts once.
namespace InviteCode {
void Redeem(std::string_view code, FrameworkCallback onAnswer);  // at once refused when there is no connection
void LogSubmitted(std::string_view code);
}  // namespace InviteCode

}  // namespace qd
