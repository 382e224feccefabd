#pragma once
#include "Platform/Base/MainThread.h"
#include "Platform/Base/Object.h"
#include <algorithm>
#include <cassert>
#include <memory>
#include <vector>

namespace qd {

// Tells its handlers, in the order in which they came, and keeps none of them alive. Main thread.
// A handler that is already there isn't added again. During a raise, one that is added isn't called yet, one that is
// removed or disposed not any more; one that throws ends the raise. Disposing the owner keeps the handlers. The owner
// must outlive the raise: its class ends with the frame.
template <class... A> class Event {
public:
    Event() = default;
    Event(const Event&) = delete;
    Event& operator=(const Event&) = delete;
    ~Event() { assert(!mHandlers || mHandlers->Raises == 0); }

    // The method takes the event's values, or none.
    template <auto M> void Add(ClassOf<M>* target) {
        if (!mHandlers) mHandlers = std::make_unique<Handlers>();
        if (Find(target, &Run<M>) != mHandlers->List.end()) return;
        if (mHandlers->List.size() == mHandlers->List.capacity()) mHandlers->Tidy();
        mHandlers->List.push_back({WeakCount(HeaderOf(target)), target, &Run<M>});
    }
    template <auto M> void Remove(const ClassOf<M>* target) {
        if (!mHandlers) return;
        auto found = Find(target, &Run<M>);
        if (found == mHandlers->List.end()) return;
        found->Call = nullptr;
        mHandlers->Tidy();
    }
    void RemoveAll(const ZelObject* target) {
        if (!mHandlers || !target) return;
        for (Handler& handler : mHandlers->List)
            if (handler.Count.Header() == target->GetObjectHeader()) handler.Call = nullptr;
        mHandlers->Tidy();
    }
    bool IsEmpty() const { return !mHandlers || std::ranges::none_of(mHandlers->List, &Handler::IsLive); }

    void Raise(A... values) {
        assert(MainThread::IsHere());
        if (!mHandlers) return;
        struct Raising {
            explicit Raising(Handlers& handlers) : Of(handlers) { ++Of.Raises; }
            ~Raising() { --Of.Raises; if (SawDead) Of.Tidy(); }
            Handlers& Of;
            bool SawDead = false;
        } raising(*mHandlers);
        for (size_t i = 0, count = raising.Of.List.size(); i < count; ++i) {
            const Handler& handler = raising.Of.List[i];
            if (handler.IsLive()) handler.Call(handler.Target, values...);
            else raising.SawDead = true;
        }
    }

private:
    struct Handler {
        bool IsLive() const { return Call && Count.Header()->TakesCalls(); }
        WeakCount Count;
        void* Target;
        void (*Call)(void* target, const A&... values);
    };
    struct Handlers {
        void Tidy() { if (Raises == 0) std::erase_if(List, [](const Handler& h) { return !h.IsLive(); }); }
        std::vector<Handler> List;
        int Raises = 0;
    };
    template <auto M> static void Run(void* target, const A&... values) {
        auto* object = static_cast<ClassOf<M>*>(target);
        if constexpr (std::is_invocable_v<decltype(M), decltype(object), const A&...>) (object->*M)(values...);
        else (object->*M)();
    }
    auto Find(const void* target, void (*call)(void*, const A&...)) {
        return std::ranges::find_if(mHandlers->List, [&](const Handler& h) { return h.Target == target && h.Call == call && h.Count.Header()->IsAlive(); });
    }
    std::unique_ptr<Handlers> mHandlers;
};

}  // namespace qd
