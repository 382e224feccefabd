/*
 * Speaks the web socket protocol over an encrypted socket that it owns. Connecting builds the
 * handshake request, finds an address and opens the inner socket, whose data and end events only
 * fill the codec or set a flag. `Update` then takes one result per call from the codec and turns
 * it into an event, so an end is acted on only after the messages that came before it.
 */
#include "Lib/Engine/Comms/ConnectionWebSocket.h"
#include "Lib/Core/Logger.h"
#include "Lib/Core/WebService.h"

namespace qd {

static constexpr Logger webSocketLog = Log::GetLoggerForClass<ConnectionWebSocket>();

void ConnectionWebSocket::Connect(
    std::string_view hostName, std::string_view hostIP, int port, int connectTimeoutMillis) {
    SetTarget(hostName, hostIP, port);
    mHostName = hostName;
    mPort = port;
    mTimeout = connectTimeoutMillis;
    mGreeting = mCodec.HandshakeRequest(hostName, port, UriPath);
    webSocketLog.Info(SocketIdentifier(), " Connect. ", ConnectionDetails());
    mSocket->Connected.Add<&ConnectionWebSocket::ResponseOnConnected>(this);
    mSocket->DataReceived.Add<&ConnectionWebSocket::ResponseOnData>(this);
    for (auto* end : {&mSocket->ConnectFailed, &mSocket->Disconnected})
        end->Add<&ConnectionWebSocket::ResponseOnEnd>(this);
    mSocket->Errored.Add<&ConnectionWebSocket::ResponseOnEnd>(this);
    // An empty request ends the attempt before a socket is opened. The failure isn't raised here:
    // a later `Update` finds `mHasEnded` set and calls `End`.
    if (mGreeting.empty()) mHasEnded = true;
    else if (hostIP.empty())
        WebService::ResolveHostName(
            hostName, CallWith<const std::vector<std::string>&>::Make<&ConnectionWebSocket::ResponseOnAddresses>(this));
    else ResponseOnAddresses({std::string(hostIP)});
}

void ConnectionWebSocket::ResponseOnAddresses(const std::vector<std::string>& ips) {
    if (ips.empty()) mHasEnded = true;
    else mSocket->Connect(mHostName, ips.front(), mPort, mTimeout);
}

void ConnectionWebSocket::ResponseOnConnected() { mSocket->Send(mGreeting); }

void ConnectionWebSocket::Update() {
    if (IsDisposed() || mHasFailed) return;
    using Result = WebSocketCodec::Result;
    mAnswer.clear();
    Result result = mCodec.Next(mMessage, mAnswer);
    // Reads more data only when all messages have been passed on, as they could use up the memory.
    if (result == Result::INCOMPLETE) {
        mSocket->Update();
        result = mCodec.Next(mMessage, mAnswer);
    }
    // Sent before the events below are raised, as their handlers may dispose of this connection.
    if (!mAnswer.empty()) mSocket->Send(mAnswer);
    switch (result) {
        case Result::OPEN: mIsOpen = true; return Connected.Raise(*this);
        case Result::MESSAGE: return DataReceived.Raise(*this, mMessage);
        case Result::INCOMPLETE:
            // With two whole messages left when the socket ends, two calls pass them on and the
            // third one calls `End`.
            if (mHasEnded) End();
            return;
        case Result::CLOSED:
        case Result::BROKEN: webSocketLog.Warn(SocketIdentifier(), " ", result); End();
    }
}

// Before the handshake is finished this is a failed attempt, and `mHasFailed` makes later updates
// do nothing. Afterwards it is a loss, and `mClosedRemotely` is set before `Dispose` so that it
// already holds during the disposal.
void ConnectionWebSocket::End() {
    if (!mIsOpen) {
        mHasFailed = true;
        mSocket->SilentDispose();
        return ConnectFailed.Raise(*this);
    }
    mClosedRemotely = true;
    Dispose();
}

int ConnectionWebSocket::Send(std::string_view bytes) {
    if (!mIsOpen) return -1;
    mSocket->Send(WebSocketCodec::Wrap(bytes));
    // The length of the message itself, without what `Wrap` adds.
    return static_cast<int>(bytes.size());
}

void ConnectionWebSocket::Dispose() {
    if (IsDisposed()) return;
    mIsOpen = false;
    mSocket->SilentDispose();
    IConnection::Dispose();
}

}  // namespace qd
