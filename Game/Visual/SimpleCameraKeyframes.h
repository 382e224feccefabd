#pragma once
#include "Platform/Math/Vector.h"
#include <string>
#include <vector>

namespace qd {

class GfxRenderAction;
class ICommonView;
class Input;
class ScrollCamera;

// Records flights of the camera over a scene and plays them, for developers. Keys: M begins, and changes between
// playing and editing; I adds where the camera is, D deletes, left and right choose, up and down make the flight longer
// and shorter, the space key plays, S stops. A chosen place moves with the camera. Main thread.
class SimpleCameraKeyframes {
public:
    enum class Mode { Off, Record, Play };
    // Call it after the camera's own update.
    void Update(ScrollCamera& camera, const ICommonView& view, const Input& input);
    Mode CurrentMode() const { return mMode; }
    const std::string& DebugInfo() const { return mDebugInfo; }  // mode, time and place, for the screen

private:
    static constexpr int SAMPLES = 200;  // points of the path, by which its length is measured
    void HandleInput(const ScrollCamera& camera, const Input& input);
    void SelectKey(int index);
    void AdjustDuration(float seconds);
    void PathChanged();
    Vector3 PositionAt(float part) const;  // `part`: of the path's length
    void FlyOrFollow(ScrollCamera& camera);
    void Draw(const ICommonView& view, GfxRenderAction& pass) const;

    Mode mMode = Mode::Off;
    std::vector<Vector3> mKeys;                    // x, y and zoom
    std::vector<std::pair<float, Vector3>> mPath;  // points of the path, with the distance from its start
    std::string mDebugInfo;
    bool mIsPlaying = false, mIsSelected = false, mIsJustSelected = false;
    size_t mSelected = 0;
    float mDuration = 5, mTime = 0;  // seconds
    Vector3 mPoint{0};               // where the flight is
};

}  // namespace qd
