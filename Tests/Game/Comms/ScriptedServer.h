#pragma once
#include "Platform/Base/Clock.h"
#include "Platform/Net/Network.h"
#include "Platform/Net/Stream.h"
#include "QDProto/Codec.h"
#include <gtest/gtest.h>

namespace qd {

// A server on the loopback address that speaks in messages with their length in front. It answers as it's told and
// keeps what it got, as text.
template <class Received> class ScriptedServer {
public:
    // On the network's thread: answers on the stream, and says what to keep of the message; nothing for an empty text.
    using Answer = std::function<std::string(Stream& stream, const Received& message)>;

    explicit ScriptedServer(Answer answer, const TlsIdentity& identity = {}) : mAnswer(std::move(answer)) {
        std::string problem;
        mListener = StreamListener::Open(
            {.Identity = identity}, [this] { return std::make_unique<Handler>(*this); }, problem);
        EXPECT_TRUE(mListener) << problem;
    }
    ~ScriptedServer() { mListener->Close(); }
    Clock::Manual Time;  // stands still: no busy machine makes a connection time out
    std::vector<int> Ports() const { return {mListener->Port()}; }

    // To the newest client.
    void Send(std::string_view bytes) {
        Network::Run([&] {
            if (mStream) mStream->Send(bytes);
        });
    }
    void Close() {
        Network::Run([&] {
            if (mStream) mStream->Close();
        });
    }
    std::vector<std::string> Kept() {
        std::vector<std::string> kept;
        Network::Run([&] { kept = mKept; });
        return kept;
    }
private:
    struct Handler : StreamHandler {
        explicit Handler(ScriptedServer& server) : Server(server) {}
        void OnOpen(Stream& stream) override { Server.mStream = &stream; }
        void OnBytes(Stream& stream, std::string_view bytes) override {
            Frames.Add(bytes);
            for (Received message; DecodeDelimited(Frames, Packing::PLAIN, message) == FrameResult::MESSAGE;)
                if (std::string text = Server.mAnswer(stream, message); !text.empty()) Server.mKept.push_back(text);
        }
        ScriptedServer& Server;
        FrameReader Frames{GATEWAY_LIMITS};
    };
    const Answer mAnswer;
    Ref<StreamListener> mListener;
    Ref<Stream> mStream;
    std::vector<std::string> mKept;
};

// A message as the frame of a stream.
template <wire::Message T> std::string Framed(const T& message) {
    std::string frame, problem;
    EXPECT_TRUE(EncodeDelimited(message, frame, &problem)) << problem;
    return frame;
}

}  // namespace qd
