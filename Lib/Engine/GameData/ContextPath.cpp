#include "Lib/Engine/GameData/ContextPath.h"
#include "Platform/Base/MainThread.h"
#include <cassert>
#include <cstring>
#include <functional>

namespace qd {

static constexpr auto HASH_OF = [](const ContextName* name) { return name->Hash(); };
static uint32_t HashOf(std::string_view text) { return static_cast<uint32_t>(std::hash<std::string_view>()(text)); }

static ProbeTable<ContextName*>& Names() {
    static auto& names = *new ProbeTable<ContextName*>;         // never ends: paths kept in statics use it until the last moment
    return names;
}
static ContextName* FindName(std::string_view text, uint32_t hash) {
    return Names().Find(hash, [&](const ContextName* name) { return name->Hash() == hash && name->Text() == text; });
}

const ContextName* ContextName::Find(std::string_view text) { return FindName(text, HashOf(text)); }

ContextName& ContextName::Take(std::string_view text) {
    assert(MainThread::IsHere());
    const uint32_t hash = HashOf(text);
    if (ContextName* found = FindName(text, hash)) return *found;
    auto* name = new (::operator new(sizeof(ContextName) + text.size())) ContextName(hash, static_cast<uint32_t>(text.size()));
    std::memcpy(static_cast<void*>(name + 1), text.data(), text.size());
    Names().Add(name, HASH_OF);
    return *name;
}

void ContextName::End(ContextName& name) {
    assert(MainThread::IsHere());
    Names().Remove(&name, HASH_OF);
    ::operator delete(&name);
}

ContextPath::ContextPath(std::string_view text) : mText(text) {
    for (PathView path(text); path.HasMore(); ) mSteps.push_back(path.Next().Take());
}

}  // namespace qd
