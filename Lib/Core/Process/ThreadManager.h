#pragma once
#include "Platform/Base/MainThread.h"

namespace qd::ThreadManager {

// Makes the calling thread the main thread and reports what fails of the work that is handed to it. At the start.
void Init();

}  // namespace qd::ThreadManager
