#include "Lib/Engine/GameData/ContextPath.h"
#include "Platform/Base/MainThread.h"
#include <bit>
#include <cassert>
#include <cstring>

namespace qd {

// ---- Hashing eight characters at a time ----

// reads up to eight characters; if there are fewer, the rest is 0
static uint64_t Load(const char* at, size_t count) {
    uint64_t word = 0;
    if (count >= 8) std::memcpy(&word, at, 8);
    else if (count >= 4) {
        uint32_t first, last;  // these may overlap
        std::memcpy(&first, at, 4);
        std::memcpy(&last, at + count - 4, 4);
        word = first | static_cast<uint64_t>(last) << (count - 4) * 8;
    } else if (count > 0) {
        const auto byte = [at](size_t i) { return static_cast<uint64_t>(static_cast<unsigned char>(at[i])); };
        word = byte(0) | byte(count / 2) << count / 2 * 8 | byte(count - 1) << (count - 1) * 8;
    }
    return word;
}

// Computes the hash of the text up to its first dot, or of the whole text. `length` receives the length of that part.
template <bool UP_TO_DOT> static uint32_t HashText(std::string_view text, size_t& length) {
    constexpr uint64_t ONES = 0x0101010101010101, DOTS = ONES * '.';
    uint64_t hash = 0x9E3779B97F4A7C15;
    // The high bits of a product depend on all bits of its factors, so they are mixed into the low bits.
    const auto mix = [&](uint64_t word) {
        hash = (hash ^ word) * 0xD6E8FEB86659FD93;
        hash ^= hash >> 32;
    };
    const auto result = [&] { return static_cast<uint32_t>((hash + length) * 0xD6E8FEB86659FD93 >> 32); };
    for (length = 0; length < text.size(); length += 8) {
        const size_t left = text.size() - length;
        const uint64_t word = Load(text.data() + length, left);
        if constexpr (UP_TO_DOT) {
            // `found` has a bit in the byte of each dot. Its lowest bit belongs to the first dot.
            const uint64_t other = word ^ DOTS, found = (other - ONES) & ~other & ONES << 7;
            if (found) {
                const int before = std::countr_zero(found) / 8;
                if (before > 0) mix(word & ~uint64_t{0} >> (8 - before) * 8);
                length += before;
                return result();
            }
        }
        mix(word);
        if (left <= 8) break;
    }
    length = text.size();
    return result();
}

uint32_t InternedKey::HashOf(std::string_view text) {
    size_t length;
    return HashText<false>(text, length);
}

void PathView::NextOfText(ContextKey& key) {  // changes the existing key, which is faster than assigning a new one
    size_t length;
    key.mHash = HashText<true>(mText, length);
    key.mText = mText.substr(0, length);
    key.mIsSought = false;
    mHasMore = length < mText.size();
    mText.remove_prefix(mHasMore ? length + 1 : length);
}

// ---- InternedKey ----

static constexpr auto HASH_OF = [](const InternedKey* name) { return name->Hash(); };

// Never destroyed, since static objects may use these names until the program ends.
static union KeptNames {
    constexpr KeptNames() : Table() {}

    ~KeptNames() {}

    ProbeTable<InternedKey*> Table;
} constinit sNames;

const InternedKey* InternedKey::Find(std::string_view text, uint32_t hash) {
    return sNames.Table.Find(
        hash, [&](const InternedKey* name) { return name->Hash() == hash && name->Text() == text; });
}

InternedKey& InternedKey::Take(std::string_view text, uint32_t hash) {
    assert(MainThread::IsHere());
    if (const InternedKey* found = Find(text, hash)) return const_cast<InternedKey&>(*found);
    auto* name = new (::operator new(sizeof(InternedKey) + text.size()))
        InternedKey(hash, static_cast<uint32_t>(text.size()));
    text.copy(reinterpret_cast<char*>(name + 1), text.size());
    sNames.Table.Add(name, HASH_OF);
    return *name;
}

void InternedKey::End(InternedKey& name) {
    assert(MainThread::IsHere());
    sNames.Table.Remove(&name, HASH_OF);
    ::operator delete(&name);
}

ContextPath::ContextPath(std::string_view text) : mText(text) {
    PathView path(text);
    ContextKey key;
    mStartsAtRoot = path.StartsAtRoot();
    while (path.HasMore()) {
        path.Next(key);
        if (key.IsSpecialStep() || mCount == STEPS_MAX) {
            mCount = 0;
            return;
        }
        mSteps[mCount++] = key.Take();
    }
}

}  // namespace qd
