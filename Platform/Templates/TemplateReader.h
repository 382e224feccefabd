#pragma once
#include "Platform/Base/Reading.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Templates/Template.h"
#include <set>

namespace qd {

enum class KeyTurn { FIRST, LAST };

// Makes the objects of one template file: first all of them with their components, then the fields, so that these may
// name any object of the file. Other folders add further keys of a node, see `TemplateKey`.
class TemplateReader : ReferenceFinder {
public:
    // `text` is what the file was read from. Each problem begins with its line.
    static Ref<Template> BuildFile(const Json& file, std::string_view text, std::vector<std::string>& problems);
    // Makes a record, such as {"is": "AtlasFrameParams", ...}.
    static Ref<ZelObject> BuildRecord(const Json& file, std::string_view text, std::vector<std::string>& problems);
    static Ref<Template> Build(const Json& part, Reading& outer);  // makes a template that stands within another file

    // For template keys: adds a component. `fields` are the component's, by name. The JSON must be part of the file.
    Component* Add(SceneObject& object, std::string_view className, const Json& fields);
    template <class T> T* Add(SceneObject& object, const Json& fields) {
        return static_cast<T*>(Add(object, TypeName<T>(), fields));
    }
    void Set(Component& component, std::string_view field, const Json& value);
    // Reads a value at once, so it can't refer to objects that come later.
    template <class T> bool Read(T& value, const Json& json) { return ReadValue(value, json, mReading); }
    // Reports what was expected, and returns false.
    bool Expected(std::string_view what, const Json& json) { return qd::Expected(what, json, mReading); }

private:
    struct Setting {
        Ref<ZelObject> Target;
        std::string Field;
        const Json& Value;
    };
    friend struct CoreKeys;
    Ref<SceneObject> MakeNode(const Json& node, SceneObject* parent);
    Ref<SceneObject> MakeUsed(const Json& node);
    void ReadKeys(const Json& node, SceneObject& object, KeyTurn turn);
    void Apply(const Setting& setting);
    void FillByName(Component& component, const Json& place);
    void ReadParameters(const Json& parameters, Template& made);
    ZelObject* Find(std::string_view name, bool (*fits)(const ZelObject&)) override;
    ZelObject* FindElsewhere(std::string_view path, bool (*fits)(const ZelObject&));

    Reading mReading{.Finder = this};
    Ref<SceneObject> mRoot;
    // By a used template's copy: the object in it that takes children.
    std::map<const SceneObject*, Ref<SceneObject>> mInside;
    std::map<std::string, SceneObject*, std::less<>> mNamed;  // null for a name that two objects bear
    std::vector<std::pair<Ref<Component>, const Json*>> mMade;
    std::vector<Setting> mSettings;
    std::set<const void*> mFieldsSet;
};

//     static const TemplateKey LABEL("label", [](TemplateReader& reader, SceneObject& object, const Json& json) {
//         reader.Add<Label>(object, json);
//     });
// Keys are read as they stand in the file, those of the last turn when the node has its components and children. A key
// without a name is read on every node, with the node itself. "Label.bind" is what "bind" means among the fields of a
// Label.
struct TemplateKey {
    using Reader = void (*)(TemplateReader& reader, SceneObject& object, const Json& json);
    TemplateKey(std::string_view name, Reader read, KeyTurn turn = KeyTurn::FIRST);
    static const TemplateKey* Find(std::string_view name);
    std::string_view Name;
    Reader Read;
    KeyTurn Turn;
    const TemplateKey* Next;
};

}  // namespace qd
