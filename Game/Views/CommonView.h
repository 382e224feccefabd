#pragma once
#include "Game/Entity/ControlledEntity.h"
#include "Lib/Core/Logger.h"
#include "Lib/Core/Worker/Worker.h"
#include "Lib/Engine/Comms/LineTable.h"
#include "Lib/Engine/Entity/ICommonView.h"
#include "Platform/Base/Event.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

class CommonViewParams;
class GameController;
enum class ContextButton;
class GfxRenderAction;
class MultiStageCallback;
class SceneBackground;
class Postprocess;
class ScreenEffects;

// Base of all scenes: what one game mode draws, and where the player touches it. It has the objects of one scope as entities below
// its root, and a camera that scrolls over them. It is the current view before `Init` runs. It is ready once its objects are known
// and all that they show has been loaded; then the loading screen gives way. Main thread.
class CommonView : public Disposable, public ICommonView, public ControllerEntities {
public:
    explicit CommonView(GameController& controller);
    virtual void Init(Ref<Worker> viewSwitchWorker);    // which places the camera, shows a toast, ...
    virtual void Update(float dt);                      // once a frame
    void Dispose() override;
    virtual bool IsLoaded() const;                      // all is on the screen
    virtual bool DispatchBase(Tokens /*line*/) { return false; }        // what no controller took
    virtual bool DispatchMeta(Tokens /*line*/, int /*mapId*/) { return false; }         // the same of a map, this one or another
    virtual Ref<Worker> DefaultSwitchWorker() { return nullptr; }       // where its camera goes when nobody says so; null: it stays
    virtual void ShowSceneObjects(bool show);           // false while a dialog covers them

    GameController& Controller() const { return *mController; }         // the scope that it shows
    Entity& RootEntity() const { return *mRootEntity; }
    Entity* SelectedEntity() const { return mSelectedEntity.Get(); }
    void SetSelectedEntity(Entity* entity);
    // A button of the context menu, for the object on which the menu stood; null for one of empty space.
    virtual void OnContextMenuClick(ObjectController* /*target*/, ContextButton /*button*/) {}

    // ---- For the camera and the input ----

    ScrollCamera* GetScrollCamera() const override { return mScrollCamera.Get(); }
    void InitCameraPosition(SceneObject& camera) override;
    void SetScrollPos(Vector2& position, SceneObject& camera) override;         // within the scope's bounds
    Vector2 ScreenToGamePos(const Vector2& screen, const Camera& camera) const override;
    bool OnSystemAction(ACTION_TYPE action) override;   // the Back key
    bool OnEmptySpaceAction(ACTION_TYPE action) override;
    bool IgnoreEmptySpaceClick() const override { return mIgnoreEmptySpaceClick; }
    void SetIgnoreEmptySpaceClick(bool value) { mIgnoreEmptySpaceClick = value; }       // for scripts

    // Of an activity of a building, by its tag.
    void PlayProcessStartSound(std::string_view name);
    void PlayProcessCompleteSound(std::string_view name);

    Event<> OnReady, OnViewDisposed;                    // and `doors::Views::OnControllerDataLoaded`
protected:
    virtual const CommonViewParams* GetCommonViewParams() const { return nullptr; }
    void ControllerDataLoaded();                        // the objects are known, perhaps anew; what they show may still be loading
    Ref<MultiStageCallback> LoadingStage(std::string_view name);        // null once the objects are known
    SceneObject& Scene() const { return *mScene; }      // above all that it draws
    Camera& GameCamera() const { return *mGameCamera; }
    void ShowBackground(std::string_view resourceName, float scrollSpeed);      // the space behind it, by its record; of this view's camera
    SceneBackground& Background() const { return *mBackground; }
    GfxRenderAction& GamePass() const { return *mGamePass; }            // has the layers in which entities show their pictures
private:
    static constexpr Logger log = Log::GetLoggerForClass<CommonView>();
    void OnViewFinishedLoading() { mWaitForVisualsToLoaded = true; }
    void UpdateViewSwitchWorker();
    void UpdateParametricCurves();
    bool GoBack();
    const Ref<GameController> mController;
    Ref<SceneObject> mScene;
    WeakRef<Camera> mGameCamera;
    WeakRef<ScrollCamera> mScrollCamera;
    WeakRef<GfxRenderAction> mGamePass;
    Ref<SceneBackground> mBackground;
    Ref<Postprocess> mPostprocess;                      // only on fast devices
    Ref<ScreenEffects> mScreenEffects;                  // before the picture of the game
    Ref<Entity> mRootEntity;
    WeakRef<Entity> mSelectedEntity;
    Ref<MultiStageCallback> mViewDataLoaded;
    Ref<Worker> mViewSwitchWorker;
    bool mWaitForVisualsToLoaded = false, mIgnoreEmptySpaceClick = false;
};

}  // namespace qd
