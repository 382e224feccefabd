#pragma once
#include "Game/Comms/CommandText.h"
#include "Game/Comms/GameServiceProvider.h"
#include "Lib/Core/Logging/RepeatedFaults.h"
#include "Lib/Engine/Comms/LineTable.h"
#include "Platform/Base/Slot.h"
#include "QDProto/Lines.h"

namespace qd {

// A text channel of the gateway: it sends short commands, and receives lines of tokens. It lasts as long as the
// session. Main thread.
class GameGatewayConnection : public Disposable {
public:
    explicit GameGatewayConnection(GameServiceProvider& gatewayComms);
    void Dispose() override;
    void Disconnect() { Dispose(); }

    bool Ready() const { return mGatewayProvider && mGatewayProvider->CanSend(); }
    virtual bool Connected() const { return mGatewayProvider && mGatewayProvider->IsConnected(); }

    void OnResponse(std::string_view packet, int mapId);
    // Handles one line, which is never empty. The line "*" says that the gateway has answered the sign-in.
    virtual void Dispatch(std::string_view line, int mapId) = 0;

protected:
    static constexpr int NO_MAP = -1;
    enum class Strings { PLAIN, NAMED };  // `NAMED`: the server may give a text a key and later send just the key
    // Splits a line into tokens, which are valid until the next line arrives. If the server sends the key of a text
    // that it has never sent, the token's `data()` is null.
    Tokens GetAsTokens(std::string_view line, Strings strings);
    // Reports an exception from the handler of a line, once for each kind of line. Only that line is lost. `channel` is
    // "base" or "meta".
    void ReportFault(std::string_view channel, Tokens line, const std::exception& error);
    // `Line` joins words to a command. `ObjectLine` makes an order to one of the server's objects. The returned text is
    // valid until the next command is built.
    template <class... T> std::string_view Line(const T&... words) {
        AppendJoined(NewString(), ' ', words...);
        return mCommand;
    }
    template <class... T> std::string_view ObjectLine(std::string_view objectId, const T&... command) {
        AppendJoined(NewString(), ' ', 'c', objectId, "");
        AppendJoined(mCommand, ',', command...);
        return mCommand;
    }

    Ref<GameServiceProvider> mGatewayProvider;
private:
    std::string& NewString() {
        mCommand.clear();
        return mCommand;
    }
    void OnAuthenticated() { Dispatch("*", NO_MAP); }

    std::string mCommand;
    StringTable mMessageIdToString;
    LineTokens mTokens;
    bool mHasReportedMissingKey = false;
    RepeatedFaults mFaults;
};

}  // namespace qd
