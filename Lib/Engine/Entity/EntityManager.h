#pragma once
#include "Lib/Core/Singleton.h"
#include "Lib/Engine/Entity/Entity.h"
#include "Lib/Engine/Event/SubscriberList.h"
#include "Platform/Base/Call.h"

namespace qd {

class Normal;

// Creates entities, owns the tree of all entities, and passes the player's input to them. Main thread.
class EntityManager : public Singleton<EntityManager> {
public:
    void Init();  // creates a new tree; call this before the game registers its own classes
    void DeInit();
    void Dispose() override;
    void CleanEntityRoot();  // disposes all entities at the end of a game session
    void OnSchedulerRecreated();
    // Call this once a frame before drawing. All entities update what they show.
    void GfxUpdate();

    // Registers a class of entities with the name that parameter files use. Replaces a class with the same name.
    template <std::derived_from<Entity> T> void Register(std::string_view name) {
        mTypes.insert_or_assign(std::string(name), +[] { return Ref<Entity>(New<T>()); });
    }
    // null if no class has this name
    Ref<Entity> CreateEntity(std::string_view className, Ref<const EntityParams> params);
    Ref<Entity> CreateEntityForClass(std::string_view className) const;  // doesn't call `Construct`
    Ref<Entity> CreateBlankEntity(std::string_view id, std::string_view className);
    // Loads a parameter file and creates its entity. `classOverride` replaces the class that the file names. `onLoad`
    // is called in any case, with null if loading fails.
    using EntityCall = CallWith<Ref<Entity>>;
    void LoadParams(std::string_view url, Ref<EntityCall> onLoad, std::string_view classOverride = {});

    Root* EntityRoot() const { return mRoot.Get(); }  // null before `Init` and after `DeInit`
    // The parent of entities that scripts create. It is in front of all other entities.
    Entity* ScriptDialogEntity() const { return mScriptDialogEntity.Get(); }
    Normal* CurrentMode() const { return mMode.Get(); }
    void AddDrawnLayer(Layer& layer) { mDrawnLayers.Add(&layer); }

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
