#pragma once
#include <string_view>

namespace qd {

// An object that makes sounds. Its properties choose among the sounds of a bank: a ship's class chooses its voice, for
// example.
class IAudioPropertyProvider {
public:
    virtual bool HasAudioProperty(std::string_view key, std::string_view value) const = 0;
protected:
    ~IAudioPropertyProvider() = default;
};

}  // namespace qd
