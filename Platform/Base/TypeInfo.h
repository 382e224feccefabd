// Reads, copies and calls the fields and methods that classes describe with `Describe.h`. Files that read or copy
// fields also need `Reading.h`. Classes can be searched by name only after main() has begun.
#pragma once
#include "Platform/Base/Describe.h"
#include "Platform/Base/JsonForward.h"
#include "Platform/Base/Value.h"
#include <array>

namespace qd {

struct Copies;
struct Reading;

struct FieldType {
    bool (*Read)(void* field, const Json& json, Reading& reading);
    void (*Copy)(void* to, const void* from, const Copies& copies);
    // Sets a reference field to the object. Returns false if the object has the wrong type. For other fields, this
    // function is null.
    bool (*Refer)(void* field, ZelObject& object);
    const TypeInfo& (*Record)();  // the described struct that is the field's type; null for other fields
};
struct Member {
    std::string_view Name;
    void* (*At)(void* object) = nullptr;
    const FieldType* Type = nullptr;
    bool (*Call)(void* object, std::span<const Value> values) = nullptr;
    bool IsRequired = false;
};
struct TypeInfo {
    std::string_view Name;
    const TypeInfo& (*Base)();  // null for a class without a base class
    Ref<ZelObject> (*Make)();   // null for records and abstract classes
    std::span<const Member> Members;

    enum class Letters { EXACT, ANY_CASE };
    // Also finds members of the base class.
    const Member* Find(std::string_view name, Letters letters = Letters::EXACT) const;
    static const TypeInfo* FindByName(std::string_view name);
};

// Returns null if no class of this name is described, or if the class is abstract.
Ref<ZelObject> MakeByName(std::string_view name);
// Returns false if a value in the JSON didn't fit. All other values are read nevertheless.
[[nodiscard]] bool ReadFields(ZelObject& object, const Json& json, Reading& reading);
// Copies all fields. References to objects that were also copied lead to the copies.
void CopyFields(ZelObject& to, const ZelObject& from, const Copies& copies);
ZelObject* FindCopy(const ZelObject* object, const Copies& copies);  // null if there is no copy of the object
// Returns false if there is no such method or the values don't fit its parameters.
[[nodiscard]] bool CallMethod(ZelObject& object, std::string_view method, std::span<const Value> values);

// ---- Field types: a new one needs a function `ReadValue`, and `CopyValue` if it has references ----

// Adds a problem to `reading`: `what` was expected, but the file has `json`. Returns false.
bool Expected(std::string_view what, const Json& json, Reading& reading);
bool ReadValue(bool& field, const Json& json, Reading& reading);
bool ReadValue(int& field, const Json& json, Reading& reading);
bool ReadValue(int64_t& field, const Json& json, Reading& reading);
bool ReadValue(float& field, const Json& json, Reading& reading);
bool ReadValue(double& field, const Json& json, Reading& reading);
bool ReadValue(std::string& field, const Json& json, Reading& reading);
bool ReadRecord(void* record, const TypeInfo& type, const Json& json, Reading& reading);
void CopyRecord(void* to, const void* from, const TypeInfo& type, const Copies& copies);
using ItemReader = bool (*)(void* list, size_t index, const Json& json, Reading& reading);
bool ReadItems(
    void* list, void (*resize)(void* list, size_t count), ItemReader read, const Json& json, Reading& reading);
ZelObject* FindObject(const Json& json, Reading& reading, bool (*fits)(const ZelObject& object));
bool ReadEnum(int64_t& field, int first, std::span<const std::string_view> names, const Json& json, Reading& reading);
template <class E>
    requires std::is_enum_v<E>
bool ReadValue(E& field, const Json& json, Reading& reading) {
    int64_t value = 0;
    if (!ReadEnum(value, EnumRange<E>::FIRST, ENUM_NAMES<E>, json, reading)) return false;
    field = static_cast<E>(value);
    return true;
}

template <class T>
concept Described = requires { T::StaticType(); };
template <class T> void* RootOfObject(const T& object) {
    return const_cast<typename T::TypeRoot*>(static_cast<const typename T::TypeRoot*>(&object));
}
template <Described T> bool ReadValue(T& field, const Json& json, Reading& reading) {
    return ReadRecord(RootOfObject(field), T::StaticType(), json, reading);
}
template <template <class> class R, class T>
    requires std::convertible_to<Ref<T>, R<T>>
bool ReadValue(R<T>& field, const Json& json, Reading& reading) {
    ZelObject* object = FindObject(
        json, reading, [](const ZelObject& named) { return dynamic_cast<const T*>(&named) != nullptr; });
    T* typed = dynamic_cast<T*>(object);
    if (typed) field = typed;
    return typed || (object && Expected(TypeName<T>(), json, reading));
}
template <class T> bool ReadValue(std::vector<T>& field, const Json& json, Reading& reading) {
    using List = std::vector<T>;
    return ReadItems(
        &field, [](void* list, size_t count) { static_cast<List*>(list)->assign(count, T()); },
        [](void* list, size_t i, const Json& item, Reading& r) {
            return ReadValue((*static_cast<List*>(list))[i], item, r);
        },
        json, reading);
}

template <template <class> class R, class T>
    requires std::convertible_to<Ref<T>, R<T>>
// if `field` is null, only checks whether the object has the right type
bool ReferTo(R<T>* field, ZelObject& object) {
    T* typed = dynamic_cast<T*>(&object);
    if (field && typed) *field = typed;
    return typed;
}

template <class T> void CopyValue(T& to, const T& from, const Copies&) { to = from; }
template <Described T> void CopyValue(T& to, const T& from, const Copies& copies) {
    CopyRecord(RootOfObject(to), RootOfObject(from), T::StaticType(), copies);
}
template <template <class> class R, class T>
    requires std::convertible_to<Ref<T>, R<T>>
void CopyValue(R<T>& to, const R<T>& from, const Copies& copies) {
    ZelObject* copy = from ? FindCopy(HeaderOf(from.Get())->Object(), copies) : nullptr;
    if (copy) to = dynamic_cast<T*>(copy);
    else to = from;
}
template <class T> void CopyValue(std::vector<T>& to, const std::vector<T>& from, const Copies& copies) {
    to.resize(from.size());
    for (size_t i = 0; i < from.size(); ++i) CopyValue(to[i], from[i], copies);
}

// ---- Tables that `DESCRIBE` creates ----

template <class T>
concept Readable = requires(T& field, const Json& json, Reading& reading) { ReadValue(field, json, reading); };
template <class T> inline constexpr FieldType FIELD_TYPE{
    [](void* field, const Json& json, Reading& reading) {
        static_assert(
            Readable<T>, "content can't fill a field of this type: add a ReadValue beside the type, or describe it");
        if constexpr (Readable<T>) return ReadValue(*static_cast<T*>(field), json, reading);
        else return false;
    },
    [](void* to, const void* from, const Copies& copies) {
        CopyValue(*static_cast<T*>(to), *static_cast<const T*>(from), copies);
    },
    [] {
        bool (*refer)(void*, ZelObject&) = nullptr;
        if constexpr (requires(T* field, ZelObject& object) { ReferTo(field, object); })
            refer = [](void* field, ZelObject& object) { return ReferTo(static_cast<T*>(field), object); };
        return refer;
    }(),
    [] {
        const TypeInfo& (*record)() = nullptr;
        if constexpr (Described<T>) record = &T::StaticType;
        return record;
    }()};

template <class Class> struct MembersOf {
    static Class& Access(void* object) { return *static_cast<Class*>(static_cast<typename Class::TypeRoot*>(object)); }

    template <auto F> static constexpr Member Field(std::string_view name, bool isRequired = false) {
        using Type = std::remove_reference_t<decltype(std::declval<Class&>().*F)>;
        return {
            name, [](void* object) -> void* { return &(Access(object).*F); }, &FIELD_TYPE<Type>, nullptr, isRequired};
    }
    template <auto M> static constexpr Member Method(std::string_view name) {
        return {name, nullptr, nullptr, &Call<M>};
    }

    template <auto M> static bool Call(void* object, std::span<const Value> values) {
        return [&]<class... P, size_t... I>(std::tuple<P...>*, std::index_sequence<I...>) {
            std::tuple<std::decay_t<P>...> parameters;
            if (values.size() < sizeof...(P) || !(values[I].Read(std::get<I>(parameters)) && ...)) return false;
            (Access(object).*M)(std::get<I>(parameters)...);
            return true;
        }(static_cast<ParametersOf<M>*>(nullptr), std::make_index_sequence<std::tuple_size_v<ParametersOf<M>>>());
    }

    struct Table {  // has room for one member on each line from DESCRIBED to DESCRIBED_END
        std::array<Member, Class::LAST_LINE - Class::FIRST_LINE> Places;
        size_t Count = 0;
    };
    template <int LINE> static constexpr void AddLine(Table& table) {
        if constexpr (requires { Class::MemberAt(AtLine<LINE>(), MembersOf()); })
            table.Places[table.Count++] = Class::MemberAt(AtLine<LINE>(), MembersOf());
    }
    static constexpr Table All() {
        Table table;
        [&]<int... I>(std::integer_sequence<int, I...>) { (AddLine<Class::FIRST_LINE + I>(table), ...); }(
            std::make_integer_sequence<int, Class::LAST_LINE - Class::FIRST_LINE>());
        return table;
    }
    static constexpr auto Base() -> const TypeInfo& (*)() {
        if constexpr (std::is_void_v<typename Class::TypeBase>) return nullptr;
        else return &Class::TypeBase::StaticType;
    }
    static constexpr auto Maker() -> Ref<ZelObject> (*)() {
        if constexpr (!std::derived_from<Class, ZelObject> || !std::default_initializable<Class>) return nullptr;
        else return [] { return Ref<ZelObject>(New<Class>()); };
    }
};
template <class Class> inline constexpr auto MEMBERS = MembersOf<Class>::All();
template <class Class> inline constexpr TypeInfo TYPE{TypeName<Class>(), MembersOf<Class>::Base(),
    MembersOf<Class>::Maker(), {MEMBERS<Class>.Places.data(), MEMBERS<Class>.Count}};

// A linked list of all described classes. It needs no memory allocation, since it is filled before main() begins.
struct TypeRegistration {
    explicit TypeRegistration(const TypeInfo& type);
    const TypeInfo& Type;
    const TypeRegistration* Next;
};

}  // namespace qd

#define DESCRIBE_RECORD(Class) \
    const qd::TypeInfo& Class::StaticType() { return qd::TYPE<Class>; }
#define DESCRIBE(Class)    \
    DESCRIBE_RECORD(Class) \
    static const qd::TypeRegistration REGISTER_##Class(Class::StaticType());
