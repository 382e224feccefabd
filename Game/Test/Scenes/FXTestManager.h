#pragma once
#include "Game/Test/Scenes/FXTestComponent.h"
#include "Game/Test/Scenes/SceneStage.h"

namespace qd {

// Shows ships, buildings, planets and effects in one of the game's own views, without a server. The `FXTestComponent`s
// on the objects below this one decide what is shown.
class FXTestManager : public ZelBehaviour {
    DESCRIBED(FXTestManager, ZelBehaviour)
public:
    FIELD(SceneViewMode, viewMode) = SceneViewMode::COMBAT;
    FIELD(int, sectorIndex) = 0;    // a battle or a base has the light and the background of this sector
    FIELD(float, cameraZoom) = -1;  // 0: nearest, 1: farthest; with a negative value, the view decides
    // How many units of the view one pixel shows when the camera is nearest. With 0, the camera can come as near as in
    // the game.
    FIELD(float, scrollZoomWorldSizeMinMultiplier) = 0;
    // The visible height when the camera is farthest away. It isn't used if `scrollZoomWorldSizeMinMultiplier` is 0.
    FIELD(float, scrollZoomWorldSizeMax) = 1000;
    FIELD(float, timeScale) = 1;  // with 0.1, effects run at a tenth of their speed
    DESCRIBED_END
    static inline FXTestManager* Instance = nullptr;

    void StartComponents();
    void StopComponents();
    void ReloadComponents();
    std::vector<FXTestComponent*> ActiveComponents() const;
    bool IsLoading() const;
    SceneStage* Stage() const { return mStage.Get(); }
    // Returns null if the scene has another `viewMode`.
    template <class T> T* StageAs() const { return dynamic_cast<T*>(mStage.Get()); }
protected:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame() override;
    void OnZelDestroy() override;
private:
    std::vector<FXTestComponent*> Components() const;
    void PlaceCamera();
    Ref<SceneStage> mStage;
    bool mIsPlaced = false;  // true once the camera was moved to the objects
};

}  // namespace qd
