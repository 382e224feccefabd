#pragma once
#include <string_view>

namespace qd {

// An object that makes sounds. Its properties influence which sound of a bank is chosen. For example, each class of
// ships has its own voice.
class IAudioPropertyProvider {
public:
    virtual bool HasAudioProperty(std::string_view key, std::string_view value) const = 0;
protected:
    ~IAudioPropertyProvider() = default;
};

}  // namespace qd
