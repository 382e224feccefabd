#pragma once
#include <cstdint>
#include <cstring>
#include <string_view>
#include <type_traits>

namespace qd {

// Reads numbers (lowest byte first) and byte sequences from untrusted data. If the data ends too early, the result and
// all later ones are 0 or empty, and `HasFailed` returns true. Call `HasFailed` at the end, and also before a loop
// whose length was read from the data.
class ByteReader {
public:
    explicit ByteReader(std::string_view bytes) : mBytes(bytes) {}
    template <class T>
        requires std::is_arithmetic_v<T>
    T Read() {
        T value{};
        const std::string_view bytes = Take(sizeof value);
        if (!bytes.empty()) std::memcpy(&value, bytes.data(), sizeof value);
        return value;
    }
    std::string_view Take(uint64_t count) {  // returns the next `count` bytes without copying them
        if (mFailed || count > Left()) return mFailed = true, std::string_view();
        mPlace += count;
        return mBytes.substr(mPlace - count, count);
    }
    void Skip(uint64_t count) { Take(count); }
    size_t Place() const { return mPlace; }
    size_t Left() const { return mBytes.size() - mPlace; }
    bool HasFailed() const { return mFailed; }
private:
    std::string_view mBytes;
    size_t mPlace = 0;
    bool mFailed = false;
};

}  // namespace qd
