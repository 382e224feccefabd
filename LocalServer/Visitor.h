#pragma once
#include "Platform/Net/Network.h"
#include "Platform/Net/Stream.h"
#include <deque>

namespace qd::server {

class LocalServer;

// Delays what is said, as if client and server were far apart. All of it arrives in its order.
class LongWay {
public:
    void Take(double seconds, std::function<void()> arrive);
    void Hurry();  // all of it arrives now
private:
    void Follow();
    void Arrive();  // delivers the first one
    std::deque<std::pair<double, std::function<void()>>> mUnderWay;
    Deadline mNext;
};

// One connection to the server, which knows all of them and cuts those that take too much. Network's thread.
class Visitor : public StreamHandler {
public:
    explicit Visitor(LocalServer& server) : mServer(server) {}
    ~Visitor();
    void OnOpen(Stream& stream) override;
    void OnBytes(Stream& stream, std::string_view bytes) override;
    void OnSent(Stream&, size_t bytes) override { mUnsent -= std::min(bytes, mUnsent); }
    void OnEnd(Stream&, const StreamEnd&) override { mComing.Hurry(); }  // what it sent before is still handled
    // Whether it has proved to be a client; others give way when there are many.
    virtual bool IsKnown() const { return false; }
    void Cut();
    // The world was copied, to be written: answers that were held back until now go once that copy is in its file.
    void NoteCopied() { mCopied += std::exchange(mHeld, {}); }
    void SendHeld(bool areMoreHeld);
protected:
    virtual void Hear(std::string_view bytes) = 0;
    void Send(std::string_view bytes);
    void Go(std::function<void()> arrive);  // to the client, however far away it is
    void Close();
    void SendOnceSaved(std::string_view bytes);
    bool IsAnyHeld() const { return !mCopied.empty() || !mHeld.empty(); }
    bool IsCut() const { return mIsCut; }                  // the rest of what it has sent is ignored
    virtual size_t MostUnsent() const { return 1 << 20; }  // bytes, to a client that doesn't read: with more it is cut
    LocalServer& mServer;
    Stream* mStream = nullptr;  // it owns this object
private:
    LongWay mComing, mGoing;
    size_t mUnsent = 0;
    bool mIsCut = false;
    std::string mCopied, mHeld;  // answers that wait for the save under way, and for the next one
};

}  // namespace qd::server
