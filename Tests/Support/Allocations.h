#pragma once
#include <cstddef>

namespace qd {

// How often memory was taken since the program started, by any thread: compare two readings around a steady piece.
size_t CountAllocations();

}  // namespace qd
