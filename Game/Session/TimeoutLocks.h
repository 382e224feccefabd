#pragma once
#include "Platform/Base/Disposable.h"

namespace qd {

// While somebody holds a lock, the player may be away for long: they pay in a store, or read the news. Main thread.
class TimeoutLocks : public Disposable {
    class Lock;
public:
    TimeoutLocks();
    Ref<Disposable> Create();  // ends when it is disposed or dropped
    bool IsLocked() const { return mCount > 0; }
private:
    void Change(int by);  // the player's time begins anew
    int mCount = 0;
};

}  // namespace qd
