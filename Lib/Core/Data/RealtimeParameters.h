#pragma once
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Core/Logger.h"
#include "Platform/Templates/Template.h"

namespace qd {

// A record that content keeps as the root component of a template, loaded at once:
//     RealtimeParameters<ShapeSet> mShapes{"GameAssets/Shapes/Shapes"};
// All handles of a name share the record; it goes with the last one. Main thread.
template <class T> class RealtimeParameters {
public:
    explicit RealtimeParameters(std::string_view resourceName) : mResourceName(resourceName) {
        const Ref<ZelObject> found = DataManager::Inst().LoadFromResourcesImmediately(mResourceName + ".moldex");
        mTemplate = dynamic_cast<Template*>(found.Get());
        if (!mTemplate) return;                         // the data manager has told
        mData = mTemplate->Root().Get<T>();
        if (!mData) {
            log.Remote("CRITICAL.RealtimeParameters.Load", "Failed to load ", mResourceName);
        } else if constexpr (requires { mData->ResourceName; mData->OnInit(); }) {
            mData->ResourceName = mResourceName;
            mData->OnInit();
        }
    }
    const std::string& ResourceName() const { return mResourceName; }
    T* Data() const { return mData; }                   // null when there is none
private:
    static constexpr Logger log{"RealtimeParameters"};
    std::string mResourceName;
    Ref<Template> mTemplate;
    T* mData = nullptr;
};

}  // namespace qd
