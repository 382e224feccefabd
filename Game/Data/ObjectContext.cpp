#include "Game/Data/ObjectContext.h"
#include "Game/Data/DefinitionPack.h"

namespace qd {

using Kind = Schema::Kind;

static ContextValue::Kind ValueKind(Kind kind) {
    static constexpr ContextValue::Kind KINDS[] = {
        ContextValue::Kind::TEXT, ContextValue::Kind::INT, ContextValue::Kind::LONG, ContextValue::Kind::FLOAT, ContextValue::Kind::NODE};
    return KINDS[static_cast<size_t>(kind)];
}

// Only what may be bound has a place in the tree; the rest is answered by `ReadKey`.
ContextEntry* ObjectContext::Find(const ContextKey& key, Fallbacks) const {
    const int slot = mSchema.SlotOf(key.Name());
    return slot >= mSchema.Begin(Kind::NODE) ? At(slot) : nullptr;
}

ContextValue ObjectContext::ReadKey(const ContextKey& key, ReadAs as) const {
    const int slot = mSchema.SlotOf(key.Name());
    if (slot < 0 || slot >= mSchema.Begin(Kind::NODE)) return {};
    const ContextEntry* entry = At(slot);
    ContextValue value = entry ? entry->Get() : ContextValue();
    if (!value) switch (mSchema.KindOf(slot)) {
        case Kind::INT: value = 0; break;
        case Kind::LONG: value = int64_t{0}; break;
        case Kind::FLOAT: value = 0.0f; break;
        default: return {};
    }
    if (as != ReadAs::LONG || value.GetKind() == ContextValue::Kind::LONG) return value;
    int64_t number = 0;
    float real = 0;
    if (value.IsText() && !FromText(value.Text(), number)) return {};
    if (value.IsNumber() && value.Read(real)) number = ToLong(real);
    return number;
}

bool ObjectContext::WriteKey(const ContextKey& key, ContextValue value) {
    const int slot = mSchema.SlotOf(key.Name());
    if (slot < 0 || !value || Schema::IsIgnored(key.Text())) return true;
    if (slot >= mSchema.Begin(Kind::NODE)) return Context::WriteKey(key, value);
    const bool fits = value.IsText() ? mSchema.KindOf(slot) == Kind::TEXT : value.GetKind() == ValueKind(mSchema.KindOf(slot));
    if (fits) Keep(slot, value);
    return true;
}

void ObjectContext::AddValue(const ContextKey& key, ContextValue value) {
    const int slot = mSchema.SlotOf(key.Name());
    if (slot >= mSchema.Begin(Kind::NODE)) Keep(slot, value);
}

void ObjectContext::Keep(int slot, ContextValue value) {
    if (ContextEntry* entry = At(slot)) return entry->Keep(value);
    const auto place = std::ranges::lower_bound(mValues, slot, {}, &Value::Slot);
    mValues.insert(place, {static_cast<uint16_t>(slot), ContextEntry(value)});
}

bool ObjectContext::TryUpdate(std::string_view key, ContextValue value) {
    if (mSchema.SlotOf(key) < 0) return false;
    SetItem(key, value);
    return true;
}

bool ObjectContext::NextKey(int& position, std::string& key) const {
    for (; position < mSchema.Count(); ++position) {
        if (!mSchema.IsFirst(position)) continue;
        const Kind kind = mSchema.KindOf(position);
        const bool isText = kind == Kind::TEXT, isNode = kind == Kind::NODE && !mSchema.IsCost();
        const ContextEntry* entry = isText || isNode ? At(position) : nullptr;
        if ((isNode && !entry) || (isText && (!entry || entry->Get().Text().empty()))) continue;
        key = mSchema.KeyAt(position++);
        return true;
    }
    return false;
}

void ObjectContext::TriggerRebind() {
    std::vector<Ref<ContextNode>> nodes;
    for (const Value& value : mValues)
        if (value.Entry.Node()) nodes.emplace_back(value.Entry.Node());
    for (const auto& node : nodes) node->TriggerRebind();
}

void ObjectContext::Serialize(Serializer& serializer) { DefinitionPack::SerializeObject(*this, serializer); }

// ---- Costs ----

std::string_view CostMulContext::GetMultiplierPath(std::string_view resource) {
    return resource == "Coins" ? "coins" : resource == "Time" ? "time" : "resources";
}
std::string CostMulContext::GetFullMultiplierMapPath(std::string_view resource) const {
    return fmt::format("{}.{}", mMul, GetMultiplierPath(resource));
}

int CostMulContext::ApplyMultiplier(int amount, std::string_view resource) const {
    static std::string path;                            // kept, so that reading takes no memory
    path.clear();
    fmt::format_to(std::back_inserter(path), "{}.{}.multiplier", mMul, GetMultiplierPath(resource));
    float multiplier = 1;
    if (resource == "Time" || !Root().TryGetValue(path, multiplier) || multiplier == 1) return amount;
    const float multiplied = multiplier * static_cast<float>(amount);
    return ToInt(multiplier < 1 ? std::ceil(multiplied) : std::floor(multiplied));
}

// An amount that may be bound, or nothing.
static ContextValue AmountIn(const ContextEntry* entry) {
    const auto* leaf = entry ? dynamic_cast<ValueContextNode*>(entry->Node()) : nullptr;
    return leaf ? leaf->GetValue() : entry && !entry->Node() ? entry->Get() : ContextValue();
}

// Who reads an amount doesn't find it but gets it from `ReadKey`, multiplied.
ContextEntry* CostMulContext::Find(const ContextKey& key, Fallbacks fallbacks) const {
    ContextEntry* found = ObjectContext::Find(key, fallbacks);
    return fallbacks == Fallbacks::INCLUDED && AmountIn(found) ? nullptr : found;
}

ContextValue CostMulContext::ReadKey(const ContextKey& key, ReadAs as) const {
    const ContextEntry* entry = ObjectContext::Find(key, Fallbacks::NONE);
    const ContextValue value = entry ? AmountIn(entry) : ObjectContext::ReadKey(key, as);
    int amount = 0;
    if (as == ReadAs::RAW || value.GetKind() != ContextValue::Kind::INT || !value.Read(amount)) return value;
    return ApplyMultiplier(amount, key.Text());
}

void CostMulContext::AddCustomBinds(IBindable& bindable, ContextBinds& binds) {
    SetContextBindsInternal(bindable, &Root(), GetFullMultiplierMapPath("Ore"), "[multiplier]", binds, 0);      // all resources have the same one
}

void CostMulContext::Serialize(Serializer& serializer) {
    serializer.SerializeString(mMul);
    ObjectContext::Serialize(serializer);
}

}  // namespace qd
