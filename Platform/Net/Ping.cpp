#include "Platform/Net/Ping.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Random.h"
#include "Platform/Device/PhoneSimulationOptions.h"
#include "Platform/Net/IoContext.h"
#include "Platform/Net/Network.h"
#include <arpa/inet.h>
#include <asio/posix/stream_descriptor.hpp>
#include <netinet/ip.h>
#include <netinet/ip_icmp.h>
#include <sys/socket.h>

namespace qd {

namespace {

struct Packet {
    icmphdr Header{};
    std::array<char, 36> Token{};  // identifies the answer, since other programs' answers arrive, too
};

uint16_t Checksum(const Packet& packet) {
    uint32_t sum = 0;
    uint16_t words[sizeof packet / 2];
    std::memcpy(words, &packet, sizeof words);
    for (const uint16_t word : words) sum += word;
    while (sum >> 16) sum = (sum & 0xffff) + (sum >> 16);
    return static_cast<uint16_t>(~sum);
}

// Exists until the answer arrives or the time is up. Only the network's thread uses it.
class PingRequest : public ZelObject {
public:
    explicit PingRequest(Ref<Ping> ping) : mPing(std::move(ping)) {}

    void Start(const std::string& address) {
        sockaddr_in to{};
        to.sin_family = AF_INET;
        int file = socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, IPPROTO_ICMP);
        if (file < 0) {  // tries a raw socket, which needs more rights
            file = socket(AF_INET, SOCK_RAW | SOCK_NONBLOCK | SOCK_CLOEXEC, IPPROTO_ICMP);
            mHasIpHeader = true;
        }
        if (file < 0) return mPing->Finish(-1);
        mSocket.assign(file);
        MakeGuid().copy(mPacket.Token.data(), mPacket.Token.size());
        mPacket.Header.type = ICMP_ECHO;
        mPacket.Header.checksum = Checksum(mPacket);
        mStart = Clock::Seconds();
        if (inet_pton(AF_INET, address.c_str(), &to.sin_addr) != 1
            || sendto(file, &mPacket, sizeof mPacket, 0, reinterpret_cast<sockaddr*>(&to), sizeof to) < 0)
            return End(-1);
        mDeadline.Set(Ping::TIMEOUT_SECONDS, [self = Ref(this)] { self->End(-1); });
        Wait();
    }
private:
    void Wait() {
        mSocket.async_wait(asio::posix::stream_descriptor::wait_read, [self = Ref(this)](std::error_code error) {
            if (!error) self->Read();
        });
    }

    void Read() {
        char bytes[1500];
        for (ssize_t size; (size = recv(mSocket.native_handle(), bytes, sizeof bytes, 0)) >= 0;) {
            const size_t skipped = mHasIpHeader && size > 0 ? (bytes[0] & 15) * 4 : 0;
            if (static_cast<size_t>(size) < skipped + sizeof(Packet)) continue;
            Packet packet;
            std::memcpy(&packet, bytes + skipped, sizeof packet);
            if (packet.Header.type == ICMP_ECHOREPLY && packet.Token == mPacket.Token)
                return End(std::max(1, static_cast<int>(std::lround((Clock::Seconds() - mStart) * 1000))));
        }
        Wait();
    }

    void End(int milliseconds) {
        mPing->Finish(milliseconds);
        std::error_code ignored;
        mSocket.close(ignored);
        mDeadline.Clear();
    }

    const Ref<Ping> mPing;
    asio::posix::stream_descriptor mSocket{IoContext()};
    NetworkTimer mDeadline;
    Packet mPacket;
    double mStart = 0;
    bool mHasIpHeader = false;
};

}  // namespace

Ref<Ping> Ping::Start(const std::string& address) {
    auto ping = New<Ping>();
    if (PhoneSimulationOptions::Get("ping") == "fail") return ping->Finish(-1), ping;
    Network::Post([ping, address] { New<PingRequest>(ping)->Start(address); });
    return ping;
}

}  // namespace qd
