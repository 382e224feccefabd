#pragma once
#include "Lib/Engine/GameData/Context.h"

namespace qd {

// The name of a participant of a battle as players see it. Replaces the server's "_" by blanks, and gives fleets
// without a player a readable name. Write the result with `SetPlainText`. `AllianceInfo::Before` adds the alliance's
// tag.
std::string ParticipantName(std::string_view name, int avatarId);

// The name in the definition of a fleet that belongs to no player. It can be a placeholder, which `ParticipantName`
// fills in.
std::string FleetTemplateName(std::string_view type);

// A player's name with blanks in place of the server's "_". Placeholders in it aren't filled in.
std::string PlayerNameForDisplay(std::string_view name);

}  // namespace qd
