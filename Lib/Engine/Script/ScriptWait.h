#pragma once
#include "Platform/Base/Disposable.h"
#include <functional>
#include <optional>
#include <string>

namespace qd {

// What a script waits for: a plain one until somebody calls `Finish`, so events can do so themselves:
//     const auto wait = New<ScriptWait>();
//     dialog->OnDialogClosed.Add<&ScriptWait::Finish>(wait.Get());
//     Instance().WaitFor(wait);
// The script goes on at its instance's next update. A wait that ended otherwise is disposed, so nothing that it listens
// to matters any more.
class ScriptWait : public Disposable {
public:
    virtual void Update(float /*dt*/) {}  // once a frame, but not while scripts are paused
    virtual bool CanTimeOut() const { return true; }
    void Finish() { mIsFinished = true; }
    void FinishWith(std::string_view answer) {  // the server gets it
        mAnswer = answer;
        Finish();
    }
    bool IsFinished() const { return mIsFinished || IsDisposed(); }
    const std::optional<std::string>& Answer() const { return mAnswer; }
private:
    bool mIsFinished = false;
    std::optional<std::string> mAnswer;
};

// Waits until a function, asked once a frame, returns true. It must check whether what it captures is still there.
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
