#pragma once
#include "Game/Comms/Framework/FrameworkGatewayConnection.h"
#include "Lib/Core/Singleton.h"
#include <deque>

namespace qd {

// Sends requests that must not be lost when a session ends. They wait until the player's base has loaded, and go out
// one after the other. A request without an answer is sent again in the next session. Main thread.
//
//     QueueCall<&FrameworkGatewayConnection::SetSettings>(json);
class CachedFrameworkCallManager : public Singleton<CachedFrameworkCallManager> {
public:
    template <auto REQUEST, class... T> void QueueCall(const T&... arguments) {
        QueueCallWithResponse<REQUEST>(nullptr, arguments...);
    }
    template <auto REQUEST, class... T> void QueueCallWithResponse(FrameworkCallback callback, const T&... arguments) {
        Queue({callback, MethodName<REQUEST>(),
            [... kept = std::string(arguments)](FrameworkGatewayConnection& connection, FrameworkCallback done) {
                (connection.*REQUEST)(kept..., std::move(done));
            }});
    }
    void OnGameReady(FrameworkGatewayConnection& connection);
    void OnGameDisconnected();

private:
    struct PendingCall {
        FrameworkCallback Callback;
        std::string_view FuncName;
        std::function<void(FrameworkGatewayConnection& connection, FrameworkCallback done)> Send;
    };
    void Queue(PendingCall call);
    void SendNext();
    void OnFrameworkResponse(const FrameworkResponse& response, int attempt);

    std::deque<PendingCall> mPendingCalls;  // the first one has been sent and waits for its answer
    Ref<FrameworkGatewayConnection> mFrameworkConnection;
    bool mIsProcessing = false;
    int mAttempts = 0;  // counts the sent calls, so that an answer to an earlier one is recognised and ignored
};

}  // namespace qd
