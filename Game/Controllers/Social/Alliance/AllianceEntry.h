#pragma once
#include <string_view>

namespace qd {

class BaseAllianceController;

// How a player gets into an alliance. All lists and popups use these functions, so the way is the same from each.
namespace alliance_entry {

// Whether the player sees anything of alliances: somebody who has just begun has enough to do at home.
bool IsThere();

// Accept an invitation, join an open alliance, or ask for an invitation, which the player may have done already.
enum class Way { NONE, ACCEPT, JOIN, ASK, ASKED };
Way WayInto(std::string_view allianceId, bool isPublic);
std::string_view WordFor(Way way);  // the word by which templates know it, "accept"; empty for `NONE`
void Enter(std::string_view allianceId, bool isPublic);
void Decline(std::string_view allianceId);    // declines its invitation
bool IsInvited(std::string_view allianceId);  // also true if the player may not join yet
bool IsDeclining(std::string_view allianceId);

// Founding, joining, asking and leaving, one at a time: false while the server still works on the one before.
[[nodiscard]] bool BeginMove();
bool IsMoving();
bool IsLocked();  // during some wars nobody can join or leave
// the object of the base to which the server answers these orders; null until it is known
BaseAllianceController* Membership();

// Alliances may ask for a certain level of the player.
bool IsLevelEnough();
int LeastLevel();

}  // namespace alliance_entry

}  // namespace qd
