#pragma once
#include "Platform/Net/Stream.h"

namespace qd {

// One attempt to connect to a server. `onComplete` is called exactly once, on the network's thread.
class Connector : public ZelObject {
public:
    using Callback = std::function<void(Connector& connector)>;

    // `handler` receives the stream's events once the stream is open.
    Connector(Stream::Target target, std::unique_ptr<StreamHandler> handler, Callback onComplete);
    void Begin();  // call it only once
    // The open stream, or null if the attempt has failed. Don't call this before `onComplete`.
    const Ref<Stream>& Socket() const { return mSocket; }
private:
    struct Relay;
    void Finish(Stream* socket);
    Stream::Target mTarget;
    std::unique_ptr<StreamHandler> mHandler;
    Callback mOnComplete;
    Ref<Stream> mSocket;
};

}  // namespace qd
