#pragma once
#include <utility>

namespace qd {

class SessionValues {
public:
    static void ResetAll() {  // call this when a game session has ended
        for (SessionValues* value = sFirst; value; value = value->mNext) value->Reset();
    }
protected:
    SessionValues() : mNext(std::exchange(sFirst, this)) {}
    ~SessionValues() = default;
    virtual void Reset() = 0;
private:
    // The first value of a linked list. Values add themselves before `main` runs, when a static container might not
    // exist yet.
    static inline SessionValues* sFirst = nullptr;
    SessionValues* const mNext;
};

// A static variable that belongs to the current game session, such as `static SessionValue<int> sOrders;`. It gets its
// first value back when the session ends. Main thread.
template <class T> class SessionValue final : SessionValues {
public:
    SessionValue() = default;
    explicit SessionValue(const T& first) : mFirst(first), mValue(first) {}
    SessionValue(const SessionValue&) = delete;
    SessionValue& operator=(const SessionValue&) = delete;
    T& operator*() { return mValue; }
    T* operator->() { return &mValue; }
private:
    void Reset() override { mValue = mFirst; }
    const T mFirst{};
    T mValue{};
};

}  // namespace qd
