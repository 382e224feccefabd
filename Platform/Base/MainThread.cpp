#include "Platform/Base/MainThread.h"
#include "Platform/Base/Console.h"
#include <mutex>
#include <vector>

namespace qd {

static std::mutex sPostedLock;
// Never deleted, since threads may still use it at the program's end.
static auto& sPosted = *new std::vector<std::function<void()>>;
static void (*sOnError)(const std::exception& error) = [](const std::exception& error) {
    Console::Write(Console::Level::EXCEPTION, std::string("MainThread: ") + error.what());
};

bool MainThread::IsFirst() {
    const char* none = nullptr;
    return sMain.compare_exchange_strong(none, &tMark);
}

void MainThread::Post(std::function<void()> action) {
    std::lock_guard lock(sPostedLock);
    sPosted.push_back(std::move(action));
}

void MainThread::SetErrorHandler(void (*handler)(const std::exception& error)) { sOnError = handler; }

void MainThread::RunPosted() {
    std::vector<std::function<void()>> posted;
    {
        std::lock_guard lock(sPostedLock);
        posted.swap(sPosted);
    }
    for (auto& action : posted) {
        try {
            action();
        } catch (const std::exception& error) {
            sOnError(error);
        }
        action = nullptr;
    }
}

}  // namespace qd
