#pragma once
#include "Game/Doors/Skins.h"
#include "Game/UIControllers/Common/PreviewShip.h"
#include "Game/UIControllers/Common/TabGroupManager.h"
#include "Game/Utils/SkinRules.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"

namespace qd {

// Ships in other colours: one skin on all hulls that can wear it, or all skins of one hull or building, to choose one.
// A list at the left, the model in the middle, and below it the marks that look alike.
class SkinPreviewDialog : public DialogController {
    DESCRIBED(SkinPreviewDialog, DialogController)
public:
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_Rows);
    REQUIRED_FIELD(WeakRef<TabGroupManager>, m_Marks);
    REQUIRED_FIELD(WeakRef<PreviewShip>, m_Preview);
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Wearer);  // all below it shows the hull in its skin
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Skin);    // and all below this the skin itself
    REQUIRED_FIELD(WeakRef<Sprite>, m_Building);              // the picture of a building, in place of the model
    METHOD(EquipSkin);
    DESCRIBED_END

    void InitDialog(SkinPreviewInitData& record);
    void InitDialog(SkinPreviewSFInitData& record);
    void EquipSkin();                                // fits the chosen skin, and closes the dialog
    const SkinRules::MarkGroup* ShownMarks() const;  // null for a building, and without any skin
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
    std::string mFitted, mHull;       // the present skin and the hull of the ship for which one is chosen
    std::vector<std::string> mSpare;  // skins that this ship has worn before
    size_t mChosen = 0;
    Ref<CallWith<std::string_view>> mOnWear;
};

}  // namespace qd
