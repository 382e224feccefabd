#pragma once

namespace qd {

// What the `Scheduler` runs each frame while it is registered.
class ISchedule {
public:
    virtual bool OnUpdate(float deltaTime) = 0;  // true once it has finished
    virtual void OnDone() = 0;  // the scheduler has dropped the object, which had finished or was unregistered
protected:
    ~ISchedule() = default;
};

}  // namespace qd
