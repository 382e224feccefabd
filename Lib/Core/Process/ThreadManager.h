#pragma once
#include "Platform/Base/MainThread.h"

namespace qd::ThreadManager {

// Runs what other threads posted with `MainThread::Post`, as the first work of a frame. One that fails is reported.
void UpdateMainThread();

}  // namespace qd::ThreadManager
