#pragma once
#include "Platform/Base/Disposable.h"
#include <functional>
#include <optional>
#include <string>

namespace qd {

// Something that a script waits for. A plain one waits until `Finish` is called, for example by an event:
//     const auto wait = New<ScriptWait>();
//     dialog->OnDialogClosed.Add<&ScriptWait::Finish>(wait.Get());
//     Instance().WaitFor(wait);
// The script continues at the next update of its instance. If the wait ends in another way, it is disposed, and
// `Finish` has no effect.
class ScriptWait : public Disposable {
public:
    virtual void Update(float /*dt*/) {}  // called once a frame, but not while scripts are paused
    virtual bool CanTimeOut() const { return true; }
    void Finish() { mIsFinished = true; }
    void FinishWith(std::string_view answer) {  // the answer is sent to the server
        mAnswer = answer;
        Finish();
    }
    bool IsFinished() const { return mIsFinished || IsDisposed(); }
    const std::optional<std::string>& Answer() const { return mAnswer; }
private:
    bool mIsFinished = false;
    std::optional<std::string> mAnswer;
};

// Waits until a function returns true, which is called once a frame. The function must check whether the objects that
// it uses still exist.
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
