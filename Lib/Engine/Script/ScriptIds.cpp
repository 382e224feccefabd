/*
 * Lets scripts find scene objects by dotted names or, failing that, by path. Name components build
 * a full name from their own name and that of the nearest root, and enter it in the registry. When
 * a root is refreshed, it raises `OnNameChanged`, and the components under it rebuild their names
 * in turn. The registry holds weak references, so lookups must expect objects that have gone.
 */
#include "Lib/Engine/Script/ScriptIds.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/InterfaceRoot.h"

namespace qd {

DESCRIBE(ScriptNameComponent)
DESCRIBE(ScriptIDComponent)
DESCRIBE(ScriptIDRoot)
DESCRIBE(ScriptIDFromContextComponent)

// ---- ScriptIDRegistry ----

void ScriptIDRegistry::AddToRegistry(std::string_view fullName, SceneObject& object) {
    // The latest object to take a name wins. An empty name is never registered.
    if (!fullName.empty()) mRegistry.insert_or_assign(std::string(fullName), &object);
}

void ScriptIDRegistry::RemoveObject(std::string_view fullName, const SceneObject& object) {
    // Components may outlive the registry, whose map is then empty; without this test each of them
    // would log a warning as it leaves.
    if (fullName.empty() || IsDisposed()) return;
    const auto entry = mRegistry.find(fullName);
    if (entry == mRegistry.end())
        return log.Warn(
            "RemoveObject: Object with ScriptID: \"", fullName, "\" has not been registered with ScriptIDComponent.");
    const SceneObject* registered = entry->second.Get();
    // If B has taken over "shop.ok" from A, the entry must stay when A leaves.
    if (!registered || registered == &object) mRegistry.erase(entry);
}

SceneObject* ScriptIDRegistry::GetObject(std::string_view id) {
    const auto entry = mRegistry.find(Trimmed(id));
    if (entry == mRegistry.end()) return FindByPath(id);
    SceneObject* object = entry->second.Get();
    // The object has gone without removing its name. This call returns null, and the next one for
    // the same name goes on to the path search.
    if (!object) mRegistry.erase(entry);
    return object;
}

// An object that was created from a template is called "NAME(Clone)". Scripts leave out "(Clone)".
static bool HasScriptedName(const SceneObject& object, std::string_view wanted) {
    std::string_view name = object.Name();
    if (constexpr std::string_view COPY = "(Clone)"; name.ends_with(COPY)) name.remove_suffix(COPY.size());
    // Case is ignored here, unlike in registered names: "OkButton(Clone)" matches "okbutton".
    return EqualIgnoringCase(name, wanted);
}

// With `isDeep`, all that is below one child is searched before the next child, so the first match
// may lie deeper than another one.
static SceneObject* FindScripted(const SceneObject& parent, std::string_view name, bool isDeep) {
    for (const Ref<SceneObject>& child : parent.Children()) {
        if (HasScriptedName(*child, name)) return child.Get();
        if (SceneObject* found = isDeep ? FindScripted(*child, name, true) : nullptr) return found;
    }
    return nullptr;
}

SceneObject* ScriptIDRegistry::FindByPath(std::string_view path) {
    constexpr std::string_view TOP = "UI Root/";
    std::string plain(path);
    std::ranges::replace(plain, '\\', '/');
    if (!plain.starts_with(TOP) || InterfaceRoot::All().empty()) return nullptr;
    if (mPathSearched != plain) log.Warn("Finding scriptable object by path: ", path);
    // Set before the search, so repeated requests for one path log a single warning until another
    // path is asked for.
    mPathSearched = plain;
    SceneObject* object = &InterfaceRoot::All().front()->Object();
    bool isDeep = false;
    for (std::string_view name : Split(std::string_view(plain).substr(TOP.size()), '/')) {
        if (name == "...") {
            isDeep = true;
            continue;
        }
        // "..." affects only the next name, hence the reset. For "UI Root/Window/.../OkButton",
        // "Window" must be a direct child of the root, while "OkButton" may be at any depth below
        // it. The first match is final: if a later name isn't found under it, no other "Window" is
        // tried.
        object = FindScripted(*object, name, std::exchange(isDeep, false));
        if (!object) return nullptr;
    }
    return object;
}

void ScriptIDRegistry::LogRegisteredObjects() const {
    std::string lines;
    for (const auto& [id, object] : mRegistry) lines += "\t" + id + " = " + (object ? object->Path() : "null") + "\n";
    log.Info("Registered script ID objects: ", mRegistry.size(), "\n", lines);
}

void ScriptIDRegistry::Dispose() {
    Singleton::Dispose();
    mRegistry.clear();
}

// ---- Components that give names to objects ----

void ScriptNameComponent::ForceRefresh() {
    // The old name must be removed before a new one is built, and also when the component has
    // already left.
    Unregister();
    if (IsDisposed()) return;
    // Needed even if the object won't be registered, because building the name also subscribes to
    // the root above. `mFullName` is set only on registration, so `Unregister` removes only what
    // was added.
    const std::string name = MakeFullName();
    if (IsRegistered() && !name.empty()) ScriptIDRegistry::Inst().AddToRegistry(mFullName = name, Object());
    OnRefreshed();
}

std::string ScriptNameComponent::FullNameUnder(ScriptIDRoot* root, std::string_view own) {
    // Moves the subscription when the nearest root has changed, so a former root no longer
    // triggers refreshes.
    if (mParent.Get() != root) {
        if (mParent) mParent->OnNameChanged.Remove<&ScriptNameComponent::ForceRefresh>(this);
        mParent = root;
        if (root) root->OnNameChanged.Add<&ScriptNameComponent::ForceRefresh>(this);
    }
    const std::string above = root ? root->RootName() : "";
    own = Trimmed(own);
    // "shop" and " ok " give "shop.ok", and a nameless root gives "ok". An empty own name stays
    // empty even under a named root, which keeps the object out of the registry.
    return above.empty() || own.empty() ? std::string(own) : above + "." + std::string(own);
}

void ScriptNameComponent::Unregister() {
    // The name is cleared first, so a second call, as when disposal is queued and the object is
    // destroyed later, does nothing.
    if (const std::string name = std::exchange(mFullName, {}); !name.empty())
        ScriptIDRegistry::Inst().RemoveObject(name, Object());
}

void ScriptNameComponent::Leave() {
    // Makes `IsDisposed` true, so a later rename of the root can't register this object again.
    mHasLeft = true;
    Unregister();
}

void ScriptNameComponent::OnZelDestroy() {
    ZelBehaviour::OnZelDestroy();
    Leave();
}

std::string ScriptIDComponent::MakeFullName() {
    return FullNameUnder(Object().GetInAncestors<ScriptIDRoot>(), m_ScriptID);
}

void ScriptIDComponent::SetScriptID(std::string_view value) {
    if (value == m_ScriptID) return;
    m_ScriptID = value;
    ForceRefresh();
}

std::string ScriptIDRoot::MakeFullName() {
    const SceneObject* above = Object().Parent();
    // The search starts at the parent, so a root can't be its own parent. Without
    // `m_IncludeParents`, "shop" below "main" stays "shop"; with it, the name is "main.shop".
    return FullNameUnder(m_IncludeParents && above ? above->GetInAncestors<ScriptIDRoot>() : nullptr, m_ScriptIDName);
}

void ScriptIDRoot::SetRootName(std::string_view value) {
    if (value == m_ScriptIDName) return;
    m_ScriptIDName = value;
    ForceRefresh();
}

void ScriptIDRoot::SetIncludesParentsInPath(bool value) {
    if (std::exchange(m_IncludeParents, value) != value) ForceRefresh();
}

void ScriptIDFromContextComponent::UpdateValue(Context& context) {
    const std::string name = context.Process(m_ContextStr);
    if (!m_IsRoot) return Object().GetOrAdd<ScriptIDComponent>().SetScriptID(name);
    auto& root = Object().GetOrAdd<ScriptIDRoot>();
    // Set before the name: a newly added root is still nameless here, so it is first registered
    // with its final prefix.
    root.SetIncludesParentsInPath(m_IncludeParents);
    root.SetRootName(name);
}

void SetScriptId(SceneObject& object, std::string_view id) {
    // An object that already has the component is just renamed; the checks apply only when one
    // must be added.
    if (!object.Get<ScriptIDComponent>()) {
        DebugUtils::Assert(!object.Get<ScriptIDFromContextComponent>(),
            "Cannot add a scriptID to an object with a ScriptIDFromContextComponent.", object.Name());
        DebugUtils::Assert(
            !object.Get<ScriptIDRoot>(), "Cannot add a scriptID to an object with a ScriptIDRoot.", object.Name());
    }
    object.GetOrAdd<ScriptIDComponent>().SetScriptID(id);
}

}  // namespace qd
