#pragma once
#include "Platform/Base/JsonForward.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

struct Reading;
// a field for anything that can be switched
bool ReadValue(WeakRef<ZelObject>& field, const Json& json, Reading& reading);

// What decides itself what it means that a condition switches it on or off.
class IContextConditionEnableable {
public:
    virtual void OnContextConditionEnabled(bool enabled) = 0;
protected:
    ~IContextConditionEnableable() = default;
};

namespace UIUtils {
// A scene object is made active or not, any other component enabled or not. Null is fine.
void EnableEngineObject(ZelObject* object, bool enabled);
void SetEngineObjectArrayActive(const std::vector<WeakRef<ZelObject>>& objects, bool enabled);
}  // namespace UIUtils

}  // namespace qd
