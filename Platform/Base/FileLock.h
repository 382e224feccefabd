#pragma once
#include <memory>
#include <string>

namespace qd {

// A lock file that only one program can hold at a time. The system releases it when that program ends, even by a crash.
// On a disk without locks, every program gets it.
class FileLock {
public:
    // Returns null if the lock isn't free within `maxWait` seconds; `problem` then says why, and `holder` is the
    // process ID of the program that has it, or 0 if the system doesn't say.
    static std::unique_ptr<FileLock> Take(
        const std::string& path, double maxWait, std::string& problem, int* holder = nullptr);
    ~FileLock();
    FileLock(const FileLock&) = delete;
private:
    explicit FileLock(int file) : mFile(file) {}
    const int mFile;
};

}  // namespace qd
