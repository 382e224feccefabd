#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Math/Shapes.h"

namespace qd {

// Base of the records that content keeps as the root component of a template. All who load it share the one record, which
// doesn't change once it is loaded: hold it as `Ref<const T>`.
class ParamsBase : public ZelBehaviour {
    DESCRIBED(ParamsBase, ZelBehaviour)
    enum class ReloadStyle { None, Once, Often };
    FIELD(ReloadStyle, Reload) = ReloadStyle::None;     // for tools
    DESCRIBED_END
public:
    virtual void OnInit() {}                            // by who loads it, each time; makes what is derived from its fields
    std::string ResourceName;                           // the address it came from
};

// A part of a record, which keeps the whole record.
template <class T> Ref<const T> PartOf(ObjectHeader* record, const T& part) { return {&part, StrongCount(record)}; }
template <class T> Ref<const T> PartOf(const ZelObject& record, const T& part) { return PartOf(record.GetObjectHeader(), part); }

// Makes an entity.
class EntityParams : public ParamsBase {
    DESCRIBED(EntityParams, ParamsBase)
public:
    FIELD(std::string, Class);                          // its name with the `EntityManager`
    FIELD(Rect, Area);
    DESCRIBED_END
};

}  // namespace qd
