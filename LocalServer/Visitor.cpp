#include "LocalServer/Visitor.h"
#include "LocalServer/LocalServer.h"
#include "Platform/Base/Clock.h"

namespace qd::server {

void LongWay::Take(double seconds, std::function<void()> arrive) {
    if (seconds <= 0 && mUnderWay.empty()) return arrive();
    const double time = Clock::Seconds() + seconds;
    mUnderWay.emplace_back(mUnderWay.empty() ? time : std::max(time, mUnderWay.back().first), std::move(arrive));
    if (mUnderWay.size() == 1) Follow();
}

void LongWay::Follow() {
    mNext.Set(mUnderWay.front().first - Clock::Seconds(), [this] { Arrive(); });
}

void LongWay::Arrive() {
    const auto arrive = std::move(mUnderWay.front().second);
    mUnderWay.pop_front();
    if (mUnderWay.empty()) mNext.Clear();
    else Follow();
    arrive();
}

void LongWay::Hurry() {
    while (!mUnderWay.empty()) Arrive();
}

Visitor::~Visitor() {
    if (mStream) mServer.Leave(*this);
}

void Visitor::OnOpen(Stream& stream) {
    mStream = &stream;
    mServer.Enter(*this);
}

void Visitor::OnBytes(Stream&, std::string_view bytes) {
    mComing.Take(mServer.GetOptions().Distance / 2, [this, heard = std::string(bytes)] {
        if (!mIsCut) Hear(heard);
    });
}

void Visitor::Go(std::function<void()> arrive) { mGoing.Take(mServer.GetOptions().Distance / 2, std::move(arrive)); }

void Visitor::Close() {
    Go([this] { mStream->Close(); });
}

void Visitor::Cut() {
    mIsCut = true;
    mStream->Cut();
}

void Visitor::Send(std::string_view bytes) {
    mUnsent += bytes.size();
    if (mUnsent > MostUnsent()) Cut();
    else Go([this, said = std::string(bytes)] { mStream->Send(said); });
}

void Visitor::SendOnceSaved(std::string_view bytes) {
    if (!mServer.HoldsAnswers()) return Send(bytes);
    mHeld += bytes;
    if (mUnsent + mCopied.size() + mHeld.size() > MostUnsent()) Cut();  // a disk may be full for long
}

void Visitor::SendHeld(bool areMoreHeld) {
    if (!areMoreHeld) NoteCopied();
    if (!mCopied.empty()) Send(std::exchange(mCopied, {}));
}

}  // namespace qd::server
