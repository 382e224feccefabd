#include "Lib/Engine/Components/Binding/ContextKeysComponent.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(ContextKeysComponent)

int ContextKeysComponent::CountKeys() {
    const Ref<Context> own = BoundContext() ? Ref(BoundContext()) : Ref(Context::Root().Exists(FullContextPath()));
    const Ref<Context> container = own ? own->Exists(KeysAt()) : nullptr;
    int count = 0;
    if (container)
        for ([[maybe_unused]] std::string_view key : container->Keys()) ++count;
    return count;
}
void ContextKeysComponent::RefreshContext() {
    ContextBindComponent::RefreshContext();
    mKeyCount = CountKeys();
}
void ContextKeysComponent::OnFrame() {
    if (DynamicBind && CountKeys() != mKeyCount) ForceFullRebind();
}

}  // namespace qd
