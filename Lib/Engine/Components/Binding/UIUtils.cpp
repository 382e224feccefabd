#include "Lib/Engine/Components/Binding/UIUtils.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

bool ReadValue(WeakRef<ZelObject>& field, const Json& json, Reading& reading) {
    ZelObject* object = FindObject(json, reading, [](const ZelObject&) { return true; });
    if (object) field = object;
    return object != nullptr;
}

namespace UIUtils {

void EnableEngineObject(ZelObject* object, bool enabled) {
    if (auto* switched = dynamic_cast<IContextConditionEnableable*>(object))
        switched->OnContextConditionEnabled(enabled);
    else if (auto* part = dynamic_cast<SceneObject*>(object)) part->SetActive(enabled);
    else if (auto* component = dynamic_cast<Component*>(object)) component->SetEnabled(enabled);
}

void SetEngineObjectArrayActive(const std::vector<WeakRef<ZelObject>>& objects, bool enabled) {
    for (const WeakRef<ZelObject>& object : std::vector(objects)) EnableEngineObject(object.Get(), enabled);
}

}  // namespace UIUtils
}  // namespace qd
