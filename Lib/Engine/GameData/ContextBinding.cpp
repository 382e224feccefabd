#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/GameData/ContextMap.h"
#include "Lib/Engine/GameData/ContextTemplate.h"
#include "Lib/Engine/GameData/RedirectedContextNode.h"
#include "Platform/Base/MainThread.h"
#include <cassert>

namespace qd {

// ---- Binding to keys that don't exist yet ----

// If `at` is a map, notifies `bindable` when the missing key is added to it.
static void Await(Context& at, const ContextKey& key, IBindable& bindable, BoundNodes& binds) {
    auto* map = dynamic_cast<ContextMap*>(&at);
    if (!map) return;
    const Ref<ContextNode> awaited = map->FindOrAwait(key);
    binds.Add(*awaited);
    awaited->AddBind(bindable);
}

static void AwaitTarget(const RedirectedContextNode& redirect, IBindable& bindable, BoundNodes& binds) {
    const std::string target(redirect.GetRedirectPath());
    PathView path(target);
    ContextKey key;
    for (Context* at = &Context::Root(); at && path.HasMore();) {
        path.Next(key);
        const ContextEntry* found = at->Find(key, Context::Fallbacks::INCLUDED);
        if (!found) return Await(*at, key, bindable, binds);
        at = found->Get().GetContext();
    }
}

// ---- Binding to existing nodes ----

void Context::SetContextBinds(
    BoundNodes& binds, IBindable& bindable, Context* parent, PathView&& contextPath, std::string_view value) {
    assert(MainThread::IsHere());
    binds.Remove(bindable);
    SetContextBindsInternal(bindable, parent, std::move(contextPath), value, binds, 0);
}

void Context::SetContextBindsInternal(IBindable& bindable, Context* parent, PathView&& contextPath,
    std::string_view value, BoundNodes& binds, int recurseDepth) {
    static int nested = 0, placeholdersLeft = 0;

    struct Nesting {
        Nesting() {
            if (nested++ == 0) placeholdersLeft = ContextTemplate::PLACEHOLDERS_MAX;
        }

        ~Nesting() { --nested; }
    } nesting;

    if (placeholdersLeft < 0) return;  // there were too many placeholders, which has been reported
    if (recurseDepth > PROCESS_RECURSE_MAX || placeholdersLeft == 0) {
        placeholdersLeft = -1;
        log.Info(
            "SetContextBinds has recursed too many times, current string: ", value, ", path: ", contextPath.Text());
        return log.Remote("CRITICAL.Context.SetContextBindsInternal",
            "SetContextBinds(...) has recursively called itself more than ", PROCESS_RECURSE_MAX,
            " times. (see log for more info)");
    }
    if (value.empty()) return;
    // a `Ref`, since objects that are notified below may remove this container from the data tree
    const Ref<Context> at = WalkAndBind(parent ? parent : &Root(), std::move(contextPath), bindable, binds);
    if (!at || !ContextTemplate::HasBrackets(value)) return;
    const auto parsed = ContextTemplate::Of(value);
    for (const auto& placeholder : parsed->Placeholders) {
        // There are too many placeholders. The next call reports this.
        if (placeholdersLeft <= 0)
            return SetContextBindsInternal(bindable, at.Get(), "", value, binds, recurseDepth + 1);
        --placeholdersLeft;
        if (placeholder.In) {
            if (const Ref<Context> inner = WalkAndBind(at, *placeholder.In, bindable, binds))
                SetContextBindsInternal(bindable, inner.Get(), "", placeholder.Inner, binds, recurseDepth + 1);
            continue;
        }
        PathView path = placeholder.Path;
        if (!path.HasMore()) continue;
        ContextKey key;
        Ref<Context> target = &at->Start(path);
        for (path.Next(key); path.HasMore() && target; path.Next(key))
            target = StepAndBind(target, key, bindable, binds);
        if (!target) continue;
        target->Bind(key, bindable, binds);
        ContextValue text = target->Step(*target, key);
        if (!text) text = target->ReadKey(key, ReadAs::ITEM);
        if (text.GetKind() == ContextValue::Kind::TEXT && ContextTemplate::HasBrackets(text.Text()))
            SetContextBindsInternal(bindable, at.Get(), "", std::string(text.Text()), binds, recurseDepth + 1);
        for (const std::string& choice : placeholder.Choices)
            SetContextBindsInternal(bindable, at.Get(), "", choice, binds, recurseDepth + 1);
    }
}

// Follows one step of a path, and notifies `bindable` from now on if something changes there. Null if there is nothing
// at this step yet.
Ref<Context> Context::StepAndBind(
    const Ref<Context>& at, const ContextKey& key, IBindable& bindable, BoundNodes& binds) {
    if (key.Text().starts_with('/')) return WalkAndBind(at, key.Text(), bindable, binds);
    if (key.Text().empty()) return at;
    ContextEntry* found = at->Find(key, Fallbacks::INCLUDED);
    if (!found) {
        Await(*at, key, bindable, binds);
        return nullptr;
    }
    const Ref<ContextNode> node = &found->MakeNode();
    if (at->AddChildBind(key, bindable)) binds.Add(*at);
    RegisterOnWay(*node, bindable, binds);
    if (node->IsContainer()) static_cast<Context&>(*node).AddCustomBinds(bindable, binds);
    return node->GetContext();
}

Ref<Context> Context::WalkAndBind(Ref<Context> at, PathView&& path, IBindable& bindable, BoundNodes& binds) {
    at = &at->Start(path);
    ContextKey key;
    while (path.HasMore() && at) {
        path.Next(key);
        at = StepAndBind(at, key, bindable, binds);
    }
    return at;
}

void Context::Register(ContextNode& node, IBindable& bindable, BoundNodes& binds) {
    binds.Add(node);  // comes first, since the object may remove its binds while `AddBind` notifies it
    node.AddBind(bindable);
}

// Binds to a node in the middle of a path. When this node changes, the rest of the path may lead to another place.
void Context::RegisterOnWay(ContextNode& node, IBindable& bindable, BoundNodes& binds) {
    if (node.mIs > Is::LIST) return;
    Register(node, bindable, binds);
    if (node.mIs == Is::REDIRECT && !node.GetContextNode())
        AwaitTarget(static_cast<RedirectedContextNode&>(node), bindable, binds);
}

void Context::Bind(const ContextKey& key, IBindable& bindable, BoundNodes& binds) {
    static const InternedKeyRef INHERITS("_inherits");
    // keeps the name alive, since an object that is notified may remove the last entry with this name
    const InternedKeyRef name = key.Take();
    Ref<Context> at = this;
    for (int steps = 0; at && steps < PROTOTYPES_MAX; ++steps) {
        at->AddCustomBinds(bindable, binds);
        ContextEntry* found = at->Find(key, Fallbacks::NONE);
        // this container may later get its own entry for the key
        if (!found && at == this) Await(*at, key, bindable, binds);
        if (found) {
            const Ref<ContextNode> node = &found->MakeNode();
            if (at->AddChildBind(key, bindable)) binds.Add(*at);
            RegisterOnWay(*node, bindable, binds);
            const Ref<ContextNode> led = node->GetContextNode();
            if (led && led->mIs < Is::CONTAINER) {
                if (led.Get() != node.Get()) Register(*led, bindable, binds);
                return;
            }
            if (led) {
                static_cast<Context&>(*led).AddCustomBinds(bindable, binds);
                log.Error("trying to bind a non-context name [", key.Text(), "]");
            }
        }
        const ContextEntry* prototype = at->Find(ContextKey(*INHERITS.Get()), Fallbacks::NONE);
        if (!prototype && at == this) Await(*at, ContextKey(*INHERITS.Get()), bindable, binds);
        // "_inherits" leads from a container to its prototype, which has the values that the container lacks. The last
        // prototype may get a value for this key later.
        if (!prototype && !found && at != this) Await(*at, key, bindable, binds);
        if (!prototype || !prototype->Node()) return;
        const Ref<ContextNode> node = prototype->Node();
        RegisterOnWay(*node, bindable, binds);
        at = node->GetContext();
    }
}

}  // namespace qd
