#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"

namespace qd {

// Base of the records that content keeps as the root component of a template. All users of a template share one record,
// which doesn't change after loading: hold it as `Ref<const T>`.
class ParamsBase : public ZelBehaviour {
    DESCRIBED(ParamsBase, ZelBehaviour)
    enum class ReloadStyle { None, Once, Often };
    FIELD(ReloadStyle, Reload) = ReloadStyle::None;  // only tools use this
    DESCRIBED_END
public:
    // Computes values that depend on the fields. Code that loads the record calls this each time.
    virtual void OnInit() {}
    std::string ResourceName;  // the address of the template
};

}  // namespace qd
