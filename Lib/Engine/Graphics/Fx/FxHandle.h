#pragma once
#include "Platform/Base/Object.h"

namespace qd {

class FxObject;

// Refers to an effect. Keep this for an effect that you have made. It finds the effect while that runs, and nothing
// once the effect has ended or its view is closed.
class FxHandle {
public:
    FxHandle() = default;
    explicit FxHandle(FxObject& object);
    FxObject* Get() const;  // use the pointer at once and don't keep it, since the object is reused for other effects
    explicit operator bool() const { return Get() != nullptr; }
    bool IsSet() const { return mInternalId != 0; }  // true even if the effect has ended
    void End();                                      // ends the effect with the next frame, and forgets it
private:
    Ref<FxObject> mObject;
    uint32_t mInternalId = 0;
};

}  // namespace qd
