#include "Lib/Engine/Event/Scheduler.h"
#include "Lib/Core/Utils/TimeManager.h"

namespace qd {

Scheduler::Item& Scheduler::FindOrAdd(const Ref<ISchedule>& object) {
    auto [found, isNew] = mPlaces.try_emplace(object.Header(), mFree.empty() ? mItems.size() : mFree.back());
    if (isNew) {
        if (mFree.empty()) mItems.emplace_back();
        else mFree.pop_back();
        mItems[found->second].Object = object;
    }
    return mItems[found->second];
}

void Scheduler::Register(Ref<ISchedule> object) {
    if (!object || IsDisposed()) return;
    if (std::exchange(mFirstTimeRegistering, false)) log.Info("First Item Registered to Scheduler: ", object);
    Item& item = FindOrAdd(object);
    item.IsDone = false;
    if (item.Is != State::UNKNOWN) return;
    item.Is = State::PENDING;
    item.Since = TimeManager::GetTimeSeconds();
    mPending.push_back(static_cast<size_t>(&item - mItems.data()));
}

void Scheduler::Unregister(const Ref<ISchedule>& object) {
    if (!object.Header() || IsDisposed()) return;
    Item& item = FindOrAdd(object);
    if (item.Is != State::UNKNOWN || !item.WasNotified) MarkDone(item);
}

void Scheduler::MarkDone(Item& item) {
    if (!std::exchange(item.IsDone, true)) mDone.push_back(static_cast<size_t>(&item - mItems.data()));
}

bool Scheduler::IsRegistered(const Ref<ISchedule>& object) const {
    auto found = mPlaces.find(object.Header());
    return found != mPlaces.end() && mItems[found->second].Is != State::UNKNOWN && !mItems[found->second].IsDone;
}

void Scheduler::Guard(ISchedule& object, auto run) const {
    try {
        run();
    } catch (const std::exception& error) {
        log.Error(TypeName(typeid(object)), " failed: ", error);
    }
}

void Scheduler::Update() {
    DebugUtils::Assert(!mIsUpdating, "The scheduler is updated inside its own update");
    if (mIsUpdating) return;
    mIsUpdating = true;
    CleanUp();
    const double now = TimeManager::GetTimeSeconds();
    for (size_t i = 0, count = mItems.size(); i < count && !IsDisposed(); ++i) {
        if (mItems[i].Is != State::ACTIVE) continue;
        ISchedule& object = *mItems[i].Object;
        // No time has passed yet for an object that was registered in this frame.
        const float dt = mItems[i].Since == now ? 0 : TimeManager::GetDt();
        // An object stays registered if it throws an exception, so a single error can't turn off the player's input.
        bool isDone = false;
        Guard(object, [&] { isDone = object.OnUpdate(dt); });
        if (isDone) MarkDone(mItems[i]);
    }
    CleanUp();
    mIsUpdating = false;
    if (IsDisposed()) Dispose();
}

void Scheduler::CleanUp() {
    for (size_t place : mPending)
        if (mItems[place].Is == State::PENDING) mItems[place].Is = State::ACTIVE;
    mPending.clear();
    for (size_t i = 0; i < mDone.size() && !IsDisposed(); ++i) {
        Item& item = mItems[mDone[i]];
        // Skips objects that were registered again, and those that have been notified already. Otherwise two objects
        // that unregister each other would keep the loop running forever.
        if (!item.IsDone || item.WasNotified) continue;
        item = {item.Object, State::UNKNOWN, false, true};
        ISchedule& object = *item.Object;
        Guard(object, [&] { object.OnDone(); });
    }
    std::erase_if(mDone, [this](size_t place) {
        Item& item = mItems[place];
        item.WasNotified = false;
        if (item.IsDone) return false;  // the object was unregistered again, so the next clean-up calls `OnDone`
        if (item.Is == State::UNKNOWN && item.Object.Header()) {
            mPlaces.erase(item.Object.Header());
            item.Object = nullptr;
            mFree.push_back(place);
        }
        return true;
    });
}

void Scheduler::Dispose() {
    Singleton::Dispose();
    if (mIsUpdating) return;  // `Update` is still using the lists; at its end it calls this function again
    mPlaces.clear();
    mFree.clear();
    mPending.clear();
    mDone.clear();
    mItems.clear();
}

std::string Scheduler::DebugGetInstanceCounts() const {
    std::vector<std::pair<std::string, int>> counts;
    for (const Item& item : mItems) {
        if (item.Is != State::ACTIVE) continue;
        const std::string name = TypeName(typeid(*item.Object));
        auto found = std::ranges::find(counts, name, &std::pair<std::string, int>::first);
        if (found == counts.end()) counts.emplace_back(name, 1);
        else ++found->second;
    }
    std::string text;
    for (const auto& [name, count] : counts) text += name + " " + std::to_string(count);
    return text;
}

}  // namespace qd
