#pragma once
#include "Platform/Graphics/Window.h"

namespace qd {

class Desktop;
class FileLock;
class InterfaceRoot;
class LocalWorld;
struct Options;

// The program around the game: its window, files and frames.
class Client : public ZelObject {
public:
    explicit Client(const Options& options);
    ~Client();
    int Run();  // answers the exit code

private:
    enum class Start { GOES_ON, IS_DONE, FAILS };
    Start TakeSettings();
    bool Call(int first);
    void ResponseOnCall();
    bool Refuse(const std::string& problem) const;  // tells the player why the game can't go on; false
    bool OpenWindow();
    void KeepWindowPlace() const;
    void OpenFiles();
    void StartScene();
    bool TellsOfTrouble() const;
    bool ShowTemplate(InterfaceRoot& interface) const;
    bool OpenPhone();
    bool ReadServers(std::string& configuration) const;
    void FollowSleep();
    void ReadInput();
    void ShowPicture();
    void WaitForNextFrame();
    void OnCloseRequested();

    const Options& mOptions;
    std::unique_ptr<FileLock> mLock;  // on the settings, until all is saved
    Ref<Window> mWindow;
    std::unique_ptr<LocalWorld> mLocalWorld;
    Ref<Desktop> mDesktop;
    std::string mFolder;  // this run's log, and off screen its pictures
    int mFrame = 0;
    int mLastFrame = 0;  // 0: there is none
    int mPictures = 0;
    bool mIsWhole = true;  // the game has begun, and all pictures and settings are written
    double mNextFrame = 0;
    double mAhead = 0;  // how far the date is ahead of `Clock`, in seconds: it grows while the device sleeps
};

}  // namespace qd
