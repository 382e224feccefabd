#include "Platform/Base/Event.h"
#include <algorithm>

namespace qd {

void EventBase::End() {
    assert(mHandlers->Raises == 0);
    delete mHandlers;
}

void EventBase::Tidy(Handlers& handlers) {
    if (handlers.Raises == 0) std::erase_if(handlers.List, [](const Handler& handler) { return !handler.IsLive(); });
}

EventBase::Handler* EventBase::Find(const void* target, AnyCall call) {
    if (!mHandlers) return nullptr;
    const auto found = std::ranges::find_if(mHandlers->List, [&](const Handler& handler) {
        return handler.Target == target && handler.Call == call && handler.Count.Header()->IsAlive();
    });
    return found == mHandlers->List.end() ? nullptr : &*found;
}

void EventBase::AddHandler(ObjectHeader* count, void* target, AnyCall call) {
    if (!mHandlers) mHandlers = new Handlers;
    if (Find(target, call)) return;
    if (mHandlers->List.size() == mHandlers->List.capacity()) Tidy(*mHandlers);
    mHandlers->List.push_back({WeakCount(count), target, call});
}

void EventBase::RemoveHandler(const void* target, AnyCall call) {
    Handler* found = Find(target, call);
    if (!found) return;
    found->Call = nullptr;
    Tidy(*mHandlers);
}

void EventBase::RemoveAll(const ZelObject* target) {
    if (!mHandlers || !target) return;
    for (Handler& handler : mHandlers->List)
        if (handler.Count.Header() == target->GetObjectHeader()) handler.Call = nullptr;
    Tidy(*mHandlers);
}

bool EventBase::IsEmpty() const { return !mHandlers || std::ranges::none_of(mHandlers->List, &Handler::IsLive); }

}  // namespace qd
