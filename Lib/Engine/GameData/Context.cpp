#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/GameData/ContextMap.h"
#include "Lib/Engine/GameData/RedirectedContextNode.h"
#include "Platform/Base/MainThread.h"
#include <cassert>

namespace qd {

using RedirectionType = RedirectedContextNode::RedirectionType;

// ---- Roots ----

static Ref<Context>& KeptRoot() {
    static auto& root = *new Ref<Context>(New<ContextMap>());     // never ends: statics may still write to it
    return root;
}
Context& Context::Root() { return *KeptRoot(); }
Context& Context::Scratch() { return *Root().Get("scratch"); }

void Context::SetRootContext(Ref<Context> root) {
    const Ref<Context> old = std::exchange(KeptRoot(), std::move(root));
    Scratch();
}
void Context::ResetStaticDataContext() { const Ref<Context> old = std::exchange(KeptRoot(), New<ContextMap>()); }
void Context::Init() {
    log.Info("Resetting context");
    SetRootContext(New<ContextMap>());
}

// ---- Reading ----

Context* Context::Prototype() const {
    static const NameRef INHERITS("_inherits");
    ContextNode* prototype = FindNode(ContextKey(*INHERITS.Get()), Fallbacks::NONE);
    return prototype ? prototype->GetContext() : nullptr;
}

// Where a step leads that isn't a key: an empty one to this container, where the walk began, one with a slash to the root.
ContextNode* Context::StepBack(const ContextKey& key) {
    PathView rest(key.Text());
    if (!rest.StartsAtRoot()) return this;
    ContextNode* found = rest.HasMore() ? Root().Step(&Root(), rest.Next()) : &Root();
    return AsContext(found);
}

// One step on the way through `at`, which is no redirect.
inline ContextNode* Context::Step(ContextNode* at, const ContextKey& key) {
    if (key.LeadsBack()) return StepBack(key);
    if (!at->IsContainer()) {
        log.Error("key lookup [", key.Text(), "] on non-context");
        return at;
    }
    ContextNode* found = static_cast<Context*>(at)->FindNode(key, Fallbacks::INCLUDED);
    return found ? found->GetContextNode() : nullptr;
}

// The node in which the last key of the path is to be looked up; null when the way there ends.
ContextNode* Context::WalkToLast(PathView& path, ContextKey& key) const {
    Context& start = Start(path);
    ContextNode* at = &start;
    for (key = path.Next(); path.HasMore() && at; key = path.Next()) at = start.Step(at, key);
    return at;
}

ContextNode* Context::GetDataNode(PathView path) const {
    Context& start = Start(path);
    ContextNode* at = &start;
    while (path.HasMore() && at) at = start.Step(at, path.Next());
    return at;
}

Context* Context::Exists(PathView path) const {
    Context* at = &Start(path);
    while (path.HasMore() && at) {
        ContextNode* found = at->FindNode(path.Next(), Fallbacks::INCLUDED);
        at = found ? found->GetContext() : nullptr;
    }
    return at;
}

ContextValue Context::Read(PathView path, ReadAs as) const {
    if (!path.HasMore()) return as == ReadAs::ITEM || as == ReadAs::RAW ? ContextValue(&Start(path)) : ContextValue();
    ContextKey key;
    ContextNode* parent = WalkToLast(path, key);
    if (!parent) return {};
    if (const Context* context = parent->GetContext()) return context->ReadLast(key, as);
    if (as == ReadAs::RAW) return parent->GetRawValue();
    if (as == ReadAs::ITEM) log.Error("lookup get key [", key.Text(), "] on a non-context name []");
    return {};
}

ContextValue Context::ReadLast(const ContextKey& key, ReadAs as) const {
    const Context* at = this;
    for (int steps = 0; at && steps < PROTOTYPES_MAX; ++steps) {
        ContextNode* found = at->FindNode(key, Fallbacks::INCLUDED);
        if (found && as == ReadAs::RAW) return found->GetRawValue();
        if (ContextNode* node = found ? found->GetContextNode() : nullptr) {
            const Context* inner = node->GetContext();
            if (!inner || as == ReadAs::ITEM) return node->GetValue();
            at = inner;                                 // "type" of an object whose type leads to a definition: the definition's
            continue;
        }
        if (const ContextValue value = at->ReadKey(key, as)) return value;
        at = at->Prototype();
        for (; !found && at && steps < PROTOTYPES_MAX; ++steps, at = at->Prototype())   // none of these has a node for it
            if (const ContextValue value = at->ReadKey(key, as)) return value;
    }
    if (at) log.Error("Redirects or prototypes lead in a ring at the key: ", key.Text());
    return {};
}

std::string Context::GetNonEmptyStringOrElse(PathView path, std::string_view orElse) const {
    std::string value = GetValueOrElse(path, orElse);
    return value.empty() ? std::string(orElse) : value;
}

ContextValue Context::GetRawValue(PathView path) const { return Read(path, ReadAs::RAW); }

ContextValue Context::GetDataWithNumbericScale(PathView path, float numbericScale) const {
    const ContextValue value = Item(path);
    float number = 0;
    if (value.GetKind() == ContextValue::Kind::INT && value.Read(number)) return ToInt(number * numbericScale + 0.00001f);
    if (value.GetKind() == ContextValue::Kind::FLOAT && value.Read(number)) return number * numbericScale;
    return value;
}

// ---- Writing ----

Ref<Context> Context::FindOrAdd(PathView path, Ref<Context> made) {
    assert(MainThread::IsHere());
    Ref<Context> at = &Start(path);
    while (path.HasMore() && at) {
        const ContextKey key = path.Next();
        if (ContextNode* found = at->FindNode(key, Fallbacks::INCLUDED)) {
            at = found->GetContext();
            continue;
        }
        Ref<Context> added = made && !path.HasMore() ? std::move(made) : Ref<Context>(New<ContextMap>());
        at->AddNodeValue(key, added);
        at = std::move(added);
    }
    return at;
}

void Context::SetItem(PathView path, const ContextValue& value) {
    assert(MainThread::IsHere());
    const std::string_view whole = path.Text();
    Context* at = &Start(path);
    ContextKey key;
    if (path.HasMore()) key = path.Next();
    else if (at->mIs != Is::LIST) return;
    Ref<Context> added;                                 // a parent may refuse to keep it
    for (; path.HasMore(); key = path.Next()) {
        if (ContextNode* found = at->FindNode(key, Fallbacks::INCLUDED)) at = found->GetContext();
        else {
            Ref<Context> child = New<ContextMap>();
            at->AddNodeValue(key, child);
            at = child.Get();
            added = std::move(child);
        }
        if (!at) throw Error("can't write '" + std::string(whole) + "': '" + std::string(key.Text()) + "' holds a value");
    }
    if (at->WriteKey(key, value)) return;
    throw Error("can't write " + std::string(KindName(value.GetKind())) + " to '" + std::string(whole) + "', which holds "
        + std::string(KindName(at->GetRawValue(key.Text()).GetKind())));
}

// Changes the value in place, so that those who are bound stay bound; a change between value, redirect and container
// replaces the node.
bool Context::WriteKey(const ContextKey& key, const ContextValue& value) {
    const RedirectionType type = value.GetKind() == ContextValue::Kind::TEXT
        ? RedirectedContextNode::IsRedirectString(value.Text()) : RedirectionType::NONE;
    const auto make = [&]() -> Ref<ContextNode> {
        if (value.Node()) return value.Node();
        if (type == RedirectionType::NONE) return New<ValueContextNode>(value);
        return New<RedirectedContextNode>(type, value.Text());
    };
    ContextNode* present = FindNode(key, Fallbacks::NONE);
    if (!present) return AddNodeValue(key, make()), true;
    if (present->mIs == Is::VALUE && type == RedirectionType::NONE && !value.Node())
        return static_cast<ValueContextNode*>(present)->SetValue(value);

    const Ref<ContextNode> old = present;
    bool replaces = value.Node();
    if (old->mIs == Is::REDIRECT) {
        auto& redirect = static_cast<RedirectedContextNode&>(*old);
        if (type == redirect.RedirType()) return redirect.SetPath(value.Text()), true;
        if (!value.IsText() && !replaces) return false;
        replaces = true;
        if (type != RedirectionType::NONE) {
            constexpr std::string_view KINDS[] = {"", "Normal", "Constant"};
            log.Warn("Changing property '", key.Text(), "' from ", KINDS[static_cast<int>(redirect.RedirType())], " Redirect (", redirect.Text(),
                ") to ", KINDS[static_cast<int>(type)], " Redirect (", value, ")");
        } else if (value.IsText()) {
            log.Warn("Changing property '", key.Text(), "' from a redirect to a string. Original: ", redirect.Text(), ", New: ", value);
        }
    } else if (old->mIs == Is::VALUE) {
        const ContextValue text = old->GetValue();
        if (text.IsText() && type != RedirectionType::NONE)
            log.Warn("Changing property '", key.Text(), "' from a string context node to a redirect. Original: ", text, ", New: ", value);
        if (!text.IsText() && text && !replaces) return false;
        replaces = true;
    } else if (type != RedirectionType::NONE) {
        log.Error("Changing property '", key.Text(), "' from a ", TypeName(typeid(*old)), " to a redirect to the following context: ", value,
            " (some binds may not update correctly)");
        replaces = true;
    }
    if (!replaces) return log.Error("set value on a non-context name [] value [", value, "]"), true;
    AddNodeValue(key, make());
    old->TriggerRebind();
    return true;
}

void Context::ClearData(PathView path) {
    assert(MainThread::IsHere());
    if (!path.HasMore()) return;
    ContextKey key;
    ContextNode* parent = WalkToLast(path, key);
    if (Context* context = parent ? parent->GetContext() : nullptr) context->RemoveKey(key);
}

// ---- What a container does unless its kind knows better ----

ContextNode* Context::FindNode(const ContextKey&, Fallbacks) const { return nullptr; }
ContextValue Context::ReadKey(const ContextKey&, ReadAs) const { return {}; }
void Context::AddNodeValue(const ContextKey& key, Ref<ContextNode>) { log.Error("trying to set [", key.Text(), "]  node value [] on a non-context name []"); }
void Context::RemoveKey(const ContextKey&) {}
bool Context::AddChildBind(const ContextKey&, IBindable&) { return false; }
void Context::AddCustomBinds(IBindable&, ContextBinds&) {}

}  // namespace qd
