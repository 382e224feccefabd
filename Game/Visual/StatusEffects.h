#pragma once
#include "Lib/Engine/Graphics/Fx/FxHandle.h"
#include "Lib/Engine/Graphics/Fx/FxParams.h"
#include "Platform/Base/Disposable.h"

namespace qd {

// The row of small pictures above a ship or building. Each picture stands for a modifier, which helps or harms the ship
// or building. Main thread.
class StatusEffects : public Disposable {
public:
    explicit StatusEffects(std::vector<FxPlacementStatusParam> placements)
        : mStatusFxPlacements(std::move(placements)) {}
    void Dispose() override;

    // Shows a modifier with a `strength` from 0 to 1; 0 removes its picture. `animationSeconds` is the length of the
    // picture's animation; 0 keeps its usual length. `replacementIndex` is the place of a new picture in the row; -1 is
    // the end of the row.
    void EffectsUpdate(
        std::string_view modifier, float strength, float animationSeconds = 0, int replacementIndex = -1);
    // `position` is the middle of the row's lower edge.
    void RenderFX(const Vector2& position, float depth, float intensityScale = 1);
    int Count() const;  // how many effects take room in the row
    void SetVisible(bool value);
    bool IsVisible() const { return mIsVisible; }
    int GetEffectsIndex(std::string_view modifier) const;  // the effect's place in the row; -1 if there is none
    bool IsActive(std::string_view modifier) const { return GetEffectsIndex(modifier) >= 0; }
    void ProcessCommand(std::string_view modifier, const std::vector<std::string>& command);
    void EffectsDispose();  // call it when the owner is dead; later effects aren't shown

    class FxInstance : public ZelObject {
    public:
        FxInstance(std::string_view modifier, const Vector2& size, const Vector2& offset, bool hasIntro);
        const std::string& Modifier() const { return mModifier; }
        void Update(const Vector2& owner, float depth, int count, int index, float intensityScale);
        void SetVisible(bool value);
        bool IsVisible() const { return mIsVisible; }

        virtual bool IsActive() const { return true; }  // whether the effect takes room in the row
        virtual void UpdateTime(float /*strength*/, float /*animationSeconds*/) {}
        virtual void ProcessCommand(const std::vector<std::string>&) {}
        virtual void Clear() = 0;
    protected:
        // `intensity` is higher when the effect has just appeared
        virtual void Show(const Vector2& position, float depth, float intensity) = 0;
        virtual void OnVisibleChanged() {}
    private:
        const std::string mModifier;
        const Vector2 mSize, mOffset;
        const bool mHasIntro;
        const double mStartTime;
        bool mIsVisible = true;
    };
private:
    void Add(Ref<FxInstance> effect, int index);
    std::vector<FxPlacementStatusParam> mStatusFxPlacements;
    std::vector<Ref<FxInstance>> mEffects;  // from left to right
    bool mIsVisible = true;
};

}  // namespace qd
