#include "Platform/Base/TypeInfo.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/Reading.h"
#include <unordered_map>

namespace qd {

void Reading::Report(std::string problem, const Json* place) {
    Problems.push_back(std::move(problem));
    Places.push_back(place);
}

static constinit const TypeRegistration* sFirst = nullptr;

TypeRegistration::TypeRegistration(const TypeInfo& type) : Type(type), Next(sFirst) { sFirst = this; }

const TypeInfo* TypeInfo::FindByName(std::string_view name) {
    static const auto TYPES = [] {
        std::unordered_map<std::string_view, const TypeInfo*> types;
        for (auto* entry = sFirst; entry; entry = entry->Next) types.emplace(entry->Type.Name, &entry->Type);
        return types;
    }();
    auto found = TYPES.find(name);
    return found == TYPES.end() ? nullptr : found->second;
}

const Member* TypeInfo::Find(std::string_view name, Letters letters) const {
    for (const TypeInfo* type = this; type; type = type->Base ? &type->Base() : nullptr)
        for (const Member& member : type->Members)
            if (member.Name == name || (letters == Letters::ANY_CASE && EqualIgnoringCase(member.Name, name)))
                return &member;
    return nullptr;
}

const TypeInfo& ZelObject::StaticType() {
    static constexpr TypeInfo ROOT{"ZelObject", nullptr, nullptr, {}};
    return ROOT;
}

Ref<ZelObject> MakeByName(std::string_view name) {
    const TypeInfo* type = TypeInfo::FindByName(name);
    return type && type->Make ? type->Make() : nullptr;
}

ZelObject* FindCopy(const ZelObject* object, const Copies& copies) {
    const auto copy = copies.find(object);
    return copy == copies.end() ? nullptr : copy->second.Get();
}

void CopyFields(ZelObject& to, const ZelObject& from, const Copies& copies) {
    CopyRecord(&to, &from, from.GetTypeInfo(), copies);
}

bool CallMethod(ZelObject& object, std::string_view method, std::span<const Value> values) {
    const Member* member = object.GetTypeInfo().Find(method);
    return member && member->Call && member->Call(&object, values);
}

bool Expected(std::string_view what, const Json& json, Reading& reading) {
    const bool isOpen = reading.From == Reading::Source::CONTENT;
    reading.Report(
        ": expected " + std::string(what) + ", got " + (isOpen ? WriteJson(json).substr(0, 80) : json.type_name()),
        &json);
    return false;
}

// Calls `read`, which reads a part of the JSON. `place`, such as the name of the field, is put in front of each problem
// that `read` reports.
static bool ReadWithErrorContext(auto place, Reading& reading, auto read) {
    const size_t before = reading.Problems.size();
    if (read()) return true;
    for (size_t i = before; i < reading.Problems.size(); ++i) reading.Problems[i].insert(0, place());
    return false;
}

static bool ReadNumberText(auto& field, const Json& json, const Reading& reading) {
    return reading.From == Reading::Source::SERVICE && json.is_string()
        && FromText(json.get_ref<const std::string&>(), field);
}

bool ReadFields(ZelObject& object, const Json& json, Reading& reading) {
    const TypeInfo& type = object.GetTypeInfo();
    return ReadWithErrorContext(
        [&] { return type.Name; }, reading, [&] { return ReadRecord(&object, type, json, reading); });
}

bool ReadValue(bool& field, const Json& json, Reading& reading) {
    if (reading.From == Reading::Source::SERVICE && (json.is_string() || json.is_number())
        && FromText(json.is_string() ? json.get_ref<const std::string&>() : json.dump(), field))
        return true;
    if (!json.is_boolean()) return Expected("true or false", json, reading);
    field = json.get<bool>();
    return true;
}

template <class I> static bool ReadWhole(I& field, const Json& json, Reading& reading) {
    if (ReadNumberText(field, json, reading)) return true;
    const bool fits = json.is_number_unsigned() ? std::in_range<I>(json.get<uint64_t>())
                                                : json.is_number_integer() && std::in_range<I>(json.get<int64_t>());
    if (!fits) return Expected("a whole number", json, reading);
    field = json.get<I>();
    return true;
}

bool ReadValue(int& field, const Json& json, Reading& reading) { return ReadWhole(field, json, reading); }

bool ReadValue(int64_t& field, const Json& json, Reading& reading) { return ReadWhole(field, json, reading); }

template <class F> static bool ReadReal(F& field, const Json& json, Reading& reading) {
    if (ReadNumberText(field, json, reading)) return true;
    if (!json.is_number()) return Expected("a number", json, reading);
    field = json.get<F>();
    return true;
}

bool ReadValue(float& field, const Json& json, Reading& reading) { return ReadReal(field, json, reading); }

bool ReadValue(double& field, const Json& json, Reading& reading) { return ReadReal(field, json, reading); }

bool ReadEnum(int64_t& field, int first, std::span<const std::string_view> names, const Json& json, Reading& reading) {
    if (json.is_string())
        for (size_t i = 0; i < names.size(); ++i)
            if (!names[i].empty() && names[i] == json.get_ref<const std::string&>())
                return field = first + static_cast<int64_t>(i), true;
    if (int64_t number = 0; reading.From == Reading::Source::SERVICE && (json.is_string() || json.is_number_integer())
        && FromText(json.is_string() ? json.get_ref<const std::string&>() : json.dump(), number)) {
        const int64_t end = first + std::ssize(names);
        if (number >= first && number < end && !names[static_cast<size_t>(number - first)].empty())
            return field = number, true;
    }
    std::string known;
    for (std::string_view name : names)
        if (!name.empty()) known += (known.empty() ? "" : ", ") + std::string(name);
    return Expected("one of " + known, json, reading);
}

bool ReadValue(std::string& field, const Json& json, Reading& reading) {
    if (reading.From == Reading::Source::SERVICE && json.is_number()) return field = json.dump(), true;
    if (!json.is_string()) return Expected("a text", json, reading);
    field = json.get_ref<const std::string&>();
    return true;
}

bool ReadRecord(void* record, const TypeInfo& type, const Json& json, Reading& reading) {
    if (!json.is_object()) return Expected("a record", json, reading);
    bool good = true;
    for (const auto& [name, value] : json.get_ref<const Json::object_t&>()) {
        const bool isService = reading.From == Reading::Source::SERVICE;
        const Member* member = type.Find(name, isService ? TypeInfo::Letters::ANY_CASE : TypeInfo::Letters::EXACT);
        if (isService && (!member || !member->Type || value.is_null())) continue;
        good &= ReadWithErrorContext([&name = name] { return "." + name; }, reading,
            [&, &value = value] {
                if (member && member->Type) return member->Type->Read(member->At(record), value, reading);
                return Expected("a field of " + std::string(type.Name), value, reading);
            });
    }
    return good;
}

bool ReadItems(void* list, void (*resize)(void*, size_t), ItemReader read, const Json& json, Reading& reading) {
    if (!json.is_array()) return Expected("a list", json, reading);
    resize(list, json.size());
    bool good = true;
    for (size_t i = 0; i < json.size(); ++i)
        good &= ReadWithErrorContext(
            [i] { return "[" + std::to_string(i) + "]"; }, reading, [&] { return read(list, i, json[i], reading); });
    return good;
}

ZelObject* FindObject(const Json& json, Reading& reading, bool (*fits)(const ZelObject& object)) {
    const std::string* name = json.is_string() ? &json.get_ref<const std::string&>() : nullptr;
    if (name && reading.Finder) {
        if (ZelObject* object = reading.Finder->Find(*name, fits)) return object;
    } else if (name) {
        auto found = reading.Objects.find(*name);
        if (found != reading.Objects.end()) return found->second.Get();
    }
    Expected("the name of an object", json, reading);
    return nullptr;
}

void CopyRecord(void* to, const void* from, const TypeInfo& info, const Copies& copies) {
    for (const TypeInfo* type = &info; type; type = type->Base ? &type->Base() : nullptr)
        for (const Member& member : type->Members)
            if (member.Type) member.Type->Copy(member.At(to), member.At(const_cast<void*>(from)), copies);
}

}  // namespace qd
