#pragma once
#include "Lib/Core/Logger.h"
#include "Lib/Core/Singleton.h"
#include "Lib/Engine/Event/ISchedule.h"
#include <unordered_map>

namespace qd {

// Runs everything timed once a frame, in no promised order. It keeps what is registered alive and disposes nothing. All
// may be called from inside `OnUpdate` and `OnDone`; one that throws harms no other. Main thread.
class Scheduler : public Singleton<Scheduler> {
public:
    void Register(Ref<ISchedule> object);  // runs from the next frame on
    // `OnDone` follows in this frame or the next, even if it wasn't registered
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
        bool WasTold = false;  // `OnDone` ran in this clean-up
        double Since = -1;     // when it was registered; no time passes for it in that frame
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
