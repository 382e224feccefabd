#pragma once
#include "LocalServer/World/World.h"

namespace qd::server {

// The answer to "qwt NOTE DIRECTION": one release note of the game, or nothing if there is no such note.
std::string NoteLines(Base& base, std::string_view from, int direction);
void TellNewestNote(Base& base);  // for bases that were saved before the newest note existed

}  // namespace qd::server
