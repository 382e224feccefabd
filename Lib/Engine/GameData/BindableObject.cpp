#include "Lib/Engine/GameData/BindableObject.h"

namespace qd {

void BindableObject::Dispose() {
    DisposeBinds();
    Disposable::Dispose();
}

void BindableObject::RecreateBinds() {
    DisposeBinds();
    if (!IsDisposed()) Context::SetContextBinds(mBinds, *this, &ContextBindRoot(), ContextBindPath(), GetBindString());
}

}  // namespace qd
