// The names by which scripts of the server know parts of the interface: "shop.ok" is the object named "ok" below the
// root "shop".
#pragma once
#include "Lib/Core/Process/DisposeDelayedManager.h"
#include "Lib/Core/Singleton.h"
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"

namespace qd {

// All objects with script names. It doesn't keep them alive. Main thread.
class ScriptIDRegistry : public Singleton<ScriptIDRegistry> {
public:
    void AddToRegistry(std::string_view fullName, SceneObject& object);  // replaces an older object with the same name
    // Does nothing if the name belongs to another object by now.
    void RemoveObject(std::string_view fullName, const SceneObject& object);
    // Null when there is no such object. "UI Root/Window/.../OkButton" finds an object without a script id by its path,
    // where "..." stands for any number of levels.
    SceneObject* GetObject(std::string_view id);
    void LogRegisteredObjects() const;
    void Dispose() override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<ScriptIDRegistry>();
    SceneObject* FindByPath(std::string_view path);
    std::map<std::string, WeakRef<SceneObject>, std::less<>> mRegistry;
    // the last path that wasn't found; it is logged only once, since a waiting script looks for it in each frame
    std::string mPathSearched;
};

class ScriptIDRoot;

// Base of the components that give names to objects and roots. A name begins with that of the nearest root above, and
// is removed with its object.
class ScriptNameComponent : public ZelBehaviour, public IReceivesDelayedDisposeEnqueue {
    DESCRIBED(ScriptNameComponent, ZelBehaviour)
    DESCRIBED_END
public:
    void ForceRefresh();  // call it when the object has moved below another root
    void OnDelayedDisposeEnqueue() override { Leave(); }
    bool IsDisposed() const override { return mHasLeft || ZelBehaviour::IsDisposed(); }
protected:
    void OnCreated() override { ForceRefresh(); }
    void OnFirstFrame() override { ForceRefresh(); }
    void OnZelDestroy() override;
    virtual std::string MakeFullName() = 0;
    virtual bool IsRegistered() const { return true; }
    virtual void OnRefreshed() {}
    std::string FullNameUnder(
        ScriptIDRoot* root, std::string_view own);  // returns the full name, and follows changes of `root`
private:
    void Leave();
    void Unregister();
    WeakRef<ScriptIDRoot> mParent;
    std::string mFullName;  // the name under which the object is registered
    bool mHasLeft = false;
};

// Gives its object a name for scripts.
class ScriptIDComponent : public ScriptNameComponent {
    DESCRIBED(ScriptIDComponent, ScriptNameComponent)
    FIELD(std::string, m_ScriptID);
    DESCRIBED_END
public:
    const std::string& ScriptID() const { return m_ScriptID; }
    void SetScriptID(std::string_view value);
protected:
    std::string MakeFullName() override;
};

// A root: the names of all objects below it begin with its own name.
class ScriptIDRoot : public ScriptNameComponent {
    DESCRIBED(ScriptIDRoot, ScriptNameComponent)
    FIELD(bool, m_IncludeParents) = false;      // whether its own name begins with that of the next root above
    FIELD(bool, m_ShouldAddToRegistry) = true;  // whether scripts can find the root's own object by this name
    FIELD(std::string, m_ScriptIDName);
    DESCRIBED_END
public:
    std::string RootName() { return MakeFullName(); }
    void SetRootName(std::string_view value);
    void SetIncludesParentsInPath(bool value);
    Event<> OnNameChanged;
protected:
    std::string MakeFullName() override;
    bool IsRegistered() const override { return m_ShouldAddToRegistry; }
    void OnRefreshed() override { OnNameChanged.Raise(); }
};

// Takes the name of the object or root from the data tree.
class ScriptIDFromContextComponent : public ContextBindComponent {
    DESCRIBED(ScriptIDFromContextComponent, ContextBindComponent)
    FIELD(bool, m_IsRoot) = false;
    FIELD(bool, m_IncludeParents) = false;
    FIELD(std::string, m_ContextStr);
    DESCRIBED_END
protected:
    std::string_view GetBindString() override { return m_ContextStr; }
    void UpdateValue(Context& context) override;
};

// Gives a script name to an object that is made by code, such as a row or a dialog.
void SetScriptId(SceneObject& object, std::string_view id);

}  // namespace qd
