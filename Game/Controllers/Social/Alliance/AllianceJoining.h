#pragma once
#include <string_view>

namespace qd {

class BaseAllianceController;

// How a player joins an alliance. All lists and popups use these functions, so they all offer the same.
namespace alliance_joining {

// Whether the player sees alliances in the interface. They are hidden from new players.
bool AreAlliancesOpen();

// What the player can do to join: accept an invitation, join an open alliance, or ask for an invitation. `ASKED`: the
// player has asked already.
enum class Way { NONE, ACCEPT, JOIN, ASK, ASKED };
Way FindWay(std::string_view allianceId, bool isPublic);
std::string_view WayName(Way way);  // the name of the way in templates, such as "accept"; empty for `NONE`
void Enter(std::string_view allianceId, bool isPublic);
void Decline(std::string_view allianceId);    // declines the invitation of this alliance
bool IsInvited(std::string_view allianceId);  // also true if the player can't join yet
bool IsDeclining(std::string_view allianceId);

// Must be called before an order to found, join or leave an alliance, or to ask for an invitation. Returns false while
// the server hasn't answered the previous order.
[[nodiscard]] bool BeginChange();
bool IsMoving();
bool IsLocked();  // during some wars, players can't join or leave alliances
// The object of the base at which the server's answers to these orders arrive. Null until the base has sent it.
BaseAllianceController* Membership();

// An alliance may only accept players from a certain level on.
bool IsLevelEnough();
int LeastLevel();

}  // namespace alliance_joining

}  // namespace qd
