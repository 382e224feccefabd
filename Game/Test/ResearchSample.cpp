#include "Game/Test/ResearchSample.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(ResearchSample)

void ResearchSample::InitDialog(ResearchSampleInitData& record) {
    Object().Get<ContextPathComponent>()->SetPath(record.LabPath);
    std::vector<std::string> tabs;
    if (const Context* groups = Context::Root().Exists(record.LabPath + ".groups"))
        for (std::string_view key : groups->Keys()) tabs.push_back(record.LabPath + ".groups." + std::string(key));
    m_Tabs->OnTabSelectedEvent.Add<&ResearchSample::ListItems>(this);
    m_List->OnItemSelected.Add<&ResearchSample::ShowOrder>(this);
    m_Tabs->InitTabsFromData(tabs);
}

// If the check box `m_Available` is ticked, items that aren't available yet are left out.
void ResearchSample::ListItems() {
    const Tab* tab = m_Tabs->GetSelectedTab();
    const std::string place = tab ? tab->mContextPath->Path() + ".items" : "";
    std::vector<std::string> shown;
    if (const Context* items = Context::Root().Exists(place))
        for (std::string_view key : items->Keys()) {
            const std::string state = items->GetValueOrElse(std::string(key) + ".state", "");
            if (!m_Available->IsChecked() || state == "available" || state == "running")
                shown.push_back(place + "." + std::string(key));
        }
    m_List->ShowItems(shown, DynamicZelTableComponent::Keep::NOTHING);
}

static void Start(Order::Way /*way*/, std::string_view item) {
    Context::Root().SetItem(std::string(item) + ".state", "running");
}

void ResearchSample::ShowOrder(const Value& /*item*/, std::string_view path) {
    const std::string item = "/" + std::string(path);
    m_Order->SetOrder({.Item = item, .Reason = "sample", .Send = Order::Sender::Make<&Start>(nullptr, item)});
}

}  // namespace qd
