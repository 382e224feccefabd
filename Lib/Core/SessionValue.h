#pragma once
#include <utility>

namespace qd {

// All `SessionValue`s of the program.
class SessionValues {
public:
    static void ResetAll() {  // to be called when a session has ended
        for (SessionValues* value = sFirst; value; value = value->mNext) value->Reset();
    }
protected:
    SessionValues() : mNext(std::exchange(sFirst, this)) {}
    ~SessionValues() = default;
    virtual void Reset() = 0;
private:
    static inline SessionValues* sFirst = nullptr;  // a plain pointer, as values register themselves before `main`
    SessionValues* const mNext;
};

// A static variable that belongs to the present session, such as `static SessionValue<int> sOrders;`. When the session
// ends, it returns to its first value. Main thread.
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
