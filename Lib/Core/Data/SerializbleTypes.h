#pragma once
#include "Lib/Core/Data/Serializer.h"

namespace qd {

// The ids of the record types that files hold, and functions that make an empty record of each type. Each type is
// registered in the .cpp file of its class: `static const RecordMaker<ContextMap> MAP_RECORD;`
class SerializbleTypes {
public:
    using CreateSerializableInstance = Ref<ISerializable> (*)();
    static void Register(std::string_view name, const std::type_info& type, CreateSerializableInstance make);
    static std::string_view NameOf(const std::type_info& type);  // empty when the type isn't registered
    static int GetTypeId(std::string_view name);                 // -1, with a report, when there is none
    static Ref<ISerializable> Create(int id);                    // null, with a report
};

// A class that stands for several record types needs a `RecordMaker` for each, with the name of that type.
template <class T> struct RecordMaker {
    explicit RecordMaker(
        std::string_view name = TypeName<T>(),
        SerializbleTypes::CreateSerializableInstance make = []() -> Ref<ISerializable> { return New<T>(); }) {
        SerializbleTypes::Register(name, typeid(T), make);
    }
};

}  // namespace qd
