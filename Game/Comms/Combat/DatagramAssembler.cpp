/*
 * Writes datagram headers and joins incoming fragments into messages. `Add` reads the header, and
 * `Find` returns the slot for that message number in a window of five, which moves forward for
 * higher numbers. A finished slot stays marked, so doubles are ignored, and numbers below the
 * window get no slot.
 */
#include "Game/Comms/Combat/DatagramAssembler.h"
#include "Platform/Base/ByteReader.h"
#include <algorithm>

namespace qd {

void UDPHeader::AppendTo(std::string& datagram) const {
    for (int byte : {seqNum & 0xFF, seqNum >> 8, +partNum, +flags}) datagram += static_cast<char>(byte);
}

DatagramAssembler::PacketFragments* DatagramAssembler::Find(uint16_t seqNum) {
    constexpr int SIZE = std::tuple_size_v<decltype(mPackets)>;
    // also correct where the message numbers begin again at 0
    const int ahead = static_cast<int16_t>(seqNum - mMinSeqNum);
    if (ahead < 0 && mHasStarted) return nullptr;
    if (ahead >= 2 * SIZE - 1 || ahead < 0) {
        mPackets = {};
        mMinSeqNum = seqNum;
    } else if (ahead >= SIZE) {
        // With a window from 10 to 14, message 16 is 6 ahead: the window moves by 2, to 12 to 16,
        // and the message gets the last slot.
        const int shift = ahead - SIZE + 1;
        std::fill(std::shift_left(mPackets.begin(), mPackets.end(), shift), mPackets.end(), PacketFragments());
        mMinSeqNum += shift;
    }
    mHasStarted = true;
    return &mPackets[static_cast<uint16_t>(seqNum - mMinSeqNum)];
}

bool DatagramAssembler::Add(std::string_view datagram, std::string& message) {
    ByteReader reader(datagram);
    const auto seqNum = reader.Read<uint16_t>();
    const auto partNum = reader.Read<uint8_t>();
    const bool isLast = reader.Read<uint8_t>() & UDPHeader::LAST_FRAGMENT;
    if (reader.HasFailed()) return false;
    PacketFragments* packet = Find(seqNum);
    if (!packet || packet->IsDone) return false;

    const std::string_view body = reader.Take(reader.Left());
    if (partNum == 0 && isLast) message = body;
    else {
        if (isLast) packet->Last = partNum;
        packet->Fragments[partNum] = body;
        if (packet->Last >= 0)
            packet->Fragments.erase(packet->Fragments.upper_bound(packet->Last), packet->Fragments.end());
        // The numbers are distinct and at most `Last`, so `Last` + 1 fragments mean that none is
        // missing. While `Last` is -1, the count of at least 1 can't match.
        if (std::ssize(packet->Fragments) != packet->Last + 1) return false;
        message.clear();
        for (const auto& [number, fragment] : packet->Fragments) message += fragment;
    }
    packet->Fragments.clear();
    packet->IsDone = true;
    return true;
}

}  // namespace qd
