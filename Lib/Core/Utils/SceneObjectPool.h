#pragma once
#include "Lib/Core/Logger.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Slot.h"
#include "Platform/Templates/Template.h"
#include <map>

namespace qd {

// Keeps unused instances of templates, so that they can be used again. Meanwhile they are inactive and below an object
// of the pool. Main thread.
class SceneObjectPool : public Disposable {
public:
    explicit SceneObjectPool(std::string_view name, SceneObject* debugParent = nullptr);
    // The instance that was freed last, or a new one. Null when there is no such template.
    SceneObject* Alloc(std::string_view name);
    void Free(std::string_view name, SceneObject& object);
    void Dispose() override;

    // Loads a template. The content manager sets it; until then, templates come from the built-in set.
    static inline Slot<const Template*(std::string_view path)> LoadFromResourcesImmediately;
private:
    static constexpr Logger log = Log::GetLoggerForClass<SceneObjectPool>();
    Ref<SceneObject> mHolder;
    // unused instances, by the name of their template
    std::map<std::string, std::vector<Ref<SceneObject>>, std::less<>> mPool;
};

}  // namespace qd
