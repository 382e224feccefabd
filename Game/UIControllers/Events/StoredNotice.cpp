#include "Game/UIControllers/Events/StoredNotice.h"
#include "Game/Controllers/Base/MysteryBoxController.h"
#include "Lib/Engine/GameData/Context.h"

namespace qd {

StoredNotice::StoredNotice(Tokens persistent, Tokens event, int64_t lastRead) : mPersistent(persistent), mEvent(event) {
    constexpr std::string_view SOURCE = "src_";
    if (persistent.size() < 3 || event.size() < 3 || !FromText(persistent[1], Time))
        throw BadLine("a notice has a time, a place in the feed, a subject and a code");
    IsNew = Time > lastRead;
    IsInFeed = persistent[2] != "0";
    ShowsSplash = persistent[2] == "1";
    if (LastFeedWord().starts_with(SOURCE)) Source = LastFeedWord().substr(SOURCE.size());
}

std::string_view StoredNotice::Get(Tokens words, size_t at) {
    if (at >= words.size()) throw BadLine(fmt::format("the word {} of a notice is missing", at));
    return words[at];
}

int StoredNotice::Number(size_t at) const {
    int number = 0;
    if (!FromText(Word(at), number)) throw BadLine(fmt::format("the word {} of a notice isn't a number", at));
    return number;
}

static Context& ResetTextArguments() {
    constexpr std::string_view NODE_PATH = "dialog.notificationController.feedBuilder";
    Context::Root().ClearData(NODE_PATH);
    return *Context::Root().Get(NODE_PATH);
}

NoticeContent::NoticeContent(const StoredNotice& stored) : Stored(stored), Words(ResetTextArguments()) {}

bool NoticeContent::SetAbout(std::string_view path) {
    const Context* about = path.ends_with('.') ? nullptr : Context::Root().Exists(path);
    if (!about) return false;
    Words.SetItem("_inherits", ">!/" + std::string(path));
    ContextString = path;
    Type = about->GetValueOrElse("type", "");
    Notice.ContextPath = "/" + ContextString;
    Notice.Picture = about->GetNonEmptyStringOrElse("iconSprite", "");
    return true;
}

bool NoticeContent::SetAboutType(std::string_view type) {
    if (!SetAbout("objects." + std::string(type))) return false;
    Type = type;
    return true;
}

std::string NoticeContent::Value(std::string_view key) const {
    return ContextString.empty() ? "" : Context::Root().GetValueOrElse(ContextString + "." + std::string(key), "");
}

std::string NoticeContent::Expand(std::string_view text) const { return Words.Process(text); }

void NoticeContent::SetCount(int count, std::string_view name) {
    Count = count;
    Words.SetItem("i0", count);
    Words.SetPlainText("s0", Expand(name));
}

const NoticeKind* NoticeKinds::Find(std::string_view code) {
    for (const NoticeKinds* list = sFirst; list; list = list->mNext)
        if (const auto row = std::ranges::find(list->mRows, code, &NoticeKind::Code); row != list->mRows.end())
            return &*row;
    return nullptr;
}

std::vector<std::string_view> NoticeKinds::Codes() {
    std::vector<std::string_view> codes;
    for (const NoticeKinds* list = sFirst; list; list = list->mNext)
        for (const NoticeKind& row : list->mRows) codes.push_back(row.Code);
    return codes;
}

bool PrepareType(NoticeContent& content) { return content.SetAboutType(content.Stored.About()); }

bool PrepareNothing(NoticeContent&) { return true; }

}  // namespace qd
