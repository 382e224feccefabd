#pragma once
#include <string_view>

namespace qd {

class BaseAllianceController;

// How a player gets into an alliance, the same from every list and popup.
namespace alliance_entry {

// Whether the player sees anything of alliances: somebody who has just begun has enough to do at home.
bool IsThere();

// Accept an invitation, join an open alliance, or ask for an invitation, which the player may have done already.
enum class Way { NONE, ACCEPT, JOIN, ASK, ASKED };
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
BaseAllianceController* Membership();  // the base's object for it, which hears the answers; null until it is known

// Alliances may ask for a certain level of the player.
bool IsLevelEnough();
int LeastLevel();

}  // namespace alliance_entry

}  // namespace qd
