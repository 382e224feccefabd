#pragma once
#include "Platform/Base/Disposable.h"

namespace qd {

// While somebody holds a lock, the session waits longer for an idle player, who may be paying in a store or reading the
// news. Main thread.
class TimeoutLocks : public Disposable {
    class Lock;
public:
    TimeoutLocks();
    Ref<Disposable> Create();  // the lock ends when it is disposed or dropped
    bool IsLocked() const { return mCount > 0; }
private:
    void Change(int by);  // also counts as input of the player
    int mCount = 0;
};

}  // namespace qd
