// A message whose type is only known when the program runs.
#pragma once
#include "QDProto/Codec.h"
#include <new>

namespace qd {

class AnyMessage {
public:
    explicit AnyMessage(const wire::MessageType& type) : mType(type), mMemory(::operator new(type.Size)) {
        type.Construct(mMemory);
    }
    ~AnyMessage() { mType.Destroy(mMemory), ::operator delete(mMemory); }
    AnyMessage(const AnyMessage&) = delete;

    bool Read(std::string_view bytes, std::string* problem = nullptr) {
        static_cast<wire::Presence*>(mMemory)->Bits = 0;
        return wire::Merge(mType, mMemory, bytes, problem);
    }
    bool Write(std::string& bytes) const { return wire::Encode(mType, mMemory, wire::Prefix::NONE, bytes, nullptr); }
    std::string Text() const {
        std::string text;
        wire::Print(mType, mMemory, text);
        return text;
    }
private:
    const wire::MessageType& mType;
    void* mMemory;
};

}  // namespace qd
