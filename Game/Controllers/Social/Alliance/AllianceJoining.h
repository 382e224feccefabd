#pragma once
#include <string_view>

namespace qd {

class BaseAllianceController;

// How a player joins an alliance. All lists and popups use these functions, so that the player finds the same buttons
// everywhere.
namespace alliance_joining {

// Whether the player can see alliances. New players can't.
bool AreAlliancesOpen();

// How the player can join an alliance: by accepting its invitation, by joining at once if it is open, or by asking.
// `ASKED`: the player has already asked.
enum class JoinMethod { NONE, ACCEPT, JOIN, ASK, ASKED };
JoinMethod FindJoinMethod(std::string_view allianceId, bool isPublic);
// The name that layouts of lists use, such as "accept"; empty for `NONE`.
std::string_view JoinMethodName(JoinMethod method);
void Join(std::string_view allianceId, bool isPublic);
void Decline(std::string_view allianceId);
bool IsInvited(std::string_view allianceId);  // also true if the player can't join yet
bool IsDeclining(std::string_view allianceId);

// Call it before an order to found, join or leave an alliance, or to ask for an invitation. Returns false if the last
// such order has no answer yet.
[[nodiscard]] bool BeginChange();
bool IsChanging();
bool IsLocked();  // a war keeps players from joining or leaving alliances now
// The object in the base that gets the server's answers about joining and leaving alliances. Null until the server has
// sent it.
BaseAllianceController* Membership();

// Alliances may only accept players from a certain level on.
bool IsLevelEnough();
int LeastLevel();

}  // namespace alliance_joining

}  // namespace qd
