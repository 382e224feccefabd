#include "Lib/Engine/GameData/BindableObject.h"

namespace qd {

void BindableObject::Dispose() {
    DisposeBinds();
    Disposable::Dispose();
}

void BindableObject::RecreateBinds() {
    const bool isFirst = mBinds.Count() == 0;
    DisposeBinds();
    if (IsDisposed()) return;
    Context::SetContextBinds(mBinds, *this, &ContextBindRoot(), ContextBindPath(), GetBindString());
    if (!isFirst) UpdateBind();
}

}  // namespace qd
