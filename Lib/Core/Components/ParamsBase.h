#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"

namespace qd {

// Base of the records that content keeps as the root component of a template. All who load it share the one record,
// which doesn't change once it is loaded: hold it as `Ref<const T>`.
class ParamsBase : public ZelBehaviour {
    DESCRIBED(ParamsBase, ZelBehaviour)
    enum class ReloadStyle { None, Once, Often };
    FIELD(ReloadStyle, Reload) = ReloadStyle::None;  // for tools
    DESCRIBED_END
public:
    // Works out what follows from the fields. Whoever loads the record calls this, each time.
    virtual void OnInit() {}
    std::string ResourceName;  // the address it came from
};

}  // namespace qd
