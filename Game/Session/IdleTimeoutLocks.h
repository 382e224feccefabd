#pragma once
#include "Platform/Base/Disposable.h"

namespace qd {

// While a lock exists, the session ends only after a longer time without input, as the player may be paying in a store
// or reading the news. Main thread.
class IdleTimeoutLocks : public Disposable {
    class Lock;
public:
    IdleTimeoutLocks();
    Ref<Disposable> Create();  // the lock ends when it is disposed or its last reference is gone
    bool IsLocked() const { return mCount > 0; }
private:
    void Change(int by);  // also restarts the time after which an idle player is disconnected
    int mCount = 0;
};

}  // namespace qd
