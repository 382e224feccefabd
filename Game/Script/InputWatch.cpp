#include "Game/Script/InputWatch.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/Script/ScriptIds.h"
#include "Lib/Engine/Script/ScriptTriggers.h"
#include "Platform/Widgets/Button.h"
#include "Platform/Widgets/HitArea.h"
#include "Platform/Widgets/InputField.h"

namespace qd {

InputWatch::InputWatch(const ScriptInstance& owner, std::string_view ids, Ref<CallWith<int>> onInput)
    : mOwner(&owner), mOnInput(std::move(onInput)) {
    for (const std::string_view id : Split(ids, ',')) {
        const Ref<Target> target = New<Target>(*this, id, static_cast<int>(mTargets.size()));
        for (Event<SceneObject*>* clicks :
            {&Button::OnAnyClicked, &EventTrigger::OnAnyClicked, &InputField::OnAnyClicked})
            clicks->Add<&Target::OnClicked>(target.Get());
        mTargets.push_back(target);
    }
    FindTargets();
}

void InputWatch::Dispose() {
    Disposable::Dispose();
    SafeDispose(mTargets);
    mOnInput = nullptr;
}

bool InputWatch::FindTargets() {
    bool isAnyThere = false;
    for (const Ref<Target>& target : mTargets) isAnyThere |= target->Find();
    return isAnyThere;
}

static bool TellsOfClicks(const SceneObject& object) {
    using enum Inactive;
    return object.GetInSubtree<Button>(INCLUDE) || object.GetInSubtree<MultiStateButton>(INCLUDE)
        || object.GetInSubtree<InputField>(INCLUDE);
}

bool InputWatch::Target::Find() {
    SceneObject* object = ScriptIDRegistry::Inst().GetObject(mId);
    if (const DialogController* dialog = object ? nullptr : mWatch->mOwner->Dialogs().GetDialog(mId))
        object = &dialog->Object();
    if (!object || object == mObject.Get()) return object != nullptr;
    mObject = object;
    auto* trigger = object->Get<IScriptContinueTrigger>();
    mHasTrigger = trigger != nullptr;
    if (trigger) trigger->OnScriptContinueEvent.Add<&Target::OnTriggered>(this);
    else if (!TellsOfClicks(*object)) {
        object->GetOrAdd<EventTrigger>();
        object->GetOrAdd<HitArea>();
    }
    return true;
}

void InputWatch::Target::OnClicked(SceneObject* clicked) {
    Find();
    if (!mHasTrigger && mObject && clicked && clicked->IsInSubtreeOf(*mObject)) mWatch->OnInput(mIndex);
}

void InputWatch::OnInput(int index) {
    if (mOwner->IsPaused()) return;
    const Ref<CallWith<int>> onInput = mOnInput;
    Dispose();
    if (onInput) onInput->Process(index);
}

}  // namespace qd
