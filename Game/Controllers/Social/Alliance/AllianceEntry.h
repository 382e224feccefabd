#pragma once
#include <string_view>

namespace qd {

class BaseAllianceController;

// How a player gets into an alliance, the same from every list and popup.
namespace alliance_entry {

// Whether the player sees anything of alliances: somebody who has just begun has enough to do at home.
bool IsThere();

enum class Way { NONE, ACCEPT, JOIN, ASK, ASKED };  // an invitation is there; anybody may join; one has to ask, or has
Way WayInto(std::string_view allianceId, bool isPublic);
std::string_view WordFor(Way way);  // as templates read it: "accept"; nothing for none
void Enter(std::string_view allianceId, bool isPublic);
void Decline(std::string_view allianceId);    // its invitation
bool IsInvited(std::string_view allianceId);  // also who may not join yet
bool IsDeclining(std::string_view allianceId);

// Founding, joining, asking and leaving, one at a time: false while the server still works on the one before.
[[nodiscard]] bool BeginMove();
bool IsMoving();
bool IsLocked();                       // a war lets nobody come or go
BaseAllianceController* Membership();  // at the base, which answers; null before that is known

// The player's level, as far as alliances ask for one.
bool IsLevelEnough();
int LeastLevel();

}  // namespace alliance_entry

}  // namespace qd
