#pragma once
#include "LocalServer/World/World.h"

namespace qd::server {

// The lines with a release note, or nothing if there is no such note. `direction` is 1 for the note after `from`, and
// -1 for the one before. If `from` is "0", returns the newest note.
std::string NoteLines(Base& base, std::string_view from, int direction);
void TellNewestNote(Base& base);  // for a base that was saved before the newest note was added

}  // namespace qd::server
