#pragma once

namespace qd {

// From now on, `WriteFile` doesn't wait until its files are on the disk. For programs whose files can be made again.
void SkipFsync();

}  // namespace qd
