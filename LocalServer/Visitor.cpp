#include "LocalServer/Visitor.h"
#include "LocalServer/LocalServer.h"

namespace qd::server {

Visitor::~Visitor() {
    if (mStream) mServer.Leave(*this);
}

void Visitor::OnOpen(Stream& stream) {
    mStream = &stream;
    mServer.Enter(*this);
}

void Visitor::Cut() {
    mIsCut = true;
    mStream->Cut();
}

void Visitor::Send(std::string_view bytes) {
    mUnsent += bytes.size();
    if (mUnsent > MostUnsent()) Cut();
    else mStream->Send(bytes);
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
