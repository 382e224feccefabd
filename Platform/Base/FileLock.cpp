#include "Platform/Base/FileLock.h"
#include <cerrno>
#include <chrono>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <thread>
#include <unistd.h>

namespace qd {

std::unique_ptr<FileLock> FileLock::Take(const std::string& path, double maxWait, std::string& problem, int* holder) {
    // ignored: if the folder can't be made, opening the file below fails and gives the reason
    std::error_code ignored;
    std::filesystem::create_directories(std::filesystem::path(path).parent_path(), ignored);
    if (holder) *holder = 0;
    const int file = open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0666);
    if (file < 0) return problem = path + ": " + std::strerror(errno), nullptr;

    std::unique_ptr<FileLock> lock(new FileLock(file));
    const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(maxWait);
    struct flock whole = {};
    whole.l_type = F_WRLCK;
    whole.l_whence = SEEK_SET;
    while (fcntl(file, F_SETLK, &whole) != 0) {
        // Some disks, such as network drives, don't support locks. The program then starts without one.
        if (errno != EACCES && errno != EAGAIN && errno != EINTR) return lock;
        if (std::chrono::steady_clock::now() < end) {
            std::this_thread::sleep_for(std::chrono::milliseconds(20));
            continue;
        }
        struct flock other = whole;
        if (holder && fcntl(file, F_GETLK, &other) == 0 && other.l_type != F_UNLCK) *holder = std::max(other.l_pid, 0);
        return problem = path + ": another program uses it", nullptr;
    }
    return lock;
}

FileLock::~FileLock() { close(mFile); }

}  // namespace qd
