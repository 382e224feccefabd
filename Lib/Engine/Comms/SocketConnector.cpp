#include "Lib/Engine/Comms/SocketConnector.h"
#include "Lib/Core/Logger.h"
#include "Lib/Core/WebService.h"
#include "Lib/Engine/Comms/ConnectionAsync.h"
#include "Lib/Engine/Comms/ConnectionFallback.h"
#include "Platform/Net/Stream.h"

namespace qd {

static constexpr Logger connectorLog = Log::GetLoggerForClass<SocketConnector>();
static constexpr Logger raceLog = Log::GetLoggerForClass<ParallelSocketConnector>();

// ---- SocketConnector ----

SocketConnector::SocketConnector(int id, SocketDescIn desc) : mId(id), mDesc(std::move(desc)) {
    mDesc.IPIndexOffset %= std::ssize(mDesc.RemoteIPList);
    mDesc.PortIndexOffset %= std::ssize(mDesc.PortList);
}

void SocketConnector::Continue() {
    if (mAttempt || IsExhausted() || IsDisposed()) return;
    if (std::exchange(mHasBegun, true)) TryNext();
    else TryConnect();
}

void SocketConnector::TryConnect() {
    connectorLog.Trace("[", mId, "] TryConnect IP: ", CurrentIP(), " Port: ", CurrentPort());
    if (mDesc.IsEncrypted) mAttempt = New<ConnectionAsyncEncrypted>();
    else if (mDesc.IsThreaded) mAttempt = New<ConnectionAsync>();
    else mAttempt = New<ConnectionFallback>();
    mAttempt->Connected.Add<&SocketConnector::ResponseOnConnect>(this);
    mAttempt->ConnectFailed.Add<&SocketConnector::ResponseOnConnectFailed>(this);
    mAttempt->Connect(mDesc.Hostname, CurrentIP(), CurrentPort(), mCurrentTimeout);
}

void SocketConnector::TryNext() {
    mCurrentTimeout = std::min(
        mCurrentTimeout + ConnectionConfig::SOCKET_TIMEOUT_INCREASE_AMOUNT, ConnectionConfig::MAX_TIMEOUT_VALUE);
    if (++mPortsTried < std::ssize(mDesc.PortList)) {
        mDesc.PortIndexOffset = (mDesc.PortIndexOffset + 1) % static_cast<int>(mDesc.PortList.size());
        connectorLog.Warn("[", mId, "] Move to next ports for IP Address: ", CurrentIP(), " -> ", CurrentPort());
        return TryConnect();
    }
    connectorLog.Warn("[", mId, "] Ran out of Ports for IP Address: ", CurrentIP());
    OnEverySocketConnectFailed.Raise(CurrentIP());
    ++mIPsTried;
    if (IsExhausted()) return connectorLog.Error("[", mId, "] No more IP addresses to try for this Connector");
    mPortsTried = mDesc.PortIndexOffset = 0;
    mDesc.IPIndexOffset = (mDesc.IPIndexOffset + 1) % static_cast<int>(mDesc.RemoteIPList.size());
    TryConnect();
}

void SocketConnector::Update() {
    if (const auto attempt = mAttempt) attempt->Update();
}

void SocketConnector::ResponseOnConnect() {
    connectorLog.Info("[", mId, "] Completed Successfully. IP: ", CurrentIP(), " Port: ", CurrentPort());
    OnComplete.Raise({mId, std::exchange(mAttempt, nullptr), CurrentIP(), CurrentPort(), mDesc.IPIndexOffset,
        mDesc.PortIndexOffset});
}

void SocketConnector::ResponseOnConnectFailed() {
    connectorLog.Trace("[", mId, "] OnConnectFailed IP: ", CurrentIP(), " Port: ", CurrentPort());
    std::exchange(mAttempt, nullptr)->SilentDispose();
    TryNext();
}

void SocketConnector::Dispose() {
    Disposable::Dispose();
    if (const auto attempt = std::exchange(mAttempt, nullptr)) attempt->SilentDispose();
}

// ---- ParallelSocketConnector ----

ParallelSocketConnector::ParallelSocketConnector(
    std::string_view logTag, Server server, GameConnectionAnalytics& analytics)
    : mLogTag(logTag), mServer(std::move(server)), mAnalytics(analytics), mAnalyticHostname(mServer.Hostname) {}

void ParallelSocketConnector::Start() {
    Cleanup();
    // The service that assigns servers to clients sends "error" if the host name doesn't work.
    const bool isMarkedBad = EqualIgnoringCase(mServer.Hostname, "error");
    if (isMarkedBad)
        raceLog.Remote(
            "Service.Status.InvalidData Hostname", "Hostname received from Service/Status is ", mServer.Hostname);
    if (isMarkedBad || mServer.Hostname.empty()) ConnectToFastest({}, mRace);
    else
        WebService::ResolveHostName(mServer.Hostname,
            CallWith<const std::vector<std::string>&>::Make<&ParallelSocketConnector::ConnectToFastest>(this, mRace));
}

void ParallelSocketConnector::ConnectToFastest(const std::vector<std::string>& resolved, int race) {
    if (race != mRace) return;
    mHasAddresses = true;
    const bool isByName = !mServer.Hostname.empty() && !EqualIgnoringCase(mServer.Hostname, "error");
    if (isByName) {
        if (resolved.empty()) raceLog.Error(mLogTag, " EndResolve no ip address resolved. host: ", mServer.Hostname);
        mAnalytics.Log_HostnameResolveStage(!resolved.empty(), mServer.Hostname, resolved);
    }
    mAnalyticHostname = resolved.empty() ? "" : mServer.Hostname;

    // the addresses of each address family (IPv4 and IPv6), in the order in which they were found
    std::vector<std::pair<AddressFamily, std::vector<std::string>>> buckets;
    auto add = [&](const std::string& ip) {
        const AddressFamily family = FamilyOf(ip);
        if (family == AddressFamily::NONE) return;
        auto bucket = std::ranges::find(buckets, family, [](const auto& entry) { return entry.first; });
        if (bucket == buckets.end()) bucket = buckets.insert(bucket, {family, {}});
        if (std::ranges::find(bucket->second, ip) == bucket->second.end()) bucket->second.push_back(ip);
    };
    std::ranges::for_each(resolved, add);
    add(mServer.FallbackIP);
    if (buckets.empty() || mServer.Ports.empty())
        return raceLog.Error(mLogTag, " Could not parse and resolved IPs or fallback IP");

    for (auto& [family, ips] : buckets) {
        const auto& connector = mActiveConnectors.emplace_back(
            New<SocketConnector>(static_cast<int>(mActiveConnectors.size()),
                SocketConnector::SocketDescIn{isByName ? mServer.Hostname : "", std::move(ips), mServer.Ports,
                    mSuccessfulIpOffset, mSuccessfulPortOffset, mServer.IsEncrypted}));
        connector->OnComplete.Add<&ParallelSocketConnector::ResponseOnComplete>(this);
        connector->OnEverySocketConnectFailed.Add<&ParallelSocketConnector::ResponseOnEverySocketConnectFailed>(this);
    }
    Continue();
}

void ParallelSocketConnector::Continue() {
    mHasFailed = false;
    for (const auto& connector : mActiveConnectors) connector->Continue();
}

void ParallelSocketConnector::Update() {
    const int race = mRace;
    // uses a copy of the list, since an event handler may call `Start`
    for (const auto& connector : std::vector(mActiveConnectors)) connector->Update();
    if (IsDisposed() || race != mRace || !mHasAddresses || mHasFailed) return;
    mHasFailed = std::ranges::all_of(
        mActiveConnectors, &SocketConnector::IsExhausted, &Ref<SocketConnector>::operator*);
    if (mHasFailed) OnFailed.Raise();
}

void ParallelSocketConnector::ResponseOnComplete(const SocketDescOut& result) {
    mSuccessfulIpOffset = result.SuccessfulIPIndex;
    mSuccessfulPortOffset = result.SuccessfulPortIndex;
    mAnalytics.Log_ConnectStage(true, result.RemoteIP, mAnalyticHostname);
    OnComplete.Raise(result);
}

void ParallelSocketConnector::ResponseOnEverySocketConnectFailed(std::string_view ip) {
    mAnalytics.Log_ConnectStage(false, ip, mAnalyticHostname);
}

void ParallelSocketConnector::Cleanup() {
    SafeDispose(mActiveConnectors);
    mHasAddresses = mHasFailed = false;
    ++mRace;
}

void ParallelSocketConnector::Dispose() {
    Disposable::Dispose();
    Cleanup();
}

}  // namespace qd
