#include "Platform/Scene/Component.h"
#include "Platform/Base/Console.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/World.h"

namespace qd {

DESCRIBE(Component)

void Component::ReportThrown(std::string_view hook) const {
    Console::Caught(TypeName(typeid(*this)) + "." + std::string(hook));
}

Component::~Component() {
    if (mKeepsObject) mObject->GetObjectHeader()->Release();
}

void Component::SetEnabled(bool enabled) {
    if (m_Enabled == enabled) return;
    m_Enabled = enabled;
    FollowActivity();
}

void Component::CreateIfActive() {
    if (mIsCreated || mIsTold || !mObject->mIsActiveInHierarchy) return;
    mIsCreated = true;
    Guard("OnCreated", [&] { OnCreated(); });
}

void Component::FollowActivity() {
    const bool isActive = mObject && mObject->mIsActiveInHierarchy && !mIsTold;
    if (!isActive) StopSteps();
    const bool isRunning = isActive && m_Enabled && mIsCreated;
    if (mIsRunning == isRunning) return;
    mIsRunning = isRunning;
    if (isRunning) {
        World::Current().Register(*this);
        Guard("OnEnabled", [&] { OnEnabled(); });
    } else {
        World::Current().Unregister(*this);
        Guard("OnDisabled", [&] { OnDisabled(); });
    }
}

bool Component::CallByName(std::string_view method, std::span<const Value> values) {
    const Member* member = GetObjectHeader()->IsDestroyed() ? nullptr : GetTypeInfo().Find(method);
    if (!member || !member->Call) return false;
    Guard(method, [&] {
        if (!member->Call(static_cast<ZelObject*>(this), values)) throw Error("the values don't fit the method");
    });
    return true;
}

void Component::RunSteps(std::function<Wait()> step) { World::Current().StartSteps(*this, std::move(step)); }

void Component::StopSteps() {
    if (mHasSteps) World::Current().StopSteps(*this);
}

// ---- Destruction ----

void Component::Destroy() { World::Current().mToDestroy.push_back(this); }

void Component::DestroyNow() {
    if (GetObjectHeader()->IsDestroyed()) return;
    CallOnZelDestroy();
    if (GetObjectHeader()->IsDestroyed()) return;  // one of the functions called above may have destroyed it
    auto& components = Object().mComponents;
    const auto place = std::ranges::find(components, Ref<Component>(this));
    Ref<Component> self = std::move(*place);
    components.erase(place);
    Unlink();
}

void Component::Unlink() {
    GetObjectHeader()->MarkDestroyed();
    mObject->GetObjectHeader()->Hold();
    mKeepsObject = true;
}

void Component::CallOnZelDestroy() {
    if (mIsTold && !mIsBeingTold) return;
    mIsTold = true;
    FollowActivity();
    OnEngineDestroy();
}

void Component::OnEngineDestroy() {
    if (mIsBeingTold) {
        ReportDestroyProblem(
            "CRITICAL.ZelBehaviour.OnEngineDestroy", "OnEngineDestroy called from a OnZelDestroy() call");
        return;
    }
    mIsBeingTold = true;
    SafeZelDestroy();
    mIsBeingTold = false;
}

void Component::SafeZelDestroy() {
    if (mIsZelDestroyed) return;
    const auto name = [&] { return TypeName(typeid(*this)); };
    try {
        OnZelDestroy();
        if (!mIsZelDestroyed)
            ReportDestroyProblem("ERROR.ZelBehaviour.SafeZelDestroy",
                "Component has not called base 'OnZelDestroy'. Component: " + name());
        else if (!IsDisposed())
            ReportDestroyProblem("ERROR.ZelBehaviour.SafeZelDestroy",
                "Component is reporting not disposed after calling 'OnZelDestroy'. Component: " + name());
    } catch (const std::exception& error) {
        ReportDestroyProblem("CRITICAL.ZelBehaviour.SafeZelDestroy",
            std::string("Exception thrown while disposing a ZelBehaviour: ") + error.what());
    }
}

void Component::ReportDestroyProblem(std::string_view key, std::string_view text) const {
    Console::Problem(std::string(key) + ": " + std::string(text));
}

}  // namespace qd
