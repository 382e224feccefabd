#pragma once
#include "LocalServer/World/World.h"

namespace qd::server {

// What the makers tell of new things, page by page: the answer to "qwt NOTE DIRECTION", which may be from anybody.
std::string NoteLines(Base& base, std::string_view from, int direction);
void TellNewestNote(Base& base);  // to a base that was saved before there was one

}  // namespace qd::server
