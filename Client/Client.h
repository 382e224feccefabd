#pragma once
#include "Platform/Graphics/Window.h"

namespace qd {

class Desktop;
class FileLock;
class InterfaceRoot;
class LocalServerProcess;
struct Options;

// The program around the game: its window, files and frames.
class Client : public ZelObject {
public:
    explicit Client(const Options& options);
    ~Client();
    int Run();  // returns the exit code

private:
    enum class Start { GOES_ON, IS_DONE, FAILS };
    Start TakeSettings();
    bool Call(int first);
    void ResponseOnCall();
    bool Refuse(const std::string& problem) const;  // tells the player why the game can't start, and returns false
    bool OpenWindow();
    void KeepWindowPlace() const;
    void OpenFiles();
    void StartScene();
    bool HasFatalMessage() const;
    bool ShowTemplate(InterfaceRoot& interface) const;
    bool OpenPhone();
    bool ReadServers(std::string& configuration) const;
    void ReloadAfterSleep();
    void ReadInput();
    void ShowPicture();
    void WaitForNextFrame();
    void OnCloseRequested();

    const Options& mOptions;
    std::unique_ptr<FileLock> mLock;  // keeps other clients from using these settings until all is saved
    Ref<Window> mWindow;
    std::unique_ptr<LocalServerProcess> mLocalServer;
    Ref<Desktop> mDesktop;
    std::string mFolder;  // contains the log, and the pictures that a client without a window saves
    int mFrame = 0;
    int mLastFrame = 0;  // the client ends after this frame; 0: it has no last frame
    int mPictures = 0;
    bool mIsWhole = true;  // false if anything went wrong; the exit code is then 1
    double mNextFrame = 0;
    // By how many seconds the system's date is ahead of `Clock`. This number grows while the device sleeps, since
    // `Clock` stands still then.
    double mAhead = 0;
};

}  // namespace qd
