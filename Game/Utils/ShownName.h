#pragma once
#include "Lib/Engine/GameData/Context.h"

namespace qd {

// How somebody who takes part in a battle is called. The server writes blanks as "_", calls a fleet of the Ivra "IVRA",
// and names other fleets that no player leads by a placeholder for a text. Write the name with `SetPlainText`;
// `AllianceInfo::Before` puts the alliance in front.
std::string ShownName(std::string_view name, int avatarId);

// The name in the definition of a fleet that no player leads, as `ShownName` takes it.
std::string NameOfTemplate(std::string_view type);

// A player's name, which servers write with "_" for blanks. Placeholders in it stay as they are.
std::string PlayerNameForDisplay(std::string_view name);

}  // namespace qd
