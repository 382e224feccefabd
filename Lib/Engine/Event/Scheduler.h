#pragma once
#include "Lib/Core/Logger.h"
#include "Lib/Core/Singleton.h"
#include "Lib/Engine/Event/ISchedule.h"
#include <unordered_map>

namespace qd {

// Calls `OnUpdate` of all registered objects once a frame, in no particular order. It keeps the objects alive until
// they are unregistered. `OnUpdate` and `OnDone` may register and unregister objects. Exceptions of an object are
// caught. Main thread.
class Scheduler : public Singleton<Scheduler> {
public:
    void Register(Ref<ISchedule> object);  // the first `OnUpdate` is in the next frame
    // `OnDone` is called in this frame or the next one, even if the object wasn't registered.
    void Unregister(const Ref<ISchedule>& object);
    bool IsRegistered(const Ref<ISchedule>& object) const;
    void Update();  // call this once a frame, after `TimeManager::Update`
    void Dispose() override;

    std::string DebugGetInstanceCounts() const;

private:
    static constexpr Logger log = Log::GetLoggerForClass<Scheduler>();
    enum class State { UNKNOWN, PENDING, ACTIVE };
    struct Item {
        Ref<ISchedule> Object;
        State Is = State::UNKNOWN;
        bool IsDone = false;  // `OnDone` must still be called
        // `CleanUp` has already called `OnDone`; this becomes false again when `CleanUp` ends
        bool WasNotified = false;
        double Since = -1;
    };
    Item& FindOrAdd(const Ref<ISchedule>& object);
    void MarkDone(Item& item);
    void CleanUp();
    void Guard(ISchedule& object, auto run) const;

    std::vector<Item> mItems;  // objects that are added during an update come at the end, so indices stay valid
    std::vector<size_t> mFree;
    std::unordered_map<const ObjectHeader*, size_t> mPlaces;
    std::vector<size_t> mPending, mDone;
    bool mFirstTimeRegistering = true;
    bool mIsUpdating = false;
};

}  // namespace qd
