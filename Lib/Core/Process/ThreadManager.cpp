/*
 * Makes the calling thread the main thread and sends exceptions from callbacks run there to the
 * remote log.
 */
#include "Lib/Core/Process/ThreadManager.h"
#include "Lib/Core/Logger.h"

namespace qd {

void ThreadManager::Init() {
    MainThread::SetHere();
    MainThread::SetErrorHandler([](const std::exception& error) {
        static constexpr Logger log{"ThreadManager"};
        log.Remote("Critical.ThreadManager.Update", "Exception calling callback in main thread: ", error);
    });
}

}  // namespace qd
