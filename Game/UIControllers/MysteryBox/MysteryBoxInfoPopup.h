#pragma once
#include "Game/Controllers/Base/MysteryBoxController.h"
#include "Game/Doors/ItemDialogs.h"
#include "Game/UIControllers/Common/Controls/QuantityPicker.h"
#include "Game/UIControllers/Common/MysteryBoxTable.h"
#include "Game/UIControllers/Common/WaitForAnswer.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Lib/Engine/Components/Values/Labels.h"

namespace qd {

// Requests what a type of box may contain, and lists it. If the server doesn't answer, the player can try again.
class MysteryBoxInfoLoader : public ZelBehaviour {
    DESCRIBED(MysteryBoxInfoLoader, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<WaitForAnswer>, m_Waiting);
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_ZelTable);
    FIELD(WeakRef<Label>, m_OptionalContentsTitle);
    DESCRIBED_END
    void Init(std::string_view mysteryBoxId);
private:
    void Request();
    void ResponseOnMysteryBoxInfo(const MysteryBoxData& data);
    void ResponseOnUnknownBox(std::string_view type);
    std::string mMysteryBoxId;
};

// One item in the list. A tap shows its details.
class MysteryBoxContentsLine : public DynamicZelTableItem {
    DESCRIBED(MysteryBoxContentsLine, DynamicZelTableItem)
public:
    REQUIRED_FIELD(WeakRef<Label>, m_Count);  // such as "200 to 500"
    METHOD(OnInfoClick);
    DESCRIBED_END
    void OnInfoClick();
protected:
    void OnCreate() override;
};

// Shows what a type of box may contain. If the player has such boxes, they can open them here.
class MysteryBoxInfoPopup : public DialogController {
    DESCRIBED(MysteryBoxInfoPopup, DialogController)
public:
    REQUIRED_FIELD(WeakRef<MysteryBoxInfoLoader>, m_InfoLoader);
    // shows how many boxes will be opened; hidden if the player has none
    REQUIRED_FIELD(WeakRef<SceneObject>, m_OpenBoxButton);
    REQUIRED_FIELD(WeakRef<QuantityPicker>, m_Quantity);
    METHOD(OnOpenMysteryBoxButton);
    METHOD(OnOpenAllBoxesButtonPressed);
    DESCRIBED_END
    void InitDialog(MysteryBoxInfoInitData& record);
    void OnOpenMysteryBoxButton();
    void OnOpenAllBoxesButtonPressed();
private:
    void RefreshSelectingMysteryBox(int boxCount) { m_Quantity->SetMost(boxCount); }
    WeakRef<MysteryBoxController> mController;
};

}  // namespace qd
