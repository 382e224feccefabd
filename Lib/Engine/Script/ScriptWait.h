#pragma once
#include "Platform/Base/Disposable.h"
#include <functional>
#include <optional>
#include <string>

namespace qd {

// Something that a script waits for. It ends when `Finish` is called, for example by an event:
//     const auto wait = New<ScriptWait>();
//     dialog->OnDialogClosed.Add<&ScriptWait::Finish>(wait.Get());
//     Instance().WaitFor(wait);
// The script then continues at its next update.
class ScriptWait : public Disposable {
public:
    virtual void Update(float /*dt*/) {}  // called once a frame, except while scripts are paused
    virtual bool CanTimeOut() const { return true; }
    void Finish() { mIsFinished = true; }
    void FinishWith(std::string_view answer) {  // also sends `answer` to the server
        mAnswer = answer;
        Finish();
    }
    bool IsFinished() const { return mIsFinished || IsDisposed(); }
    const std::optional<std::string>& Answer() const { return mAnswer; }
private:
    bool mIsFinished = false;
    std::optional<std::string> mAnswer;
};

// Calls a function in each frame, and ends when the function returns true. The function must test whether the objects
// that it uses still exist.
class ScriptWaitUntil : public ScriptWait {
public:
    explicit ScriptWaitUntil(std::function<bool()> isSo) : mIsSo(std::move(isSo)) {}
    void Update(float) override {
        if (mIsSo()) Finish();
    }
private:
    std::function<bool()> mIsSo;
};

class ScriptSleep : public ScriptWait {
public:
    explicit ScriptSleep(float seconds) : mTimeRemaining(seconds) {}
    void Update(float dt) override {
        if ((mTimeRemaining -= dt) <= 0) Finish();
    }
private:
    float mTimeRemaining;
};

}  // namespace qd
