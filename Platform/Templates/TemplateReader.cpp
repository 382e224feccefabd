#include "Platform/Templates/TemplateReader.h"
#include "Platform/Base/Console.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/Reading.h"

namespace qd {

// ---- Keys of a node ----

static constinit const TemplateKey* sFirstKey = nullptr;

TemplateKey::TemplateKey(std::string_view name, Reader read, KeyOrder order)
    : Name(name), Read(read), Order(order), Next(std::exchange(sFirstKey, this)) {}

const TemplateKey* TemplateKey::Find(std::string_view name) {
    const TemplateKey* key = sFirstKey;
    while (key && key->Name != name) key = key->Next;
    return key;
}

// Reads a position, rotation or scale. If there are only two numbers, z stays as it is. A scale can be a single number.
static bool ReadVector(TemplateReader& reader, Vector3& vector, const Json& json) {
    Vector2 flat;
    if (!json.is_array() || json.size() != 2) return reader.Read(vector, json);
    if (!reader.Read(flat, json)) return false;
    vector = Vector3(flat, vector.z);
    return true;
}

struct CoreKeys {
    const TemplateKey Id{"id", [](TemplateReader& reader, SceneObject& object, const Json& json) {
                             std::string name;
                             if (reader.Read(name, json)) object.SetName(name);
                         }};
    const TemplateKey Active{"active", [](TemplateReader& reader, SceneObject& object, const Json& json) {
                                 bool isActive = true;
                                 if (reader.Read(isActive, json)) object.SetActive(isActive);
                             }};
    const TemplateKey Tag{"tag", [](TemplateReader& reader, SceneObject& object, const Json& json) {
                              std::string tag;
                              if (reader.Read(tag, json)) object.SetTag(tag);
                          }};
    const TemplateKey Layer{"layer", [](TemplateReader& reader, SceneObject& object, const Json& json) {
                                int layer = 0;
                                if (!reader.Read(layer, json)) return;
                                if (layer >= 0 && layer < 32) object.SetLayer(layer);
                                else reader.Expected("a layer from 0 to 31", json);
                            }};
    const TemplateKey Position{"pos", [](TemplateReader& reader, SceneObject& object, const Json& json) {
                                   Vector3 position = object.LocalPosition();
                                   if (ReadVector(reader, position, json)) object.SetLocalPosition(position);
                               }};
    const TemplateKey Rotation{"rotation", [](TemplateReader& reader, SceneObject& object, const Json& json) {
                                   Quaternion rotation;
                                   if (reader.Read(rotation, json)) object.SetLocalRotation(rotation);
                               }};
    const TemplateKey Scale{"scale", [](TemplateReader& reader, SceneObject& object, const Json& json) {
                                Vector3 scale(1);
                                if (json.is_number()) object.SetLocalScale(Vector3(json.get<float>()));
                                else if (ReadVector(reader, scale, json)) object.SetLocalScale(scale);
                            }};
    const TemplateKey Components{"components", [](TemplateReader& reader, SceneObject& object, const Json& json) {
                                     if (!json.is_array()) return void(reader.Expected("a list of components", json));
                                     for (const Json& item : json) {
                                         const auto is = item.is_object() ? item.find("is") : item.end();
                                         if (is != item.end() && is->is_string())
                                             reader.Add(object, is->get_ref<const std::string&>(), item);
                                         else reader.Expected(R"(a component such as {"is": "Label"})", item);
                                     }
                                 }};
    const TemplateKey Children{"children", [](TemplateReader& reader, SceneObject& object, const Json& json) {
                                   if (!json.is_array()) return void(reader.Expected("a list of nodes", json));
                                   const auto inside = reader.mInside.find(&object);
                                   for (const Json& child : json)
                                       reader.MakeNode(
                                           child, inside == reader.mInside.end() ? &object : inside->second.Get());
                               }};
};

static const CoreKeys CORE_KEYS;

// ---- Objects ----

static void AddLineNumbers(
    const Reading& reading, const Json& file, std::string_view text, std::vector<std::string>& problems) {
    for (size_t i = 0; i < reading.Problems.size(); ++i) {
        const std::string& problem = reading.Problems[i];
        const Json* place = reading.Places[i];
        problems.push_back(
            ToText(place ? LineOf(*place, file, text) : 1) + (problem.starts_with(":") ? "" : ": ") + problem);
    }
}

Ref<Template> TemplateReader::BuildFile(const Json& file, std::string_view text, std::vector<std::string>& problems) {
    Reading reading;
    Ref<Template> made = Build(file, reading);
    AddLineNumbers(reading, file, text, problems);
    return made;
}

Ref<Template> TemplateReader::Build(const Json& file, Reading& outer) {
    TemplateReader reader;
    auto made = New<Template>();
    made->mRoot = reader.MakeNode(file, nullptr);
    for (const Setting& setting : reader.mSettings) reader.Apply(setting);
    for (const auto& [component, place] : reader.mMade) reader.FillByName(*component, *place);
    if (const auto inside = reader.mInside.find(made->mRoot.Get()); inside != reader.mInside.end())
        made->mInside = inside->second;
    if (file.is_object()) {
        if (const auto parameters = file.find("params"); parameters != file.end())
            reader.ReadParameters(*parameters, *made);
        if (const auto inside = file.find("inside"); inside != file.end()) reader.Read(made->mInside, *inside);
    }
    std::ranges::move(reader.mReading.Problems, std::back_inserter(outer.Problems));
    std::ranges::move(reader.mReading.Places, std::back_inserter(outer.Places));
    return made;
}

Ref<ZelObject> TemplateReader::BuildRecord(
    const Json& file, std::string_view text, std::vector<std::string>& problems) {
    const auto is = file.is_object() ? file.find("is") : file.end();
    const Ref<ZelObject> made = is != file.end() && is->is_string() ? MakeByName(is->get_ref<const std::string&>())
                                                                    : nullptr;
    if (!made) throw Error("it has to say which class it \"is\"");
    TemplateReader reader;
    for (const auto& [name, value] : file.get_ref<const Json::object_t&>())
        if (name != "is") reader.Apply({made, name, value});
    AddLineNumbers(reader.mReading, file, text, problems);
    return made;
}

Ref<SceneObject> TemplateReader::MakeNode(const Json& node, SceneObject* parent) {
    Ref<SceneObject> object = node.is_object() && node.contains("use") ? InstantiateTemplate(node) : nullptr;
    if (!object) object = New<SceneObject>(SceneObject::Outside(), "Item");
    if (parent) object->Join(parent);
    else mRoot = object;
    if (!node.is_object()) return Expected("a node", node), object;
    ReadKeys(node, *object, KeyOrder::FIRST);
    ReadKeys(node, *object, KeyOrder::LAST);
    const auto [place, isNew] = mNamed.emplace(object->Name(), object.Get());
    if (!isNew) place->second = nullptr;
    return object;
}

void TemplateReader::ReadKeys(const Json& node, SceneObject& object, KeyOrder order) {
    for (const auto& [name, value] : node.get_ref<const Json::object_t&>()) {
        const TemplateKey* key = name.empty() ? nullptr : TemplateKey::Find(name);
        if (key && key->Order == order) key->Read(*this, object, value);
        const bool isKnown = key || name == "use" || name == "with"
            || ((name == "params" || name == "inside") && &object == mRoot.Get());
        if (!isKnown && order == KeyOrder::FIRST) Expected("a key of a node instead of \"" + name + "\"", value);
    }
    for (const TemplateKey* key = sFirstKey; key; key = key->Next)
        if (key->Name.empty() && key->Order == order) key->Read(*this, object, node);
}

// Makes a copy of the template that "use" names, and sets its parameters to the values in "with".
Ref<SceneObject> TemplateReader::InstantiateTemplate(const Json& node) {
    TemplateRef reference;
    if (!Read(reference, node["use"])) return nullptr;
    const Template* used = reference.Get();
    if (!used) return Expected("a template that is there", node["use"]), nullptr;
    Copies copies;
    const Ref<SceneObject> object = used->mRoot->Copy(copies);
    if (used->mInside) mInside.emplace(object.Get(), static_cast<SceneObject*>(copies.at(used->mInside.Get()).Get()));
    const auto with = node.find("with");
    if (with == node.end()) return object;
    if (!with->is_object()) return Expected("parameters by name", *with), object;
    for (const auto& [name, value] : with->get_ref<const Json::object_t&>()) {
        bool isKnown = false;
        for (const Template::Parameter& parameter : used->mParameters) {
            if (parameter.Name != name) continue;
            Set(static_cast<Component&>(*copies.at(parameter.Target.Get())), parameter.Field->Name, value);
            isKnown = true;
        }
        if (!isKnown) Expected("a parameter of that template instead of \"" + name + "\"", value);
    }
    return object;
}

Component* TemplateReader::Add(SceneObject& object, std::string_view className, const Json& fields) {
    const Ref<ZelObject> made = MakeByName(className);
    auto* component = dynamic_cast<Component*>(made.Get());
    if (!component) {
        Expected("a described component instead of " + std::string(className), fields);
        return nullptr;
    }
    object.Add(Ref<Component>(component));
    mMade.emplace_back(component, &fields);
    if (!fields.is_object()) return Expected("the fields of " + std::string(className), fields), component;
    for (const auto& [name, value] : fields.get_ref<const Json::object_t&>()) {
        if (name == "is") continue;
        const TemplateKey* key = TemplateKey::Find(std::string(className) + "." + name);
        if (key) key->Read(*this, object, value);
        else Set(*component, name, value);
    }
    return component;
}

// ---- Fields ----

static std::string PlaceOf(ZelObject& object, std::string_view field) {
    auto* component = dynamic_cast<Component*>(&object);
    return (component ? component->Object().Name() + " " : "") + TypeName(typeid(object)) + "." + std::string(field);
}

void TemplateReader::Set(Component& component, std::string_view field, const Json& value) {
    mSettings.push_back({&component, std::string(field), value});
}

static const Member* FindField(const TypeInfo& type, const std::string& name) {
    for (std::string_view prefix : {"", "m_", "m"})
        if (const Member* member = type.Find(std::string(prefix) + name); member && member->Type) return member;
    return nullptr;
}

void TemplateReader::Apply(const Setting& setting) {
    const size_t before = mReading.Problems.size();
    const Member* member = FindField(setting.Target->GetTypeInfo(), setting.Field);
    if (member) {
        void* field = member->At(setting.Target.Get());
        mFieldsSet.insert(field);
        if (member->Type->Read(field, setting.Value, mReading)) return;
    } else Expected("a field of " + std::string(setting.Target->GetTypeInfo().Name), setting.Value);
    for (size_t i = before; i < mReading.Problems.size(); ++i)
        mReading.Problems[i].insert(0, PlaceOf(*setting.Target, setting.Field));
}

static std::string_view WithoutPrefix(std::string_view field) {
    if (field.starts_with("m_")) return field.substr(2);
    return field.size() > 1 && field[0] == 'm' && field[1] >= 'A' && field[1] <= 'Z' ? field.substr(1) : field;
}

// Sets references for which the file has no value, by searching the subtree of the component's object. The reference
// `mTitle` gets the object "Title", or a component of "Title". If there is no "Title", a required reference gets the
// only component in the subtree that has the right type.
void TemplateReader::FillByName(Component& component, const Json& place) {
    for (const TypeInfo* type = &component.GetTypeInfo(); type; type = type->Base ? &type->Base() : nullptr)
        for (const Member& member : type->Members) {
            void* field = member.Type && member.Type->Refer ? member.At(static_cast<ZelObject*>(&component)) : nullptr;
            if (!field || mFieldsSet.contains(field)) continue;
            const std::string_view name = WithoutPrefix(member.Name);
            std::vector<Component*> fitting;
            const bool isNamed = component.Object().VisitSubtree(Inactive::INCLUDE, [&](SceneObject& object) {
                if (object.Name() == name && member.Type->Refer(field, object)) return true;
                for (const Ref<Component>& other : object.Components()) {
                    if (other == Ref<Component>(&component) || !member.Type->Refer(nullptr, *other)) continue;
                    if (object.Name() == name) return member.Type->Refer(field, *other);
                    fitting.push_back(other.Get());
                }
                return false;
            });
            if (isNamed || !member.IsRequired || (fitting.size() == 1 && member.Type->Refer(field, *fitting[0])))
                continue;
            mReading.Report(PlaceOf(component, member.Name) + ": is required, and "
                    + (fitting.empty() ? "nothing" : "more than one") + " fits",
                &place);
        }
}

void TemplateReader::ReadParameters(const Json& parameters, Template& made) {
    if (!parameters.is_object()) return void(Expected("parameters by name", parameters));
    const auto read = [&](const std::string& name, const Json& value) {
        const std::string_view target = value.is_string() ? std::string_view(value.get_ref<const std::string&>())
                                                          : std::string_view();
        const size_t dot = target.rfind('.');
        auto* component = dot == target.npos
            ? nullptr
            : dynamic_cast<Component*>(Find(target.substr(0, dot),
                  [](const ZelObject& object) { return dynamic_cast<const Component*>(&object) != nullptr; }));
        const Member* field = component ? FindField(component->GetTypeInfo(), std::string(target.substr(dot + 1)))
                                        : nullptr;
        if (field) made.mParameters.push_back({name, component, field});
        else Expected("a field such as \"#Label:Label.m_Text\" for " + name, value);
    };
    for (const auto& [name, value] : parameters.get_ref<const Json::object_t&>()) {
        if (!value.is_array()) read(name, value);
        else
            for (const Json& item : value) read(name, item);
    }
}

// Finds what "@path" refers to: a component on the root of another template, or a record, which is an object in a file
// of its own.
ZelObject* TemplateReader::FindInOtherFile(std::string_view path, bool (*fits)(const ZelObject&)) {
    if (const Template* other = Template::Find(path)) {
        for (const Ref<Component>& component : other->Root().Components())
            if (fits(*component)) return const_cast<Template*>(other)->mIsReferred = true, component.Get();
        return nullptr;
    }
    Ref<ZelObject>& record = mReading.Objects[std::string(path)];  // kept here until a field refers to it
    if (!record) record = Assets::LoadNow(path.substr(1), RECORD_KIND);
    return record.Get();
}

// Finds what a reference means:
// - "#id" is an object in this file.
// - "#id/inner" is the object "inner" below it.
// - "#id:Class" is its component of this class.
// - "@path" is in another file.
ZelObject* TemplateReader::Find(std::string_view name, bool (*fits)(const ZelObject&)) {
    if (name.starts_with('@')) return FindInOtherFile(name, fits);
    if (!name.starts_with('#')) return nullptr;
    const size_t colon = name.find(':');
    std::string_view path = name.substr(1, colon == name.npos ? colon : colon - 1);
    std::string_view id = path.substr(0, path.find('/'));
    const auto named = mNamed.find(id);
    SceneObject* object = named == mNamed.end() ? nullptr : named->second;
    if (id == "root") object = mRoot.Get();
    while (object && id.size() < path.size()) {
        path.remove_prefix(id.size() + 1);
        id = path.substr(0, path.find('/'));
        SceneObject* inner = nullptr;
        object->VisitSubtree(Inactive::INCLUDE, [&](SceneObject& below) {
            if (&below != object && below.Name() == id) inner = &below;
            return inner != nullptr;
        });
        object = inner;
    }
    if (!object) return nullptr;
    if (colon == name.npos && fits(*object)) return object;
    for (const Ref<Component>& component : object->Components()) {
        bool isNamed = colon == name.npos;
        for (const TypeInfo* type = &component->GetTypeInfo(); type && !isNamed;
            type = type->Base ? &type->Base() : nullptr)
            isNamed = type->Name == name.substr(colon + 1);
        if (isNamed && fits(*component)) return component.Get();
    }
    return colon == name.npos ? object : nullptr;
}

}  // namespace qd
