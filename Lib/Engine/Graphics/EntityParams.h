#pragma once
#include "Lib/Core/Components/ParamsBase.h"
#include "Platform/Math/Shapes.h"

namespace qd {

// Refers to a part of a record, and keeps the whole record alive.
template <class T> Ref<const T> PartOf(ObjectHeader* record, const T& part) { return {&part, StrongCount(record)}; }
template <class T> Ref<const T> PartOf(const ZelObject& record, const T& part) {
    return PartOf(record.GetObjectHeader(), part);
}

// The record from which an entity is made.
class EntityParams : public ParamsBase {
    DESCRIBED(EntityParams, ParamsBase)
public:
    FIELD(std::string, Class);  // the name under which the `EntityManager` knows its class
    FIELD(Rect, Area);
    DESCRIBED_END
};

}  // namespace qd
