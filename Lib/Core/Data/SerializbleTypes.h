#pragma once
#include "Lib/Core/Data/Serializer.h"

namespace qd {

// The types of the objects in data files, where each object has the id of its type. Classes register themselves in
// their .cpp file: `static const RecordRegistration<ContextMap> MAP_RECORD;`
class SerializbleTypes {
public:
    using CreateSerializableInstance = Ref<ISerializable> (*)();
    static void Register(std::string_view name, const std::type_info& type, CreateSerializableInstance make);
    static std::string_view NameOf(const std::type_info& type);  // empty if the type isn't registered
    static int GetTypeId(std::string_view name);                 // -1 if there is no such type, which is reported
    static Ref<ISerializable> Create(int id);                    // null if there is no such type, which is reported
};

// Registers a class for objects in data files. A class that is used for several types of objects needs a
// `RecordRegistration` with a name for each type.
template <class T> struct RecordRegistration {
    explicit RecordRegistration(
        std::string_view name = TypeName<T>(),
        SerializbleTypes::CreateSerializableInstance make = []() -> Ref<ISerializable> { return New<T>(); }) {
        SerializbleTypes::Register(name, typeid(T), make);
    }
};

}  // namespace qd
