#pragma once
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Core/Logger.h"
#include "Platform/Templates/Template.h"

namespace qd {

// Loads parameters from the root component of a template file, without waiting:
//     RealtimeParameters<ShapeSet> mShapes{"GameAssets/Shapes/Shapes"};
// All users of the same file share its parameters, which are removed with the last user. Main thread.
template <class T> class RealtimeParameters {
public:
    explicit RealtimeParameters(std::string_view resourceName) : mResourceName(resourceName) {
        const Ref<ZelObject> found = DataManager::Inst().LoadFromResourcesImmediately(mResourceName + ".moldex");
        mTemplate = dynamic_cast<Template*>(found.Get());
        if (!mTemplate) return;
        T* record = mTemplate->Root().Get<T>();
        mData = record;
        if (!record) {
            log.Remote("CRITICAL.RealtimeParameters.Load", "Failed to load ", mResourceName);
        } else if constexpr (requires {
                                 record->ResourceName;
                                 record->OnInit();
                             }) {
            record->ResourceName = mResourceName;
            record->OnInit();
        }
    }
    const std::string& ResourceName() const { return mResourceName; }
    const T* Data() const { return mData; }  // null if the file couldn't be loaded
private:
    static constexpr Logger log{"RealtimeParameters"};
    std::string mResourceName;
    Ref<Template> mTemplate;
    const T* mData = nullptr;
};

}  // namespace qd
