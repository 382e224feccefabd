// Keys and paths for the data tree. Main thread.
#pragma once
#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace qd {

// A key that a container or a `ContextPath` uses. Equal keys share one object, which is destroyed with its last user.
class InternedKey {
public:
    static uint32_t HashOf(std::string_view text);
    static const InternedKey* Find(std::string_view text, uint32_t hash);  // null if the key isn't in use
    static const InternedKey* Find(std::string_view text) { return Find(text, HashOf(text)); }
    std::string_view Text() const { return {reinterpret_cast<const char*>(this + 1), mLength}; }
    uint32_t Hash() const { return mHash; }
    // The index at which this key was last found in any map. Similar maps have the same keys in the same order.
    mutable uint32_t LastPlace = 0;
private:
    friend class InternedKeyRef;
    InternedKey(uint32_t hash, uint32_t length) : mHash(hash), mLength(length) {}
    static InternedKey& Take(std::string_view text, uint32_t hash);
    static void End(InternedKey& name);
    uint32_t mUsers = 0;
    const uint32_t mHash;
    const uint32_t mLength;
};

class InternedKeyRef {
public:
    InternedKeyRef() = default;
    explicit InternedKeyRef(std::string_view text) : InternedKeyRef(text, InternedKey::HashOf(text)) {}
    InternedKeyRef(std::string_view text, uint32_t hash) : InternedKeyRef(InternedKey::Take(text, hash)) {}
    explicit InternedKeyRef(const InternedKey& name) : mName(const_cast<InternedKey*>(&name)) { ++mName->mUsers; }
    InternedKeyRef(const InternedKeyRef& other) : mName(other.mName) {
        if (mName) ++mName->mUsers;
    }
    InternedKeyRef(InternedKeyRef&& other) noexcept : mName(std::exchange(other.mName, nullptr)) {}
    ~InternedKeyRef() {
        if (mName && --mName->mUsers == 0) InternedKey::End(*mName);
    }
    InternedKeyRef& operator=(InternedKeyRef other) noexcept {
        std::swap(mName, other.mName);
        return *this;
    }
    const InternedKey* Get() const { return mName; }
private:
    InternedKey* mName = nullptr;
};

// One step of a path. Don't store it, since it is only valid while the path is followed.
class ContextKey {
public:
    ContextKey() = default;
    explicit ContextKey(std::string_view text) : ContextKey(text, InternedKey::HashOf(text)) {}
    ContextKey(std::string_view text, uint32_t hash) : mText(text), mHash(hash), mIsSought(false) {}
    explicit ContextKey(const InternedKey& name) : mName(&name) {}
    std::string_view Text() const { return mText.data() || !mName ? mText : mName->Text(); }
    const InternedKey* Name() const {  // null if the key isn't in use
        if (!mIsSought) {
            mName = InternedKey::Find(mText, mHash);
            mIsSought = true;
        }
        return mName;
    }
    InternedKeyRef Take() const { return Name() ? InternedKeyRef(*mName) : InternedKeyRef(mText, mHash); }
    // True for steps that aren't keys: an empty step leads back to the container in which the path began, and a step
    // with a slash, such as "/objects", continues at the root of the data tree.
    bool IsSpecialStep() const { return mText.data() && (mText.empty() || mText.front() == '/'); }
private:
    friend class PathView;
    std::string_view mText;
    mutable const InternedKey* mName = nullptr;
    uint32_t mHash = 0;
    mutable bool mIsSought = true;
};

// For paths that are used often. The text is parsed only once: `static const ContextPath HEALTH("type.stats.health");`
class ContextPath {
public:
    explicit ContextPath(std::string_view text);
    const std::string& Text() const { return mText; }
private:
    friend class PathView;
    // Longer paths are stored as text. So are paths with an empty step or a step with a slash.
    static constexpr int STEPS_MAX = 6;
    InternedKeyRef mSteps[STEPS_MAX];
    uint8_t mCount = 0;
    bool mStartsAtRoot;
    std::string mText;
};

// The type of all parameters for paths, which accepts any text and `ContextPath`. Following a path changes this object,
// so functions take it as `PathView&&`. If a function only passes a path on, let it take a `std::string_view`.
class PathView {
public:
    template <std::convertible_to<std::string_view> T> PathView(const T& text) : PathView(std::string_view(text)) {}
    PathView(std::string_view text) : mText(text) {
        while (mText.starts_with('/')) {
            mText.remove_prefix(1);
            mStartsAtRoot = true;
        }
        mHasMore = !mText.empty();
    }
    PathView(const ContextPath& path) {
        if (path.mCount == 0) {
            *this = PathView(std::string_view(path.mText));
            return;
        }
        mText = path.mText;
        mStep = path.mSteps;
        mEnd = mStep + path.mCount;
        mStartsAtRoot = path.mStartsAtRoot;
        mHasMore = true;
    }
    std::string_view Text() const { return mText; }  // the whole path, unless `Next` has been called
    bool StartsAtRoot() const { return mStartsAtRoot; }
    bool HasMore() const { return mHasMore; }
    void Next(ContextKey& key) {  // only if `HasMore` is true
        if (!mStep) return NextOfText(key);
        key = ContextKey(*mStep++->Get());
        mHasMore = mStep != mEnd;
    }
    // The next step of a `ContextPath`. Call `PassNameStep` afterwards. Null if the path is stored as text.
    const InternedKey* NameStep() const { return mStep ? mStep->Get() : nullptr; }
    bool IsAtLastName() const { return mEnd - mStep == 1; }
    void PassNameStep() {
        ++mStep;
        mStartsAtRoot = false;
    }
private:
    void NextOfText(ContextKey& key);
    std::string_view mText;
    const InternedKeyRef* mStep = nullptr;
    const InternedKeyRef* mEnd = nullptr;
    bool mStartsAtRoot = false;
    bool mHasMore;
};

// A hash table for small values. A value that converts to false marks a free place. The caller computes the hashes and
// compares the values.
template <class T> class ProbeTable {
public:
    bool IsEmpty() const { return mPlaces.empty(); }
    T Find(uint32_t hash, const auto& isIt) const {
        if (mPlaces.empty()) return T();
        for (size_t i = hash & Mask();; i = (i + 1) & Mask())
            if (!mPlaces[i] || isIt(mPlaces[i])) return mPlaces[i];
    }
    void Add(T value, const auto& hashOf) {
        if (++mCount * 2 > mPlaces.size()) {
            const std::vector<T> old = std::exchange(
                mPlaces, std::vector<T>(mPlaces.empty() ? 32 : mPlaces.size() * 2));
            for (T moved : old)
                if (moved) Place(moved, hashOf(moved));
        }
        Place(value, hashOf(value));
    }
    void Remove(T value, const auto& hashOf) {
        size_t free = hashOf(value) & Mask();
        while (mPlaces[free] != value) free = (free + 1) & Mask();
        --mCount;
        for (size_t i = free;;) {  // Searches stop at a free place, so later values are moved into it.
            mPlaces[free] = T();
            do {
                i = (i + 1) & Mask();
                if (!mPlaces[i]) return;
            } while (((i - hashOf(mPlaces[i])) & Mask()) < ((i - free) & Mask()));
            mPlaces[free] = mPlaces[i];
            free = i;
        }
    }
    void Clear() {
        mPlaces = {};
        mCount = 0;
    }
private:
    size_t Mask() const { return mPlaces.size() - 1; }
    void Place(T value, size_t hash) {
        size_t i = hash & Mask();
        while (mPlaces[i]) i = (i + 1) & Mask();
        mPlaces[i] = value;
    }
    std::vector<T> mPlaces;
    size_t mCount = 0;
};

}  // namespace qd
