// How the shared parts show items and their state. Everything is read at the place of the nearest
// `ContextPathComponent`.
#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"

namespace qd {

// Colours things by how rare an item is, and darkens what is locked.
class ItemLook : public ContextBindComponent {
    DESCRIBED(ItemLook, ContextBindComponent)
public:
    FIELD(std::string, m_Rarity) = "rarity";          // where its number from 0 to 4 is
    FIELD(std::string, m_Locked) = "isLocked";        // locked by "locked" or another number than 0
    FIELD(WeakRef<Sprite>, m_Frame);                  // "tile" becomes "tile.3"
    FIELD(std::vector<WeakRef<Widget>>, m_Tinted);    // get its colour, each with the alpha that content gave it
    FIELD(std::vector<WeakRef<Sprite>>, m_Pictures);  // dark and grey while it is locked
    FIELD(WeakRef<SceneObject>, m_Lock);              // seen while it is locked
    DESCRIBED_END
protected:
    std::string_view GetBindString() override;
    void UpdateValue(Context& context) override;
private:
    std::string mBindString, mFrameName, mShownFrame;
    std::vector<float> mAlphas;
};

// A word and an icon for "locked", "available", "running" or "done". The theme has a colour and an icon "state.NAME"
// for each. A number is how many the player has: "done" from one on.
class StateMark : public ContextBindComponent {
    DESCRIBED(StateMark, ContextBindComponent)
public:
    FIELD(std::string, m_State) = "state";
    FIELD(WeakRef<Sprite>, m_Icon);
    FIELD(std::vector<WeakRef<Widget>>, m_Tinted);
    DESCRIBED_END
protected:
    std::string_view GetBindString() override { return mBindString = "[" + m_State + "]"; }
    void UpdateValue(Context& context) override;
private:
    std::string mBindString;
    int mWidth = 0;
};

// Says how many new things there are, and is hidden while there are none.
class CountBadge : public ContextBindComponent {
    DESCRIBED(CountBadge, ContextBindComponent)
public:
    FIELD(std::string, m_Count);  // where the number is, or "one + other"; none: it is always hidden
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Frame);
    REQUIRED_FIELD(WeakRef<Label>, m_Label);
    DESCRIBED_END
protected:
    std::string_view GetBindString() override;
    void UpdateValue(Context& context) override;
private:
    std::string mBindString;
};

}  // namespace qd
