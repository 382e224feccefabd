#pragma once
#include "Platform/Net/Network.h"
#include "Platform/Net/Stream.h"
#include <deque>

namespace qd::server {

class LocalServer;

// What is under way between two who are far from each other. It arrives in its order.
class LongWay {
public:
    void Take(double seconds, std::function<void()> arrive);
    void Hurry();  // all of it arrives now
private:
    void Follow();
    void Arrive();  // the first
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
    void OnEnd(Stream&, const StreamEnd&) override { mComing.Hurry(); }  // its last words are heard
    // Whether it has proved to be a client; others give way when there are many.
    virtual bool IsKnown() const { return false; }
    void Cut();
    // What it was told while the server holds answers back goes once the world, as it was then, is in its file.
    void NoteCopied() { mCopied += std::exchange(mHeld, {}); }
    void SendHeld(bool areMoreHeld);
protected:
    virtual void Hear(std::string_view bytes) = 0;
    void Send(std::string_view bytes);
    void Go(std::function<void()> arrive);  // to the client, however far away it is
    void Close();
    void SendOnceSaved(std::string_view bytes);
    bool IsAnyHeld() const { return !mCopied.empty() || !mHeld.empty(); }
    bool IsCut() const { return mIsCut; }                  // what it has said before isn't worth the time of others
    virtual size_t MostUnsent() const { return 1 << 20; }  // to one who asks and doesn't read
    LocalServer& mServer;
    Stream* mStream = nullptr;  // it owns this object
private:
    LongWay mComing, mGoing;
    size_t mUnsent = 0;
    bool mIsCut = false;
    std::string mCopied, mHeld;  // in this order
};

}  // namespace qd::server
