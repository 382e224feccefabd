#pragma once
#include "Lib/Engine/GameData/Context.h"

namespace qd {

// How somebody who takes part in a battle is called: the server writes blanks as "_", names a fleet of the Ivra by
// their token, and others that no player leads by a place in the texts. Write it with `SetPlainText`;
// `AllianceInfo::Before` puts the alliance in front.
std::string ShownName(std::string_view name, int avatarId);

// What a fleet that no player leads is called by its definition, for the above.
std::string NameOfTemplate(std::string_view type);

// A player's name, which servers write with "_" for blanks. Nothing in it is filled in.
std::string PlayerNameForDisplay(std::string_view name);

}  // namespace qd
