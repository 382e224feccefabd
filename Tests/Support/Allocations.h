#pragma once
#include <cstddef>

namespace qd {

// Returns how often any thread has allocated memory since the program's start. To check that some code allocates none,
// compare the numbers before and after it.
size_t CountAllocations();

}  // namespace qd
