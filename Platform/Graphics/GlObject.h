#pragma once
#include <cstdint>
#include <utility>

namespace qd {

// The number of a texture, buffer or other object in the graphics device's memory. It becomes invalid when the window
// closes.
class GlObject {
public:
    using Free = void (*)(unsigned name);

    GlObject() = default;
    GlObject(unsigned name, Free free) : mName(name), mContext(sContext), mFree(free) {}
    GlObject(GlObject&& other) noexcept
        : mName(std::exchange(other.mName, 0)), mContext(other.mContext), mFree(other.mFree) {}
    GlObject& operator=(GlObject&& other) noexcept {
        std::swap(mName, other.mName);
        std::swap(mContext, other.mContext);
        std::swap(mFree, other.mFree);
        return *this;
    }
    ~GlObject() {
        if (*this) mFree(mName);
    }

    explicit operator bool() const { return mName && mContext == sContext; }
    unsigned Name() const { return *this ? mName : 0; }

    static bool HasContext() { return sContext % 2; }
    static void SwitchContext() { ++sContext; }  // called when a window opens and when it closes

private:
    static inline uint32_t sContext = 0;  // odd while a window is open
    unsigned mName = 0;
    uint32_t mContext = 0;
    Free mFree = nullptr;
};

}  // namespace qd
