#pragma once
#include "Platform/Assets/Assets.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

struct Member;
struct Reading;

// An object tree that a file of content describes. It is no part of the scene: `Instantiate` puts copies there. Other
// templates may refer to a component on its root, as a record that they share. Main thread.
class Template : public ZelObject {
public:
    // Takes any spelling of the path that content and code use. Reads the file once; null when there is none. What
    // doesn't fit in it keeps its default and is logged: "…/Chat.template:12: Title Label.m_Size: expected a number,
    // got true".
    static const Template* Find(std::string_view path);
    static void ForgetAll();     // the next `Find` reads all files anew
    static void ForgetUnused();  // forgets those that nobody holds and no other file refers to

    const SceneObject& Root() const { return *mRoot; }
    SceneObject& Instantiate(SceneObject* parent = nullptr) const { return mRoot->Instantiate(parent); }

private:
    friend class TemplateReader;
    struct Parameter {  // what a file that uses this one may set
        std::string Name;
        Ref<Component> Target;
        const Member* Field;
    };
    Ref<SceneObject> mRoot;
    std::vector<Parameter> mParameters;
    bool mIsReferred = false;  // fields of other templates refer to its parts
    // Where a file that uses this one puts its children; the root when there is none.
    Ref<SceneObject> mInside;
};
extern const AssetKind TEMPLATE_KIND;
extern const AssetKind RECORD_KIND;  // a described object that is no part of a scene

// The one path for all spellings: "@UIAssets/Templates/Chat.template" is "uiassets/chat".
std::string TemplatePath(std::string_view path);

// A field that names a template, "@Rows/StoreRow", or holds a small one in place of the name. A named one is read when
// it is first needed, so files may name each other in a circle.
class TemplateRef {
public:
    TemplateRef() = default;
    explicit TemplateRef(std::string_view path) : mPath(path) {}
    explicit operator bool() const { return mOwn || !mPath.empty(); }
    const Template* Get() const {
        if (mOwn) return mOwn.Get();
        return mPath.empty() ? nullptr : Template::Find(mPath);
    }
    SceneObject* Instantiate(SceneObject* parent = nullptr) const;  // null when there is no such template
private:
    friend bool ReadValue(TemplateRef& field, const Json& json, Reading& reading);
    std::string mPath;
    Ref<Template> mOwn;
};
bool ReadValue(TemplateRef& field, const Json& json, Reading& reading);

}  // namespace qd
