#pragma once
#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <string_view>

namespace qd {

// The header of each datagram of a battle, in both directions.
struct UDPHeader {
    static constexpr size_t SIZE = 4;
    static constexpr uint8_t LAST_FRAGMENT = 1;
    uint16_t seqNum = 0;  // the message's number; begins again at 0 after 65535
    uint8_t partNum = 0;  // the fragment's number within the message
    uint8_t flags = 0;

    void AppendTo(std::string& datagram) const;
};

// Puts messages together from datagrams that may be lost, doubled or out of order. Each message is returned at most
// once. An incomplete message is given up once a message arrives whose number is higher by five or more. One thread at
// a time.
class DatagramAssembler {
public:
    // If this datagram completes a message, writes the message to `message` and returns true.
    bool Add(std::string_view datagram, std::string& message);
private:
    struct PacketFragments {
        std::map<uint8_t, std::string> Fragments;
        int Last = -1;  // the number of the last fragment, once it is known
        bool IsDone = false;
    };
    PacketFragments* Find(uint16_t seqNum);

    std::array<PacketFragments, 5> mPackets;  // the first one is the message with the number `mMinSeqNum`
    uint16_t mMinSeqNum = 0;
    bool mHasStarted = false;
};

}  // namespace qd
