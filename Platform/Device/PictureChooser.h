#pragma once
#include "Platform/Device/ChildProgram.h"
#include <atomic>
#include <functional>
#include <thread>

namespace qd {

// Shows the desktop's own window for choosing a file. The window closes when this object is deleted.
class PictureChooser {
public:
    // Calls `onChosen` with the file's path, on another thread. The path is empty if the player cancels or if there is
    // no such window.
    explicit PictureChooser(std::function<void(const std::string& path)> onChosen);
    ~PictureChooser();
    bool IsOpen() const { return mProgram != nullptr; }
private:
    std::unique_ptr<ChildProgram> mProgram;
    std::atomic<bool> mIsAbandoned = false;  // nobody waits for the path any more
    std::thread mThread;
};

}  // namespace qd
