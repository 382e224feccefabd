#pragma once
#include "Platform/Base/Clock.h"
#include "Platform/Net/Network.h"
#include "Platform/Net/Stream.h"
#include "QDProto/Codec.h"
#include <gtest/gtest.h>

namespace qd {

// A server on this machine for messages that begin with their length. The test says how it answers. It keeps what it
// has received as text.
template <class Received> class ScriptedServer {
public:
    // Called on the network's thread. Answers a message on the stream, and returns the text to keep, or an empty text
    // for none.
    using Answer = std::function<std::string(Stream& stream, const Received& message)>;

    explicit ScriptedServer(Answer answer, const TlsIdentity& identity = {}) : mAnswer(std::move(answer)) {
        std::string problem;
        mListener = StreamListener::Open(
            {.Identity = identity}, [this] { return std::make_unique<Handler>(*this); }, problem);
        EXPECT_TRUE(mListener) << problem;
    }
    ~ScriptedServer() { mListener->Close(); }
    Clock::Manual Time;  // stands still, so that connections don't time out on a slow machine
    std::vector<int> Ports() const { return {mListener->Port()}; }

    // Sends to the client that has connected last.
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

// Returns a message in the form in which it is sent: its length comes first.
template <wire::Message T> std::string Framed(const T& message) {
    std::string frame, problem;
    EXPECT_TRUE(EncodeDelimited(message, frame, &problem)) << problem;
    return frame;
}

}  // namespace qd
