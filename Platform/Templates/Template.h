#pragma once
#include "Platform/Assets/Assets.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

struct Member;
struct Reading;

// A tree of objects that a content file describes. It isn't a part of the scene: `Instantiate` adds copies to it. Other
// templates can refer to a component on its root, and so share that component's values. Main thread.
class Template : public ZelObject {
public:
    // Accepts any form of the path that content and code use. Reads the file once, and returns null if there is none.
    // Values that don't fit keep their defaults and are logged: "…/Chat.template:12: Title Label.m_Size: expected a
    // number, got true".
    static const Template* Find(std::string_view path);
    static void ForgetAll();     // after this, `Find` reads all files again
    static void ForgetUnused();  // removes templates to which there is no `Ref` and no reference from another file

    const SceneObject& Root() const { return *mRoot; }
    SceneObject& Instantiate(SceneObject* parent = nullptr) const { return mRoot->Instantiate(parent); }

private:
    friend class TemplateReader;
    struct Parameter {  // a value that a file which uses this template can set
        std::string Name;
        Ref<Component> Target;
        const Member* Field;
    };
    Ref<SceneObject> mRoot;
    std::vector<Parameter> mParameters;
    bool mIsReferred = false;  // whether fields of other templates refer to its parts
    // The object that gets the children which a file that uses this template adds. It is the root if the template names
    // none.
    Ref<SceneObject> mInside;
};
extern const AssetKind TEMPLATE_KIND;
extern const AssetKind RECORD_KIND;  // a described object that isn't a part of a scene

// Returns the same path for all its forms: "@UIAssets/Templates/Chat.template" becomes "uiassets/chat".
std::string TemplatePath(std::string_view path);

// A field with the name of a template, such as "@Rows/StoreRow", or with a small template itself. A named template is
// read when it is first needed, so files can refer to each other in a circle.
class TemplateRef {
public:
    TemplateRef() = default;
    explicit TemplateRef(std::string_view path) : mPath(path) {}
    explicit operator bool() const { return mOwn || !mPath.empty(); }
    const Template* Get() const {
        if (mOwn) return mOwn.Get();
        return mPath.empty() ? nullptr : Template::Find(mPath);
    }
    SceneObject* Instantiate(SceneObject* parent = nullptr) const;  // null if there is no such template
private:
    friend bool ReadValue(TemplateRef& field, const Json& json, Reading& reading);
    std::string mPath;
    Ref<Template> mOwn;
};
bool ReadValue(TemplateRef& field, const Json& json, Reading& reading);

}  // namespace qd
