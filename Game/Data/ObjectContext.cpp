/*
 * Stores a definition's data by the slot numbers of its schema instead of by key. Slots below the
 * first node slot hold plain values in `mValues`, and the others hold entries in `mNodes`;
 * insertions keep both lists in slot order. Reads of plain values turn a key into a slot and then
 * into a `ContextValue`, and writes go the opposite way after a check of the kind. A price builds
 * on this and multiplies its whole amounts when they are read, so the stored amounts stay
 * unmodified.
 */
#include "Game/Data/ObjectContext.h"
#include "Game/Data/DefinitionPack.h"

namespace qd {

using Kind = Schema::Kind;

Ref<DefinitionStringPool> DefinitionStringPool::Current = New<DefinitionStringPool>();

// Most values of a definition are stored without a `ContextEntry`, so this function returns null for them. Use
// `ReadKey` to read them. Interface elements can't be bound to these values.
ContextEntry* ObjectContext::Find(const ContextKey& key, Fallbacks) const {
    if (mNodes.empty()) return nullptr;
    const int slot = mSchema.SlotOf(key.Name());
    // A key that the schema doesn't know has a negative slot and fails this test too.
    Node* node = slot >= mSchema.Begin(Kind::NODE) ? At(mNodes, slot) : nullptr;
    return node ? &node->Entry : nullptr;
}

// The schema, not the value, knows which member is in use. An INT is kept in `Long` and narrowed
// here.
inline ContextValue ObjectContext::ToContextValue(const Value& value) const {
    switch (mSchema.KindOf(value.Slot)) {
        case Kind::TEXT: return value.GetText();
        case Kind::INT: return static_cast<int>(value.Long);
        case Kind::LONG: return value.Long;
        case Kind::FLOAT: return value.Float;
        default: return {};
    }
}

// For a slot without a stored value, text gives an empty result, while a number gives what a new
// `Value` holds.
ContextValue ObjectContext::ValueAt(int slot) const {
    if (const Value* value = At(mValues, slot)) return ToContextValue(*value);
    if (mSchema.KindOf(slot) == Kind::TEXT) return {};
    Value none;
    none.Slot = static_cast<uint16_t>(slot);
    return ToContextValue(none);
}

// Most definitions of one kind have the same keys. So the search begins where the key was found in the last definition.
inline ContextValue ObjectContext::ValueOf(const InternedKey& key) const {
    // This place belongs to the key, not to the object, so it is only a hint. The bounds and the
    // slot are checked before use, and a wrong hint merely costs a normal search.
    uint32_t& place = key.LastPlace;
    if (place < mValues.size() && mSchema.IsSlotOf(mValues[place].Slot, key)) return ToContextValue(mValues[place]);
    const int slot = mSchema.SlotOf(&key);
    if (slot < 0) return {};
    if (const Value* found = At(mValues, slot)) place = static_cast<uint32_t>(found - mValues.data());
    return ValueAt(slot);
}

ContextValue ObjectContext::ReadKey(const ContextKey& key, ReadAs as) const {
    const ContextValue value = key.Name() ? ValueOf(*key.Name()) : ContextValue();
    // Only a request for LONG converts anything: the text "1200" becomes 1200, and text that can't
    // be parsed gives an empty value.
    if (as != ReadAs::LONG || !value || value.GetKind() == ContextValue::Kind::LONG) return value;
    int64_t number = 0;
    float real = 0;
    if (value.IsText() && !FromText(value.Text(), number)) return {};
    if (value.IsNumber() && value.Read(real)) number = ToLong(real);
    return number;
}

bool ObjectContext::WriteKey(const ContextKey& key, ContextValue value) {
    const int slot = mSchema.SlotOf(key.Name());
    // True doesn't mean that something was stored: unknown keys, empty values and ignored keys are
    // dropped here without an error.
    if (slot < 0 || !value || Schema::IsIgnored(key.Text())) return true;
    if (slot >= mSchema.Begin(Kind::NODE)) return Context::WriteKey(key, value);
    const Kind kind = mSchema.KindOf(slot);
    Value next;
    next.Slot = static_cast<uint16_t>(slot);
    int whole = 0;
    bool fits = false;
    // The kind of the value must equal that of the slot. There is no conversion, so an INT for a
    // FLOAT slot is dropped.
    switch (value.GetKind()) {
        case ContextValue::Kind::INT:
            fits = kind == Kind::INT && value.Read(whole);
            next.Long = whole;
            break;
        case ContextValue::Kind::LONG: fits = kind == Kind::LONG && value.Read(next.Long); break;
        case ContextValue::Kind::FLOAT: fits = kind == Kind::FLOAT && value.Read(next.Float); break;
        default: fits = kind == Kind::TEXT && value.IsText();
    }
    // Also true if the slot is absent and the new value equals its default, so such values take no
    // space.
    if (!fits || value == ValueAt(slot)) return true;
    // Comes after the checks, so that rejected or unchanged text doesn't enter the pool.
    if (value.IsText()) next.SetText(mTexts->Keep(value.Text()));
    // A new value goes before the first higher slot: 7 is put between 5 and 9.
    if (Value* present = At(mValues, slot)) *present = next;
    else mValues.insert(std::ranges::upper_bound(mValues, slot, {}, &Value::Slot), next);
    return true;
}

void ObjectContext::AddValue(const ContextKey& key, ContextValue value) {
    const int slot = mSchema.SlotOf(key.Name());
    // Takes only node slots; plain and unknown keys are ignored.
    if (slot < mSchema.Begin(Kind::NODE)) return;
    if (Node* present = At(mNodes, slot)) return present->Entry.Keep(value);
    mNodes.insert(
        std::ranges::upper_bound(mNodes, slot, {}, &Node::Slot), {static_cast<uint16_t>(slot), ContextEntry(value)});
}

bool ObjectContext::TryUpdate(std::string_view key, ContextValue value) {
    if (mSchema.SlotOf(key) < 0) return false;
    SetItem(key, value);
    return true;
}

// `position` is the caller's cursor and moves past the returned key, so the next call goes on from
// there. Numbers are listed even when nothing is stored for them; empty texts are not, nor are
// absent nodes, except in the schema of a price.
bool ObjectContext::NextKey(int& position, std::string& key) const {
    for (; position < mSchema.Count(); ++position) {
        if (!mSchema.IsFirst(position)) continue;
        const Kind kind = mSchema.KindOf(position);
        const bool isText = kind == Kind::TEXT, isNode = kind == Kind::NODE && !mSchema.IsCost();
        if ((isNode && !At(mNodes, position)) || (isText && ValueAt(position).Text().empty())) continue;
        key = mSchema.KeyAt(position++);
        return true;
    }
    return false;
}

void ObjectContext::TriggerRebind() {
    // The references are collected first, so a rebind that changes `mNodes` can neither break the
    // loop nor free a node that is still to be visited.
    std::vector<Ref<ContextNode>> nodes;
    for (const Node& node : mNodes)
        if (node.Entry.Node()) nodes.emplace_back(node.Entry.Node());
    for (const auto& node : nodes) node->TriggerRebind();
}

void ObjectContext::Serialize(Serializer& serializer) { DefinitionPack::SerializeObject(*this, serializer); }

// ---- Costs ----

std::string_view CostMulContext::GetMultiplierPath(std::string_view resource) {
    if (resource == "Coins") return "coins";
    return resource == "Time" ? "time" : "resources";
}

std::string CostMulContext::GetFullMultiplierMapPath(std::string_view resource) const {
    return fmt::format("{}.{}", mMul, GetMultiplierPath(resource));
}

int CostMulContext::ApplyMultiplier(int amount, std::string_view resource) const {
    static std::string path;  // static, so that reading allocates no memory
    path.clear();
    fmt::format_to(std::back_inserter(path), "{}.{}.multiplier", mMul, GetMultiplierPath(resource));
    float multiplier = 1;
    // Times are never multiplied, and without a modifier the amount stays as it is.
    if (resource == "Time" || !Root().TryGetValue(path, multiplier) || multiplier == 1) return amount;
    const float multiplied = multiplier * static_cast<float>(amount);
    // Rounds towards the unmodified amount: 5 times 0.5 is 2.5 and gives 3, while 5 times 1.5 is
    // 7.5 and gives 7.
    return ToInt(multiplier < 1 ? std::ceil(multiplied) : std::floor(multiplied));
}

// An amount may be in a value node or directly in the entry. Any other node isn't an amount and
// gives an empty value.
static ContextValue AmountIn(const ContextEntry* entry) {
    const auto* leaf = entry ? dynamic_cast<ValueContextNode*>(entry->Node()) : nullptr;
    if (leaf) return leaf->GetValue();
    return entry && !entry->Node() ? entry->Get() : ContextValue();
}

// Returns null for the amounts of a price. Callers then use `ReadKey`, which multiplies an amount by the price
// modifier.
ContextEntry* CostMulContext::Find(const ContextKey& key, Fallbacks fallbacks) const {
    ContextEntry* found = ObjectContext::Find(key, fallbacks);
    return fallbacks == Fallbacks::INCLUDED && AmountIn(found) ? nullptr : found;
}

ContextValue CostMulContext::ReadKey(const ContextKey& key, ReadAs as) const {
    // Calls the base version, because the override above can hide the very entry that is needed
    // here.
    const ContextEntry* entry = ObjectContext::Find(key, Fallbacks::NONE);
    const ContextValue value = entry ? AmountIn(entry) : ObjectContext::ReadKey(key, as);
    int amount = 0;
    if (as == ReadAs::RAW || value.GetKind() != ContextValue::Kind::INT || !value.Read(amount)) return value;
    return ApplyMultiplier(amount, key.Text());
}

// Most amounts of a price have no `ContextEntry` of their own, so a widget can't be bound to one of them. It is bound
// to the whole price instead, and is updated here.
bool CostMulContext::WriteKey(const ContextKey& key, ContextValue value) {
    // Keeps this price alive until the return, even if the write or the update releases the last
    // other reference.
    const Ref<ContextNode> alive(this);
    // Must be determined before the write, and with the raw amount, since a multiplied one would
    // differ from `value` even without a change.
    const bool isNew = mBinds && ObjectContext::ReadKey(key, ReadAs::RAW) != value;
    if (!ObjectContext::WriteKey(key, value)) return false;
    // Checked again because the write may have removed the bindings.
    if (isNew && mBinds) mBinds->Update();
    return true;
}

// Binds the widget both to this price and to the path of its modifier, so a change of either can
// refresh it.
void CostMulContext::AddCustomBinds(IBindable& bindable, BoundNodes& binds) {
    binds.Add(*this);
    AddBind(bindable);
    // the same modifier applies to all resources
    SetContextBindsInternal(bindable, &Root(), GetFullMultiplierMapPath("Ore"), "[multiplier]", binds, 0);
}

void CostMulContext::Serialize(Serializer& serializer) {
    // The path of the modifier precedes the amounts in the serialized form, so this order must be
    // kept.
    serializer.SerializeString(mMul);
    ObjectContext::Serialize(serializer);
}

}  // namespace qd
