#pragma once

namespace qd {

// An object whose `OnUpdate` the `Scheduler` calls in each frame while it is registered.
class ISchedule {
public:
    virtual bool OnUpdate(float deltaTime) = 0;  // returns true when it has finished
    virtual void OnDone() = 0;  // the scheduler has dropped the object, which had finished or was unregistered
protected:
    ~ISchedule() = default;
};

}  // namespace qd
