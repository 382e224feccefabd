#include "Lib/Core/Process/ThreadManager.h"
#include "Lib/Core/Logger.h"

namespace qd {

void ThreadManager::UpdateMainThread() {
    static constexpr Logger log{"ThreadManager"};
    DebugUtils::Assert(MainThread::IsHere(), "Must be called from Main Thread");
    MainThread::RunPosted([](const std::exception& error) {
        log.Remote("Critical.ThreadManager.Update", "Exception calling callback in main thread: ", error);
    });
}

}  // namespace qd
