#pragma once

namespace qd {

// For programs whose files can be made again: from now on `WriteFile` leaves it to the system when they reach the disk.
void WriteSoon();

}  // namespace qd
