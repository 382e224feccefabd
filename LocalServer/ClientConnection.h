#pragma once
#include "Platform/Net/Network.h"
#include "Platform/Net/Stream.h"
#include <deque>

namespace qd::server {

class LocalServer;

// Delays messages as a slow connection does. Their order stays the same.
class LatencyQueue {
public:
    void Add(double seconds, std::function<void()> deliver);
    void DeliverAll();
private:
    void WaitForNext();
    void DeliverFirst();
    std::deque<std::pair<double, std::function<void()>>> mQueue;
    NetworkTimer mNext;
};

// Base class of all connections to the local server. Used only on the network's thread.
class ClientConnection : public StreamHandler {
public:
    explicit ClientConnection(LocalServer& server) : mServer(server) {}
    ~ClientConnection();
    void OnOpen(Stream& stream) override;
    void OnBytes(Stream& stream, std::string_view bytes) override;
    void OnSent(Stream&, size_t bytes) override { mUnsent -= std::min(bytes, mUnsent); }
    // Handles what the client sent before the connection ended.
    void OnEnd(Stream&, const StreamOutcome&) override { mFromClient.DeliverAll(); }
    // Whether the client has proved who its player is. If there are too many connections, those of unknown clients are
    // closed first.
    virtual bool IsKnown() const { return false; }
    void Cut();
    // Some answers wait until the world is saved, so that the server can't forget what it has answered. Call this when
    // the world has been copied for a save. The answers that wait now are sent after that save.
    void NoteCopied() { mAnswersInSave += std::exchange(mAnswersForNextSave, {}); }
    void SendHeld(bool areMoreHeld);
protected:
    virtual void Receive(std::string_view bytes) = 0;
    void Send(std::string_view bytes);
    void SendDelayed(std::function<void()> send);  // runs `send` after half the round trip
    void Close();
    void SendOnceSaved(std::string_view bytes);
    bool IsAnyHeld() const { return !mAnswersInSave.empty() || !mAnswersForNextSave.empty(); }
    bool IsCut() const { return mIsCut; }  // what the client sends afterwards is ignored
    // The connection is closed if more bytes than this wait for a client that doesn't read.
    virtual size_t MostUnsent() const { return 1 << 20; }
    LocalServer& mServer;
    Stream* mStream = nullptr;  // the stream owns this object
private:
    LatencyQueue mFromClient, mToClient;
    size_t mUnsent = 0;
    bool mIsCut = false;
    // The answers that wait until the present save is done, and those that wait for the next one.
    std::string mAnswersInSave, mAnswersForNextSave;
};

}  // namespace qd::server
