#pragma once
#include <cstddef>

namespace qd {

// How often memory was taken since the program started, by any thread: compare two readings around code that should
// take none.
size_t CountAllocations();

}  // namespace qd
