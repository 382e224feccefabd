#pragma once
#include "Game/Entity/ControlledEntity.h"
#include "Game/Views/ViewLayer.h"
#include "Lib/Core/Logger.h"
#include "Lib/Core/Process/SubsystemList.h"
#include "Lib/Core/Worker/Worker.h"
#include "Lib/Engine/Comms/LineTable.h"
#include "Lib/Engine/Entity/ISceneView.h"
#include "Platform/Base/Event.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

class CommonViewParams;
class GameController;
class GfxRenderAction;
class MultiStageCallback;
class SceneBackground;
class Postprocess;
class UIEffectsPass;

// The cameras that show a scene. In a flat scene, all three are the same camera.
struct Cameras {
    // A camera without perspective, which draws entities, effects and texts. Menus and markers use it to convert
    // positions.
    WeakRef<Camera> Entities;
    WeakRef<Camera> Scrolls;  // the camera that moves when the player scrolls
    WeakRef<Camera> Depth;    // draws the layers whose `SeenBy` is `ViewLayer::DEPTH`, behind the entities
};

// Base of all scenes. A view shows the objects of one base, map or battle as entities, and scrolls a camera over them.
// The loading screen closes once all objects are known and their pictures are loaded. `Docs/WriteAView.md` shows an
// example. Main thread.
class CommonView : public Disposable, public ISceneView, public ControllerEntities {
public:
    explicit CommonView(GameController& controller);
    static CommonView* Current() { return dynamic_cast<CommonView*>(ISceneView::Current()); }
    // `viewSwitchWorker` runs when the view has opened, for example to place the camera or to show a message.
    virtual void Init(Ref<Worker> viewSwitchWorker);
    virtual void Update(float dt);
    void Dispose() override;
    virtual bool IsLoaded() const;
    // handles a line from the server that no controller has handled
    virtual bool DispatchBase(Tokens /*line*/) { return false; }
    // handles a line from the server of a map that none of the map's controllers has handled
    virtual bool DispatchMeta(Tokens /*line*/, int /*mapId*/) { return false; }
    // The worker that runs if the view was requested without one, for example to place the camera. Can be null.
    virtual Ref<Worker> DefaultSwitchWorker() { return nullptr; }
    virtual void ShowSceneObjects(bool show);  // `show` is false while a dialog covers the scene

    // the base, map or battle whose objects the view shows
    GameController& Controller() const { return *mController; }
    Entity& RootEntity() const { return *mRootEntity; }
    Entity* SelectedEntity() const { return mSelectedEntity.Get(); }
    void SetSelectedEntity(Entity* entity);
    // Selects the entity that shows this object, or nothing if there is none or `object` is null.
    void Select(const ObjectController* object);
    SceneObject& Scene() const { return *mScene; }
    Camera& GameCamera() const { return *mCameras.Entities; }
    // Shows the sky behind the scene. `resourceName` is its template, such as "GameAssets/Background/Params/base_1".
    SceneBackground& ShowBackground(std::string_view resourceName, float scrollSpeed);

    // ---- For the camera and the input ----

    ScrollCamera* GetScrollCamera() const override { return mScrollCamera.Get(); }
    void InitCameraPosition(SceneObject& camera) override;
    // keeps the position within the bounds of what the view shows
    void SetScrollPos(Vector2& position, SceneObject& camera) override;
    // These functions convert positions. `ToDisplayPos` returns where `GameCamera` draws an object. On maps, this
    // differs from the object's position in the game, since maps are seen in perspective or bent into a ring.
    Vector2 ScreenToGamePos(const Vector2& screen, const Camera& camera) const override;
    Vector2 ToDisplayPos(const Vector2& game) const override;
    Vector3 FromDisplayPos3(const Vector2& screen) const override;
    bool OnSystemAction(ACTION_TYPE action) override;
    bool OnEmptySpaceAction(ACTION_TYPE action) override;
    bool IgnoreEmptySpaceClick() const override { return mIgnoreEmptySpaceClick; }
    void SetIgnoreEmptySpaceClick(bool value) { mIgnoreEmptySpaceClick = value; }

    Event<> OnReady;  // raised together with `doors::Views::OnReady`, but only for this view
protected:
    // ---- Functions for the `Init` of subclasses ----

    virtual Cameras MakeCameras();
    // Places the other cameras after the camera for entities has moved or zoomed.
    virtual void PlaceCameras() {}
    Camera& AddCamera(std::string_view name);  // in the camera's picture the y axis points down, as in all views
    // Points a camera at `place` on the plane z = 0. With a `tilt` of 0 degrees it looks straight down at the plane.
    static void LookDown(Camera& camera, const Vector2& place, float tilt, float distance);
    // also creates the layers "overlay" and "overlay1", in front of `layers`
    void CreateLayers(std::span<const ViewLayer> layers);
    Layer& AddEntityLayer(std::string_view name) { return AddEntityLayer(New<Layer>(name, Layer::Draws::YES)); }
    Layer& AddEntityLayer(const Ref<Layer>& layer);  // for entities of the game, which the player can tap
    // Creates a part of the view, such as a `ScreenLight`. It is updated in each frame and disposed with the view.
    template <class T, class... A> T& Add(A&&... arguments) {
        return mSubsystems.Add<T>(std::forward<A>(arguments)...);
    }
    SceneBackground& Background() const { return *mBackground; }

    // ---- Settings, loading and sounds ----

    virtual const CommonViewParams* GetCommonViewParams() const { return nullptr; }
    // Called for the Back key when nothing is open. Goes to the base. Returns false if the Back key can't leave this
    // view.
    virtual bool LeaveView();
    // Call it when the server has sent all objects, for the first time or again. Their pictures may still be loading.
    void ControllerDataLoaded();
    // Makes the loading screen wait for a picture. Dispose the returned object once the picture has loaded. Null if the
    // server has already sent all objects.
    Ref<MultiStageCallback> LoadingStage(std::string_view name);
    void PlayProcessStartSound(std::string_view work) const;
private:
    static constexpr Logger log = Log::GetLoggerForClass<CommonView>();
    void OnViewFinishedLoading() { mWaitForVisualsToLoaded = true; }
    void UpdateViewSwitchWorker();
    void UpdateParametricCurves();
    void ZoomCameras();
    GfxRenderAction& AddPass(std::string_view name, Camera& camera);
    void EndPass(WeakRef<GfxRenderAction>& pass);
    bool GoBack();
    const Ref<GameController> mController;
    Ref<SceneObject> mScene;
    Cameras mCameras;
    WeakRef<ScrollCamera> mScrollCamera;
    WeakRef<GfxRenderAction> mGamePass, mDepthPass;  // `mDepthPass` is null if one camera draws everything
    SubsystemList mSubsystems;
    Ref<SceneBackground> mBackground;
    Ref<Postprocess> mPostprocess;  // only on fast devices
    Ref<UIEffectsPass> mUIEffectsPass;
    Ref<Entity> mRootEntity;
    WeakRef<Entity> mSelectedEntity;
    Ref<MultiStageCallback> mViewDataLoaded;
    Ref<Worker> mViewSwitchWorker;
    bool mWaitForVisualsToLoaded = false, mIgnoreEmptySpaceClick = false;
};

}  // namespace qd
