#pragma once
#include "Game/Doors/Skins.h"
#include "Game/UIControllers/Common/PreviewShip.h"
#include "Game/UIControllers/Common/TabGroupManager.h"
#include "Game/Utils/SkinRules.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"

namespace qd {

// Shows ships in other colours: either one skin on all hulls that can have it, or all skins for one hull or building,
// so that the player can choose one. The list is at the left, and the model is in the middle. Below it are tabs for the
// marks (versions) of the hull that look different.
class SkinPreviewDialog : public DialogController {
    DESCRIBED(SkinPreviewDialog, DialogController)
public:
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_Rows);
    REQUIRED_FIELD(WeakRef<TabGroupManager>, m_Marks);
    REQUIRED_FIELD(WeakRef<PreviewShip>, m_Preview);
    // the parent of the widgets that show the hull with its skin
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Wearer);
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Skin);  // the parent of the widgets that show the skin itself
    REQUIRED_FIELD(WeakRef<Sprite>, m_Building);            // the picture of a building; shown instead of the model
    METHOD(EquipSkin);
    DESCRIBED_END

    void InitDialog(SkinPreviewInitData& record);
    void InitDialog(SkinPreviewSFInitData& record);
    void EquipSkin();  // puts the selected skin on the ship or building, and closes the dialog
    const SkinRules::MarkGroup* ShownMarks() const;  // null for a building, or if no skin is selected
private:
    // A row of the list.
    struct Choice {
        std::string Path, Skin;
        std::vector<std::string> Wearers;
    };
    void ShowChoices(std::vector<Choice> choices, size_t first);
    void ResponseOnRow(const Value& item, std::string_view path);
    void ResponseOnMarks();
    void ShowOrder();
    std::vector<Choice> mChoices;
    std::vector<SkinRules::MarkGroup> mMarks;
    std::string mFitted, mHull;       // the ship's present skin, and its hull
    std::vector<std::string> mSpare;  // skins that the player already has for this ship
    size_t mChosen = 0;
    Ref<CallWith<std::string_view>> mOnWear;
};

}  // namespace qd
