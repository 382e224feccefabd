#pragma once
#include "Platform/Base/JsonForward.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

struct Reading;
// reads a field that may name any object
bool ReadValue(WeakRef<ZelObject>& field, const Json& json, Reading& reading);

// For objects that decide themselves what happens when a condition switches them on or off.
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
