#pragma once
#include "Platform/Base/JsonForward.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

struct Reading;
// Reads a field of a template that may name any object.
bool ReadValue(WeakRef<ZelObject>& field, const Json& json, Reading& reading);

// For objects that decide themselves what happens when a condition switches them on or off.
class IContextConditionEnableable {
public:
    virtual void OnContextConditionEnabled(bool enabled) = 0;
protected:
    ~IContextConditionEnableable() = default;
};

namespace UIUtils {
// Makes a scene object active or not, and enables or disables any other component. Null does nothing.
void EnableEngineObject(ZelObject* object, bool enabled);
void SetEngineObjectArrayActive(const std::vector<WeakRef<ZelObject>>& objects, bool enabled);
}  // namespace UIUtils

}  // namespace qd
