#pragma once
#include "Game/Entity/Meta/MetaObject.h"
#include "Lib/Engine/Graphics/Fx/FxHandle.h"

namespace qd {

class MiningOutpostController;

// An outpost for which alliances fight. Visual effects show when it is about to collapse, when the alliance that has
// lost it may retake it, and when it pays its owners.
class MetaOutpost : public MetaObject {
public:
    void Dispose() override;
    void Render(const Vector2& place) override;
protected:
    void SetController(ObjectController* controller) override;
    void RegisterForControllerEvents() override;
    std::string Name() const override { return "[miningOutpostName]"; }
    std::string SecondLine() const override;
    Stance GetStance() const override;
    bool HasRing() const override { return true; }
    std::string_view SelectionSound() const override { return SoundOfWarship(); }
private:
    struct Sign {
        std::string Name;
        FxHandle Shown;
        void Show(std::string name, const Vector2& seen, float unit);
    };
    std::string EffectNameOf(std::string_view what) const;
    void OnBanked();
    WeakRef<MiningOutpostController> mOutpost;
    Sign mCollapse, mRecapture;
    Vector2 mSeen{};
    std::string mShownLine;
};

}  // namespace qd
