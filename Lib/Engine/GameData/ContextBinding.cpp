#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/GameData/ContextTemplate.h"
#include "Platform/Base/MainThread.h"
#include <cassert>

namespace qd {

static constexpr int BOUND_PLACEHOLDERS_MAX = 1000;     // of one bind string, with those in the texts that it names

void Context::SetContextBinds(ContextBinds& binds, IBindable& bindable, Context* parent, PathView contextPath, std::string_view value) {
    assert(MainThread::IsHere());
    binds.Remove(bindable);
    SetContextBindsInternal(bindable, parent, contextPath, value, binds, 0);
}

void Context::SetContextBindsInternal(IBindable& bindable, Context* parent, PathView contextPath, std::string_view value,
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
    parent = WalkAndBind(parent ? parent : &Root(), contextPath, bindable, binds);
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
        for (key = path.Next(); path.HasMore() && target; key = path.Next()) target = StepAndBind(target, key, bindable, binds);
        if (!target) continue;
        target->Bind(key, bindable, binds);
        ContextNode* named = target->FindNode(key, Fallbacks::INCLUDED);
        if (named) named = named->GetContextNode();
        if (named && named->IsContainer()) continue;
        const ContextValue text = named ? named->GetValue() : target->ReadKey(key, ReadAs::ITEM);
        if (text.GetKind() == ContextValue::Kind::TEXT && ContextTemplate::HasBrackets(text.Text()))
            SetContextBindsInternal(bindable, parent, "", std::string(text.Text()), binds, recurseDepth + 1);
    }
}

// Registers on whatever may lead elsewhere one day. A step that isn't there is left out.
Context* Context::StepAndBind(Context* at, const ContextKey& key, IBindable& bindable, ContextBinds& binds) {
    if (key.Text().starts_with('/')) return WalkAndBind(at, key.Text(), bindable, binds);
    ContextNode* found = key.Text().empty() ? nullptr : at->FindNode(key, Fallbacks::INCLUDED);
    if (!found) return at;
    if (at->AddChildBind(key, bindable)) binds.Add(*at);
    RegisterOnWay(*found, bindable, binds);
    if (found->IsContainer()) static_cast<Context*>(found)->AddCustomBinds(bindable, binds);
    return found->GetContext();
}

Context* Context::WalkAndBind(Context* at, PathView path, IBindable& bindable, ContextBinds& binds) {
    at = &at->Start(path);
    while (path.HasMore() && at) {
        const ContextKey key = path.Next();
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
        if (ContextNode* found = at->FindNode(key, Fallbacks::NONE)) {
            if (at->AddChildBind(key, bindable)) binds.Add(*at);
            RegisterOnWay(*found, bindable, binds);
            found = found->GetContextNode();
            if (found && found->AddBind(bindable)) return binds.Add(*found);
            if (found) {
                static_cast<Context*>(found)->AddCustomBinds(bindable, binds);
                log.Error("trying to bind a non-context name []");
            }
        }
        ContextNode* prototype = at->FindNode(ContextKey(*INHERITS.Get()), Fallbacks::NONE);
        if (!prototype) return;
        RegisterOnWay(*prototype, bindable, binds);
        at = prototype->GetContext();
    }
}

}  // namespace qd
