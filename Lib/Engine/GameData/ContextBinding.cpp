#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/GameData/ContextTemplate.h"
#include "Platform/Base/MainThread.h"
#include <cassert>

namespace qd {

static constexpr int BOUND_PLACEHOLDERS_MAX = 1000;     // of one bind string, with those in the texts that it names

void Context::SetContextBinds(ContextBinds& binds, IBindable& bindable, Context* parent, PathView&& contextPath, std::string_view value) {
    assert(MainThread::IsHere());
    binds.Remove(bindable);
    SetContextBindsInternal(bindable, parent, std::move(contextPath), value, binds, 0);
}

void Context::SetContextBindsInternal(IBindable& bindable, Context* parent, PathView&& contextPath, std::string_view value,
        ContextBinds& binds, int recurseDepth) {
    static int nested = 0, placeholdersLeft = 0;
    struct Nesting {
        Nesting() { if (nested++ == 0) placeholdersLeft = BOUND_PLACEHOLDERS_MAX; }
        ~Nesting() { --nested; }
    } nesting;
    if (placeholdersLeft < 0) return;                   // given up, and reported
    if (recurseDepth > PROCESS_RECURSE_MAX || placeholdersLeft == 0) {
        placeholdersLeft = -1;
        log.Info("SetContextBinds has recursed too many times, current string: ", value, ", path: ", contextPath.Text());
        return log.Remote("CRITICAL.Context.SetContextBindsInternal", "SetContextBinds(...) has recursively called itself more than ",
            PROCESS_RECURSE_MAX, " times. (see log for more info)");
    }
    if (value.empty()) return;
    parent = WalkAndBind(parent ? parent : &Root(), std::move(contextPath), bindable, binds);
    if (!parent || !ContextTemplate::HasBrackets(value)) return;
    const auto parsed = ContextTemplate::Of(value);
    for (const auto& placeholder : parsed->Placeholders) {
        if (placeholdersLeft <= 0) return SetContextBindsInternal(bindable, parent, "", value, binds, recurseDepth + 1);     // says so
        --placeholdersLeft;
        if (placeholder.In) {
            if (Context* inner = WalkAndBind(parent, *placeholder.In, bindable, binds))
                SetContextBindsInternal(bindable, inner, "", placeholder.Inner, binds, recurseDepth + 1);
            continue;
        }
        PathView path = placeholder.Path;
        if (!path.HasMore()) continue;
        ContextKey key;
        Context* target = &parent->Start(path);
        for (path.Next(key); path.HasMore() && target; path.Next(key)) target = StepAndBind(target, key, bindable, binds);
        if (!target) continue;
        target->Bind(key, bindable, binds);
        const ContextEntry* named = target->Find(key, Fallbacks::INCLUDED);
        ContextNode* node = named && named->Node() ? named->Node()->GetContextNode() : nullptr;
        if (node && node->IsContainer()) continue;
        const ContextValue text = node ? node->GetValue() : named ? named->Get() : target->ReadKey(key, ReadAs::ITEM);
        if (text.GetKind() == ContextValue::Kind::TEXT && ContextTemplate::HasBrackets(text.Text()))
            SetContextBindsInternal(bindable, parent, "", std::string(text.Text()), binds, recurseDepth + 1);
    }
}

// Registers on whatever may lead elsewhere one day. A step that isn't there is left out.
Context* Context::StepAndBind(Context* at, const ContextKey& key, IBindable& bindable, ContextBinds& binds) {
    if (key.Text().starts_with('/')) return WalkAndBind(at, key.Text(), bindable, binds);
    const ContextEntry* found = key.Text().empty() ? nullptr : at->Find(key, Fallbacks::INCLUDED);
    if (!found) return at;
    ContextNode* node = found->Node();
    if (at->AddChildBind(key, bindable)) binds.Add(*at);
    if (!node) return nullptr;
    RegisterOnWay(*node, bindable, binds);
    if (node->IsContainer()) static_cast<Context*>(node)->AddCustomBinds(bindable, binds);
    return node->GetContext();
}

Context* Context::WalkAndBind(Context* at, PathView&& path, IBindable& bindable, ContextBinds& binds) {
    at = &at->Start(path);
    ContextKey key;
    while (path.HasMore() && at) {
        path.Next(key);
        at = StepAndBind(at, key, bindable, binds);
        if (!at && path.HasMore()) log.Error("key lookup [", key.Text(), "] on non-context");
    }
    return at;
}

void Context::RegisterOnWay(ContextNode& node, IBindable& bindable, ContextBinds& binds) {
    if (node.mIs != Is::REDIRECT && node.mIs != Is::LIST) return;
    node.AddBind(bindable);
    binds.Add(node);
}

void Context::Bind(const ContextKey& key, IBindable& bindable, ContextBinds& binds) {
    static const NameRef INHERITS("_inherits");
    Context* at = this;
    for (int steps = 0; at && steps < PROTOTYPES_MAX; ++steps) {
        at->AddCustomBinds(bindable, binds);
        if (ContextEntry* found = at->Find(key, Fallbacks::NONE)) {
            ContextNode* node = &found->MakeNode();
            if (at->AddChildBind(key, bindable)) binds.Add(*at);
            RegisterOnWay(*node, bindable, binds);
            node = node->GetContextNode();
            if (node && node->AddBind(bindable)) return binds.Add(*node);
            if (node) {
                static_cast<Context*>(node)->AddCustomBinds(bindable, binds);
                log.Error("trying to bind a non-context name []");
            }
        }
        const ContextEntry* prototype = at->Find(ContextKey(*INHERITS.Get()), Fallbacks::NONE);
        if (!prototype || !prototype->Node()) return;
        RegisterOnWay(*prototype->Node(), bindable, binds);
        at = prototype->Node()->GetContext();
    }
}

}  // namespace qd
