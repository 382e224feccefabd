#pragma once
#include "Game/Test/Scenes/FXTestComponent.h"
#include "Game/Test/Scenes/SceneStage.h"

namespace qd {

// Shows ships, buildings, worlds and effects in one of the game's own views, without a server. What is shown are the
// test components below its object.
class FXTestManager : public ZelBehaviour {
    DESCRIBED(FXTestManager, ZelBehaviour)
public:
    FIELD(SceneViewMode, viewMode) = SceneViewMode::COMBAT;
    FIELD(int, sectorIndex) = 0;                         // whose light and sky a battle or base has
    FIELD(float, cameraZoom) = -1;                       // 0 is the nearest, 1 the farthest; below 0 the view chooses
    FIELD(float, scrollZoomWorldSizeMinMultiplier) = 0;  // units a pixel at the nearest; 0: as in the game
    FIELD(float, scrollZoomWorldSizeMax) = 1000;         // then, the height of what is seen at the farthest
    FIELD(float, timeScale) = 1;                         // 0.1 shows effects ten times as slowly
    DESCRIBED_END
    static inline FXTestManager* Instance = nullptr;

    void StartComponents();
    void StopComponents();
    void ReloadComponents();
    std::vector<FXTestComponent*> ActiveComponents() const;  // that are shown
    bool IsLoading() const;                                  // something is on its way
    SceneStage* Stage() const { return mStage.Get(); }
    template <class T> T* StageAs() const { return dynamic_cast<T*>(mStage.Get()); }  // null in another mode
protected:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame() override;
    void OnZelDestroy() override;
private:
    std::vector<FXTestComponent*> Components() const;
    void PlaceCamera();
    Ref<SceneStage> mStage;
    bool mIsPlaced = false;  // the camera; from then on the developer moves it
};

}  // namespace qd
