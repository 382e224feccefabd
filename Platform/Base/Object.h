// Objects with reference counts, and the references to them.
#pragma once
#include "Platform/Base/Method.h"
#include <atomic>
#include <cassert>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <new>
#include <stdexcept>
#include <utility>

namespace qd {

struct TypeInfo;

// Counts the objects of one class, in debug builds.
struct LiveCount {
    explicit LiveCount(std::string_view type);
    const std::string_view Type;
    std::atomic<int> Objects = 0;
    LiveCount* Next;
};
// Lists all classes that still have objects, one "Type: count" on each line. Empty in release builds.
std::string ListLiveObjects();

// The reference counts of one object. They lie before the object in memory, and exist until its last `WeakRef` is gone.
// Any thread may change them.
class alignas(std::max_align_t) ObjectHeader {
public:
    explicit ObjectHeader(bool endsWithFrame) : mEndsWithFrame(endsWithFrame) {}
    void Hold() {
        [[maybe_unused]] const uint32_t before = mStrong.fetch_add(1, std::memory_order_relaxed);
        assert(before != 0);  // a destructor mustn't make a `Ref` to its own object, which would then be deleted twice
    }
    bool TryHold();
    void Release();
    void HoldWeak() { mWeak.fetch_add(1, std::memory_order_relaxed); }
    void ReleaseWeak() {
        if (mWeak.fetch_sub(1, std::memory_order_acq_rel) == 1) ::operator delete(this);
    }

    ZelObject* Object() const { return mObject; }
    bool IsAlive() const { return mStrong.load(std::memory_order_acquire) != 0; }
    // Whether there is only one `Ref`. Its owner can then reuse the object for something else.
    bool IsHeldOnce() const { return mStrong.load(std::memory_order_acquire) == 1; }
    bool IsDestroyed() const { return mDestroyed.load(std::memory_order_relaxed); }
    void MarkDestroyed() {
        mDestroyed.store(true, std::memory_order_relaxed);
        EndCalls();
    }
    // After this, events and calls skip the object.
    void EndCalls() { mTakesCalls.store(false, std::memory_order_relaxed); }
    bool TakesCalls() const { return mTakesCalls.load(std::memory_order_relaxed) && IsAlive(); }

#ifndef QD_RELEASE
    void CountIn(LiveCount& live) {
        mLive = &live;
        ++live.Objects;
    }
#endif
private:
    friend class ZelObject;
    friend void EndFrame();
    void End();
#ifndef QD_RELEASE
    LiveCount* mLive = nullptr;
#endif

    inline static std::atomic<ObjectHeader*> sEndingWithFrame = nullptr;
    std::atomic<uint32_t> mStrong = 1;  // `New` returns the first reference
    // the number of `WeakRef`; all `Ref` together count as one more
    std::atomic<uint32_t> mWeak = 1;
    ZelObject* mObject = nullptr;
    ObjectHeader* mNextEnding = nullptr;
    std::atomic<bool> mDestroyed = false, mTakesCalls = true;
    const bool mEndsWithFrame;
};

inline thread_local constinit ObjectHeader* tBeingMade = nullptr;

// The base class of all objects with reference counts, which only `New` can create. Set `ENDS_WITH_FRAME` in a class if
// one of its methods may remove the last `Ref` to its own object.
class ZelObject {
public:
    static constexpr bool ENDS_WITH_FRAME = false;
    using TypeRoot = ZelObject;

    ZelObject() : mHeader(std::exchange(tBeingMade, nullptr)) {
        if (!mHeader) throw std::logic_error("a counted object was made without New");
        mHeader->mObject = this;
    }
    ZelObject(const ZelObject&) = delete;
    ZelObject& operator=(const ZelObject&) = delete;
    virtual ~ZelObject() { mHeader->mObject = nullptr; }

    ObjectHeader* GetObjectHeader() const { return mHeader; }
    bool TakesCalls() const { return mHeader->TakesCalls(); }
    virtual std::string TextForm() const;  // what logs show for the object; by default the name of its class
    static const TypeInfo& StaticType();
    virtual const TypeInfo& GetTypeInfo() const { return StaticType(); }

private:
    ObjectHeader* const mHeader;
};

inline bool ObjectHeader::TryHold() {
    uint32_t count = mStrong.load(std::memory_order_relaxed);
    while (count != 0)
        if (mStrong.compare_exchange_weak(count, count + 1, std::memory_order_acquire, std::memory_order_relaxed))
            return true;
    return false;
}

inline void ObjectHeader::Release() {
    if (!mEndsWithFrame || !mObject) {  // `mObject` is null if the constructor has thrown
        if (mStrong.fetch_sub(1, std::memory_order_acq_rel) == 1) End();
        return;
    }
    uint32_t count = mStrong.load(std::memory_order_acquire);
    while (count != 1)
        if (mStrong.compare_exchange_weak(count, count - 1, std::memory_order_release, std::memory_order_acquire))
            return;
    // The main thread releases the last reference at the end of the frame. Until then, the object stays complete.
    mNextEnding = sEndingWithFrame.load(std::memory_order_relaxed);
    while (!sEndingWithFrame.compare_exchange_weak(
        mNextEnding, this, std::memory_order_release, std::memory_order_relaxed)) {}
}

inline void ObjectHeader::End() {
    if (mObject) mObject->~ZelObject();
#ifndef QD_RELEASE
    if (mLive) --mLive->Objects;
#endif
    ReleaseWeak();
}

// Deletes the objects that lost their last `Ref` during the frame. Called on the main thread while no game code is
// running.
inline void EndFrame() {
    while (ObjectHeader* header = ObjectHeader::sEndingWithFrame.exchange(nullptr, std::memory_order_acquire))
        while (header) {
            ObjectHeader* next = header->mNextEnding;
            if (header->mStrong.fetch_sub(1, std::memory_order_acq_rel) == 1) header->End();
            header = next;
        }
}

// Holds one reference to an object. `Ref` and `WeakRef` use it.
template <auto HOLD, auto RELEASE> class Count {
public:
    Count() = default;
    explicit Count(ObjectHeader* header) : mHeader(header) {
        if (mHeader) (mHeader->*HOLD)();
    }
    Count(const Count& other) : Count(other.mHeader) {}
    Count(Count&& other) noexcept : mHeader(std::exchange(other.mHeader, nullptr)) {}
    ~Count() {
        if (mHeader) (mHeader->*RELEASE)();
    }
    Count& operator=(Count other) noexcept {
        std::swap(mHeader, other.mHeader);
        return *this;
    }
    static Count Adopt(ObjectHeader* held) {
        Count count;
        count.mHeader = held;
        return count;
    }
    ObjectHeader* Header() const { return mHeader; }
private:
    ObjectHeader* mHeader = nullptr;
};
using StrongCount = Count<&ObjectHeader::Hold, &ObjectHeader::Release>;
using WeakCount = Count<&ObjectHeader::HoldWeak, &ObjectHeader::ReleaseWeak>;

template <class T> ObjectHeader* HeaderOf(T* object) {
    if (!object) return nullptr;
    if constexpr (std::derived_from<T, ZelObject>) return object->GetObjectHeader();
    else if constexpr (requires { object->AsObject(); }) return object->AsObject().GetObjectHeader();
    else return dynamic_cast<const ZelObject&>(*object).GetObjectHeader();
}

struct EmptyReference : std::logic_error {
    explicit EmptyReference(std::string_view type);
};
template <class T> [[noreturn, gnu::cold, gnu::noinline]] void ThrowEmpty() { throw EmptyReference(TypeName<T>()); }

// Keeps an object alive. It converts to false if it is empty or if the engine has destroyed the object. `->` also works
// with a destroyed object, so that code that cleans up needs no check. `T` can be an interface, or a class that is only
// declared.
template <class T> class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) : mObject(object), mCount(HeaderOf(object)) {}
    Ref(T* object, StrongCount count) : mObject(object), mCount(std::move(count)) {}
    template <class U>
        requires std::convertible_to<U*, T*>
    Ref(Ref<U> other) : mObject(other.mObject), mCount(std::move(other.mCount)) {}

    explicit operator bool() const { return Header() && !Header()->IsDestroyed(); }
    T* Get() const { return *this ? mObject : nullptr; }
    T& operator*() const {
        if (!Header()) ThrowEmpty<T>();
        return *mObject;
    }
    T* operator->() const { return &**this; }
    bool operator==(const Ref& other) const { return Header() == other.Header(); }
    bool operator==(std::nullptr_t) const { return !*this; }
    ObjectHeader* Header() const { return mCount.Header(); }
private:
    template <class U> friend class Ref;
    template <class U> friend class WeakRef;
    T* mObject = nullptr;
    StrongCount mCount;
};

// Refers to an object without keeping it alive. Any thread can call `Hold`. The other functions are for the main
// thread, and only for objects that are deleted there.
template <class T> class WeakRef {
public:
    WeakRef() = default;
    WeakRef(std::nullptr_t) {}
    WeakRef(T* object) : mObject(object), mCount(HeaderOf(object)) {}
    template <class U>
        requires std::convertible_to<U*, T*>
    WeakRef(const Ref<U>& other) : mObject(other.mObject), mCount(other.Header()) {}

    Ref<T> Hold() const {
        return Header() && Header()->TryHold() ? Ref<T>(mObject, StrongCount::Adopt(Header())) : nullptr;
    }
    explicit operator bool() const { return IsAlive() && !Header()->IsDestroyed(); }
    T* Get() const { return *this ? mObject : nullptr; }
    T& operator*() const {
        if (!IsAlive()) ThrowEmpty<T>();
        return *mObject;
    }
    T* operator->() const { return &**this; }
private:
    bool IsAlive() const { return Header() && Header()->IsAlive(); }
    ObjectHeader* Header() const { return mCount.Header(); }
    T* mObject = nullptr;
    WeakCount mCount;
};

template <class T, class... A> Ref<T> New(A&&... arguments) {
    static_assert(alignof(T) <= alignof(ObjectHeader));
    auto* header = new (::operator new(sizeof(ObjectHeader) + sizeof(T))) ObjectHeader(T::ENDS_WITH_FRAME);
    StrongCount count = StrongCount::Adopt(header);  // frees the memory if the constructor throws
#ifndef QD_RELEASE
    static LiveCount live(TypeName<T>());
    header->CountIn(live);
#endif
    // remembers the object that is being made; the constructor's arguments may make other objects meanwhile
    struct Making {
        explicit Making(ObjectHeader* header) : Outer(std::exchange(tBeingMade, header)) {}
        ~Making() { tBeingMade = Outer; }
        ObjectHeader* Outer;
    } making(header);
    T* object = new (header + 1) T(std::forward<A>(arguments)...);
    // Some base classes need to know the class of the new object.
    if constexpr (requires { object->template MadeAs<T>(); }) object->template MadeAs<T>();
    return {object, std::move(count)};
}

}  // namespace qd
