#include "Game/UIControllers/Research/ResearchControllerV2.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Base/ResearchRules.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/BaseAttack.h"
#include "Game/UIControllers/Common/BaseRepair.h"
#include "Game/UIControllers/Common/FinishNow.h"
#include "Game/UIControllers/Common/MenuActions.h"
#include "Game/UIControllers/Common/ResearchHelper.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/Utils/Needs/DependencyUtils.h"
#include "Game/Views/Base/BaseOrders.h"
#include "Lib/Core/Utils/StringFormat.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Assets/Assets.h"
#include "Platform/Base/Culture.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Graphics/GraphicsAssets.h"

namespace qd {

DESCRIBE(ResearchControllerV2)

static constexpr std::string_view NODE_PATH = "dialog.research", CARDS = "/dialog.research.cards.",
                                  TABS = "/dialog.research.tabs.";

bool ResearchControllerV2::CanOpen(ResearchDialogInitData& record) {
    if (!BaseAttack::AllowsDialog()) return false;
    if (!record.LabId.empty()) return true;
    if (const ModuleController* lab = ResearchHelper::GetResearchLabForItem(record.ResearchType)) {
        record.LabId = lab->Id();
        return true;
    }
    const std::string techType = Context::Root().GetValueOrElse("objects." + record.ResearchType + ".techType", "");
    ResearchHelper::LeadToModule(ResearchHelper::FirstLabOf(techType));
    return false;
}

static Ref<Texture> PictureOf(const ModuleController& lab) {
    static constexpr std::pair<std::string_view, const char*> PLACES[] = {
        {"NAL", "hulls"}, {"TAL", "defence"}, {"ACA", "academy"}};
    const auto* place = std::ranges::find(
        PLACES, lab.Node().GetValueOrElse("type.techType", ""), &std::pair<std::string_view, const char*>::first);
    const std::string name = place == std::end(PLACES) ? "lab" : place->second;
    return Ref(
        dynamic_cast<Texture*>(Assets::LoadNow("UIAssets/Textures/Backdrops/" + name + ".jpg", TEXTURE_KIND).Get()));
}

// The tabs that contain cards. First come those in `m_LabTabs`, then categories that only the server has named.
std::vector<std::string> ResearchControllerV2::UsedTabs() const {
    std::vector<std::string> tabs = m_LabTabs;
    for (const Card& card : mCards)
        if (std::ranges::find(tabs, card.Tab) == tabs.end()) tabs.push_back(card.Tab);
    std::erase_if(
        tabs, [&](const std::string& tab) { return std::ranges::find(mCards, tab, &Card::Tab) == mCards.end(); });
    return tabs;
}

void ResearchControllerV2::InitDialog(ResearchDialogInitData& record) {
    ModuleController* lab = FindInBase<ModuleController>(record.LabId);
    if (!lab) return Close();
    mLab = lab;
    m_Backdrop->SetTexture(PictureOf(*lab));
    Object().Get<ContextPathComponent>()->SetPath(lab->Path());
    AddCards(*lab);
    lab->OnDisposed.Add<&ResearchControllerV2::Close>(this);
    doors::RootView::OnBaseChanged.Add<&ResearchControllerV2::Refresh>(this);
    m_CardTable->OnItemSelected.Add<&ResearchControllerV2::ResponseOnChosen>(this);
    UpdateCards();

    std::vector<std::string> tabs;
    std::string start;  // the first tab with a research that can begin now
    for (const std::string& name : UsedTabs()) {
        tabs.push_back(std::string(TABS) + name);
        if (start.empty() && Context::Root().GetValueOrElse(tabs.back() + ".count", 0) > 0) start = name;
    }
    const auto wanted = std::ranges::find(mCards, record.ResearchType, &Card::Id);
    // the present mission may require one of these researches
    const auto advised = std::ranges::find(mCards, Context::Root().GetValueOrElse("hud.missionTarget", ""), &Card::Id);
    if (advised != mCards.end()) start = advised->Tab;
    m_TabManager->SetStartTab(wanted != mCards.end() ? wanted->Tab : start);
    m_TabManager->InitTabsFromData(tabs);
    m_TabManager->OnTabSelectedEvent.Add<&ResearchControllerV2::Filter>(this);
    if (wanted == mCards.end()) Filter();
    // lists only this research until the player selects a tab or a filter
    else List({std::string(CARDS) + wanted->Id});
    if (wanted == mCards.end() && advised != mCards.end()) m_CardTable->Choose(Value(std::string(CARDS) + advised->Id));
}

// ---- Cards ----

// The title of a tab. Some tabs have a text for this dialog only, the others a text that all dialogs share.
static std::string TitleOf(std::string_view tab) {
    for (std::string key : {"[/s.engine_research_tab_", "[/s."}) {
        AppendLower(key, tab);
        bool isMissing = false;
        if (std::string title = Context::Root().Process(key + "]", isMissing); !isMissing) return title;
    }
    return std::string(tab);
}

void ResearchControllerV2::AddCards(ModuleController& lab) {
    Context& root = Context::Root();
    root.ClearData(NODE_PATH);
    const std::vector<std::string>* researches = ResearchHelper::GetResearchItemsForTechType(
        lab.Node().GetValueOrElse("type.techType", ""));
    for (const std::string& entry : researches ? *researches : std::vector<std::string>()) {
        const std::string id = entry.substr(entry.rfind('.') + 1), place = "/objects." + id;
        const Context* research = root.Exists(place);
        if (!research || !ResearchRules::IsListed(*research)) continue;
        const std::string tab(EnumName(ResearchHelper::DetermineTabGroup(*research)));
        mCards.push_back({id, tab});
        root.SetItem(std::string(TABS) + tab + ".name", std::string_view(TitleOf(tab)));
        const Ref<Context> card = root.Get(std::string(CARDS) + id);
        card->SetItem("type", id);
        card->SetItem("research", ">" + place);
        card->SetItem("item", ">" + place + ".researchItem");
        card->SetItem("cost", ">" + place + ".cost");
        card->SetItem("baseCost", ">" + place + ".baseCost");
        card->SetItem("rarityType", ">" + place + ".researchItem.rarityType");
        // the name without its colour, since the card's frame already shows the rarity
        card->SetItem("name", StringUtil::StripHTML(research->Process("[name]")));
        card->SetItem("description", research->Process("[researchItem.description]"));
        // Commanders have no sprite, so the sprite of the research is used.
        for (const std::string key : {"iconSprite", "rootPath"})
            card->SetItem(key,
                research->GetNonEmptyStringOrElse(
                    "researchItem." + key, key == "iconSprite" ? research->GetValueOrElse(key, "") : ""));
        std::string hull = research->GetValueOrElse("researchItem.tag", "") == "Hull"
            ? card->GetValueOrElse("iconSprite", "")
            : "";
        // hulls have a large sprite, which is shown instead of the picture in "rootPath"
        if (hull.ends_with("_icon")) {
            card->SetItem("rootPath", "");
            hull.insert(hull.size() - 4, "large");
        }
        card->SetItem("hullSprite", hull.empty() ? "ui_common_emptysprite" : hull);
        card->SetItem("rarity", research->GetValueOrElse("researchItem.rarity", 0));
    }
    std::ranges::stable_sort(
        mCards, {}, [&](const Card& card) { return root.GetValueOrElse("objects." + card.Id + ".objectorder", 0); });
}

static const char* StateOf(const Context* research, bool isRunning) {
    if (!research) return "locked";
    if (research->GetValueOrElse("cur", 0) == 1) return "done";
    if (isRunning) return "running";
    return ResearchRules::CanBegin(*research) ? "available" : "locked";
}

static constexpr std::string_view UNPOWERED = "unpow";

// Chooses what a card shows below its description, such as the button that begins the research.
static const char* CardFooter(std::string_view state, std::string_view work) {
    const bool isAvailable = state == "available";
    if (work == UNPOWERED && isAvailable) return "unpowered";
    if (work != "idle" && work != UNPOWERED) return isAvailable ? "later" : "";
    if (state == "done") return "done";
    return isAvailable ? "start" : "cost";
}

bool ResearchControllerV2::UpdateCards() {
    const Ref<ModuleController> lab = Lab();
    if (!lab) return false;
    Context& root = Context::Root();
    bool isChanged = false;
    std::string_view work = lab->GetCurrentStateTag();
    if (work == "idle" && !lab->IsPowered()) work = UNPOWERED;
    const std::string running = mRunning = work == "research" ? lab->Node().GetValueOrElse("researching.type", "") : "",
                      process = "/" + std::string(lab->ProgressFullContextStr());
    std::map<std::string, int> available;
    int known = 0;
    for (const Card& card : mCards) {
        const Context* research = root.Exists("objects." + card.Id);
        const std::string place = std::string(CARDS) + card.Id, state = StateOf(research, card.Id == running);
        const bool isAvailable = state == "available";
        isChanged |= root.GetValueOrElse(place + ".state", "") != state;
        root.SetItem(place + ".state", state);
        const std::string stateText = place + ".stateText";
        if (isAvailable) root.SetItem(stateText, research->Process("[cost.Time:c]"));
        else if (state == "locked") root.SetItem(stateText, DependencyUtils::GetFirstMissing(card.Id));
        else if (state == "done") root.SetItem(stateText, root.Process("[/s.research_state_done]"));
        root.SetItem(place + ".foot", CardFooter(state, work));
        available[card.Tab] += isAvailable || state == "running";
        known += state == "done";
    }
    for (const auto& [tab, count] : available) root.SetItem(std::string(TABS) + tab + ".count", count);
    root.SetItem(std::string(NODE_PATH) + ".known", known);
    root.SetItem(std::string(NODE_PATH) + ".all", static_cast<int>(mCards.size()));
    const char* nothing = mCards.empty() ? "[/s.research_nothing_listed]" : "[/s.research_nothing_now]";
    if (lab->IsMaxLevel() && known == std::ssize(mCards)) nothing = "[/s.research_no_avail_max]";
    root.SetItem(std::string(NODE_PATH) + ".nothing", root.Process(nothing));
    // the laboratory may also be busy with its own upgrade
    std::string busy = work == UNPOWERED ? "[/s.base_page_state_unpow]" : TextOfWork(*lab);
    if (work == "research")
        busy = running.empty() ? "[/s.research_busy]" : "[" + std::string(CARDS) + running + ".name]";
    root.SetItem(std::string(NODE_PATH) + ".busy", root.Process(busy));
    const float factor = root.GetValueOrElse(
        "modifiers.research" + lab->Node().GetValueOrElse("type.techType", "") + ".NONE.value.time", 1.0f);
    root.SetItem(std::string(NODE_PATH) + ".percent", ToInt(std::round((1 - factor) * 100)));
    root.SetItem(std::string(NODE_PATH) + ".discount", factor < 1 ? root.Process("[/s.research_discount]") : " ");
    if (m_Process->Path() != process) m_Process->SetPath(process);
    ShowTime();
    return isChanged;
}

std::vector<std::string> ResearchControllerV2::Listed(std::string_view chosen) const {
    const Tab* tab = m_TabManager->GetSelectedTab();
    std::vector<std::string> shown;
    for (const Card& card : mCards) {
        const std::string place = std::string(CARDS) + card.Id,
                          state = Context::Root().GetValueOrElse(place + ".state", "");
        if (tab && tab->mTabId == card.Tab
            && (!m_ShowAvailSwitch->IsChecked() || state == "available" || state == "running" || place == chosen))
            shown.push_back(place);
    }
    return shown;
}

void ResearchControllerV2::Filter() {
    const std::vector<std::string> shown = Listed();
    List(shown);
    const auto useful = std::ranges::find_if(shown,
        [](const std::string& place) { return Context::Root().GetValueOrElse(place + ".state", "") == "available"; });
    if (useful != shown.end()) m_CardTable->Choose(Value(*useful));
}

bool ResearchControllerV2::GoTo(ResearchDialogInitData& record) {
    const Ref<ModuleController> lab = Lab();
    const auto card = std::ranges::find(mCards, record.ResearchType, &Card::Id);
    // if this dialog is behind another one, it must be opened again to become visible
    if (!lab || lab->Id() != record.LabId || HiddenByUIManager()) return false;
    if (card == mCards.end()) return record.ResearchType.empty();
    m_TabManager->SelectTabByString(card->Tab);
    const Value item(std::string(CARDS) + card->Id);
    if (m_CardTable->Choose(item)) return true;
    // the wanted card may be hidden, because only available researches are listed
    m_ShowAvailSwitch->SetChecked(false);
    Filter();
    return m_CardTable->Choose(item);
}

void ResearchControllerV2::List(const std::vector<std::string>& cards) {
    m_CardTable->ShowItems(cards, DynamicZelTableComponent::Keep::NOTHING);
}

// Updates the list. The selected research stays in it even if the filter would hide it now. Otherwise another one would
// be selected, and the player might begin that by mistake.
void ResearchControllerV2::Refresh() {
    if (!UpdateCards() || !m_ShowAvailSwitch->IsChecked()) return;
    const auto& chosen = m_CardTable->m_ItemAction;
    m_CardTable->ShowItems(Listed(chosen ? chosen->CurrentSelectedData().Text() : std::string_view()));
}

void ResearchControllerV2::ShowTime() {
    if (!mRunning.empty())
        Context::Root().SetItem(
            std::string(CARDS) + mRunning + ".stateText", Context::Root().Process("[" + m_Process->Path() + ".rem:c]"));
}

void ResearchControllerV2::OnFrame() {
    if (TimeManager::TimeFifthSecondPassed) ShowTime();
}

// ---- Orders ----

void ResearchControllerV2::ResponseOnChosen(const Value& /*item*/, std::string_view path) {
    const Ref<ModuleController> lab = Lab();
    if (lab && !path.empty()) m_Order->SetOrder(ResearchOrder(*lab, path.substr(path.rfind('.') + 1)));
}

void ResearchControllerV2::OnAccelCurResearchClicked() {
    if (const Ref<ModuleController> lab = Lab()) FinishNow(*lab, &Object(), "research_accelerateblocker");
}

void ResearchControllerV2::OnCancelCurResearchClicked() {
    if (const Ref<ModuleController> lab = Lab()) BaseOrders::OnCancelProcess(*lab);
}

// ---- Opening the dialog ----

static const RegisteredDialog RESEARCH_DIALOGS[] = {
    {"Research Lab", 50, 9, "GameAssets/UI/Desktop/Research/ResearchDialog.template",
        &RegisteredDialogs::Add<ResearchControllerV2, ResearchDialogInitData>},
};
static const RegisteredDialogs RESEARCH(RESEARCH_DIALOGS);

static void OpenResearch(ModuleController& lab) { OpenDialog<ResearchDialogInitData>(lab.Id()); }

static const MenuAction<ModuleController> LAB_MENU[] = {
    {ContextButton::Research, &OpenResearch},
    {ContextButton::Research_Ship, &OpenResearch},
    {ContextButton::Research_Tech, &OpenResearch},
    {ContextButton::Research_Weapon, &OpenResearch},
    {ContextButton::Research_Base_Officer, &OpenResearch},
};
static const MenuActions<ModuleController> LABS(LAB_MENU);

}  // namespace qd
