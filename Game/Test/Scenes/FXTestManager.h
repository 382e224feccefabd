#pragma once
#include "Game/Test/Scenes/FXTestComponent.h"
#include "Game/Test/Scenes/SceneStage.h"

namespace qd {

// Shows ships, buildings, planets and effects in one of the game's own views, without a server. The test components on
// the objects below it say what is shown.
class FXTestManager : public ZelBehaviour {
    DESCRIBED(FXTestManager, ZelBehaviour)
public:
    FIELD(SceneViewMode, viewMode) = SceneViewMode::COMBAT;
    FIELD(int, sectorIndex) = 0;                         // the sector whose light and background a battle or base has
    FIELD(float, cameraZoom) = -1;                       // 0: nearest, 1: farthest; below 0 the view decides
    FIELD(float, scrollZoomWorldSizeMinMultiplier) = 0;  // units a pixel when the camera is nearest; 0: as in the game
    // The height of what is seen when the camera is farthest away. It counts only if the field above isn't 0.
    FIELD(float, scrollZoomWorldSizeMax) = 1000;
    FIELD(float, timeScale) = 1;  // 0.1 shows effects ten times as slowly
    DESCRIBED_END
    static inline FXTestManager* Instance = nullptr;

    void StartComponents();
    void StopComponents();
    void ReloadComponents();
    std::vector<FXTestComponent*> ActiveComponents() const;  // those that are shown
    bool IsLoading() const;                                  // true while any component is loading
    SceneStage* Stage() const { return mStage.Get(); }
    // null if the scene has another `viewMode`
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
    bool mIsPlaced = false;  // true once the camera was placed, which the developer moves from then on
};

}  // namespace qd
