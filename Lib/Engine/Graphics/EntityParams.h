#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Math/Shapes.h"

namespace qd {

// Base of the records that content keeps as the root component of a template. All who load it share the one record.
class ParamsBase : public ZelBehaviour {
    DESCRIBED(ParamsBase, ZelBehaviour)
    enum class ReloadStyle { None, Once, Often };
    FIELD(ReloadStyle, Reload) = ReloadStyle::None;     // for tools
    DESCRIBED_END
public:
    virtual void OnInit() {}                            // by who loaded it, before each use
    std::string ResourceName;                           // the address it came from
};

// Makes an entity.
class EntityParams : public ParamsBase {
    DESCRIBED(EntityParams, ParamsBase)
public:
    FIELD(std::string, Class);                          // its name with the `EntityManager`
    FIELD(Rect, Area);
    DESCRIBED_END
};

}  // namespace qd
