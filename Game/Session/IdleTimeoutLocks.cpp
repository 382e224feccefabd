#include "Game/Session/IdleTimeoutLocks.h"
#include "Game/Doors/Session.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Event/InputManager.h"

namespace qd {

class IdleTimeoutLocks::Lock : public Disposable {
public:
    explicit Lock(IdleTimeoutLocks& owner) : mOwner(&owner) { owner.Change(1); }

    ~Lock() override { Release(); }

    void Dispose() override {
        Disposable::Dispose();
        Release();
    }
private:
    void Release() {
        const Ref<IdleTimeoutLocks> owner = mOwner.Hold();  // null if the session has ended before the lock
        mOwner = nullptr;
        if (owner) owner->Change(-1);
    }

    WeakRef<IdleTimeoutLocks> mOwner;
};

IdleTimeoutLocks::IdleTimeoutLocks() {
    doors::Session::CreateTimeoutLock.Set<&IdleTimeoutLocks::Create>(this);
    doors::Session::IsTimeoutLocked.Set<&IdleTimeoutLocks::IsLocked>(this);
}

Ref<Disposable> IdleTimeoutLocks::Create() { return New<Lock>(*this); }

void IdleTimeoutLocks::Change(int by) {
    mCount += by;
    if (!IsDisposed()) InputManager::Inst().SetLastInputTime(TimeManager::GetRealTimeSinceStartup());
}

}  // namespace qd
