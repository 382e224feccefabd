#pragma once
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/Disposable.h"

namespace qd {

// Base class of objects that show values from the data tree and aren't components. A derived class must call
// `RecreateBinds` once its `GetBindString` can be called.
class BindableObject : public Disposable, public IBindable {
public:
    void Dispose() override;
    void RecreateBinds() final;
    void DisposeBinds() { Context::RemoveContextBinds(mBinds, *this); }
    virtual Context& ContextBindRoot() const { return Context::Root(); }
    virtual std::string ContextBindPath() const { return {}; }
    virtual std::string GetBindString() const = 0;
private:
    BoundNodes mBinds;
};

}  // namespace qd
