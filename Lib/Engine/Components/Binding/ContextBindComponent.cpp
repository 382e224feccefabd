#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/World.h"

namespace qd {

DESCRIBE(ContextBindComponent)
DESCRIBE(ContextBindDispatchComponent)

// Collects components with `UpdateBeforeLayout`, and calls their `UpdateValue` once a frame, before the interface is
// laid out.
class PendingUpdates : public ZelObject {
public:
    static PendingUpdates& Inst() {
        static const Ref<PendingUpdates> updates = New<PendingUpdates>();
        return *updates;
    }

    void Add(ContextBindComponent& component) {
        World::Current().During(FramePhase::ANIMATORS).Add<&PendingUpdates::Run>(this);
        mWaiting.push_back(&component);
    }

    void Run() {
        mRunning.swap(mWaiting);  // components that are added from now on are updated in the next frame
        for (const WeakRef<ContextBindComponent>& component : mRunning) {
            if (!component) continue;
            component->mIsWaiting = false;
            if (component->BoundContext()) component->Push(*component->BoundContext());
        }
        mRunning.clear();
    }
private:
    std::vector<WeakRef<ContextBindComponent>> mWaiting, mRunning;
};

void ContextBindComponent::Push(Context& context) {
    if (!IsShown()) {
        mNeedsRefreshOnEnable = true;
        return;
    }
    try {
        UpdateValue(context);
    } catch (const std::exception& error) {
        log.Error(Object().Path(), " can't show ", GetBindString(), " of ", FullContextPath(), ". ", error);
    }
}

void ContextBindComponent::FollowWithoutContainer() {
    mLastBindString = GetBindString();
    Context::SetContextBindsInternal(*this, &Context::Root(), "", mLastBindString, mBinds, 0);
}

void ContextBindComponent::UpdateBind() {
    if (!mOriginalBoundContext) return UpdateWithoutContainer();
    if (mIsWaiting) return;
    if (UpdateBeforeLayout && mHadFirstFrame) {
        mIsWaiting = true;
        PendingUpdates::Inst().Add(*this);
    } else {
        Push(*Ref(mOriginalBoundContext));
    }
}

void ContextBindComponent::RefreshContext() {
    if (IsDisposed()) return;
    const bool isLive = DynamicBind && !RemoveAfterBind;
    if (!isLive && !IsShown()) {
        mNeedsContextRefreshOnEnable = true;
        return;
    }
    DisposeBinds();
    const Ref<Context> context = Context::Root().Exists(FullContextPath());
    mOriginalBoundContext = isLive ? context : nullptr;
    if (context && isLive) {
        mLastBindString = GetBindString();
        Context::SetContextBinds(mBinds, *this, &Context::Root(), FullContextPath(), mLastBindString);
    } else if (isLive) {  // nothing is at this path of the data tree yet
        Context::SetContextBinds(mBinds, *this, &Context::Root(), FullContextPath(), "no values");
    }
    if (context) Push(*context);
    mHadFirstFrame = true;
    if (RemoveAfterBind) Destroy();
}

void ContextBindComponent::OnEnabled() {
    if (!mHadFirstFrame && !mNeedsContextRefreshOnEnable) return;  // `OnFirstFrame` will read the values
    const bool needsUpdate = std::exchange(mNeedsRefreshOnEnable, false);
    if (std::exchange(mNeedsContextRefreshOnEnable, false) || RefreshContextOnEnable) RefreshContext();
    else if (needsUpdate) UpdateBind();
}

void ContextBindComponent::SetDynamicBind(bool isDynamic) {
    DynamicBind = isDynamic;
    if (!isDynamic) DisposeBinds();
    ForceFullRebind();
}

void ContextBindComponent::OnZelDestroy() {
    ContextComponent::OnZelDestroy();
    DisposeBinds();
    mOriginalBoundContext = nullptr;
}

void ContextBindDispatchComponent::SetBindString(std::string_view text) {
    BindString = text;
    ForceFullRebind();
}

void ContextBindDispatchComponent::UpdateValue(Context& context) {
    OnBindUpdate.Raise(context);
    OnBindUpdateNoContext.Raise();
    m_ContextBindChanged.Raise();
}

}  // namespace qd
