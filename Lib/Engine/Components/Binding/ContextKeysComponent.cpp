#include "Lib/Engine/Components/Binding/ContextKeysComponent.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(ContextKeysComponent)

size_t ContextKeysComponent::HashKeys() {
    const Ref<Context> own = BoundContext() ? Ref(BoundContext()) : Ref(Context::Root().Exists(FullContextPath()));
    const Ref<Context> container = own ? own->Exists(KeysAt()) : nullptr;
    size_t seen = 0;
    if (container)
        for (std::string_view key : container->Keys()) seen = seen * 31 + std::hash<std::string_view>()(key);
    return seen;
}

void ContextKeysComponent::RefreshContext() {
    ContextBindComponent::RefreshContext();
    mKeysSeen = HashKeys();
}

void ContextKeysComponent::OnFrame() {
    if (DynamicBind && HashKeys() != mKeysSeen) ForceFullRebind();
}

}  // namespace qd
