#include "Game/UIControllers/Events/AwaySummary.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

class AwaySummaryDialog : public DialogController {
    DESCRIBED(AwaySummaryDialog, DialogController)
    METHOD(OnFeedClick);
    DESCRIBED_END
public:
    void InitDialog(AwaySummaryInitData& record);
    void Follow(size_t card);

    void Close() override {
        // if the dialog has only disappeared because the session has ended, the player may not have read it
        if (mNews && !IsDisposed()) mNews->WasRead = true;
        DialogController::Close();
    }

    void OnFeedClick() {
        Close();
        OpenDialog<FeedInitData>();
    }
private:
    static constexpr std::string_view NODE_PATH = "dialog.away";
    static constexpr size_t MOST_CARDS = 5, MOST_NAMES = 2;

    struct Group {
        const AwayNews* First;
        int Count;
        std::vector<std::string> Names;
    };

    static std::vector<Group> GroupsOf(const std::vector<AwayNews>& news);
    static std::string NamesOf(const Group& group);
    Ref<AwaySummaryInitData> mNews;
    std::vector<Ref<Call>> mClicks;
};
DESCRIBE(AwaySummaryDialog)

std::vector<AwaySummaryDialog::Group> AwaySummaryDialog::GroupsOf(const std::vector<AwayNews>& news) {
    std::vector<Group> groups;
    for (const AwayNews& one : news) {
        const auto kind = [](const AwayNews& news) { return std::tie(news.Said.NoteType, news.Said.Message); };
        auto group = std::ranges::find_if(groups, [&](const Group& known) { return kind(*known.First) == kind(one); });
        if (group == groups.end()) group = groups.insert(groups.end(), {&one, 0, {}});
        group->Count += one.Count;
        const std::string& name = one.Said.MessageTarget;
        if (!name.empty() && std::ranges::find(group->Names, name) == group->Names.end()) group->Names.push_back(name);
    }
    std::ranges::stable_sort(groups, {}, [](const Group& group) {
        return std::tuple(
            !group.First->IsBad, group.First->Said.NoteType != "BattleReport", group.First->Said.Priority);
    });
    return groups;
}

std::string AwaySummaryDialog::NamesOf(const Group& group) {
    // The card has three lines, and a long name takes two.
    const size_t shown = group.Names.size() > MOST_NAMES ? 1 : group.Names.size();
    std::string text;
    for (size_t i = 0; i < shown; ++i) text += (i > 0 ? "\n" : "") + group.Names[i];
    if (group.Names.size() == shown) return text;
    return text + "\n" + Context::Filled("[/s.away_more]", {static_cast<int>(group.Names.size() - shown)});
}

void AwaySummaryDialog::InitDialog(AwaySummaryInitData& record) {
    mNews = &record;
    const std::vector<Group> groups = GroupsOf(record.News);
    Context::Root().ClearData(NODE_PATH);
    const Ref<Context> place = Context::Root().Get(NODE_PATH);
    for (size_t i = 0; i < std::min(groups.size(), MOST_CARDS); ++i) {
        const Group& group = groups[i];
        const NoticeInit& said = group.First->Said;
        const Ref<Context> card = place->Get("cards." + ToText(i));
        card->SetPlainText("title", said.Message);
        card->SetPlainText("text", NamesOf(group));
        card->SetPlainText("picture", said.Picture);
        card->SetPlainText("state", said.NoteType);
        card->SetPlainText("playerId", said.Person);
        card->SetItem("count", group.Count);
        // commanders have a portrait, but no small picture
        const bool hasPortrait = said.Picture.empty() && said.ContextPath.starts_with("/objects.");
        card->SetItem("hasPortrait", hasPortrait ? 1 : 0);
        if (hasPortrait) card->SetItem("item", ">!" + said.ContextPath);
        card->SetItem("isBad", group.First->IsBad ? 1 : 0);
        mClicks.push_back(said.OnClick);
    }
    place->SetItem("cards.count", static_cast<int>(mClicks.size()));
}

void AwaySummaryDialog::Follow(size_t card) {
    const Ref<Call> click = card < mClicks.size() ? mClicks[card] : nullptr;
    if (!click) return OnFeedClick();
    // A battle report opens in front of this dialog, which stays open.
    const std::string state = Context::Root().GetValueOrElse(fmt::format("{}.cards.{}.state", NODE_PATH, card), "");
    if (state != "BattleReport") Close();
    click->Process();
}

// A card in the summary. A tap shows what the card is about, or the list of all news.
class AwayCard : public ZelBehaviour {
    DESCRIBED(AwayCard, ZelBehaviour)
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, mContextPath);
    METHOD(OnCardClick);
    DESCRIBED_END
public:
    void OnCardClick() {
        size_t card = 0;
        const std::string path = mContextPath->Path();
        auto* dialog = Object().GetInAncestors<AwaySummaryDialog>();
        if (dialog && FromText(std::string_view(path).substr(path.rfind('.') + 1), card)) dialog->Follow(card);
    }
};
DESCRIBE(AwayCard)

static const RegisteredDialog AWAY_DIALOGS[] = {
    {"AwaySummary", 50, 10, "UIAssets/News/AwaySummary.template",
        &RegisteredDialogs::Add<AwaySummaryDialog, AwaySummaryInitData>},
};
static const RegisteredDialogs AWAY_LIST(AWAY_DIALOGS);

}  // namespace qd
