#pragma once
#include <memory>
#include <string>

namespace qd {

// A file that belongs to one program at a time, and to nobody once that has ended, however it did. On a disk without
// locks it belongs to all.
class FileLock {
public:
    // Null when it can't be had within so many seconds: `problem` says why. Then `holder` is the other program's
    // number, or 0 when that can't be known from here.
    static std::unique_ptr<FileLock> Take(
        const std::string& path, double patience, std::string& problem, int* holder = nullptr);
    ~FileLock();
    FileLock(const FileLock&) = delete;
private:
    explicit FileLock(int file) : mFile(file) {}
    const int mFile;
};

}  // namespace qd
