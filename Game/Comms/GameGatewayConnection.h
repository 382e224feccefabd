#pragma once
#include "Game/Comms/CommandText.h"
#include "Game/Comms/GameServiceProvider.h"
#include "QDProto/Lines.h"

namespace qd {

// A text channel of the gateway: short commands out, lines of tokens in. Lives as long as the session. Main thread.
class GameGatewayConnection : public Disposable {
public:
    explicit GameGatewayConnection(GameServiceProvider& gatewayComms);
    void Dispose() override;
    void Disconnect() { Dispose(); }

    bool Ready() const { return mGatewayProvider && mGatewayProvider->CanSend(); }
    virtual bool Connected() const { return mGatewayProvider && mGatewayProvider->IsConnected(); }

    void OnResponse(std::string_view packet, int mapId);
    // One line, never an empty one. "*" says that the gateway has answered the sign-in.
    virtual void Dispatch(std::string_view line, int mapId) = 0;

protected:
    static constexpr int NO_MAP = -1;
    enum class Strings { PLAIN, NAMED };                // whether the server may name texts and recall them later
    // Valid until the next line. A name that nobody has explained gives a token without `data()`.
    std::span<const std::string_view> GetAsTokens(std::string_view line, Strings strings);
    // The channel's own builder, emptied: one command after the other is written into it.
    std::string& NewString() { mCommand.clear(); return mCommand; }

    Ref<GameServiceProvider> mGatewayProvider;          // null once disposed
private:
    void OnAuthenticated() { Dispatch("*", NO_MAP); }

    std::string mCommand;
    StringTable mMessageIdToString;
    LineTokens mTokens;
    bool mHasReportedMissingKey = false;
};

}  // namespace qd
