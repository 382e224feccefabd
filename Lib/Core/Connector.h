#pragma once
#include "Platform/Net/Stream.h"

namespace qd {

// One attempt to connect, which tells exactly once how it ended, on the network's thread. Whoever wants the result
// elsewhere hands it over.
class Connector : public ZelObject {
public:
    using Callback = std::function<void(Connector& connector)>;

    // The handler hears what happens to the stream once it is open.
    Connector(Stream::Target target, std::unique_ptr<StreamHandler> handler, Callback onComplete);
    void Begin();                                          // once
    const Ref<Stream>& Socket() const { return mSocket; }  // when it is complete: open, or null
private:
    struct Relay;
    void Finish(Stream* socket);
    Stream::Target mTarget;
    std::unique_ptr<StreamHandler> mHandler;
    Callback mOnComplete;
    Ref<Stream> mSocket;
};

}  // namespace qd
