#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/HitArea.h"

namespace qd {

// Waits until a missing container of the data tree is created. Then the `ContextPathComponent` on the same object
// computes its path anew.
class MissingPathListener : public ZelBehaviour, public IBindable {
    DESCRIBED(MissingPathListener, ZelBehaviour)
    DESCRIBED_END
public:
    void Follow(std::string_view path) { Context::SetContextBinds(mBinds, *this, &Context::Root(), path, "no values"); }

    void UpdateBind() override {}

    void RecreateBinds() override {
        if (auto* path = Object().Get<ContextPathComponent>()) path->ForceFullRebind();
    }
protected:
    void OnZelDestroy() override {
        Context::RemoveContextBinds(mBinds, *this);
        ZelBehaviour::OnZelDestroy();
    }
private:
    BoundNodes mBinds;
};

DESCRIBE(MissingPathListener)
DESCRIBE(ContextComponent)
DESCRIBE(ContextPathComponent)

const std::string& ContextComponent::FullContextPath() {
    if (std::exchange(mFullContextDirty, false)) {
        // `clear` keeps the memory for the next path. This saves time, as rows of lists often get new paths.
        mFullContext.clear();
        GenerateFullContextPath(mFullContext);
    }
    return mFullContext;
}

void ContextComponent::ForceFullRebind() {
    mFullContextDirty = true;
    RefreshContext();
}

void ContextComponent::OnPlaceInTreeChanged() {
    if (!mFullContextDirty && mParentContext.Get() != FindParentContext()) ForceFullRebind();
}

void ContextComponent::OnZelDestroy() {
    SetParentContext(nullptr);
    ZelBehaviour::OnZelDestroy();
}

ContextPathComponent* ContextComponent::FindParentContext() const {
    for (const SceneObject* object = &Object(); object; object = object->Parent())
        if (auto* found = object->Get<ContextPathComponent>(); found && found != this) return found;
    return nullptr;
}

void ContextComponent::GenerateFullContextPath(std::string& path) {
    ContextPathComponent* parent = FindParentContext();
    SetParentContext(parent);
    if (parent) path = parent->FullContextPath();
}

void ContextComponent::SetParentContext(ContextPathComponent* parent) {
    ContextPathComponent* old = mParentContext.Get();
    if (old == parent) return;
    if (old) old->OnContextChanged.Remove<&ContextComponent::ForceFullRebind>(this);
    if (parent) parent->OnContextChanged.Add<&ContextComponent::ForceFullRebind>(this);
    mParentContext = parent;
}

void ContextPathComponent::SetPath(std::string_view path) {
    // This part of the interface now belongs to another item. If the player is pressing a button in it, that press was
    // meant for the old item and is ignored.
    if (path != m_Path && !m_Path.empty() && Object().IsActiveInHierarchy()) HitArea::NoteItemChange(Object());
    m_Path = path;
    ForceFullRebind();
}

void ContextPathComponent::GenerateFullContextPath(std::string& path) {
    if (m_Path.starts_with('/')) {
        SetParentContext(nullptr);
        path = m_Path;
        return;
    }
    ContextComponent::GenerateFullContextPath(path);
    if (m_Path.empty()) return;
    const size_t parentLength = path.size();
    if (parentLength > 0) path += '.';
    path += m_Path;
    if (parentLength == 0 || Context::Root().Exists(path)) return;
    auto* awaited = Object().Get<MissingPathListener>();
    (awaited ? *awaited : Object().Add<MissingPathListener>()).Follow(path);
    if (Context::Root().Exists(m_Path)) path = m_Path;
    else path.resize(parentLength);
}

}  // namespace qd
