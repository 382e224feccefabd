#pragma once
#include "Platform/Base/MainThread.h"
#include "Platform/Base/Object.h"
#include <cassert>
#include <vector>

namespace qd {

// The code that is the same for all kinds of events, so that it is compiled only once.
class EventBase {
public:
    EventBase() = default;
    EventBase(const EventBase&) = delete;
    EventBase& operator=(const EventBase&) = delete;
    void RemoveAll(const ZelObject* target);
    bool IsEmpty() const;
protected:
    using AnyCall = void (*)();  // a function of any type; the event casts it back before the call
    struct Handler {
        bool IsLive() const { return Call && Count.Header()->TakesCalls(); }
        WeakCount Count;
        void* Target;
        AnyCall Call;
    };
    struct Handlers {
        std::vector<Handler> List;
        int Raises = 0;
    };
    // Goes through the handlers that the event has at the beginning of a raise. Handlers that are added later are left
    // out.
    class Raising {
    public:
        explicit Raising(Handlers& of) : mOf(of), mCount(of.List.size()) { ++mOf.Raises; }
        Raising(const Raising&) = delete;
        ~Raising() {
            if (--mOf.Raises == 0 && mSawDead) Tidy(mOf);
        }
        const Handler* Next() {
            while (mNext < mCount) {
                const Handler& handler = mOf.List[mNext++];
                if (handler.IsLive()) return &handler;
                mSawDead = true;
            }
            return nullptr;
        }
    private:
        Handlers& mOf;
        size_t mNext = 0;
        const size_t mCount;
        bool mSawDead = false;
    };
    ~EventBase() {
        if (mHandlers) End();
    }
    void AddHandler(ObjectHeader* count, void* target, AnyCall call);
    void RemoveHandler(const void* target, AnyCall call);
    Handlers* mHandlers = nullptr;
private:
    static void Tidy(Handlers& handlers);
    Handler* Find(const void* target, AnyCall call);
    void End();
};

// An event calls its handlers in the order in which they were added. Main thread only.
//
// - Handlers don't keep their objects alive. Removed handlers and those of disposed objects aren't called any more.
// - Disposing the object that has the event doesn't remove its handlers.
// - Adding a handler twice has no effect.
// - A handler that is added during a raise is first called in the next one.
// - An exception in a handler ends the raise.
// - If a handler may release the object that has the event, the class of this object needs `ENDS_WITH_FRAME`.
template <class... A> class Event : public EventBase {
public:
    // The method has the event's values as parameters, or no parameters.
    template <auto M> void Add(ClassOf<M>* target) {
        AddHandler(HeaderOf(target), target, reinterpret_cast<AnyCall>(&Run<M>));
    }
    template <auto M> void Remove(const ClassOf<M>* target) {
        RemoveHandler(target, reinterpret_cast<AnyCall>(&Run<M>));
    }

    void Raise(A... values) {
        assert(MainThread::IsHere());
        if (!mHandlers) return;
        Raising raising(*mHandlers);
        while (const Handler* handler = raising.Next())
            reinterpret_cast<TypedCall>(handler->Call)(handler->Target, values...);
    }
private:
    using TypedCall = void (*)(void* target, const A&... values);
    template <auto M> static void Run(void* target, const A&... values) {
        auto* object = static_cast<ClassOf<M>*>(target);
        constexpr bool TAKES_VALUES = std::is_invocable_v<decltype(M), decltype(object), const A&...>;
        static_assert(TAKES_VALUES || std::is_invocable_v<decltype(M), decltype(object)>,
            "the method takes the event's values, or none");
        if constexpr (TAKES_VALUES) (object->*M)(values...);
        else (object->*M)();
    }
};

}  // namespace qd
