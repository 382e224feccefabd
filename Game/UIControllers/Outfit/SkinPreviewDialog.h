#pragma once
#include "Game/Doors/Skins.h"
#include "Game/UIControllers/Common/PreviewShip.h"
#include "Game/UIControllers/Common/TabGroupManager.h"
#include "Game/Utils/SkinRules.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"

namespace qd {

// Shows ships in other colours, from which the player can choose. The list contains either all hulls that can have a
// certain skin, or all skins for one hull or building. If some versions of a hull look different, they have tabs below
// the model.
class SkinPreviewDialog : public DialogController {
    DESCRIBED(SkinPreviewDialog, DialogController)
public:
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_Rows);
    REQUIRED_FIELD(WeakRef<TabGroupManager>, m_VersionTabs);
    REQUIRED_FIELD(WeakRef<PreviewShip>, m_Preview);
    // shows what the selected skin looks like on this hull or building
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_SkinOfWearer);
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Skin);
    REQUIRED_FIELD(WeakRef<Sprite>, m_Building);  // replaces the model if the skin is for a building
    METHOD(EquipSkin);
    DESCRIBED_END

    void InitDialog(SkinPreviewInitData& record);
    void InitDialog(SkinPickerInitData& record);
    void EquipSkin();
    const SkinRules::VersionGroup* ShownVersions() const;  // null for a building, or if no skin is selected
private:
    struct Choice {
        std::string Path, Skin;
        std::vector<std::string> Wearers;
    };
    void ShowChoices(std::vector<Choice> choices, size_t first);
    void ResponseOnRow(const Value& item, std::string_view path);
    void ResponseOnVersions();
    void ShowOrder();
    std::vector<Choice> mChoices;
    std::vector<SkinRules::VersionGroup> mVersions;
    std::string mFitted, mHull;       // the skin and the hull that the ship has now
    std::vector<std::string> mSpare;  // skins that the player already has for this ship
    size_t mChosen = 0;
    Ref<CallWith<std::string_view>> mOnWear;
};

}  // namespace qd
