/*
 * Turns one connection attempt into a single callback: with the stream if it opened, or with null
 * if it ended first. `Begin` gives the caller's handler to a `Relay`, which finishes the connector
 * at the first open or end event and then passes events on. After a failed attempt the handler
 * therefore gets no `OnEnd`.
 */
#include "Lib/Core/Connector.h"

namespace qd {

// Tells the connector whether the stream could be opened, and passes its events on to `Next`.
struct Connector::Relay : StreamHandler {
    Relay(Connector& connector, std::unique_ptr<StreamHandler> next) : Waiting(&connector), Next(std::move(next)) {}

    void OnOpen(Stream& stream) override {
        // An empty `Waiting` also tells `OnEnd` that the stream was open. `onComplete` runs before
        // the handler's `OnOpen`.
        std::exchange(Waiting, nullptr)->Finish(&stream);
        Next->OnOpen(stream);
    }

    void OnBytes(Stream& stream, std::string_view bytes) override { Next->OnBytes(stream, bytes); }

    void OnSent(Stream& stream, size_t bytes) override { Next->OnSent(stream, bytes); }

    void OnEnd(Stream& stream, const StreamOutcome& end) override {
        if (Waiting) std::exchange(Waiting, nullptr)->Finish(nullptr);
        else Next->OnEnd(stream, end);
    }

    Ref<Connector> Waiting;
    const std::unique_ptr<StreamHandler> Next;
};

Connector::Connector(Stream::Target target, std::unique_ptr<StreamHandler> handler, Callback onComplete)
    : mTarget(std::move(target)), mHandler(std::move(handler)), mOnComplete(std::move(onComplete)) {}

void Connector::Begin() { Stream::Connect(mTarget, std::make_unique<Relay>(*this, std::move(mHandler))); }

void Connector::Finish(Stream* socket) {
    mSocket = socket;
    // The callback is moved out, so whatever it has captured is released after this call, even a
    // reference to this connector.
    std::exchange(mOnComplete, nullptr)(*this);
}

}  // namespace qd
