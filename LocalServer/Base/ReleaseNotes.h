#pragma once
#include "LocalServer/World/World.h"

namespace qd::server {

// What is new in the game, note by note: the answer to "qwt NOTE DIRECTION". Empty if there is no such note.
std::string NoteLines(Base& base, std::string_view from, int direction);
void TellNewestNote(Base& base);  // to a base that was saved before there was one

}  // namespace qd::server
