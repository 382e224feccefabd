#pragma once
#include "Platform/Net/Network.h"
#include "Platform/Net/Stream.h"
#include <deque>

namespace qd::server {

class LocalServer;

// Delays messages, as a slow connection does, and keeps their order.
class LatencyQueue {
public:
    void Add(double seconds, std::function<void()> deliver);
    void DeliverAll();  // at once
private:
    void WaitForNext();
    void DeliverFirst();
    std::deque<std::pair<double, std::function<void()>>> mQueue;
    Deadline mNext;
};

// Base of all connections to the local server, which closes those that take too much memory. Network's thread.
class ClientConnection : public StreamHandler {
public:
    explicit ClientConnection(LocalServer& server) : mServer(server) {}
    ~ClientConnection();
    void OnOpen(Stream& stream) override;
    void OnBytes(Stream& stream, std::string_view bytes) override;
    void OnSent(Stream&, size_t bytes) override { mUnsent -= std::min(bytes, mUnsent); }
    // What the client sent before the connection ended is still handled.
    void OnEnd(Stream&, const StreamEnd&) override { mFromClient.DeliverAll(); }
    // Whether the client has signed in or shown its pass. When there are too many connections, others are closed first.
    virtual bool IsKnown() const { return false; }
    void Cut();
    // The world was copied, to be written: answers that were held back until now go once that copy is in its file.
    void NoteCopied() { mCopied += std::exchange(mHeld, {}); }
    void SendHeld(bool areMoreHeld);
protected:
    virtual void Receive(std::string_view bytes) = 0;
    void Send(std::string_view bytes);
    void SendDelayed(std::function<void()> send);  // runs `send` after half the round trip
    void Close();
    void SendOnceSaved(std::string_view bytes);
    bool IsAnyHeld() const { return !mCopied.empty() || !mHeld.empty(); }
    bool IsCut() const { return mIsCut; }                  // the rest of what it has sent is ignored
    virtual size_t MostUnsent() const { return 1 << 20; }  // bytes, to a client that doesn't read: with more it is cut
    LocalServer& mServer;
    Stream* mStream = nullptr;  // it owns this object
private:
    LatencyQueue mFromClient, mToClient;
    size_t mUnsent = 0;
    bool mIsCut = false;
    std::string mCopied, mHeld;  // answers that wait for the save under way, and for the next one
};

}  // namespace qd::server
