// Scripts refer to parts of the interface by names: "shop.ok" is the object "ok" among the descendants of the object
// "shop".
#pragma once
#include "Lib/Core/Process/DisposeDelayedManager.h"
#include "Lib/Core/Singleton.h"
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"

namespace qd {

// The objects with names for scripts. This list doesn't keep them alive. Main thread.
class ScriptIDRegistry : public Singleton<ScriptIDRegistry> {
public:
    void AddToRegistry(std::string_view fullName, SceneObject& object);  // replaces another object with the same name
    // Does nothing if the name now belongs to another object.
    void RemoveObject(std::string_view fullName, const SceneObject& object);
    // Null if there is no such object. Objects without a name for scripts can be found by their path: "UI
    // Root/Window/.../OkButton", where "..." stands for any number of levels.
    SceneObject* GetObject(std::string_view id);
    void LogRegisteredObjects() const;
    void Dispose() override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<ScriptIDRegistry>();
    SceneObject* FindByPath(std::string_view path);
    std::map<std::string, WeakRef<SceneObject>, std::less<>> mRegistry;
    // The last path that wasn't found, which is logged only once. A waiting script looks for it in each frame.
    std::string mPathSearched;
};

class ScriptIDRoot;

// Base class of components that give an object a name for scripts. The name begins with that of the nearest
// `ScriptIDRoot` among the object's ancestors.
class ScriptNameComponent : public ZelBehaviour, public IReceivesDelayedDisposeEnqueue {
    DESCRIBED(ScriptNameComponent, ZelBehaviour)
    DESCRIBED_END
public:
    void ForceRefresh();  // call this when the object has got another parent
    void OnDelayedDisposeEnqueue() override { Leave(); }
    bool IsDisposed() const override { return mHasLeft || ZelBehaviour::IsDisposed(); }
protected:
    void OnCreated() override { ForceRefresh(); }
    void OnFirstFrame() override { ForceRefresh(); }
    void OnZelDestroy() override;
    virtual std::string MakeFullName() = 0;
    virtual bool IsRegistered() const { return true; }
    virtual void OnRefreshed() {}
    // Returns the name of `root`, followed by `own`. When `root` is renamed later, `ForceRefresh` is called.
    std::string FullNameUnder(ScriptIDRoot* root, std::string_view own);
private:
    void Leave();
    void Unregister();
    WeakRef<ScriptIDRoot> mParent;
    std::string mFullName;  // the name with which the object is registered
    bool mHasLeft = false;
};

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

// The names of all descendants begin with the name of this object.
class ScriptIDRoot : public ScriptNameComponent {
    DESCRIBED(ScriptIDRoot, ScriptNameComponent)
    // whether the name begins with that of the next `ScriptIDRoot` among the ancestors
    FIELD(bool, m_IncludeParents) = false;
    FIELD(bool, m_ShouldAddToRegistry) = true;  // whether scripts can find this object itself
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

// Gives its object a name for scripts that comes from the data tree.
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

// Gives a name to an object that was created by code, such as a row or a dialog.
void SetScriptId(SceneObject& object, std::string_view id);

}  // namespace qd
