#pragma once
#include "Game/Visual/GameFactory.h"

namespace qd {

// A line that joins two buildings. It looks like the beam of a weapon.
class ModuleConnectionEffect : public Disposable {
public:
    // `connectionType` is "alien", "solar", "barrier" or "altairian"; others show nothing. `assetNameModifier` is the
    // ending of the beam's name.
    ModuleConnectionEffect(std::string_view connectionType, std::string_view assetNameModifier);
    void Dispose() override;
    void SetPositions(const Vector2& from, const Vector2& to);
    void SetVisible(bool value);
    bool IsVisible() const { return mIsVisible; }
    void SetAlpha(uint8_t value);
    void UpdateAnimations(float dt);
    const std::vector<Ref<GfxShape>>& Shapes() const { return mShapes; }
private:
    std::vector<Ref<GfxShape>> mShapes;
    bool mIsVisible = true;
};

}  // namespace qd
