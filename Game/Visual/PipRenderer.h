#pragma once
#include "Lib/Engine/Graphics/Fx/FxHandle.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Math/Vector.h"

namespace qd {

// A mark at the edge of the screen that points to a ship or building beyond this edge. Flagships also get a flag. Main
// thread.
class PipRenderer : public Disposable {
public:
    enum class PipType { NONE, ENEMY, ENEMY_FLAGSHIP, PLAYER, PLAYER_FLAGSHIP, INACTIVE, INACTIVE_FLAGSHIP };
    PipRenderer(PipType type, bool isFlagship, std::string_view faction);
    void Dispose() override;
    void UpdatePipStatus(PipType type, bool isFlagship, std::string_view faction);
    void RenderPips(const Vector2& position);
    void SetVisible(bool value) { mIsVisible = value; }
    bool IsVisible() const { return mIsVisible; }
    void DeletePipEffect();
    std::string_view GetPipString() const;
    std::string_view GetFlagString() const;
private:
    PipType mPipType;
    bool mIsFlagship, mIsVisible = true;
    std::string mFaction;
    const bool mIsWanted;  // whether the player's settings allow such marks
    FxHandle mPip, mFlag;
};

}  // namespace qd
