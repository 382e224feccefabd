#pragma once
#include "Platform/Base/MainThread.h"

namespace qd::ThreadManager {

// Makes the calling thread the main thread, and reports exceptions of work that is handed to it. Call it at the start.
void Init();

inline bool IsMainThread() { return MainThread::IsHere(); }
// From any thread: the action runs at the start of the main thread's next frame, after actions that were handed over
// earlier.
inline void RunInMainThread(std::function<void()> func) { MainThread::Post(std::move(func)); }

}  // namespace qd::ThreadManager
