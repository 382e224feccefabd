#pragma once
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/Disposable.h"

namespace qd {

// Base of plain objects that show values of the tree. Call `RecreateBinds` once the bind string is known. This first
// call doesn't lead to `UpdateBind`.
class BindableObject : public Disposable, public IBindable {
public:
    void Dispose() override;
    void RecreateBinds() final;
    void DisposeBinds() { Context::RemoveContextBinds(mBinds, *this); }
    virtual Context& ContextBindRoot() const { return Context::Root(); }
    virtual std::string ContextBindPath() const { return {}; }
    virtual std::string GetBindString() const = 0;
private:
    ContextBinds mBinds;
};

}  // namespace qd
