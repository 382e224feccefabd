#include "Lib/Engine/GameData/Context.h"
#include "Lib/Core/Utils/StringFormat.h"
#include "Lib/Engine/GameData/ContextMap.h"
#include "Lib/Engine/GameData/RedirectedContextNode.h"
#include "Platform/Base/MainThread.h"
#include "Platform/Base/TypeInfo.h"
#include <cassert>

namespace qd {

using RedirectionType = RedirectedContextNode::RedirectionType;

// ---- The root of the tree ----

static Ref<Context>& KeptRoot() {
    // never destroyed, since destructors of static objects may still write to it
    static auto& root = *new Ref<Context>(New<ContextMap>());
    return root;
}

Context& Context::Root() { return *KeptRoot(); }

Context& Context::Scratch() { return *Root().Get("scratch"); }

std::string Context::Filled(std::string_view text, std::initializer_list<ContextValue> values) {
    Context& scratch = Scratch();
    int whole = 0, real = 0, texts = 0;
    for (const ContextValue& value : values)
        if (value.IsText()) scratch.SetPlainText("s" + ToText(texts++), value.Text());
        else if (value.GetKind() == ContextValue::Kind::FLOAT) scratch.SetItem("f" + ToText(real++), value);
        else scratch.SetItem("i" + ToText(whole++), value);
    return scratch.Process(text);
}

static void ReplaceRoot(Ref<Context> root) {
    RedirectedContextNode::ForgetTargets();
    const Ref<Context> old = std::exchange(KeptRoot(), std::move(root));
}

void Context::ResetStaticDataContext() { ReplaceRoot(New<ContextMap>()); }

void Context::SetRootContext(Ref<Context> root) {
    ReplaceRoot(std::move(root));
    Scratch();
}

static std::string ExpandAtRoot(std::string_view text) { return Context::Root().Process(text); }

void Context::Init() {
    log.Info("Resetting context");
    SetRootContext(New<ContextMap>());
    StringUtil::ExpandText.SetFunction<&ExpandAtRoot>();
}

// ---- Reading ----

// Most containers are plain maps. Their entries are found without a virtual call, which is faster.
inline ContextEntry* Context::EntryOf(const ContextKey& key, Fallbacks fallbacks) const {
    if (mIs >= Is::MAP)
        if (ContextEntry* entry = static_cast<const ContextMap*>(this)->FindAgain(key.Name())) return entry;
    return Find(key, fallbacks);
}

static Context* ContainerIn(const ContextEntry* entry) { return entry ? entry->Get().GetContext() : nullptr; }

Context* Context::Prototype() const {
    static const InternedKeyRef INHERITS("_inherits");
    return ContainerIn(EntryOf(ContextKey(*INHERITS.Get()), Fallbacks::NONE));
}

// Follows a step of a path that isn't a key. An empty step leads back to this container, in which the path began. A
// step with a slash, such as "/objects", continues at the root of the data tree.
ContextValue Context::ResolveSpecialStep(const ContextKey& key) {
    PathView rest(key.Text());
    if (!rest.StartsAtRoot()) return this;
    if (!rest.HasMore()) return &Root();
    ContextKey next;
    rest.Next(next);
    return Root().Step(Root(), next);
}

// Follows one step of a path, from the container `at`. Returns the next container, or the value that has this key.
ContextValue Context::Step(Context& at, const ContextKey& key) {
    if (key.IsSpecialStep()) return ResolveSpecialStep(key);
    const ContextEntry* found = at.EntryOf(key, Fallbacks::INCLUDED);
    if (!found) return {};
    if (!found->Node()) return found->Get();
    ContextNode* node = found->Node()->GetContextNode();
    return node && !node->IsContainer() ? node->GetValue() : ContextValue(node);
}

// Follows a path up to its last key, and returns the container in which to look that key up, or null if a container is
// missing. If the path leads through a value instead of a container, `value` receives it.
inline Context* Context::WalkToLast(PathView& path, ContextKey& key, ContextValue& value) const {
    Context& start = Start(path);
    Context* at = &start;
    for (path.Next(key); path.HasMore(); path.Next(key)) {
        const ContextValue led = start.Step(*at, key);
        if (!led.Node()) {
            path.Next(key);
            if (!path.HasMore()) value = led;
            else if (led) log.Error("key lookup [", key.Text(), "] on non-context");
            return nullptr;
        }
        at = static_cast<Context*>(led.Node());
    }
    return at;
}

ContextNode* Context::GetDataNode(PathView&& path) const {
    if (!path.HasMore()) return &Start(path);
    ContextKey key;
    ContextValue value;
    Context* parent = WalkToLast(path, key, value);
    if (!parent || key.IsSpecialStep()) return parent ? parent->ResolveSpecialStep(key).Node() : nullptr;
    ContextEntry* found = parent->EntryOf(key, Fallbacks::INCLUDED);
    return found ? found->MakeNode().GetContextNode() : nullptr;
}

Context* Context::Exists(PathView&& path) const {
    Context* at = &Start(path);
    for (ContextKey key; path.HasMore() && at; at = ContainerIn(at->EntryOf(key, Fallbacks::INCLUDED))) path.Next(key);
    return at;
}

Context& Context::At(PathView&& path) const {
    const std::string_view text = path.Text();
    if (Context* found = Exists(std::move(path))) return *found;
    throw Error("there is no container at '" + std::string(text) + "'");
}

// Follows a `ContextPath` through plain maps. This is fast, as it only looks for a key at the index where the key was
// last found. If this fails, it returns null. `at` is then the last container that was reached, and `path` the rest of
// the path.
inline ContextEntry* Context::FollowByCachedIndex(Context*& at, PathView& path) {
    while (at->mIs >= Is::MAP) {
        ContextEntry* entry = static_cast<ContextMap*>(at)->FindAgain(path.NameStep());
        if (!entry || path.IsAtLastName()) return entry;
        Context* next = ContainerIn(entry);
        if (!next) return nullptr;
        path.PassNameStep();
        at = next;
    }
    return nullptr;
}

ContextValue Context::Read(PathView& path, ReadAs as) const {
    Context* at = &Start(path);
    const ContextEntry* entry = FollowByCachedIndex(at, path);
    if (entry && !entry->Node()) return entry->Get();
    if (!path.IsAtLastName()) return at->ReadAll(path, as);
    const ContextKey key(*path.NameStep());
    // definitions store most of their values in a compact form, which has no entries
    if (at->mIs == Is::CONTAINER)
        if (const ContextValue value = at->ReadKey(key, as)) return value;
    return at->ReadLast(key, as);
}

ContextValue Context::ReadAll(PathView& path, ReadAs as) const {
    if (!path.HasMore()) return as == ReadAs::ITEM || as == ReadAs::RAW ? ContextValue(&Start(path)) : ContextValue();
    ContextKey key;
    ContextValue value;
    if (const Context* parent = WalkToLast(path, key, value)) {
        if (!key.IsSpecialStep()) return parent->ReadLast(key, as);
        PathView rest(key.Text());
        return parent->ReadAll(rest, as);
    }
    // A missing container is normal: an idle queue has no job, for example. Servers write "None" in such cases.
    const bool isNothing = !value || (value.IsText() && (value.Text().empty() || value.Text() == "None"));
    if (!isNothing && as == ReadAs::ITEM) log.Error("lookup get key [", key.Text(), "] on a non-context name []");
    return as == ReadAs::RAW ? value : ContextValue();
}

ContextValue Context::ReadLast(const ContextKey& key, ReadAs as) const {
    const Context* at = this;
    for (int steps = 0; at && steps < PROTOTYPES_MAX; ++steps) {
        const ContextEntry* found = at->EntryOf(key, Fallbacks::INCLUDED);
        if (found && !found->Node()) return found->Get();
        if (found && as == ReadAs::RAW) return found->Node()->GetRawValue();
        if (ContextNode* node = found ? found->Node()->GetContextNode() : nullptr) {
            const Context* inner = node->GetContext();
            if (!inner || as == ReadAs::ITEM) return node->GetValue();
            // The caller needs a plain value, but the key leads to a container. So the same key is looked up in that
            // container.
            at = inner;
            continue;
        }
        if (const ContextValue value = at->ReadKey(key, as)) return value;
        at = at->Prototype();
        // If a container lacks a key, its prototypes are searched: the containers to which "_inherits" leads. They may
        // compute the value without having an entry.
        for (; !found && at && steps < PROTOTYPES_MAX; ++steps, at = at->Prototype())
            if (const ContextValue value = at->ReadKey(key, as)) return value;
    }
    if (at) log.Error("Redirects or prototypes lead in a ring at the key: ", key.Text());
    return {};
}

template <class T> inline T Context::ReadOr(PathView& path, ReadAs as, T orElse) const {
    T value;
    return Read(path, as).Read(value) ? value : orElse;
}

int Context::GetValueOrElse(PathView&& path, int orElse) const { return ReadOr(path, ReadAs::INT, orElse); }

int64_t Context::GetValueOrElse(PathView&& path, int64_t orElse) const { return ReadOr(path, ReadAs::LONG, orElse); }

float Context::GetValueOrElse(PathView&& path, float orElse) const { return ReadOr(path, ReadAs::FLOAT, orElse); }

std::string Context::GetValueOrElse(PathView&& path, std::string_view orElse) const {
    return ReadOr(path, ReadAs::TEXT, std::string(orElse));
}

std::string Context::GetNonEmptyStringOrElse(PathView&& path, std::string_view orElse) const {
    std::string value = GetValueOrElse(std::move(path), orElse);
    return value.empty() ? std::string(orElse) : value;
}

ContextValue Context::GetRawValue(PathView&& path) const { return Read(path, ReadAs::RAW); }

ContextValue Context::GetDataWithNumbericScale(PathView&& path, float numbericScale) const {
    const ContextValue value = Read(path, ReadAs::ITEM);
    float number = 0;
    if (value.GetKind() == ContextValue::Kind::INT && value.Read(number))
        return ToInt(number * numbericScale + 0.00001f);
    if (value.GetKind() == ContextValue::Kind::FLOAT && value.Read(number)) return number * numbericScale;
    return value;
}

// ---- Writing ----

Ref<Context> Context::FindOrAdd(PathView&& path, Ref<Context> made) {
    assert(MainThread::IsHere());
    Ref<Context> at = &Start(path);
    ContextKey key;
    while (path.HasMore() && at) {
        path.Next(key);
        if (const ContextEntry* found = at->EntryOf(key, Fallbacks::INCLUDED)) {
            at = ContainerIn(found);
            continue;
        }
        Ref<Context> added = made && !path.HasMore() ? std::move(made) : Ref<Context>(New<ContextMap>());
        at->AddValue(key, added);
        at = std::move(added);
    }
    return at;
}

[[noreturn, gnu::cold]] static void ThrowNoContainer(std::string_view path, std::string_view key) {
    throw Error("can't write '" + std::string(path) + "': '" + std::string(key) + "' holds a value");
}

[[noreturn, gnu::cold]] static void ThrowWrongKind(std::string_view path, ContextValue present, ContextValue value) {
    throw Error("can't write " + std::string(KindName(value.GetKind())) + " to '" + std::string(path)
        + "', which holds " + std::string(KindName(present.GetKind())));
}

void Context::SetItem(PathView&& path, ContextValue value) {
    assert(MainThread::IsHere());
    Context* at = &Start(path);
    ContextEntry* entry = value.IsNumber() ? FollowByCachedIndex(at, path) : nullptr;
    if (!entry || at->mIs != Is::FREE_MAP) return at->Write(path, value);
    ContextNode* node = entry->Node();
    const bool isWritten = node ? node->mIs == Is::VALUE && static_cast<ValueContextNode*>(node)->SetValue(value)
                                : entry->KeepNumber(value);
    if (!isWritten) at->Write(path, value);
}

void Context::Write(PathView& path, ContextValue value) {
    const std::string_view whole = path.Text();
    Context* at = &Start(path);
    ContextKey key;
    if (path.HasMore()) path.Next(key);
    else if (at->mIs != Is::LIST) return;
    while (path.HasMore()) {
        const ContextEntry* found = at->EntryOf(key, Fallbacks::INCLUDED);
        if (!found) return at->AddContainersAndWrite(key, path, whole, value);
        at = ContainerIn(found);
        if (!at) ThrowNoContainer(whole, key.Text());
        path.Next(key);
    }
    if (!at->WriteKey(key, value)) ThrowWrongKind(whole, at->ReadLast(key, ReadAs::RAW), value);
}

// Creates the containers that are missing on the path, and writes the value. `Ref`s keep the new containers alive,
// since a container may refuse to store them.
void Context::AddContainersAndWrite(ContextKey& key, PathView& path, std::string_view whole, ContextValue value) {
    Ref<Context> at = this;
    for (; path.HasMore(); path.Next(key)) {
        const ContextEntry* found = at->EntryOf(key, Fallbacks::INCLUDED);
        const Ref<Context> next = found ? Ref<Context>(ContainerIn(found)) : Ref<Context>(New<ContextMap>());
        if (!found) at->AddValue(key, next);
        if (!next) ThrowNoContainer(whole, key.Text());
        at = next;
    }
    if (!at->WriteKey(key, value)) ThrowWrongKind(whole, at->ReadLast(key, ReadAs::RAW), value);
}

// Changes the existing entry, so that all objects that show this value stay bound to it.
bool Context::WriteKey(const ContextKey& key, ContextValue value) {
    const bool isRedirect = value.GetKind() == ContextValue::Kind::TEXT && value.Text().starts_with('>')
        && RedirectedContextNode::IsRedirectString(value.Text()) != RedirectionType::NONE;
    ContextEntry* present = EntryOf(key, Fallbacks::NONE);
    if (!present || isRedirect || value.Node()) return ReplaceKey(key, value, present);
    ContextNode* node = present->Node();
    if (node)
        return node->mIs == Is::VALUE ? static_cast<ValueContextNode*>(node)->SetValue(value)
                                      : ReplaceKey(key, value, present);
    if (!present->Get().Takes(value)) return false;
    present->Keep(value);
    return true;
}

// Creates a new entry, as a value can't become a container or a redirect (a reference to another path) in place.
bool Context::ReplaceKey(const ContextKey& key, ContextValue value, ContextEntry* present) {
    const RedirectionType type = value.GetKind() == ContextValue::Kind::TEXT
        ? RedirectedContextNode::IsRedirectString(value.Text())
        : RedirectionType::NONE;
    const bool isPlain = type == RedirectionType::NONE && !value.Node();
    const Ref<ContextNode> old = present ? present->Node() : nullptr;
    if (old && old->mIs == Is::REDIRECT) {
        auto& redirect = static_cast<RedirectedContextNode&>(*old);
        if (type == redirect.RedirType()) return redirect.SetPath(value.Text()), true;
        if (isPlain && !value.IsText()) return false;
        constexpr std::string_view KINDS[] = {"", "Normal", "Constant"};
        if (type != RedirectionType::NONE)
            log.Warn("Changing property '", key.Text(), "' from ", KINDS[static_cast<int>(redirect.RedirType())],
                " Redirect (", redirect.Text(), ") to ", KINDS[static_cast<int>(type)], " Redirect (", value, ")");
        else if (isPlain)
            log.Warn("Changing property '", key.Text(), "' from a redirect to a string. Original: ", redirect.Text(),
                ", New: ", value);
    } else if (old && old->IsContainer()) {
        if (isPlain) return log.Error("set value on a non-context name [] value [", value, "]"), true;
        const ContextNode& container = *old;
        if (type != RedirectionType::NONE)
            log.Error("Changing property '", key.Text(), "' from a ", TypeName(typeid(container)),
                " to a redirect to the following context: ", value, " (some binds may not update correctly)");
    } else if (present && type != RedirectionType::NONE) {
        const ContextValue text = old ? old->GetValue() : present->Get();
        if (text && !text.IsText()) return false;
        if (text)
            log.Warn("Changing property '", key.Text(), "' from a string context node to a redirect. Original: ", text,
                ", New: ", value);
    }
    if (type == RedirectionType::NONE) AddValue(key, value);
    else AddValue(key, New<RedirectedContextNode>(type, value.Text()));
    if (old) old->TriggerRebind();
    return true;
}

void Context::WriteFields(const void* data, const TypeInfo& type) {
    if (!data) return log.Warn("Unable to write reflected data for a null object");
    if (type.Base) WriteFields(data, type.Base());
    for (const Member& member : type.Members) {
        if (!member.Type) continue;
        const void* field = member.At(const_cast<void*>(data));
        if (member.Type == &FIELD_TYPE<int>) SetItem(member.Name, *static_cast<const int*>(field));
        else if (member.Type == &FIELD_TYPE<float>) SetItem(member.Name, *static_cast<const float*>(field));
        else if (member.Type == &FIELD_TYPE<bool>)
            SetItem(member.Name, static_cast<int>(*static_cast<const bool*>(field)));
        else if (member.Type == &FIELD_TYPE<std::string>) SetItem(member.Name, *static_cast<const std::string*>(field));
        else if (member.Type->Record) Get(member.Name)->WriteFields(field, member.Type->Record());
    }
}

void Context::ClearData(PathView&& path) {
    assert(MainThread::IsHere());
    if (!path.HasMore()) return;
    ContextKey key;
    ContextValue value;
    if (Context* parent = WalkToLast(path, key, value)) parent->RemoveKey(key);
}

// ---- Default versions of functions that derived classes override ----

ContextEntry* Context::Find(const ContextKey&, Fallbacks) const { return nullptr; }

ContextValue Context::ReadKey(const ContextKey&, ReadAs) const { return {}; }

void Context::AddValue(const ContextKey& key, ContextValue value) {
    log.Error("trying to set [", key.Text(), "]  any value [", value, "] on a non-context name []");
}

void Context::RemoveKey(const ContextKey&) {}

bool Context::AddChildBind(const ContextKey&, IBindable&) { return false; }

void Context::AddCustomBinds(IBindable&, BoundNodes&) {}

}  // namespace qd
