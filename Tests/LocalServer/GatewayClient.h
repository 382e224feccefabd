#pragma once
#include "LocalServer/LocalServer.h"
#include "LocalServer/World/Start.h"
#include "QDProto/Codec.h"
#include "QDProto/GameService.h"
#include <condition_variable>
#include <gtest/gtest.h>

namespace qd {

using server::Start;

// Connects to the local server and records everything that it sends. All functions wait for at most a minute.
class GatewayClient {
public:
    explicit GatewayClient(const server::LocalServer& server, int otherPort = 0) : mHeard(std::make_shared<Heard>()) {
        SetRootCertificates(server.Certificate());
        mStream = Stream::Connect(
            {.Host = "localhost", .Address = "127.0.0.1", .Port = otherPort ? otherPort : server.GatewayPort()},
            std::make_unique<Handler>(mHeard));
    }
    ~GatewayClient() { mStream->Cut(); }
    GatewayClient(const GatewayClient&) = delete;

    void SendBytes(std::string_view bytes) { mStream->Send(bytes); }
    void Leave() { mStream->Close(); }
    void StopReading() { mStream->SetReading(false); }
    void StartReading() { mStream->SetReading(true); }
    template <class Message> void Send(proto::ActionHandler handler, int id, const Message& message) {
        std::string payload;
        EXPECT_TRUE(Encode(message, payload));
        proto::Action action;
        action.handler = handler;
        action.actionId = id;
        if (!payload.empty()) action.payload = payload;
        std::string frame;
        EXPECT_TRUE(EncodeDelimited(action, frame));
        SendBytes(frame);
    }
    void SendLine(std::string_view line) {
        proto::OBBaseMessage message;
        message.msg = line;
        Send(proto::ActionHandler::ORBIVANE, static_cast<int>(proto::OBActions::OB_BASE_MESSAGE), message);
    }
    void SendSocialLine(std::string_view line) {
        proto::OBPelorixMessage message;
        message.msg = line;
        Send(proto::ActionHandler::ORBIVANE, static_cast<int>(proto::OBActions::OB_PELORIX_MESSAGE), message);
    }
    void SendToMap(int map, std::string_view line) {
        proto::OBSectorMessage message;
        message.mapId = map;
        message.msg = line;
        Send(proto::ActionHandler::ORBIVANE, static_cast<int>(proto::OBActions::OB_SECTOR_MESSAGE), message);
    }
    void Request(std::string_view endpoint, std::string_view data = {}) {
        proto::OBFrameworkApiMessage message;
        message.correlationId = "7";
        message.endpointId = endpoint;
        message.data = data;
        Send(proto::ActionHandler::ORBIVANE, static_cast<int>(proto::OBActions::OB_FRAMEWORK_API_MESSAGE), message);
    }
    // Signs in and returns the server's code, such as "LOGIN_SUCCESS_GUEST|token".
    std::string SignIn(std::string_view kind, std::string_view credential) {
        proto::UserInfo user;
        user.authType = kind;
        user.authData = credential;
        Send(proto::ActionHandler::GATEWAY, static_cast<int>(proto::Actions::AUTHENTICATE), user);
        const std::string line = WaitFor("code ");
        const size_t start = line.find("code ") + 5;
        return line.substr(start, line.find('\n', start) - start);
    }

    // Waits for a text. Returns everything that the server has sent since the last call, or an empty text if it doesn't
    // come.
    std::string WaitFor(std::string_view part) {
        std::unique_lock lock(mHeard->Lock);
        const bool came = mHeard->Changed.wait_for(
            lock, std::chrono::minutes(1), [&] { return mHeard->Text.find(part) != std::string::npos; });
        return came ? std::exchange(mHeard->Text, {}) : std::string();
    }
private:
    struct Heard {
        std::mutex Lock;
        std::condition_variable Changed;
        std::string Text;
    };
    struct Handler : StreamHandler {
        explicit Handler(std::shared_ptr<Heard> heard) : To(std::move(heard)) {}
        void OnBytes(Stream&, std::string_view bytes) override {
            Frames.Add(bytes);
            while (DecodeDelimited(Frames, Packing::PLAIN, Received) == FrameResult::MESSAGE) Tell(TextOf(Received));
        }
        void OnEnd(Stream&, const StreamOutcome&) override { Tell("end"); }
        void Tell(std::string_view text) {
            std::lock_guard lock(To->Lock);
            (To->Text += text) += '\n';
            To->Changed.notify_all();
        }
        static std::string TextOf(const proto::Action& action) {
            proto::AuthenticationResponse login;
            proto::OBBaseResponse base;
            proto::OBFrameworkApiResponse reply;
            const int id = action.actionId;
            if (action.handler == proto::ActionHandler::GATEWAY) {
                const bool isLogin = id == static_cast<int>(proto::Actions::AUTHENTICATE_RESPONSE);
                if (!isLogin || !Decode(*action.payload, login)) return "gateway " + ToText(id);
                return "player " + *login.playerid + (login.isNew ? " new" : "") + "\ncode " + *login.code;
            }
            if (id == static_cast<int>(proto::OBActions::OB_BASE_RESPONSE)
                && DecodeMessage(*action.payload, Packing::FLAGGED, GATEWAY_LIMITS, base))
                return *base.msg;
            if (id == static_cast<int>(proto::OBActions::OB_FRAMEWORK_API_RESPONSE)
                && DecodeMessage(*action.payload, Packing::FLAGGED, GATEWAY_LIMITS, reply))
                return std::string(reply.success ? "yes " : "no ") + *reply.data;
            proto::OBSectorResponse map;
            if (id == static_cast<int>(proto::OBActions::OB_SECTOR_RESPONSE)
                && DecodeMessage(*action.payload, Packing::FLAGGED, GATEWAY_LIMITS, map))
                return "map " + ToText(*map.mapId) + "\n" + *map.msg;
            proto::OBPelorixResponse social;
            if (id == static_cast<int>(proto::OBActions::OB_PELORIX_RESPONSE)
                && DecodeMessage(*action.payload, Packing::FLAGGED, GATEWAY_LIMITS, social))
                return *social.msg;
            proto::OBPlayerBroadcastMessage message;
            if (id == static_cast<int>(proto::OBActions::OB_PLAYER_BROADCAST_MESSAGE)
                && DecodeMessage(*action.payload, Packing::FLAGGED, GATEWAY_LIMITS, message))
                return "message " + *message.text;
            return "service " + ToText(id);
        }
        std::shared_ptr<Heard> To;
        FrameReader Frames{GATEWAY_LIMITS};
        proto::Action Received;
    };
    std::shared_ptr<Heard> mHeard;
    Ref<Stream> mStream;
};

}  // namespace qd
