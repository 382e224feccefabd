#pragma once
#include <memory>
#include <string>

namespace qd {

// A file that belongs to one program at a time, and to nobody once that has ended, however it did. On a disk without
// locks it belongs to all.
class FileLock {
public:
    // Null when the lock can't be had within `maxWait` seconds: `problem` says why. Then `holder` is the process id of
    // the program that has the lock, or 0 if the system doesn't tell it.
    static std::unique_ptr<FileLock> Take(
        const std::string& path, double maxWait, std::string& problem, int* holder = nullptr);
    ~FileLock();
    FileLock(const FileLock&) = delete;
private:
    explicit FileLock(int file) : mFile(file) {}
    const int mFile;
};

}  // namespace qd
