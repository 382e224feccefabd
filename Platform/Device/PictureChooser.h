#pragma once
#include "Platform/Device/ChildProgram.h"
#include <atomic>
#include <functional>
#include <thread>

namespace qd {

// The desktop's own window for choosing a file. It is another program, which ends with this object.
class PictureChooser {
public:
    // Answers with the file's path on another thread; an empty one when the player cancels or there is no such window.
    explicit PictureChooser(std::function<void(const std::string& path)> onChosen);
    ~PictureChooser();
    bool IsOpen() const { return mProgram != nullptr; }
private:
    std::unique_ptr<ChildProgram> mProgram;
    std::atomic<bool> mIsAbandoned = false;  // nobody waits for its answer any more
    std::thread mThread;
};

}  // namespace qd
