#include "Game/UIControllers/Alliance/SearchList.h"
#include "Game/Controllers/PlayerRelations.h"
#include "Game/Controllers/Social/Alliance/AllianceController.h"
#include "Game/Controllers/Social/Alliance/AllianceJoining.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Alliance/AllianceCard.h"
#include "Game/UIControllers/Alliance/AllianceOrders.h"
#include "Game/UIControllers/Alliance/LanguagePopup.h"
#include "Game/UIControllers/Common/CheckBox.h"
#include "Game/UIControllers/Common/TabGroupManager.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Lib/Engine/Components/Values/Labels.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/InputField.h"

namespace qd {

DESCRIBE(AllianceSearchList)

static constexpr int ROWS = 100;  // rows in one answer of the server
static constexpr int SEEN = 6;
static constexpr int TOO_MANY = 200;  // with this many results or more, the player is asked to type more of the name
static constexpr std::string_view REFINE = "dialog.allianceSearch.refine";

void AllianceSearchList::OnCreated() {
    Context::Root().Get(m_Place);
    Context::Root().SetItem(REFINE, 0);
    mView = New<LeaderboardZelTableDataView>(ROWS);
    mView->RequestNewData.Add<&AllianceSearchList::RequestRows>(this);
    m_Table->SetData(mView);
    if (const Ref<AllianceController> alliance = doors::RootView::Alliance()) {
        alliance->OnBasicAllianceInfo.Add<&AllianceSearchList::ResponseOnInfo>(this);
        alliance->OnFullAllianceInfo.Add<&AllianceSearchList::ResponseOnFullInfo>(this);
    }
    if (const Ref<PlayerRelations> relations = doors::RootView::Relations())
        relations->OnAllianceChanged.Add<&AllianceSearchList::Refresh>(this);
}

void AllianceSearchList::OnZelDestroy() {
    Context::Root().ClearData(m_Place);
    ZelBehaviour::OnZelDestroy();
}

void AllianceSearchList::Search(AllianceSearch search) {
    if (search.By != mSearch.By || search.Text != mSearch.Text) mPicked.clear();
    mSearch = std::move(search);
    ++mPart;  // from now on answers to earlier requests are ignored
    Context::Root().SetItem(REFINE, 0);
    mView->SetTotalItems(0);
    m_Table->SetNoItemString(mSearch.IsPossible() ? "[/s.alliance_none_found]" : "[/s.alliance_search_hint]");
    m_Table->OnDataUpdated(DynamicZelTableComponent::Keep::NOTHING);
    mIsFirstChosen = false;
    OnChosen.Raise("");
    if (mSearch.IsPossible()) m_Wait->Ask(Call::Make<&AllianceSearchList::RequestRows>(this, 1));
    else m_Wait->Finish();
}

void AllianceSearchList::Pick(std::string_view allianceId) {
    mPicked = allianceId;
    OnChosen.Raise(mPicked);
}

void AllianceSearchList::RequestRows(int first) {
    ++mPart;
    mFirst = std::max(first, 1);
    mReceived = 0;
    RequestMore();
}

void AllianceSearchList::RequestMore() {
    using Callback = AllianceSearchRequestManager::Query::Callback;
    if (const Ref<AllianceController> alliance = doors::RootView::Alliance())
        alliance->Search().Request(mSearch, mFirst - 1 + mReceived, ROWS - mReceived,
            Callback::Make<&AllianceSearchList::ResponseOnRows>(this, mPart));
}

static void WriteStanceAndWayToJoin(Context& row) {
    const std::string id = row.GetValueOrElse("allianceId", "");
    const Ref<PlayerRelations> relations = doors::RootView::Relations();
    const auto stance = relations ? relations->RelationTo(id) : std::nullopt;
    row.SetItem("stance", static_cast<int>(stance.value_or(AllianceStance::NEUTRAL)));
    row.SetItem("way",
        alliance_joining::JoinMethodName(alliance_joining::FindJoinMethod(id, row.GetValueOrElse("public", 0) == 1)));
}

// Adds the alliances in the server's answer to the list, and requests the next ones. `response` is null if the server
// hasn't answered.
void AllianceSearchList::ResponseOnRows(const AllianceSearchResponse* response, int part) {
    if (part != mPart) return;
    if (!response) return mReceived > 0 ? RequestMore() : mView->RequestAgainNow();
    m_Wait->Finish();
    const Ref<Context> place = Context::Root().Get(m_Place);
    // Selects the alliance that the player had selected before. If it isn't there, selects one with the typed tag, or
    // else one that has invited the player, or else one that is open to everybody.
    std::string_view first;
    int best = -1;
    for (const auto& found : response->Rows) {
        const Ref<Context> row = place->Get(ToText(mReceived++));
        found->WriteToContext(*row);
        WriteStanceAndWayToJoin(*row);
        const std::string way = row->GetValueOrElse("way", "");
        int priority = way == "accept" ? 2 : way == "join";
        if (mReceived > SEEN) priority = 0;
        if (mSearch.By == AllianceSearch::Filter::TAG && row->GetValueOrElse("tag", "") == mSearch.Text) priority = 3;
        if (found->Id == mPicked) priority = 4;
        if (priority <= best) continue;
        first = found->Id;
        best = priority;
    }
    if (!first.empty() && !std::exchange(mIsFirstChosen, true)) OnChosen.Raise(first);
    const bool isTyped = mSearch.By == AllianceSearch::Filter::NAME || mSearch.By == AllianceSearch::Filter::TAG;
    Context::Root().SetItem(REFINE, isTyped && response->TotalNumRows >= TOO_MANY ? 1 : 0);
    mView->SetTotalItems(response->TotalNumRows);
    mView->SetOffset(mFirst, mReceived);
    const bool isWhole = mReceived >= ROWS || mFirst - 1 + mReceived >= response->TotalNumRows;
    if (!isWhole && !response->Rows.empty() && part == mPart) RequestMore();
}

void AllianceSearchList::Refresh() const {
    const Ref<Context> place = Context::Root().Get(m_Place);
    for (const std::string_view key : place->Keys())
        if (const Ref<Context> row = place->Exists(key)) WriteStanceAndWayToJoin(*row);
}

// Updates a row from the alliance's own data, which may be newer than the search.
void AllianceSearchList::ResponseOnInfo(std::string_view allianceId, const AllianceInfoBasic& info) const {
    const Ref<Context> place = Context::Root().Get(m_Place);
    for (const std::string_view key : place->Keys()) {
        const Ref<Context> row = place->Exists(key);
        if (!row || row->GetValueOrElse("allianceId", "") != allianceId) continue;
        info.WriteToContext(*row);
        WriteStanceAndWayToJoin(*row);
    }
}

void AllianceSearchList::ResponseOnFullInfo(std::string_view allianceId, const AllianceInfoFull& info) const {
    ResponseOnInfo(allianceId, info.Basic);
}

// The row of one alliance. Until the alliance's data comes, the row shows only its number.
class AllianceFoundRow : public DynamicZelTableItem {
    DESCRIBED(AllianceFoundRow, DynamicZelTableItem)
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Row);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Content);
    METHOD(OnRowClicked);
    DESCRIBED_END
public:
    void OnRowClicked() {
        auto* list = Object().GetInAncestors<AllianceSearchList>();
        const Ref<Context> row = Context::Root().Exists(m_Row->Path());
        if (list && row && m_Content->IsActive()) list->Pick(row->GetValueOrElse("allianceId", ""));
    }
protected:
    void OnCreate() override {
        const auto* received = Data().Object<LeaderboardRowData>();
        m_Content->SetActive(received != nullptr);
        const auto* list = Object().GetInAncestors<AllianceSearchList>();
        if (received && list) m_Row->SetPath("/" + list->Place() + "." + ToText(received->LocalContextIndex));
    }
};
DESCRIBE(AllianceFoundRow)

// The page on which the player looks for alliances: on the planet, in the sector, by name or by tag. A card beside the
// list shows the selected alliance.
class AllianceSearchPage : public TabContent {
    DESCRIBED(AllianceSearchPage, TabContent)
    REQUIRED_FIELD(WeakRef<AllianceSearchList>, m_Found);
    REQUIRED_FIELD(WeakRef<TabGroupManager>, m_Ways);
    REQUIRED_FIELD(WeakRef<AllianceCard>, m_Card);
    REQUIRED_FIELD(WeakRef<InputField>, m_Text);
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_Search);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Typing);
    FIELD(WeakRef<CheckBox>, m_HidesFull);
    // the list of the alliances with which the player's alliance has a relation; only for members
    FIELD(WeakRef<SceneObject>, m_Relations);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Tools);
    REQUIRED_FIELD(WeakRef<ContextLabelComponent>, m_Language);
    METHOD(OnSearchClick);
    METHOD(OnLanguageClick);
    METHOD(OnAboutRelationsClick);
    DESCRIBED_END
public:
    void OnSearchClick() {
        if (mFilter == Filter::NONE) return;
        AllianceSearch search{.By = mFilter, .Text = Typed(), .Language = mSpoken};
        const int most = Context::Root().GetValueOrElse("objects.AllianceMember.max", 0);
        if (!IsTyped() && m_HidesFull && m_HidesFull->IsChecked() && most > 0) search.MostMembers = most - 1;
        if (IsTyped() && Utf16Length(search.Text) < LEAST) search.By = Filter::NONE;
        m_Found->Search(std::move(search));
    }
    void OnLanguageClick() {
        using Chosen = CallWith<std::string_view>;
        UIManager::Inst().QueueDialog(
            New<AllianceLanguageInitData>(mSpoken, AllianceLanguageInitData::AnyLanguage::OFFERED,
                Chosen::Make<&AllianceSearchPage::ResponseOnLanguage>(this)));
    }
    void OnAboutRelationsClick() {
        alliance_orders::Explain("diplomacy_info", "[/s.alliance_tab_diplomacy]", "[/s.alliance_relations_about]");
    }
    void OnTabContentEnabled() override {
        if (m_Relations) AskAboutRelations();
        if (mFilter != Filter::NONE) OnSearchClick();  // the results may be old
        else if (!IsRelation(m_Card->AllianceId())) ChooseRelation();
        mIsOpen = true;
    }
    void OnTabContentDisabled() override { mIsOpen = false; }
    void Choose(std::string_view allianceId) { m_Card->Show(allianceId); }
protected:
    void OnFrame() override {
        if (mIsOpen && m_Relations) ShowWantedAlliance();
        if (!mIsOpen || !std::exchange(mIsStale, false)) return;
        m_Found->Refresh();
        if (mFilter == Filter::NONE && !IsRelation(m_Card->AllianceId())) ChooseRelation();
    }
    void OnCreated() override {
        m_Found->OnChosen.Add<&AllianceSearchPage::Choose>(this);
        m_Text->OnValueChanged.Add<&AllianceSearchPage::ResponseOnTyped>(this);
        if (const Ref<PlayerRelations> relations = doors::RootView::Relations())
            relations->OnAllianceChanged.Add<&AllianceSearchPage::NoteChange>(this);
        m_Ways->OnTabSelectedEvent.Add<&AllianceSearchPage::ResponseOnWay>(this);
        if (m_HidesFull) m_HidesFull->OnChanged.Add<&AllianceSearchPage::OnSearchClick>(this);
        doors::RootView::OnBaseChanged.Add<&AllianceSearchPage::NoteChange>(this);
    }
private:
    using Filter = AllianceSearch::Filter;
    static constexpr size_t LEAST = 2;  // letters that must be typed for a search
    bool IsTyped() const { return mFilter >= Filter::NAME; }
    std::string Typed() const { return IsTyped() ? std::string(Trimmed(m_Text->GetValue())) : std::string(); }
    void NoteChange() { mIsStale = true; }
    void ResponseOnTyped() { m_Search->SetButtonEnabled(Utf16Length(Typed()) >= LEAST); }

    // If the player has tapped a notice about an alliance, `WANTED` contains the alliance's tag.
    void ShowWantedAlliance() {
        constexpr std::string_view WANTED = "dialog.alliance.wanted";
        const std::string tag = Context::Root().GetValueOrElse(WANTED, "");
        // `WANTED` can also be the path of a member or request, which another page selects
        if (tag.empty() || tag.starts_with('/')) return;
        Context::Root().SetItem(WANTED, "");
        const Ref<AllianceController> alliance = doors::RootView::Alliance();
        const auto isMeant = [&](const AllianceRelationsController& one) {
            return one.Stance() > 0 && one.Node().GetValueOrElse("tag", "") == tag;
        };
        const Ref<AllianceRelationsController> known = alliance
            ? alliance->FindObj<AllianceRelationsController>(isMeant)
            : nullptr;
        m_Ways->SelectTabByString(known ? "search_active" : "search_tag");
        if (known) return Choose(known->Target());
        m_Text->SetValue(tag);
        OnSearchClick();
    }

    // Requests the present name and size of each alliance in the list of relations.
    static void AskAboutRelations() {
        const Ref<AllianceController> alliance = doors::RootView::Alliance();
        if (!alliance) return;
        for (const auto& one : alliance->FindAllObjectsOf<AllianceRelationsController>())
            if (one->Stance() > 0 && one->Target() != AllianceRelationsController::INVALID_TARGET)
                alliance->RequestSummary(one->Target());
    }

    static bool IsRelation(std::string_view allianceId) {
        const Ref<PlayerRelations> relations = doors::RootView::Relations();
        const auto stance = relations ? relations->RelationTo(allianceId) : std::nullopt;
        return stance && static_cast<int>(*stance) > 0;
    }

    // Selects the first relation of the list: friends come first, then alliances on alert, then enemies.
    void ChooseRelation() {
        const Ref<AllianceController> alliance = doors::RootView::Alliance();
        const AllianceRelationsController* first = nullptr;
        const auto place = [](const AllianceRelationsController& one) {
            return std::pair(-one.Stance(), one.Node().GetValueOrElse("name", ""));
        };
        if (alliance)
            for (const auto& one : alliance->FindAllObjectsOf<AllianceRelationsController>())
                if (one->Stance() > 0 && (!first || place(*one) < place(*first))) first = one.Get();
        Choose(first ? first->Target() : "");
    }

    void ResponseOnLanguage(std::string_view code) {
        mSpoken = code;
        const bool isAny = code == AllianceSearch::ALLIANCE_LANGUAGE_NOT_SET;
        m_Language->SetText(Context::Root().Process(isAny ? "[/s.alliance_language_any]" : ShownLanguage(code)));
        OnSearchClick();
    }

    void ResponseOnWay(const Tab& tab) {
        constexpr std::string_view WAYS[] = {
            "search_active", "search_planet", "search_sector", "search_name", "search_tag"};
        const auto way = std::ranges::find(WAYS, tab.mTabId);
        if (way == std::end(WAYS)) return;
        const auto filter = static_cast<Filter>(way - std::begin(WAYS));
        // the player has switched between searching by name and by tag
        if (std::exchange(mFilter, filter) != filter) m_Text->SetValue("");
        m_Typing->SetActive(IsTyped());
        if (m_HidesFull) m_HidesFull->Object().SetActive(!IsTyped());
        if (m_Relations) m_Relations->SetActive(mFilter == Filter::NONE);
        m_Tools->SetActive(mFilter != Filter::NONE);
        m_Found->Object().SetActive(mFilter != Filter::NONE);
        ResponseOnTyped();
        if (mFilter != Filter::NONE) return OnSearchClick();
        // Ends the last search. Otherwise a late answer would select one of the alliances that it contains.
        m_Found->Search({.By = Filter::NONE});
        ChooseRelation();
    }
    bool mIsOpen = false, mIsStale = false;
    Filter mFilter = Filter::NONE;
    std::string mSpoken{AllianceSearch::ALLIANCE_LANGUAGE_NOT_SET};
};
DESCRIBE(AllianceSearchPage)

class AllianceRelationRow : public DynamicZelTableContextOnlyItem {
    DESCRIBED(AllianceRelationRow, DynamicZelTableContextOnlyItem)
    METHOD(OnRowClicked);
    DESCRIBED_END
public:
    void OnRowClicked() {
        const Context* relation = Context::Root().Exists(Path());
        auto* page = Object().GetInAncestors<AllianceSearchPage>();
        if (relation && page) page->Choose(relation->GetValueOrElse("target", ""));
    }
};
DESCRIBE(AllianceRelationRow)

}  // namespace qd
