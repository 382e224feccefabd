// The system's drawing library. For the sources of this room only; no header includes it.
#pragma once
#include <GLES3/gl3.h>
#include <string_view>

namespace qd {

// Reports what the driver has refused since the last call; each such report is a fault of ours.
void ReportGlErrors(std::string_view where);

}  // namespace qd
