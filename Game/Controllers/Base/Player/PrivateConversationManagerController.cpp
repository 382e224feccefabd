#include "Game/Controllers/Base/Player/PrivateConversationManagerController.h"
#include "Game/Doors/RootView.h"

namespace qd {

const PropertyTable<PrivateConversationManagerController> PrivateConversationManagerController::PROPERTIES{
    {decltype(PROPERTIES)::On<&PrivateConversationManagerController::ResponseOnSuspend>("remainingSuspend")},
    {decltype(PROPERTIES)::On<&PrivateConversationManagerController::ResponseOnLimit>("conversationsLimit")},
};

void PrivateConversationManagerController::OnPropertySet(std::string_view name, const Value& value) {
    PROPERTIES.Dispatch(*this, name, value);
}

void PrivateConversationManagerController::ResponseOnSuspend(int64_t seconds) {
    const auto timer = New<ProgressProcess>();
    timer->Init(nullptr, static_cast<double>(seconds), seconds > 0 ? 0 : 1, Context::Root().Get(CONTEXT_SUSPEND_TIME));
    mSuspended.Run(timer);
    if (seconds > 0) doors::RootView::OnMessagesSuspended.Raise();
}

void PrivateConversationManagerController::ResponseOnLimit(int conversations) const {
    Context::Root().SetItem("objects.PrivateConversation.conversationsLimit", conversations);
}

}  // namespace qd
