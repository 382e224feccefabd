#include "Platform/Net/Datagrams.h"
#include "Platform/Base/Console.h"
#include "Platform/Net/IoContext.h"
#include <asio/dispatch.hpp>
#include <asio/ip/udp.hpp>

namespace qd {

using asio::ip::udp;

namespace {

class UdpSocket final : public DatagramSocket {
public:
    explicit UdpSocket(Receiver receiver) : mReceiver(std::move(receiver)) {}

    bool Begin(std::string_view address, int port) {
        std::error_code error;
        const udp::endpoint place(asio::ip::make_address(address, error), static_cast<uint16_t>(port));
        if (!error && port > 0 && port <= 65535) mSocket.open(place.protocol(), error);
        if (error || !mSocket.is_open()) return false;
        std::error_code ignored;
        mSocket.set_option(asio::socket_base::receive_buffer_size(128 << 10), ignored);
        mSocket.non_blocking(true, ignored);
        mSocket.connect(place, error);
        if (error) return false;
        asio::dispatch(IoContext(), [self = Ref(this)] { self->Read(); });
        return true;
    }

    bool Bind(std::string_view address, int& port) {
        std::error_code error;
        const udp::endpoint place(asio::ip::make_address(address, error), 0);
        if (!error) mSocket.open(place.protocol(), error);
        if (!error) mSocket.bind(place, error);
        if (error) return false;
        std::error_code ignored;
        mSocket.non_blocking(true, ignored);
        port = mSocket.local_endpoint(ignored).port();
        asio::dispatch(IoContext(), [self = Ref(this)] { self->Read(); });
        return true;
    }

    void StayWithSender() override {
        std::error_code ignored;
        mSocket.connect(mSender, ignored);
    }

    void Send(std::string datagram) override {
        asio::dispatch(IoContext(), [self = Ref(this), datagram = std::move(datagram)] {
            std::error_code ignored;  // datagrams can get lost anyway
            self->mSocket.send(asio::buffer(datagram), 0, ignored);
        });
    }

    void Close() override {
        asio::dispatch(IoContext(), [self = Ref(this)] {
            std::error_code ignored;
            self->mSocket.close(ignored);
        });
    }

private:
    void Read() {
        if (!mSocket.is_open()) {
            mReceiver = nullptr;
            return;
        }
        mSocket.async_receive_from(
            asio::buffer(mReceived), mSender, [self = Ref(this)](std::error_code error, size_t count) {
                // An error means that a datagram couldn't be delivered. Others may still arrive.
                if (!error && self->mSocket.is_open()) {
                    try {
                        self->mReceiver({self->mReceived.data(), count});
                    } catch (...) {
                        Console::Caught("DatagramSocket");
                    }
                }
                self->Read();
            });
    }

    udp::socket mSocket{IoContext()};
    udp::endpoint mSender;
    Receiver mReceiver;
    std::array<char, MAX_SIZE> mReceived;
};

}  // namespace

Ref<DatagramSocket> DatagramSocket::Connect(std::string_view address, int port, Receiver receiver) {
    auto socket = New<UdpSocket>(std::move(receiver));
    if (!socket->Begin(address, port)) return nullptr;
    return socket;
}

Ref<DatagramSocket> DatagramSocket::Listen(std::string_view address, int& port, Receiver receiver) {
    auto socket = New<UdpSocket>(std::move(receiver));
    if (!socket->Bind(address, port)) return nullptr;
    return socket;
}

}  // namespace qd
