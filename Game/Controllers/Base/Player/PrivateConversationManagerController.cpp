#include "Game/Controllers/Base/Player/PrivateConversationManagerController.h"
#include "Game/Doors/RootView.h"
#include "Lib/Engine/Event/Process.h"
#include "Lib/Engine/Event/Scheduler.h"

namespace qd {

const PropertyTable<PrivateConversationManagerController> PrivateConversationManagerController::PROPERTIES{
    {decltype(PROPERTIES)::On<&PrivateConversationManagerController::ResponseOnSuspend>("remainingSuspend")},
    {decltype(PROPERTIES)::On<&PrivateConversationManagerController::ResponseOnLimit>("conversationsLimit")},
};

void PrivateConversationManagerController::Dispose() {
    EndTimer();
    BaseObjectController::Dispose();
}

void PrivateConversationManagerController::EndTimer() { Scheduler::Inst().SafeUnregisterAndDispose(mSuspendTimer); }

void PrivateConversationManagerController::OnPropertySet(std::string_view name, const Value& value) {
    PROPERTIES.Dispatch(*this, name, value);
}

void PrivateConversationManagerController::ResponseOnSuspend(int64_t seconds) {
    EndTimer();
    const Ref<Context> place = Context::Root().Get(CONTEXT_SUSPEND_TIME);
    mSuspendTimer = New<ProgressProcess>();
    mSuspendTimer->Init(nullptr, static_cast<double>(seconds), seconds > 0 ? 0 : 1, place);
    Scheduler::Inst().Register(mSuspendTimer);
    if (seconds > 0) doors::RootView::OnMessagesSuspended.Raise();
}

void PrivateConversationManagerController::ResponseOnLimit(int conversations) const {
    Context::Root().SetItem("objects.PrivateConversation.conversationsLimit", conversations);
}

}  // namespace qd
