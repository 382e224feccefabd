#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"

namespace qd {

// Base class for parameters that are stored in a template file, as a component of the template's root object. All
// objects that use the template share them. They don't change after loading, so keep them as `Ref<const T>`.
class ParamsBase : public ZelBehaviour {
    DESCRIBED(ParamsBase, ZelBehaviour)
    enum class ReloadStyle { None, Once, Often };
    FIELD(ReloadStyle, Reload) = ReloadStyle::None;  // only editing tools use this
    DESCRIBED_END
public:
    // Computes values that depend on the fields. Called once the parameters have been loaded.
    virtual void OnInit() {}
    std::string ResourceName;  // the address of the template file
};

}  // namespace qd
