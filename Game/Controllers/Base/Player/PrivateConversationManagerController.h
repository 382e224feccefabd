#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Countdown.h"

namespace qd {

// The server's rules for private messages: how many conversations a player may have, and how long the player is banned
// from writing.
class PrivateConversationManagerController : public BaseObjectController {
public:
    static constexpr std::string_view CONTEXT_SUSPEND_TIME = "instances.messaging.suspendTimer";

    bool DispatchEvent(Tokens) override { return true; }  // the client doesn't need these events
    void OnPropertySet(std::string_view name, const Value& value) override;
private:
    void ResponseOnSuspend(int64_t seconds);
    void ResponseOnLimit(int conversations) const;
    static const PropertyTable<PrivateConversationManagerController> PROPERTIES;
    Countdown mSuspended{*this};
};

}  // namespace qd
