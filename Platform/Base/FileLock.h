#pragma once
#include <memory>
#include <string>

namespace qd {

// A file that only one program can lock at a time. The system unlocks it when that program ends, even by a crash. On a
// disk that doesn't support locks, every program gets the lock.
class FileLock {
public:
    // Returns null if the lock isn't free within `maxWait` seconds, and the reason in `problem`. `holder` is then the
    // ID of the process that has the lock, or 0 if it isn't known.
    static std::unique_ptr<FileLock> Take(
        const std::string& path, double maxWait, std::string& problem, int* holder = nullptr);
    ~FileLock();
    FileLock(const FileLock&) = delete;
private:
    explicit FileLock(int file) : mFile(file) {}
    const int mFile;
};

}  // namespace qd
