#pragma once
#include "QDProto/Enumerations.h"

namespace qd {

enum class MemoryLevels { LowOnly, Low, Medium, High };

// What loading and settings must know of the device. The quality settings of the renderer fill it; until then it is a tablet
// with plenty of memory. Main thread.
struct DeviceLevel {
    inline static proto::DeviceTypes CurrentDevice = proto::DeviceTypes::Tablet;
    inline static MemoryLevels MemoryLevel = MemoryLevels::High;
    static bool IsLowMemoryDevice() { return MemoryLevel < MemoryLevels::High; }
};

}  // namespace qd
