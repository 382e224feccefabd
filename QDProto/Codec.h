// Writes messages as bytes, reads them, and prints them for logs. Each message has a table of its fields, which a
// common writer and reader use.
#pragma once
#include "QDProto/Framing.h"
#include "QDProto/Message.h"
#include <span>

namespace qd::wire {

class Reader;
class Writer;

enum class Kind : uint8_t { INT32, SINT32, UINT32, INT64, UINT64, BOOL, ENUMERATION, FLOAT, STRING, BYTES, MESSAGE };

struct Enumeration {
    std::string_view Name;
    int32_t First, Last;
    bool HasGaps;
    std::string_view (*NameOf)(int32_t value);  // empty if the value isn't listed
    bool Has(int32_t value) const { return value >= First && value <= Last && (!HasGaps || !NameOf(value).empty()); }
};
struct ListType {  // gives access to the items of a list without knowing their type
    size_t ItemSize;
    void* (*Add)(void* list, bool isNew);
    const void* (*Items)(const void* list, size_t& count);
};
struct Field {
    uint32_t Number = 0;
    uint16_t Offset = 0;
    Kind Type{};
    Label Presence{};
    uint8_t Key[2]{};  // field number and wire type, in the form in which they are sent
    uint8_t KeySize = 1;
    uint8_t WireType = 0;
    const MessageType* Message = nullptr;
    const Enumeration* Values = nullptr;
    const ListType* List = nullptr;
    std::string_view Name;
    ShownText Shown = nullptr;  // returns the part that may be logged; null: all of it
};
constexpr uint32_t FIELD_NUMBERS = 128;  // no message has a field number above this
struct MessageType {
    std::string_view Name;
    std::span<const Field> Fields;  // in the order of the bits that say which fields a message has
    const uint8_t* FieldOf;         // for each field number: the index in `Fields` plus 1; 0: there is no such field
    uint64_t Required;
    size_t Size;
    void (*Construct)(void* memory);
    void (*Destroy)(void* message);
    const uint8_t* (*Read)(Reader& reader, void* message, const uint8_t* at, const uint8_t* end, uint32_t group);
    size_t (*Measure)(Writer& writer, const void* message);
    char* (*Write)(Writer& writer, const void* message, char* to);

    using Getter = const MessageType& (*)();
    static std::span<const Getter> KnownTypes();
};
// A message that contains only a value of an enumeration. It is used when such a value is sent by itself.
template <class E> struct EnumMessage {
    MESSAGE(EnumMessage)
    WIRE(1, Optional, E, value);
    MESSAGE_END
};

enum class Prefix { NONE, LENGTH };
[[nodiscard]] bool Encode(
    const MessageType& type, const void* message, Prefix prefix, std::string& to, std::string* problem);
[[nodiscard]] bool Merge(const MessageType& type, void* message, std::string_view bytes, std::string* problem);
// Replaces `bytes` by the unpacked message. The result is valid until the thread's next call.
[[nodiscard]] bool UnpackHere(std::string_view& bytes, FrameLimits limits, std::string* problem);

}  // namespace qd::wire

namespace qd {

// Appends the bytes of a message to `to`. Returns false if an enumeration has an unknown value, or a text isn't UTF-8.
// `to` is then unchanged, and `problem` says where the error is. Two threads must not write the same message at the
// same time.
template <wire::Message T>
[[nodiscard]] bool Encode(const T& message, std::string& to, std::string* problem = nullptr) {
    return wire::Encode(wire::TypeOf<T>(), &message, wire::Prefix::NONE, to, problem);
}
// Appends the length of a message and then the message, as a frame of a stream.
template <wire::Message T>
[[nodiscard]] bool EncodeDelimited(const T& message, std::string& to, std::string* problem = nullptr) {
    return wire::Encode(wire::TypeOf<T>(), &message, wire::Prefix::LENGTH, to, problem);
}
// Reads bytes into a message. An object that is used again allocates no new memory. If the bytes aren't such a message,
// this returns false, the object is empty, and `problem` says where and why.
template <wire::Message T>
[[nodiscard]] bool Decode(std::string_view bytes, T& message, std::string* problem = nullptr) {
    message.Clear();
    return wire::Merge(wire::TypeOf<T>(), &message, bytes, problem);
}
// Reads a message that isn't part of a stream, such as a datagram.
template <wire::Message T>
[[nodiscard]] bool DecodeMessage(
    std::string_view bytes, Packing packing, FrameLimits limits, T& message, std::string* problem = nullptr) {
    if (packing == Packing::FLAGGED && !wire::UnpackHere(bytes, limits, problem)) return message.Clear(), false;
    return Decode(bytes, message, problem);
}
// Reads the next message of a stream. If the result is DROPPED, this message can't be read, and the next call reads the
// one after it.
template <wire::Message T>
[[nodiscard]] FrameResult DecodeDelimited(
    FrameReader& stream, Packing packing, T& message, std::string* problem = nullptr) {
    std::string_view bytes;
    const FrameResult result = stream.Next(packing, bytes);
    if (result == FrameResult::MESSAGE) return Decode(bytes, message, problem) ? result : FrameResult::DROPPED;
    if (problem && result == FrameResult::DROPPED) *problem = "it can't be unpacked";
    if (problem && result == FrameResult::BROKEN) *problem = "its length is none, or too large";
    return result;
}
// Reads bytes into a message that already has values. Fields that aren't in `bytes` keep their values, and lists get
// further items.
template <wire::Message T>
[[nodiscard]] bool Merge(std::string_view bytes, T& message, std::string* problem = nullptr) {
    return wire::Merge(wire::TypeOf<T>(), &message, bytes, problem);
}

}  // namespace qd
