#pragma once

namespace qd {

// From now on, `WriteFile` doesn't wait until files are on the disk. For programs whose files can easily be made again.
void SkipFsync();

}  // namespace qd
