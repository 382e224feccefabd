#pragma once
#include "Platform/Base/Reading.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Templates/Template.h"
#include <set>

namespace qd {

enum class KeyOrder { FIRST, LAST };

// Makes the objects of a template file. It makes all objects with their components first, and sets their fields after
// that, so that fields can refer to any object in the file. `TemplateKey` defines further keys for the objects in such
// files.
class TemplateReader : ReferenceFinder {
public:
    // `text` is the text from which `file` was parsed. Each problem begins with a line number.
    static Ref<Template> BuildFile(const Json& file, std::string_view text, std::vector<std::string>& problems);
    // Makes an object that isn't part of the scene, from a file such as {"is": "AtlasFrameParams", ...}.
    static Ref<ZelObject> BuildRecord(const Json& file, std::string_view text, std::vector<std::string>& problems);
    static Ref<Template> Build(const Json& part, Reading& outer);  // makes a template from a part of another file

    // For the functions of `TemplateKey`: adds a component and sets its fields. `fields` must be a part of the file.
    Component* Add(SceneObject& object, std::string_view className, const Json& fields);
    template <class T> T* Add(SceneObject& object, const Json& fields) {
        return static_cast<T*>(Add(object, TypeName<T>(), fields));
    }
    void Set(Component& component, std::string_view field, const Json& value);
    // Reads a value at once. Therefore the value can't refer to objects that come later in the file.
    template <class T> bool Read(T& value, const Json& json) { return ReadValue(value, json, mReading); }
    // Logs what was expected, and returns false.
    bool Expected(std::string_view what, const Json& json) { return qd::Expected(what, json, mReading); }

private:
    struct Setting {
        Ref<ZelObject> Target;
        std::string Field;
        const Json& Value;
    };
    friend struct CoreKeys;
    Ref<SceneObject> MakeNode(const Json& node, SceneObject* parent);
    Ref<SceneObject> InstantiateTemplate(const Json& node);
    void ReadKeys(const Json& node, SceneObject& object, KeyOrder order);
    void Apply(const Setting& setting);
    void FillByName(Component& component, const Json& place);
    void ReadParameters(const Json& parameters, Template& made);
    ZelObject* Find(std::string_view name, bool (*fits)(const ZelObject&)) override;
    ZelObject* FindInOtherFile(std::string_view path, bool (*fits)(const ZelObject&));

    Reading mReading{.Finder = this};
    Ref<SceneObject> mRoot;
    // For each copy of another template: its root, and the object to which this file adds children.
    std::map<const SceneObject*, Ref<SceneObject>> mInside;
    std::map<std::string, SceneObject*, std::less<>> mNamed;  // null for a name that two objects share
    std::vector<std::pair<Ref<Component>, const Json*>> mMade;
    std::vector<Setting> mSettings;
    std::set<const void*> mFieldsSet;
};

// Defines a key for the objects in template files, for example:
//
//     static const TemplateKey LABEL("label", [](TemplateReader& reader, SceneObject& object, const Json& json) {
//         reader.Add<Label>(object, json);
//     });
//
// Keys are read in the order in which they appear in the file. Keys with the order `LAST` come after all others, so the
// object already has its components and children. A key without a name is read for every object, and `json` is then the
// whole object. A key can also replace a field of a component: "Label.bind" is read when the fields of a `Label`
// contain "bind".
struct TemplateKey {
    using Reader = void (*)(TemplateReader& reader, SceneObject& object, const Json& json);
    TemplateKey(std::string_view name, Reader read, KeyOrder order = KeyOrder::FIRST);
    static const TemplateKey* Find(std::string_view name);
    std::string_view Name;
    Reader Read;
    KeyOrder Order;
    const TemplateKey* Next;
};

}  // namespace qd
