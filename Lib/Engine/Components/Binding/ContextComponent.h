// The interface shows values from the data tree. A `ContextPathComponent` chooses a container of the tree. All
// components on its object, and on the object's descendants, show values from this container.
#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/Event.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

class ContextPathComponent;

// Base class of components that need a path in the data tree. The path comes from the nearest `ContextPathComponent` on
// their object or its ancestors.
class ContextComponent : public ZelBehaviour {
    DESCRIBED(ContextComponent, ZelBehaviour)
    DESCRIBED_END
public:
    const std::string& FullContextPath();  // from the root of the data tree; computed only after a change
    void ForceFullRebind();
protected:
    void OnZelDestroy() override;
    void OnPlaceInTreeChanged() override;
    virtual void GenerateFullContextPath(std::string& path);  // `path` is empty before the call
    virtual void RefreshContext() {}                          // called if the path may have changed
    void SetParentContext(ContextPathComponent* parent);
private:
    ContextPathComponent* FindParentContext() const;
    WeakRef<ContextPathComponent> mParentContext;
    std::string mFullContext;
    bool mFullContextDirty = true;
};

// Sets the path in the data tree for all components on its object and the object's descendants. A path that begins with
// "/" starts at the root. Any other path continues that of the nearest `ContextPathComponent` on an ancestor. If the
// tree has nothing there, the path is tried from the root.
class ContextPathComponent : public ContextComponent {
    DESCRIBED(ContextPathComponent, ContextComponent)
protected:
    FIELD(std::string, m_Path);
    DESCRIBED_END
public:
    const std::string& Path() const { return m_Path; }
    void SetPath(std::string_view path);  // when this returns, all components show the values at the new path
    Event<> OnContextChanged;
protected:
    void GenerateFullContextPath(std::string& path) override;
    void RefreshContext() override { OnContextChanged.Raise(); }
};

}  // namespace qd
