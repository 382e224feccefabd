#pragma once
#include "Platform/Base/MainThread.h"

namespace qd::ThreadManager {

// Makes the calling thread the main thread. From then on, exceptions in functions given to `RunInMainThread` are
// reported.
void Init();

inline bool IsMainThread() { return MainThread::IsHere(); }
// Any thread may call this. The function runs at the beginning of the main thread's next frame. Functions run in the
// order in which they were given.
inline void RunInMainThread(std::function<void()> func) { MainThread::Post(std::move(func)); }

}  // namespace qd::ThreadManager
