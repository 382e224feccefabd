#pragma once
#include "Platform/Math/Vector.h"
#include <string>
#include <vector>

namespace qd {

class GfxRenderAction;
class ISceneView;
class Input;
class ScrollCamera;

// Records flights of the camera over a scene and plays them, for developers. The camera flies through a list of
// positions. Main thread. The keys are:
// - M: starts this tool, and then changes between playing and editing
// - I: adds the camera's present position to the list
// - left, right: select a position, which then moves with the camera
// - D: deletes the selected position
// - up, down: make the flight longer or shorter
// - space: starts or pauses the flight
// - S: stops the flight, and returns to its start
class SimpleCameraKeyframes {
public:
    enum class Mode { Off, Record, Play };
    // Call it after the camera's own update.
    void Update(ScrollCamera& camera, const ISceneView& view, const Input& input);
    Mode CurrentMode() const { return mMode; }
    const std::string& DebugInfo() const { return mDebugInfo; }  // mode, time and position, to be shown on the screen

private:
    static constexpr int SAMPLES = 200;  // the number of points by which the length of the path is measured
    void HandleInput(const ScrollCamera& camera, const Input& input);
    void SelectKey(int index);
    void AdjustDuration(float seconds);
    void PathChanged();
    Vector3 PositionAt(float part) const;  // `part` is a share of the path's length
    void FlyOrFollow(ScrollCamera& camera);
    void Draw(const ISceneView& view, GfxRenderAction& pass) const;

    Mode mMode = Mode::Off;
    std::vector<Vector3> mKeys;                    // x, y and zoom
    std::vector<std::pair<float, Vector3>> mPath;  // points of the path, with the distance from its start
    std::string mDebugInfo;
    bool mIsPlaying = false, mIsSelected = false, mIsJustSelected = false;
    size_t mSelected = 0;
    float mDuration = 5, mTime = 0;  // seconds
    Vector3 mPoint{0};
};

}  // namespace qd
