#pragma once
#include "Lib/Engine/GameData/Context.h"

namespace qd {

// The name of a participant of a battle as players see it. The server writes blanks as "_", sends "IVRA" for a fleet of
// the Ivra, and sends a placeholder for other fleets without a player. Write the result with `SetPlainText`.
// `AllianceInfo::Before` adds the alliance's tag.
std::string ParticipantName(std::string_view name, int avatarId);

// The name in the definition of a fleet that belongs to no player. It can be a placeholder, which `ParticipantName`
// fills in.
std::string FleetTemplateName(std::string_view type);

// A player's name with blanks in place of the server's "_". Placeholders in it aren't filled in.
std::string PlayerNameForDisplay(std::string_view name);

}  // namespace qd
