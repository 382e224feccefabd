// How components of the interface find their values: a `ContextPathComponent` sets a path in the data tree for
// everything below its object, and the bound components there show the values at this path.
#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/Event.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

class ContextPathComponent;

// Base of components that have a place in the data tree. They get it from the nearest path component at or above their
// object, and follow its changes.
class ContextComponent : public ZelBehaviour {
    DESCRIBED(ContextComponent, ZelBehaviour)
    DESCRIBED_END
public:
    const std::string& FullContextPath();  // the path from the root, which is computed once after each change
    void ForceFullRebind();
protected:
    void OnZelDestroy() override;
    void OnPlaceInTreeChanged() override;
    virtual void GenerateFullContextPath(std::string& path);  // writes the path into an empty text
    virtual void RefreshContext() {}                          // called when the path may have changed
    void SetParentContext(ContextPathComponent* parent);
private:
    ContextPathComponent* FindParentContext() const;
    WeakRef<ContextPathComponent> mParentContext;  // the path component whose changes it follows
    std::string mFullContext;
    bool mFullContextDirty = true;
};

// Sets the place in the data tree for all components below. "/objects.42" starts at the root, "type" at the path of the
// next component of this class above. If there is no container there, "type" is looked up at the root. If that fails,
// too, the path from above is used.
class ContextPathComponent : public ContextComponent {
    DESCRIBED(ContextPathComponent, ContextComponent)
protected:
    FIELD(std::string, m_Path);
    DESCRIBED_END
public:
    const std::string& Path() const { return m_Path; }
    void SetPath(std::string_view path);  // when this returns, all components below show the new place
    Event<> OnContextChanged;
protected:
    void GenerateFullContextPath(std::string& path) override;
    void RefreshContext() override { OnContextChanged.Raise(); }
};

}  // namespace qd
