#pragma once
#include "Platform/Net/Network.h"
#include "Platform/Net/Stream.h"
#include <deque>

namespace qd::server {

class LocalServer;

// Delays messages as a slow connection does, and keeps their order.
class LatencyQueue {
public:
    void Add(double seconds, std::function<void()> deliver);
    void DeliverAll();  // delivers all waiting messages at once
private:
    void WaitForNext();
    void DeliverFirst();
    std::deque<std::pair<double, std::function<void()>>> mQueue;
    Deadline mNext;
};

// Base of all connections to the local server. It closes those that take too much memory. Network's thread.
class ClientConnection : public StreamHandler {
public:
    explicit ClientConnection(LocalServer& server) : mServer(server) {}
    ~ClientConnection();
    void OnOpen(Stream& stream) override;
    void OnBytes(Stream& stream, std::string_view bytes) override;
    void OnSent(Stream&, size_t bytes) override { mUnsent -= std::min(bytes, mUnsent); }
    // Handles what the client had sent before the connection ended.
    void OnEnd(Stream&, const StreamEnd&) override { mFromClient.DeliverAll(); }
    // Whether the client has signed in or shown its pass. When there are too many connections, those of unknown clients
    // are closed first.
    virtual bool IsKnown() const { return false; }
    void Cut();
    // Called when the world has been copied for saving. The answers held back until now are sent once that copy is in
    // its file.
    void NoteCopied() { mCopied += std::exchange(mHeld, {}); }
    void SendHeld(bool areMoreHeld);
protected:
    virtual void Receive(std::string_view bytes) = 0;
    void Send(std::string_view bytes);
    void SendDelayed(std::function<void()> send);  // runs `send` after half the round trip
    void Close();
    void SendOnceSaved(std::string_view bytes);
    bool IsAnyHeld() const { return !mCopied.empty() || !mHeld.empty(); }
    bool IsCut() const { return mIsCut; }  // whatever the client has sent after that is ignored
    // The most bytes that may wait for a client that doesn't read; above that, the connection is closed.
    virtual size_t MostUnsent() const { return 1 << 20; }
    LocalServer& mServer;
    Stream* mStream = nullptr;  // the stream owns this object
private:
    LatencyQueue mFromClient, mToClient;
    size_t mUnsent = 0;
    bool mIsCut = false;
    std::string mCopied, mHeld;  // answers that wait for the present save, and answers that wait for the next one
};

}  // namespace qd::server
