#include "Game/Session/TimeoutLocks.h"
#include "Game/Doors/Session.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Event/InputManager.h"

namespace qd {

class TimeoutLocks::Lock : public Disposable {
public:
    explicit Lock(TimeoutLocks& owner) : mOwner(&owner) { owner.Change(1); }

    ~Lock() override { Release(); }

    void Dispose() override {
        Disposable::Dispose();
        Release();
    }
private:
    void Release() {
        const Ref<TimeoutLocks> owner = mOwner.Hold();  // null after a reload
        mOwner = nullptr;
        if (owner) owner->Change(-1);
    }

    WeakRef<TimeoutLocks> mOwner;
};

TimeoutLocks::TimeoutLocks() {
    doors::Session::CreateTimeoutLock.Set<&TimeoutLocks::Create>(this);
    doors::Session::IsTimeoutLocked.Set<&TimeoutLocks::IsLocked>(this);
}

Ref<Disposable> TimeoutLocks::Create() { return New<Lock>(*this); }

void TimeoutLocks::Change(int by) {
    mCount += by;
    if (!IsDisposed()) InputManager::Inst().SetLastInputTime(TimeManager::GetRealTimeSinceStartup());
}

}  // namespace qd
