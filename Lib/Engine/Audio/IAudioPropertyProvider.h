#pragma once
#include <string_view>

namespace qd {

// Whoever makes a sound: its properties choose among the sounds of a bank, such as the ship's class among the voices.
class IAudioPropertyProvider {
public:
    virtual bool HasAudioProperty(std::string_view key, std::string_view value) const = 0;
protected:
    ~IAudioPropertyProvider() = default;
};

}  // namespace qd
