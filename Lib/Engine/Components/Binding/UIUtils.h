#pragma once
#include "Platform/Base/JsonForward.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

struct Reading;
// Reads a field of a template file that can refer to an object of any type.
bool ReadValue(WeakRef<ZelObject>& field, const Json& json, Reading& reading);

// For components that decide for themselves what happens when a condition enables or disables them.
class IContextConditionEnableable {
public:
    virtual void OnContextConditionEnabled(bool enabled) = 0;
protected:
    ~IContextConditionEnableable() = default;
};

namespace UIUtils {
// Makes scene objects active or inactive, and enables or disables components. Null is ignored.
void EnableEngineObject(ZelObject* object, bool enabled);
void SetEngineObjectArrayActive(const std::vector<WeakRef<ZelObject>>& objects, bool enabled);
}  // namespace UIUtils

}  // namespace qd
