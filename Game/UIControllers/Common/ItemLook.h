// Components of the shared templates (`Parts/…`) that show items and their state. Their values are in the data tree at
// the path of the nearest `ContextPathComponent`.
#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"

namespace qd {

// Colours widgets by the rarity of an item, and darkens the picture of a locked item.
class ItemLook : public ContextBindComponent {
    DESCRIBED(ItemLook, ContextBindComponent)
public:
    FIELD(std::string, m_Rarity) = "rarity";  // the key of the rarity, a number from 0 to 4
    // the key of the lock; the item is locked if the value is "locked" or a number other than 0
    FIELD(std::string, m_Locked) = "isLocked";
    FIELD(WeakRef<Sprite>, m_Frame);  // shows the sprite "tile.3" for rarity 3, if its usual sprite is "tile"
    FIELD(std::vector<WeakRef<Widget>>, m_Tinted);
    FIELD(std::vector<WeakRef<Sprite>>, m_Pictures);
    FIELD(WeakRef<SceneObject>, m_Lock);
    DESCRIBED_END
protected:
    std::string_view GetBindString() override;
    void UpdateValue(Context& context) override;
private:
    std::string mBindString, mFrameName, mShownFrame;
    std::vector<float> mAlphas;
};

// Shows a state as a word and an icon: "locked", "available", "running" or "done". The theme has a colour and an icon
// for each state, with names such as "state.done". A number is shown as "locked" if it is 0, and as "done" otherwise.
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

// Shows how many new items there are, and is hidden if there are none.
class CountBadge : public ContextBindComponent {
    DESCRIBED(CountBadge, ContextBindComponent)
public:
    // the key of the number, or a sum such as "one + other"; if empty, the badge is always hidden
    FIELD(std::string, m_Count);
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
