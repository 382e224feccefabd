#pragma once
#include "Lib/Core/Components/ParamsBase.h"
#include "Platform/Math/Shapes.h"

namespace qd {

// A `Ref` to a part of a record. It keeps the whole record alive.
template <class T> Ref<const T> PartOf(ObjectHeader* record, const T& part) { return {&part, StrongCount(record)}; }
template <class T> Ref<const T> PartOf(const ZelObject& record, const T& part) {
    return PartOf(record.GetObjectHeader(), part);
}

class EntityParams : public ParamsBase {
    DESCRIBED(EntityParams, ParamsBase)
public:
    FIELD(std::string, Class);  // the name with which the class was registered in `EntityManager`
    FIELD(Rect, Area);
    DESCRIBED_END
};

}  // namespace qd
