#pragma once
#include "Lib/Core/Logger.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Slot.h"
#include "Platform/Templates/Template.h"
#include <map>

namespace qd {

// Keeps objects that aren't needed at the moment, to use them again instead of creating new ones. Meanwhile they are
// inactive. Main thread.
class SceneObjectPool : public Disposable {
public:
    explicit SceneObjectPool(std::string_view name, SceneObject* debugParent = nullptr);
    // Returns an object made from this template file: the one that was freed last, or a new one. Null if there is no
    // such file.
    SceneObject* Alloc(std::string_view name);
    void Free(std::string_view name, SceneObject& object);
    void Dispose() override;

    // Loads a template file. Until `DataManager` replaces this function, it only finds files that the client was built
    // with.
    static inline Slot<const Template*(std::string_view path)> LoadFromResourcesImmediately;
private:
    static constexpr Logger log = Log::GetLoggerForClass<SceneObjectPool>();
    Ref<SceneObject> mHolder;
    // the unused objects, by the name of their template file
    std::map<std::string, std::vector<Ref<SceneObject>>, std::less<>> mPool;
};

}  // namespace qd
