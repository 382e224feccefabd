/*
 * Stores shader values by name and gives an object a new number when its values really change.
 * Names become integers through one table that the whole program shares, so comparing two names
 * compares two integers. Setters go through Write and lookups through Find, which walks a plain
 * list.
 */
#include "Platform/Graphics/ShaderValues.h"
#include "Platform/Graphics/Texture.h"
#include <deque>

namespace qd {
namespace {

// The keys of Ids are views of the strings in Names, so a string must never be changed or removed.
// An id is also the index of its string.
struct PropertyNames {
    std::unordered_map<std::string_view, int> Ids;
    std::deque<std::string> Names;  // a deque never moves its elements
};

PropertyNames& Names() {
    static PropertyNames names;
    return names;
}

constexpr Vector4 WHOLE_TEXTURE(1, 1, 0, 0);

// A value of another type counts as missing, just like one that isn't set.
template <class T> T ValueOr(const ShaderValues::Value* value, const T& missing) {
    const T* found = value ? std::get_if<T>(value) : nullptr;
    return found ? *found : missing;
}

}  // namespace

Property::Property(std::string_view name) {
    auto& [ids, names] = Names();
    auto found = ids.find(name);
    // The arguments are ready before the entry is added, so the size is still the old one: the
    // third name gets id 2, its index in Names.
    if (found == ids.end()) found = ids.emplace(names.emplace_back(name), static_cast<int>(ids.size())).first;
    mId = found->second;
}

const std::string& Property::Name() const { return Names().Names[static_cast<size_t>(mId)]; }

// For "_MainTex" this is "_MainTex_ST".
Property Property::Offset() const { return Name() + "_ST"; }

const ShaderValues::Value* ShaderValues::Find(Property name) const {
    for (const Entry& entry : mEntries)
        if (entry.Name == name) return &entry.Is;
    return nullptr;
}

// All objects share the counter, so two of them can't reach the same number through separate
// changes. An object that never changed has 0 and is empty.
void ShaderValues::Changed() {
    static uint64_t last = 0;
    mRevision = ++last;
}

void ShaderValues::Write(Property name, Value value) {
    if (auto* found = const_cast<Value*>(Find(name))) {
        // Setting an equal value keeps the revision, so whoever compares revisions sees no change.
        if (*found == value) return;
        *found = std::move(value);
    } else {
        mEntries.push_back({name, std::move(value)});
    }
    Changed();
}

void ShaderValues::Clear() {
    if (mEntries.empty()) return;
    mEntries.clear();
    Changed();
}

void ShaderValues::SetTextureOffset(Property name, const Vector2& offset) {
    // Keeps the scale and replaces the offset. If nothing was set, an offset of (0.5, 0) gives (1,
    // 1, 0.5, 0).
    const Vector4 slot = ValueOr(Find(name.Offset()), WHOLE_TEXTURE);
    Set(name.Offset(), Vector4(slot.x, slot.y, offset));
}

void ShaderValues::SetTextureScale(Property name, const Vector2& scale) {
    const Vector4 slot = ValueOr(Find(name.Offset()), WHOLE_TEXTURE);
    Set(name.Offset(), Vector4(scale, slot.z, slot.w));
}

bool ShaderValues::ShowsCamera() const {
    return std::ranges::any_of(mEntries, [](const Entry& entry) {
        const auto* texture = std::get_if<Ref<Texture>>(&entry.Is);
        return texture && *texture && (*texture)->IsMultiplied();
    });
}

float ShaderValues::GetFloat(Property name) const { return ValueOr(Find(name), 0.0f); }

Vector4 ShaderValues::GetVector(Property name) const { return ValueOr(Find(name), Vector4()); }

Ref<Texture> ShaderValues::GetTexture(Property name) const { return ValueOr(Find(name), Ref<Texture>()); }

}  // namespace qd
