#pragma once
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Platform/Base/Value.h"
#include "Platform/Templates/TemplateEvent.h"

namespace qd {

// Base class of components that show values from the data tree. A component lists the values that it needs, such as
// "[health.cur][health.max]". Whenever one of them changes, `UpdateValue` is called with the container that has these
// values.
class ContextBindComponent : public ContextComponent, public IBindable {
    DESCRIBED(ContextBindComponent, ContextComponent)
public:
    FIELD(bool, DynamicBind) = true;  // if false, the values are read once and later changes are ignored
    FIELD(bool, UpdateWhileDisabled) = false;
    FIELD(bool, RefreshContextOnEnable) = false;  // reads the values again each time the component is shown
    FIELD(bool, RemoveAfterBind) = false;         // removes the component once it has read its values
    // Shows changed values once a frame, before the interface is laid out. `UpdateValue` is then called only once if
    // several values change in one frame.
    FIELD(bool, UpdateBeforeLayout) = false;
    DESCRIBED_END

    void UpdateBind() final;
    void RecreateBinds() final { ForceFullRebind(); }
    Context* BoundContext() const { return mOriginalBoundContext.Get(); }
    bool IsBound() const { return mOriginalBoundContext != nullptr; }
    void DisposeBinds() { Context::RemoveContextBinds(mBinds, *this); }
    void SetDynamicBind(bool isDynamic);
protected:
    virtual std::string_view GetBindString() = 0;  // the list of values; call `ForceFullRebind` after it has changed
    virtual void UpdateValue(Context& context) = 0;
    // Called while there is no container at the component's path. Values whose path begins with "/" can still be used.
    virtual void UpdateWithoutContainer() {}
    void FollowWithoutContainer();
    void RefreshContext() override;
    void OnFirstFrame() override { RefreshContext(); }
    void OnEnabled() override;
    void OnZelDestroy() override;
private:
    friend class PendingUpdates;
    static constexpr Logger log = Log::GetLoggerForClass<ContextBindComponent>();
    bool IsShown() const { return UpdateWhileDisabled || Object().IsActiveInHierarchy(); }
    void Push(Context& context);
    Ref<Context> mOriginalBoundContext;
    BoundNodes mBinds;
    // a copy, since an event handler may change the original text
    std::string mLastBindString;
    bool mHadFirstFrame = false;
    bool mNeedsRefreshOnEnable = false;
    bool mNeedsContextRefreshOnEnable = false;
    bool mIsWaiting = false;
};

// Raises events when a value changes.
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
