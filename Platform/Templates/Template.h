#pragma once
#include "Platform/Assets/Assets.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

struct Member;
struct Reading;

// Scene objects that are described in a content file, such as a dialog. They aren't in the scene themselves:
// `Instantiate` adds copies of them. Main thread only.
class Template : public ZelObject {
public:
    // Returns the template of a file, or null if there is no such file. All forms of a path are accepted, see
    // `TemplatePath`. Values that don't fit are logged and not used.
    static const Template* Find(std::string_view path);
    static void ForgetAll();     // `Find` then reads all files again
    static void ForgetUnused();  // removes templates to which neither a `Ref` nor another template refers

    const SceneObject& Root() const { return *mRoot; }
    SceneObject& Instantiate(SceneObject* parent = nullptr) const { return mRoot->Instantiate(parent); }

private:
    friend class TemplateReader;
    struct Parameter {  // a value that other files can set when they use this template
        std::string Name;
        Ref<Component> Target;
        const Member* Field;
    };
    Ref<SceneObject> mRoot;
    std::vector<Parameter> mParameters;
    bool mIsReferred = false;  // whether fields of other templates refer to parts of this one
    // If a file uses this template and adds children to it, they become children of this object. By default it is the
    // root.
    Ref<SceneObject> mInside;
};
extern const AssetKind TEMPLATE_KIND;
// Records: objects that are described in a content file, but aren't part of the scene, such as lists of settings.
extern const AssetKind RECORD_KIND;

// Returns one common path for all ways to write it: "@UIAssets/Templates/Chat.template" becomes "uiassets/chat".
std::string TemplatePath(std::string_view path);

// A field that refers to a template by its name, such as "@Rows/StoreRow", or contains a small template itself. A named
// template is only read when it is needed, so two files can refer to each other.
class TemplateRef {
public:
    TemplateRef() = default;
    explicit TemplateRef(std::string_view path) : mPath(path) {}
    explicit operator bool() const { return mOwn || !mPath.empty(); }
    const Template* Get() const {
        if (mOwn) return mOwn.Get();
        return mPath.empty() ? nullptr : Template::Find(mPath);
    }
    SceneObject* Instantiate(SceneObject* parent = nullptr) const;  // returns null if there is no such template
private:
    friend bool ReadValue(TemplateRef& field, const Json& json, Reading& reading);
    std::string mPath;
    Ref<Template> mOwn;
};
bool ReadValue(TemplateRef& field, const Json& json, Reading& reading);

}  // namespace qd
