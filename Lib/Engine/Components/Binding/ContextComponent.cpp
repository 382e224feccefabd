#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(ContextComponent)
DESCRIBE(ContextPathComponent)
DESCRIBE(ContextPathLinkComponent)

const std::string& ContextComponent::FullContextPath() {
    if (std::exchange(mFullContextDirty, false)) mFullContext = GenerateFullContextPath();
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
std::string ContextComponent::GenerateFullContextPath() {
    ContextPathComponent* parent = FindParentContext();
    SetParentContext(parent);
    return parent ? parent->FullContextPath() : "";
}
void ContextComponent::SetParentContext(ContextPathComponent* parent) {
    ContextPathComponent* old = mParentContext.Get();
    if (old == parent) return;
    if (old) old->OnContextChanged.Remove<&ContextComponent::ForceFullRebind>(this);
    if (parent) parent->OnContextChanged.Add<&ContextComponent::ForceFullRebind>(this);
    mParentContext = parent;
}

void ContextPathComponent::SetPath(std::string_view path) {
    m_Path = path;
    ForceFullRebind();
}
std::string ContextPathComponent::GenerateFullContextPath() {
    if (m_Path.starts_with('/')) {
        SetParentContext(nullptr);
        return m_Path;
    }
    const std::string parent = ContextComponent::GenerateFullContextPath();
    if (m_Path.empty()) return parent;
    if (parent.empty()) return m_Path;
    const std::string joined = parent + "." + m_Path;
    return Context::Root().Exists(joined) ? joined : Context::Root().Exists(m_Path) ? m_Path : parent;
}

std::string ContextPathLinkComponent::GenerateFullContextPath() {
    if (!link || link.Get() == this || m_Path.starts_with('/')) return ContextPathComponent::GenerateFullContextPath();
    SetParentContext(link.Get());
    const std::string& linked = link->FullContextPath();
    return m_Path.empty() ? linked : linked.empty() ? m_Path : linked + "." + m_Path;
}

}  // namespace qd
