#pragma once

namespace qd {

// While an object is registered with the `Scheduler`, its `OnUpdate` is called in each frame.
class ISchedule {
public:
    virtual bool OnUpdate(float deltaTime) = 0;  // return true to end the calls
    virtual void OnDone() = 0;                   // the object is no longer registered
protected:
    ~ISchedule() = default;
};

}  // namespace qd
