#pragma once
#include "Platform/Base/Object.h"

namespace qd {

class FxObject;

// Refers to an effect. Keep this instead of a pointer to an `FxObject`, since those are used again for other effects.
// Once the effect has ended, the handle is empty.
class FxHandle {
public:
    FxHandle() = default;
    explicit FxHandle(FxObject& object);
    FxObject* Get() const;  // don't keep this pointer
    explicit operator bool() const { return Get() != nullptr; }
    bool IsSet() const { return mInternalId != 0; }  // also true after the effect has ended
    void End();                                      // after this frame
private:
    Ref<FxObject> mObject;
    uint32_t mInternalId = 0;
};

}  // namespace qd
