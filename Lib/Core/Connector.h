#pragma once
#include "Platform/Net/Stream.h"

namespace qd {

// One attempt to connect. Calls `onComplete` exactly once, on the network's thread.
class Connector : public ZelObject {
public:
    using Callback = std::function<void(Connector& connector)>;

    // `handler` gets the events of the stream once it is open.
    Connector(Stream::Target target, std::unique_ptr<StreamHandler> handler, Callback onComplete);
    void Begin();  // once
    // valid from `onComplete` on: open, or null when the attempt failed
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
