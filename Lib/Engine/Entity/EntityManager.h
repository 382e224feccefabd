#pragma once
#include "Lib/Core/Singleton.h"
#include "Lib/Engine/Entity/Entity.h"
#include "Lib/Engine/Event/SubscriberList.h"
#include "Platform/Base/Call.h"

namespace qd {

class Normal;

// Owns the tree of entities, makes entities of each class, and passes the player's input to them. Main thread.
class EntityManager : public Singleton<EntityManager> {
public:
    void Init();  // makes a new tree; call it before the game registers its own classes
    void DeInit();
    void Dispose() override;
    void CleanEntityRoot();  // disposes all entities, when a session ends
    void OnSchedulerRecreated();
    // call it once a frame before drawing: each entity updates what it shows
    void GfxUpdate();

    // Sets the class that parameter records mean by this name. It replaces a class that was registered before.
    template <std::derived_from<Entity> T> void Register(std::string_view name) {
        mTypes.insert_or_assign(std::string(name), +[] { return Ref<Entity>(New<T>()); });
    }
    // Null for an unknown class.
    Ref<Entity> CreateEntity(std::string_view className, Ref<const EntityParams> params);
    Ref<Entity> CreateEntityForClass(std::string_view className) const;  // without `Construct`
    Ref<Entity> CreateBlankEntity(std::string_view id, std::string_view className);
    // Loads a record and makes its entity, of another class if one is given. `onLoad` is always called: with null when
    // loading fails.
    using EntityCall = CallWith<Ref<Entity>>;
    void LoadParams(std::string_view url, Ref<EntityCall> onLoad, std::string_view classOverride = {});

    Root* EntityRoot() const { return mRoot.Get(); }  // null before `Init` and after `DeInit`
    // An entity in front of all others, to which scripts add theirs.
    Entity* ScriptDialogEntity() const { return mScriptDialogEntity.Get(); }
    Normal* CurrentMode() const { return mMode.Get(); }
    void AddDrawnLayer(Layer& layer) { mDrawnLayers.Add(&layer); }

    // Where scene objects of entities belong.
    SceneObject* EntitySceneObjectRoot() const;
    void SetEntitySceneObjectRoot(SceneObject* value);

private:
    static constexpr Logger log = Log::GetLoggerForClass<EntityManager>();
    void AddScriptDialogLayer();
    void OnParamsLoaded(Ref<ZelObject> asset, std::string_view url, EntityCall& onLoad, std::string_view classOverride);
    void OnParamsFailed(std::string_view url, EntityCall& onLoad);

    Ref<Root> mRoot;
    Ref<Entity> mScriptDialogEntity;
    Ref<Normal> mMode;
    SubscriberList<Layer> mDrawnLayers;
    std::map<std::string, Ref<Entity> (*)(), std::less<>> mTypes;
    WeakRef<SceneObject> mSceneObjectRoot;
};

}  // namespace qd
