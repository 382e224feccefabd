#pragma once
#include "Game/UIControllers/Common/CheckBox.h"
#include "Game/UIControllers/Common/DetailPane.h"
#include "Game/UIControllers/Common/Order.h"
#include "Game/UIControllers/Common/TabGroupManager.h"
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

struct ResearchSampleInitData : DialogInitProperties {
    std::string LabPath = "/sample.lab";
};

// A sample dialog with tabs, a long list, and details of the selected item, like most dialogs of this game.
class ResearchSample : public DialogController {
    DESCRIBED(ResearchSample, DialogController)
public:
    REQUIRED_FIELD(WeakRef<TabGroupManager>, m_Tabs);
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_List);
    REQUIRED_FIELD(WeakRef<DetailPane>, m_Details);
    REQUIRED_FIELD(WeakRef<CheckBox>, m_Available);
    REQUIRED_FIELD(WeakRef<OrderButtons>, m_Order);
    METHOD(ListItems);
    DESCRIBED_END
    void InitDialog(ResearchSampleInitData& record);
    void ListItems();
private:
    void ShowOrder(const Value& item, std::string_view path);
};

}  // namespace qd
