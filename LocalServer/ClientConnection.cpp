#include "LocalServer/ClientConnection.h"
#include "LocalServer/LocalServer.h"
#include "Platform/Base/Clock.h"

namespace qd::server {

void LatencyQueue::Add(double seconds, std::function<void()> deliver) {
    if (seconds <= 0 && mQueue.empty()) return deliver();
    const double time = Clock::Seconds() + seconds;
    mQueue.emplace_back(mQueue.empty() ? time : std::max(time, mQueue.back().first), std::move(deliver));
    if (mQueue.size() == 1) WaitForNext();
}

void LatencyQueue::WaitForNext() {
    mNext.Set(mQueue.front().first - Clock::Seconds(), [this] { DeliverFirst(); });
}

void LatencyQueue::DeliverFirst() {
    const auto deliver = std::move(mQueue.front().second);
    mQueue.pop_front();
    if (mQueue.empty()) mNext.Clear();
    else WaitForNext();
    deliver();
}

void LatencyQueue::DeliverAll() {
    while (!mQueue.empty()) DeliverFirst();
}

ClientConnection::~ClientConnection() {
    if (mStream) mServer.Remove(*this);
}

void ClientConnection::OnOpen(Stream& stream) {
    mStream = &stream;
    mServer.Add(*this);
}

void ClientConnection::OnBytes(Stream&, std::string_view bytes) {
    mFromClient.Add(mServer.GetOptions().Latency / 2, [this, received = std::string(bytes)] {
        if (!mIsCut) Receive(received);
    });
}

void ClientConnection::SendDelayed(std::function<void()> send) {
    mToClient.Add(mServer.GetOptions().Latency / 2, std::move(send));
}

void ClientConnection::Close() {
    SendDelayed([this] { mStream->Close(); });
}

void ClientConnection::Cut() {
    mIsCut = true;
    mStream->Cut();
}

void ClientConnection::Send(std::string_view bytes) {
    mUnsent += bytes.size();
    if (mUnsent > MostUnsent()) Cut();
    else SendDelayed([this, sent = std::string(bytes)] { mStream->Send(sent); });
}

void ClientConnection::SendOnceSaved(std::string_view bytes) {
    if (!mServer.HoldsAnswers()) return Send(bytes);
    mAnswersForNextSave += bytes;
    // Closes the connection if too many answers wait for the world to be saved, which can take long while the disk is
    // full.
    if (mUnsent + mAnswersInSave.size() + mAnswersForNextSave.size() > MostUnsent()) Cut();
}

void ClientConnection::SendHeld(bool areMoreHeld) {
    if (!areMoreHeld) NoteCopied();
    if (!mAnswersInSave.empty()) Send(std::exchange(mAnswersInSave, {}));
}

}  // namespace qd::server
