#include "Platform/Base/Files.h"
#include "Platform/Base/AppendToFile.h"
#include "Platform/Base/SkipFsync.h"
#include <atomic>
#include <cerrno>
#include <cstdio>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <sys/stat.h>
#include <tuple>
#include <unistd.h>

namespace qd {

static bool Refuse(const std::string& path, std::string* problem) {
    if (problem) *problem = path + ": " + std::strerror(errno);
    return false;
}

bool ReadFile(const std::string& path, std::string& bytes, std::string* problem) {
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) return Refuse(path, problem);

    struct Closing {
        ~Closing() { close(File); }

        int File;
    } closing{file};
    struct stat facts;
    if (fstat(file, &facts) != 0) return Refuse(path, problem);
    std::string read(static_cast<size_t>(facts.st_size), '\0');
    size_t done = 0;
    while (done < read.size()) {
        const ssize_t count = ::read(file, read.data() + done, read.size() - done);
        if (count < 0 && errno == EINTR) continue;
        if (count < 0) return Refuse(path, problem);
        if (count == 0) break;
        done += static_cast<size_t>(count);
    }
    read.resize(done);
    bytes = std::move(read);
    return true;
}

static std::atomic<bool> sWaitsForDisk = true;

void SkipFsync() { sWaitsForDisk = false; }

// Waits until the folder's changes are on the disk. Without this, the old file could be back after a power cut.
static void SyncFolder(const std::string& path) {
    if (!sWaitsForDisk) return;
    const std::string folder = std::filesystem::path(path).parent_path();
    const int file = open(folder.empty() ? "." : folder.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) return;
    fsync(file);
    close(file);
}

// Returns false if not all bytes could be written; `errno` has the reason.
static bool WriteAll(int file, std::string_view bytes) {
    while (!bytes.empty()) {
        const ssize_t count = write(file, bytes.data(), bytes.size());
        if (count > 0) bytes.remove_prefix(static_cast<size_t>(count));
        else if (errno != EINTR) return false;
    }
    return !sWaitsForDisk || fsync(file) == 0;
}

bool AppendToFile(const std::string& path, size_t size, std::string_view bytes) {
    const int file = open(path.c_str(), O_WRONLY | O_APPEND | O_CLOEXEC);
    if (file < 0) return false;
    const auto end = static_cast<off_t>(size);
    const bool isKnown = lseek(file, 0, SEEK_END) == end, isWhole = isKnown && WriteAll(file, bytes);
    if (isKnown && !isWhole) std::ignore = ftruncate(file, end);  // removes the bytes of a failed write
    close(file);
    return isWhole;
}

bool WriteFile(const std::string& path, std::string_view bytes, std::string* problem) {
    static std::atomic<int> sNumber = 0;
    std::string beside;
    // ignored: if the folder can't be made, opening the file below fails and gives the reason
    std::error_code ignored;
    if (const auto folder = std::filesystem::path(path).parent_path(); !folder.empty())
        std::filesystem::create_directories(folder, ignored);

    int file = -1;
    do {  // a killed program with the same process ID may have left a file of this name
        beside = path + "." + std::to_string(getpid()) + "." + std::to_string(++sNumber) + ".new";
        file = open(beside.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0666);
    } while (file < 0 && errno == EEXIST);
    if (file < 0) return Refuse(path, problem);
    bool isWhole = WriteAll(file, bytes);
    int reason = errno;
    if (close(file) != 0 && isWhole) {
        isWhole = false;
        reason = errno;
    }
    if (isWhole && std::rename(beside.c_str(), path.c_str()) == 0) return SyncFolder(path), true;
    if (isWhole) reason = errno;
    unlink(beside.c_str());
    errno = reason;
    return Refuse(path, problem);
}

}  // namespace qd
