#pragma once
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Platform/Base/Value.h"
#include "Platform/Templates/TemplateEvent.h"

namespace qd {

// Base of all components that show values of the data tree. A class lists the values on which it depends,
// "[health.cur][health.max]", and shows them in `UpdateValue`, which gets the container at the component's path. While
// there is no such container, `UpdateValue` isn't called. Exceptions of `UpdateValue` are logged.
class ContextBindComponent : public ContextComponent, public IBindable {
    DESCRIBED(ContextBindComponent, ContextComponent)
public:
    FIELD(bool, DynamicBind) = true;  // follows changes of the values; false: reads them once
    FIELD(bool, UpdateWhileDisabled) = false;
    FIELD(bool, RefreshContextOnEnable) = false;  // binds anew each time the component is shown
    FIELD(bool, RemoveAfterBind) = false;         // the component reads its values once and is removed
    // Calls `UpdateValue` only once a frame, however often the values change.
    FIELD(bool, UpdateBeforeLayout) = false;
    DESCRIBED_END

    void UpdateBind() final;
    void RecreateBinds() final { ForceFullRebind(); }
    Context* BoundContext() const { return mOriginalBoundContext.Get(); }
    bool IsBound() const { return mOriginalBoundContext != nullptr; }
    void DisposeBinds() { Context::RemoveContextBinds(mBinds, *this); }
    void SetDynamicBind(bool isDynamic);
protected:
    virtual std::string_view GetBindString() = 0;  // the same each time, unless `ForceFullRebind` follows
    virtual void UpdateValue(Context& context) = 0;
    // Called while the component's own container is missing. Values with a path from the root can still be followed.
    virtual void UpdateWithoutContainer() {}
    void FollowWithoutContainer();
    void RefreshContext() override;
    void OnFirstFrame() override { RefreshContext(); }
    void OnEnabled() override;
    void OnZelDestroy() override;
private:
    friend class WaitingUpdates;
    static constexpr Logger log = Log::GetLoggerForClass<ContextBindComponent>();
    bool IsShown() const { return UpdateWhileDisabled || Object().IsActiveInHierarchy(); }
    void Push(Context& context);
    Ref<Context> mOriginalBoundContext;
    ContextBinds mBinds;
    // A copy, since listeners that run while it is bound may change the class's own text.
    std::string mLastBindString;
    bool mHadFirstFrame = false;
    bool mNeedsRefreshOnEnable = false;
    bool mNeedsContextRefreshOnEnable = false;
    bool mIsWaiting = false;  // whether it waits for `UpdateBeforeLayout`
};

// Raises events when a value changes, for code and for listeners that content names.
class ContextBindDispatchComponent : public ContextBindComponent {
    DESCRIBED(ContextBindDispatchComponent, ContextBindComponent)
    FIELD(std::string, BindString);
    FIELD(TemplateEvent, m_ContextBindChanged);
    DESCRIBED_END
public:
    void SetBindString(std::string_view text);
    Event<Context&> OnBindUpdate;
    Event<> OnBindUpdateNoContext;
protected:
    std::string_view GetBindString() override { return BindString; }
    void UpdateValue(Context& context) override;
};

}  // namespace qd
