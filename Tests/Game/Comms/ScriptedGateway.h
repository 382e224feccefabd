/*
 * Runs a gateway inside the test and a client that signs in to it. Once connected, the client
 * authenticates, the gateway accepts or refuses as it was told, and either answer ends the wait in
 * Enter. After that, the gateway can wrap messages in actions and send them, while game messages
 * from the client are turned into lines of text and kept. RunUntil updates the provider before
 * each check, so tests wait through it for messages to arrive. The gateway has to outlive the
 * client, which holds a reference to it.
 */
#pragma once
#include "Game/Comms/GameServiceProvider.h"
#include "QDProto/GameService.h"
#include "Tests/Game/Comms/ScriptedServer.h"
#include "Tests/Support/HttpsServer.h"

namespace qd {

// The server's side of the connection to the game. What the client sends is kept as text, such as "c 12", "map 5: x",
// "alliance_manager: alli mngr join", "get_friends(1000) JSON" or "event funnel JSON".
class ScriptedGateway : public ScriptedServer<proto::Action> {
public:
    explicit ScriptedGateway(bool signsIn = true) : ScriptedGateway(TlsIdentity::Make("localhost"), signsIn) {}

    // The message is encoded and then packed before it goes into the envelope, whereas the
    // gateway's own replies in Answer are only encoded.
    template <class T> void Say(proto::OBActions id, const T& message) {
        std::string bytes, payload;
        EXPECT_TRUE(Encode(message, bytes));
        Pack(bytes, payload);
        Send(Framed(Envelope(proto::ActionHandler::ORBIVANE, static_cast<int>(id), payload)));
    }
    void SayBase(std::string_view text) {
        proto::OBBaseResponse message;
        message.msg = text;
        Say(proto::OBActions::OB_BASE_RESPONSE, message);
    }
    // Answers one of the requests that were kept, by its number.
    void AnswerFramework(size_t request, bool success, std::string_view data) {
        proto::OBFrameworkApiResponse message;
        // Answer adds the ids while the server runs, so they are read through Network::Run.
        // Requests count from 0, and at throws for a number that hasn't come in.
        Network::Run([&] { message.correlationId = mCorrelationIds.at(request); });
        message.success = success;
        // A view without data leaves the field unset, whereas an empty text sets it.
        if (data.data()) message.data = data;
        Say(proto::OBActions::OB_FRAMEWORK_API_RESPONSE, message);
    }

private:
    // Takes the identity as a parameter so that the server's certificate is the same one that is
    // set as a root certificate.
    ScriptedGateway(const TlsIdentity& identity, bool signsIn)
        : ScriptedServer(
              [this, signsIn](Stream& stream, const proto::Action& action) { return Answer(stream, action, signsIn); },
              identity) {
        SetRootCertificates(identity.Certificate);
    }
    static proto::Action Envelope(proto::ActionHandler handler, int id, std::string_view payload) {
        proto::Action action;
        action.handler = handler;
        action.actionId = id;
        if (!payload.empty()) action.payload = payload;
        return action;
    }
    template <class T> static T Read(const proto::Action& action) {
        T message;
        EXPECT_TRUE(Decode(*action.payload, message));
        return message;
    }

    // Returns the line to keep. For the gateway's own messages it is empty, and they don't show up
    // in what a test takes.
    std::string Answer(Stream& stream, const proto::Action& action, bool signsIn) {
        using proto::Actions, proto::OBActions;
        const auto reply = [&](Actions id, std::string_view payload) {
            stream.Send(Framed(Envelope(proto::ActionHandler::GATEWAY, static_cast<int>(id), payload)));
        };
        if (action.handler == proto::ActionHandler::GATEWAY) {
            if (action.actionId == static_cast<int>(Actions::PING)) reply(Actions::PONG, {});
            if (action.actionId != static_cast<int>(Actions::AUTHENTICATE)) return {};
            proto::AuthenticationResponse response;
            response.authenticated = signsIn;
            // Sent even with a refusal, so a test can check that the client ignores it then.
            response.playerid = "77";
            std::string payload;
            EXPECT_TRUE(Encode(response, payload));
            reply(Actions::AUTHENTICATE_RESPONSE, payload);
            return {};
        }
        switch (static_cast<OBActions>(*action.actionId)) {
            case OBActions::OB_BASE_MESSAGE: return *Read<proto::OBBaseMessage>(action).msg;
            case OBActions::OB_SECTOR_MESSAGE: {
                const auto message = Read<proto::OBSectorMessage>(action);
                return "map " + ToText(*message.mapId) + ": " + *message.msg;
            }
            case OBActions::OB_PELORIX_MESSAGE: {
                const auto message = Read<proto::OBPelorixMessage>(action);
                return *message.taskType + ": " + *message.msg;
            }
            case OBActions::OB_FRAMEWORK_API_MESSAGE: {
                const auto message = Read<proto::OBFrameworkApiMessage>(action);
                // The position in this list is the number that AnswerFramework takes.
                mCorrelationIds.push_back(message.correlationId);
                // Two parameters give, for example, "get_friends(1,2)". Data follows after a space
                // only if it was specified.
                std::string text = *message.endpointId + "(";
                for (const std::string& parameter : message.params)
                    text += (text.ends_with('(') ? "" : ",") + parameter;
                return text + ")" + (message.data.Specified() ? " " + *message.data : "");
            }
            case OBActions::OB_LOG_GENERIC_EVENT: {
                const auto message = Read<proto::OBLogGenericEventMessage>(action);
                return "event " + *message.tag + " " + *message.data;
            }
            default: return "action " + ToText(*action.actionId);
        }
    }
    std::vector<std::string> mCorrelationIds;
};

// The client's side: connected, and signed in if the server accepts that.
struct SignedIn : ZelObject {
    explicit SignedIn(ScriptedGateway& gateway) : Gateway(gateway) {
        // The handlers are added before Connect, so the first change can't be missed.
        Provider->OnConnectionChanged.Add<&SignedIn::OnConnected>(this);
        Provider->OnAuthenticated.Add<&SignedIn::OnAuthenticated>(this);
        Provider->Connect("localhost", "127.0.0.1", gateway.Ports());
    }
    ~SignedIn() override { Provider->Dispose(); }
    void OnConnected() {
        Provider->Authenticate(proto::DevicePlatform::android_device, proto::AuthPlatform::mock,
            proto::DistributionPlatform::test_platform, "mockid", "SECRET", "");
    }
    void OnAuthenticated() { IsAnswered = true; }

    bool RunUntil(const std::function<bool()>& isDone) {
        return RunFramesUntil([&] { return Provider->Update(), isDone(); });
    }
    // A refusal counts as an answer as well, so true doesn't mean that the client is signed in.
    bool Enter() {
        return RunUntil([&] { return IsAnswered; });
    }
    // Waits until the server has received everything. Returns what it has kept since the last call.
    std::vector<std::string> TakeSaid() {
        // The number makes each end mark unique, so an earlier one can't end the wait.
        const std::string end = "that's all " + std::to_string(++mTakes);
        Provider->SendBaseMessage(end);
        std::vector<std::string> kept;
        RunUntil([&] { return kept = Gateway.Kept(), !kept.empty() && kept.back() == end; });
        // Kept returns everything from the start. After two messages it holds 3 lines with the
        // mark, so mTaken becomes 3 and 2 lines are returned. After one more message it holds 5,
        // and the first 3 are dropped.
        kept.erase(kept.begin(), kept.begin() + static_cast<std::ptrdiff_t>(std::min(kept.size(), mTaken)));
        mTaken += kept.size();
        // The mark is removed only after counting, because mTaken has to include it.
        if (!kept.empty()) kept.pop_back();
        return kept;
    }
    std::string TakeSaidText() {
        std::string text;
        for (const std::string& line : TakeSaid()) text += line + "\n";
        return text;
    }

    ScriptedGateway& Gateway;
    Ref<GameServiceProvider> Provider = New<GameServiceProvider>();
    bool IsAnswered = false;
private:
    size_t mTaken = 0;
    int mTakes = 0;
};

}  // namespace qd
