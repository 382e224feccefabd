#include "Game/Test/Scenes/FXTestComponent.h"
#include "Game/Test/Scenes/FXTestManager.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

DESCRIBE(FXTestComponent)

FXTestManager* FXTestComponent::GetManager() { return FXTestManager::Instance; }

void FXTestComponent::Startup() {
    if (mState != State::STOPPED || !GetManager()) return;
    mState = State::LOADING;
    mWaited = 0;
    BeginLoading();
}

void FXTestComponent::Shutdown() {
    if (std::exchange(mState, State::STOPPED) != State::STOPPED) Cleanup();
}

void FXTestComponent::Reload() {
    Shutdown();
    Startup();
}

void FXTestComponent::OnZelDestroy() {
    Shutdown();
    ZelBehaviour::OnZelDestroy();
}

void FXTestComponent::Update(float dt) {
    constexpr float MAX_WAIT = 10;  // seconds
    if (mState == State::LOADING) {
        const Loaded answer = HasLoaded();
        if (answer == Loaded::YES) mState = State::READY;
        else if (answer == Loaded::NEVER || (mWaited += dt) > MAX_WAIT) {
            Log::GetLoggerForClass<FXTestComponent>().Error(
                "\"", Object().Name(), "\" can't be shown: nothing of that name has loaded");
            Shutdown();
        }
    }
    if (mState == State::READY) Run(dt);
}

std::string FXTestComponent::Define(std::string_view before, const std::string& look, std::string_view key) {
    std::string name = std::string(before) + look;
    std::ranges::replace(name, '/', '_');
    const Ref<Context> definition = Context::Root().Get("objects." + name);
    definition->SetItem("type", name);
    definition->SetItem("tag", "Component");
    definition->SetItem("health", 100.f);
    definition->SetItem(key, look);
    return name;
}

Vector2 FXTestComponent::GetPosition() const { return Vector2(Object().Position()); }

float FXTestComponent::GetRotation() const {
    return glm::degrees(2 * std::atan2(Object().Rotation().z, Object().Rotation().w));
}

Vector2 FXTestComponent::GetForward() const {
    const float angle = glm::radians(GetRotation());
    return {std::cos(angle), std::sin(angle)};
}

}  // namespace qd
