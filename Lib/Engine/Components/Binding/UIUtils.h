#pragma once
#include "Platform/Base/JsonForward.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

struct Reading;
// Reads a field of a template that can refer to any object.
bool ReadValue(WeakRef<ZelObject>& field, const Json& json, Reading& reading);

// For objects with their own reaction when a condition enables or disables them.
class IContextConditionEnableable {
public:
    virtual void OnContextConditionEnabled(bool enabled) = 0;
protected:
    ~IContextConditionEnableable() = default;
};

namespace UIUtils {
// Activates or deactivates a scene object; enables or disables a component. Null does nothing.
void EnableEngineObject(ZelObject* object, bool enabled);
void SetEngineObjectArrayActive(const std::vector<WeakRef<ZelObject>>& objects, bool enabled);
}  // namespace UIUtils

}  // namespace qd
