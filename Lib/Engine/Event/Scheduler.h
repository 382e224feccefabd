#pragma once
#include "Lib/Core/Logger.h"
#include "Lib/Core/Singleton.h"
#include "Lib/Engine/Event/ISchedule.h"
#include <unordered_map>

namespace qd {

// Calls `OnUpdate` of all registered objects once a frame, in no fixed order. It keeps them alive and never disposes
// them. `OnUpdate` and `OnDone` may call any method here. An exception of one object doesn't affect the others. Main
// thread.
class Scheduler : public Singleton<Scheduler> {
public:
    void Register(Ref<ISchedule> object);  // runs from the next frame on
    // `OnDone` follows in this frame or the next one, even if the object wasn't registered
    void Unregister(const Ref<ISchedule>& object);
    bool IsRegistered(const Ref<ISchedule>& object) const;
    void Update();  // once a frame, after `TimeManager::Update`
    void Dispose() override;

    std::string DebugGetInstanceCounts() const;  // "ProgressProcess 12ScheduledCall 3"

private:
    static constexpr Logger log = Log::GetLoggerForClass<Scheduler>();
    enum class State { UNKNOWN, PENDING, ACTIVE };
    struct Item {
        Ref<ISchedule> Object;
        State Is = State::UNKNOWN;
        bool IsDone = false;   // `OnDone` is due
        bool WasTold = false;  // `OnDone` was already called in this clean-up
        double Since = -1;     // the time of its registration; in this first frame it gets a `deltaTime` of 0
    };
    Item& FindOrAdd(const Ref<ISchedule>& object);
    void MarkDone(Item& item);
    void CleanUp();
    void Guard(ISchedule& object, auto run) const;

    std::vector<Item> mItems;  // indices stay valid when objects are added during an update
    std::vector<size_t> mFree;
    std::unordered_map<const ObjectHeader*, size_t> mPlaces;
    std::vector<size_t> mPending, mDone;
    bool mFirstTimeRegistering = true;
    bool mIsUpdating = false;
};

}  // namespace qd
