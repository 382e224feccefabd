#include "Game/UIControllers/News/WhatsNew.h"
#include "Game/Comms/AnalyticsService.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/WhatsNewManagerController.h"
#include "Game/Controllers/FeedManager.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Doors/ViewType.h"
#include "Game/UIControllers/Common/DialogScheduler.h"
#include "Game/UIControllers/Common/ItemActions.h"
#include "Game/UIControllers/Common/PreviewShip.h"
#include "Game/UIControllers/Common/RemotePicture.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Lib/Core/Utils/OSTime.h"
#include "Lib/Core/WebService.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Assets/Assets.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Graphics/GraphicsAssets.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/ScrollView.h"
#include "Platform/Widgets/TextLinks.h"

namespace qd {

// ---- The dialog ----

struct WhatsNewInitData : DialogInitProperties {
    explicit WhatsNewInitData(std::string_view noteId) : NoteId(noteId) {}

    const std::string NoteId;
};

// Shows the notes about new features, one at a time.
class WhatsNewController : public DialogController {
    DESCRIBED(WhatsNewController, DialogController)
    REQUIRED_FIELD(WeakRef<TextureWidget>, m_Picture);
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Item);
    REQUIRED_FIELD(WeakRef<PreviewShip>, m_Ship);  // a rotating model that replaces the picture
    REQUIRED_FIELD(WeakRef<Label>, m_Body);
    REQUIRED_FIELD(WeakRef<TextLinks>, m_Links);
    REQUIRED_FIELD(WeakRef<ScrollView>, m_Scroll);
    METHOD(OnNextClick);
    METHOD(OnPrevClick);
    METHOD(OnVideoClick);
    METHOD(OnItemInfoClick);
    METHOD(OnPlayClick);
    DESCRIBED_END
public:
    void InitDialog(WhatsNewInitData& record) {
        const std::string& noteId = record.NoteId;
        AnalyticsService::Inst().LogFunnel("whats_new", "start", "open_dialog", noteId);
        m_Links->OnLinkClicked.Add<&WhatsNewController::OnHyperlinkClick>(this);
        if (WhatsNewManagerController* notes = Notes())
            notes->OnNewDataRecieved.Add<&WhatsNewController::OnNewDataRecieved>(this);
        OnNewDataRecieved(noteId);
    }

    void OnNextClick() { Turn("next", 1); }

    void OnPrevClick() { Turn("prev", -1); }

    void OnVideoClick() { OnHyperlinkClick(TextOf("youtube_link")); }

    void OnItemInfoClick() {
        if (const Context* item = Context::Root().Exists("objects." + TextOf("item"))) ItemActions::ShowInfo(*item);
    }

    // Also closes the dialog behind this one, such as the player's profile.
    void OnPlayClick() { CloseAll(); }
protected:
    void OnZelDestroy() override {
        AnalyticsService::Inst().LogFunnel("whats_new", "end", "close_dialog", mDescId);
        Context::Root().ClearData(NODE_PATH);
        DialogController::OnZelDestroy();
    }
private:
    static constexpr std::string_view NODE_PATH = "dialog.whatsnew";
    static constexpr double URL_SPAM_PROTECTION = 0.5;  // least number of seconds between two presses on the link

    static WhatsNewManagerController* Notes() {
        return doors::RootView::Base()->FindFirstObj<WhatsNewManagerController>();
    }

    std::string TextOf(std::string_view name, std::string_view orElse = {}) const {
        const WhatsNewManagerController* notes = Notes();
        const Context* note = notes ? notes->Note(mDescId) : nullptr;
        return note ? std::string(Trimmed(note->GetNonEmptyStringOrElse(name, orElse))) : std::string(orElse);
    }

    // Shows the next or the previous note. If it was shown before, it isn't requested again.
    void Turn(std::string_view way, int dir) {
        const std::string other = TextOf(way, "0");
        WhatsNewManagerController* notes = Notes();
        if (other == "0" || !notes) return;
        if (notes->Note(other)) OnNewDataRecieved(other);
        else notes->RequestWhatsNew(mDescId, dir, WhatsNewManagerController::AskedBy::OPEN_PAGE);
    }

    void OnNewDataRecieved(std::string_view noteId) {
        mDescId = noteId;
        const Ref<Context> shown = Context::Root().Get(NODE_PATH);
        shown->SetPlainText("title", TextOf("heading", Context::Root().Process("[/s.welcome_back]")));
        shown->SetPlainText("name", TextOf("title"));
        shown->SetPlainText("date", DateOf(TextOf("announce_date")));
        int64_t start = 0;
        const bool hasStart = FromText(TextOf("event_time"), start) && start > 0;
        shown->SetPlainText("start", hasStart ? DateOf(ToText(start), Time::YES) : "");
        shown->SetPlainText("playBtnTxt", TextOf("button_text", Context::Root().Process("[/s.play_now]")));
        shown->SetPlainText("next", TextOf("next", "0"));
        shown->SetPlainText("previous", TextOf("prev", "0"));
        shown->SetPlainText("video", TextOf("youtube_link"));
        ShowBody(TextOf("text"));
        ShowPicture();
    }
    enum class Time { NO, YES };

    static std::string DateOf(const std::string& unixTime, Time withTime = Time::NO) {
        int64_t seconds = 0;
        // some servers send the date as a text
        if (!unixTime.empty() && !FromText(unixTime, seconds)) return unixTime;
        if (seconds == 0) seconds = OSTime::GetUTCTime();
        const std::tm date = OSTime::UnixTimeStampToDateTime(static_cast<double>(seconds));
        const std::string day = fmt::format("{} {} {}", date.tm_mday,
            Context::Root().Process(fmt::format("[/s.month_short_{}]", date.tm_mon + 1)), date.tm_year + 1900);
        return withTime == Time::NO ? day : day + "  " + OSTime::LocalTimeInHoursAndMinutes(date);
    }

    // Shows the text of a note. It may contain one link, such as <URL>https://…</URL>.
    void ShowBody(std::string text) {
        constexpr std::string_view BEGIN = "<URL>", END = "</URL>";
        const size_t from = text.find(BEGIN), to = text.find(END);
        if (from != text.npos && to != text.npos && from < to) {
            const std::string address = text.substr(from + BEGIN.size(), to - from - BEGIN.size());
            const size_t scheme = address.find("://");
            text = text.substr(0, from) + "[url=" + address + "][4FD2FF]"
                + address.substr(scheme == address.npos ? 0 : scheme + 3) + "[-][/url]" + text.substr(to + END.size());
        }
        m_Body->SetText(text);
        m_Scroll->ResetPosition();
    }

    void ShowPicture() {
        const Context* theme = Context::Root().Exists("dialog.releaseNoteTheme." + TextOf("dialog_type", "default"));
        const std::string item = TextOf("item");
        const std::string backdrop = theme ? theme->GetNonEmptyStringOrElse("dialogItemBackgroundPath", "bridge.jpg")
                                           : "bridge.jpg";
        auto& remote = *m_Picture->Object().Get<RemotePicture>();
        remote.Show("");
        m_Picture->SetTexture(Ref(
            dynamic_cast<Texture*>(Assets::LoadNow("UIAssets/Textures/Backdrops/" + backdrop, TEXTURE_KIND).Get())));
        remote.Show(TextOf("image_link"));
        const Context* shown = item.empty() ? nullptr : Context::Root().Exists("objects." + item);
        const bool isShip = shown && shown->GetValueOrElse("invCategory", "") == "Hull";
        m_Item->SetPath(shown ? "/objects." + item : "/");
        m_Ship->Load(isShip ? shown->GetValueOrElse("template", "") : "");
        if (const std::string sound = theme ? theme->GetNonEmptyStringOrElse("audioPlayOnOpen", "") : "";
            !sound.empty())
            AudioEngine::PlayBank(sound);
    }

    void OnHyperlinkClick(std::string_view address) {
        const double now = Clock::Seconds();
        if (address.empty() || now - mHyperlinkClickedTime < URL_SPAM_PROTECTION) return;
        mHyperlinkClickedTime = now;
        WebService::SpawnExternalUrl(
            address.find("://") == address.npos ? "https://" + std::string(address) : std::string(address));
    }

    std::string mDescId;
    double mHyperlinkClickedTime = -URL_SPAM_PROTECTION;
};
DESCRIBE(WhatsNewController)

static const RegisteredDialog NEWS_DIALOGS[] = {
    {"WhatsNew", 50, 0, "UIAssets/WhatsNew/WhatsNewDialog.template",
        &RegisteredDialogs::Add<WhatsNewController, WhatsNewInitData>},
};
static const RegisteredDialogs NEWS(NEWS_DIALOGS);

// ---- Opening the dialog by itself ----

WhatsNew::WhatsNew(BaseController& base) {
    base.OnNewBaseObject.Add<&WhatsNew::ResponseOnNewObject>(this);
    doors::Views::OnViewSwitchComplete.Add<&WhatsNew::ResponseOnViewReady>(this);
    doors::RootView::OnTutorialState.Add<&WhatsNew::ResponseOnViewReady>(this);
}

void WhatsNew::ResponseOnNewObject(BaseObjectController& made) {
    if (auto* notes = dynamic_cast<WhatsNewManagerController*>(&made))
        notes->OnShowNote.Add<&WhatsNew::SpawnWhatsNewDialog>(this),
            notes->OnNewDataRecieved.Add<&WhatsNew::TellFeed>(this);
}

// Opens the dialog in its usual layer. In the layer in front of all others, it would cover the dialogs to which the
// notes have links, such as the market.
static void ShowNews(std::string_view noteId) { OpenDialog<WhatsNewInitData>(noteId); }

void WhatsNew::SpawnWhatsNewDialog(std::string_view noteId, bool isPlayerSolicit) {
    if (UIManager::Inst().DialogPackageWithTagExists("WhatsNew")) return;
    if (isPlayerSolicit) ShowNews(noteId);
    else
        DialogScheduler::Schedule({.Id = "whatsNew",
            .What = DialogScheduler::Kind::NEWS,
            .Open = Call::Make<&ShowNews>(nullptr, std::string(noteId))});
}

static void AskForNews() {
    if (auto* notes = WhatsNewManagerController::Current())
        notes->RequestWhatsNew("0", 0, WhatsNewManagerController::AskedBy::PLAYER);
}

// Adds the newest note to the list of news. Called when the server has sent the note's text.
void WhatsNew::TellFeed(std::string_view noteId) {
    FeedManager* feed = FeedManager::Current();
    const auto* notes = WhatsNewManagerController::Current();
    const Context* note = notes ? notes->Note(noteId) : nullptr;
    if (!feed || !note || note->GetNonEmptyStringOrElse("next", "0") != "0" || std::exchange(mIsInFeed, true)) return;
    const int64_t now = Clock::UnixMilliseconds();
    int64_t written = 0;  // seconds since 1970, or 0 if the server has sent the date as a text
    if (!FromText(note->GetValueOrElse("announce_date", ""), written)) written = 0;
    feed->AddFeedData({.FeedType = "WhatsNew",
        .Message = note->Process("[/s.feed_whats_new]"),
        .TimeStamp = written > 0 && written < now / 1000 ? written * 1000 : now,
        .OnClick = Call::Make<&AskForNews>(nullptr)});
}

void WhatsNew::ResponseOnViewReady() {
    WhatsNewManagerController* notes = doors::RootView::IsInBase() ? WhatsNewManagerController::Current() : nullptr;
    if (!notes) return;
    // The list of news needs the newest note even if the player has already seen it.
    const bool isNew = notes->RequestLatestWhatsNew();
    if (std::exchange(isNew ? mHasAsked : mHasAskedForFeed, true)) return;
    using enum WhatsNewManagerController::AskedBy;
    notes->RequestWhatsNew("0", 0, isNew ? GAME : FEED);
}

}  // namespace qd
