#include "Game/Controllers/Base/BookmarkController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Doors/FleetTemplates.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/RootView.h"
#include "Game/Utils/PlayerNames.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"

namespace qd {

void BaseBookmarkController::Delete() {
    if (const Ref<BaseGatewayConnection> comms = Comms()) comms->Recycle(Id());
    Dispose();
}

void BaseBookmarkController::Set(std::string_view name, const Value& value, const Value& before) {
    const Ref<BaseGatewayConnection> comms = Comms();
    if (!comms || value == before) return;
    std::string text;
    AppendText(text, value);
    comms->Property(Id(), name, text);
    std::erase_if(mChanges, [&](const Change& change) { return change.Name == name; });
    mChanges.push_back({.Name = std::string(name), .Chosen = value, .AckNumber = comms->RequestTutorialVersion()});
    comms->OnAck.Add<&BaseBookmarkController::OnAck>(this);
    Show(name, value);
}

void BaseBookmarkController::Show(std::string_view name, const Value& value) {
    int number = 0;
    if (value.GetKind() == Value::Kind::TEXT)
        Node().SetPlainText(name, name == "name" ? PlayerNameForDisplay(value.Text()) : std::string(value.Text()));
    else if (value.Read(number)) Node().SetItem(name, number);
}

void BaseBookmarkController::OnPropertySet(std::string_view name, const Value& value) {
    if (name == "name") Show(name, value);  // the server sends "_" in place of blanks, which `Show` turns back
    for (Change& change : mChanges)
        if (change.Name == name) {
            change.Told = value;
            Show(name, change.Chosen);
        }
    BaseObjectController::OnPropertySet(name, value);
}

const LineTable<BaseBookmarkController> BaseBookmarkController::EVENTS(
    {
        // the player has removed the bookmark on another device
        {decltype(EVENTS)::On<&BaseBookmarkController::Dispose>("d")},
    },
    2);

bool BaseBookmarkController::DispatchEvent(Tokens line) {
    return EVENTS.Dispatch(*this, line) || BaseObjectController::DispatchEvent(line);
}

void BaseBookmarkController::OnAck() {
    const Ref<BaseGatewayConnection> comms = Comms();
    if (!comms) return;
    std::vector<Change> handled;
    std::erase_if(mChanges, [&](const Change& change) {
        const bool isHandled = comms->HasAck(change.AckNumber);
        if (isHandled) handled.push_back(change);
        return isHandled;
    });
    if (mChanges.empty()) comms->OnAck.Remove<&BaseBookmarkController::OnAck>(this);
    for (const Change& change : handled) Show(change.Name, change.Told);
}

// ---- Bookmarks of places ----

const PropertyTable<BookmarkController> BookmarkController::PROPERTIES{
    {decltype(PROPERTIES)::On<&BookmarkController::ResponseOnMap>("meta")},
    {decltype(PROPERTIES)::On<&BookmarkController::ResponseOnX>("x")},
    {decltype(PROPERTIES)::On<&BookmarkController::ResponseOnY>("y")},
    {decltype(PROPERTIES)::On<&BookmarkController::ResponseOnClientPos>("clientPos")},
};

void BookmarkController::OnPropertySet(Text name, const Value& value) {
    BaseBookmarkController::OnPropertySet(name, value);
    if (!IsDisposed()) PROPERTIES.Dispatch(*this, name, value);
}

void BookmarkController::ResponseOnMap(int mapId) { mMapId = mapId; }

void BookmarkController::MoveTo(Vector2 pos) {
    mPos = pos;
    OnPosChanged.Raise(pos);
}

int BookmarkController::Planet() const {
    const std::vector<Text> parts = Split(mClientPos, ',');
    int planet = 0;
    return parts.size() > 3 && FromText(parts[3], planet) ? planet : 0;
}

void BookmarkController::ResponseOnClientPos(std::string place) {
    std::ranges::replace(place, '_', ',');  // the server sends "_" in place of commas, which would split its line
    mClientPos = place;
    Node().SetPlainText("clientPos", mClientPos);
}

// ---- Bookmarks of kinds of fleets ----

static constexpr std::string_view SETTING = "interface.bookmarktagbutton";

static int SavedBookmarkTag() { return ClientSettingsManager::Inst().GetSettingOrElse(SETTING, 0); }

const PropertyTable<BookmarkTagController> BookmarkTagController::PROPERTIES{
    {decltype(PROPERTIES)::On<&BookmarkTagController::ResponseOnType>("obj")},
    {decltype(PROPERTIES)::On<&BookmarkTagController::ResponseOnTags>("fleetTags")},
};

void BookmarkTagController::Dispose() {
    if (IsDisposed()) return;
    Context& root = Context::Root();
    const std::string shown = std::string(BOOKMARK_HUD_PATH) + ".template";
    const Ref<BookmarkTagController> target = Target();
    // The heads-up display may still show the name of this bookmark's type. The name is cleared, unless another
    // bookmark is the target.
    const bool isOther = target && target.Get() != this;
    if (!mTypeName.empty() && !isOther && root.GetValueOrElse(shown, "") == mTypeName) root.SetItem(shown, "");
    BaseBookmarkController::Dispose();
}

void BookmarkTagController::OnPropertySet(Text name, const Value& value) {
    BaseBookmarkController::OnPropertySet(name, value);
    if (IsDisposed()) return;
    PROPERTIES.Dispatch(*this, name, value);
    if (name == "name") ShowNameOfTarget();
}

void BookmarkTagController::Show(Text name, const Value& value) {
    BaseBookmarkController::Show(name, value);
    if (name != "name") return;
    mIsNamed |= !value.Text().empty();
    ShowNameOfTarget();
}

void BookmarkTagController::ShowNameOfTarget() const {
    if (ToText(SavedBookmarkTag()) == Id())
        Context::Root().Get(BOOKMARK_HUD_PATH)->SetPlainText("name", Node().Process("[name]"));
}

// The server defines the fleets of events, and only sends their definitions on request.
void BookmarkTagController::ResponseOnType(const std::string& type) {
    if (type.empty()) return;
    if (Context::Root().Exists("objects." + type)) return OnTypeKnown(type);
    doors::FleetTemplates::Request(type, CallWith<Text>::Make<&BookmarkTagController::OnTypeKnown>(this));
}

void BookmarkTagController::OnTypeKnown(Text known) {
    const std::string type(known);
    const Context* definition = Context::Root().Exists("objects." + type);
    if (!definition || definition->GetValueOrElse("tag", "") != "FleetTemplate") return;
    // Until the server has described a fleet, its definition only has the values of another fleet. Its "type" is then
    // the type of that other fleet.
    mAwaitedType = definition->GetValueOrElse("type", type) == type ? "" : type;
    if (!mAwaitedType.empty()) return Controller()->OnFleetTemplatesSent.Add<&BookmarkTagController::Refresh>(this);
    mTypeName = type;
    std::string name = definition->GetValueOrElse("theme.name", "");
    if (name.empty()) name = definition->GetValueOrElse("name", "");
    Write({{"level", definition->GetValueOrElse("rank", 0)}, {"template", ">!/objects." + type}});
    if (!mIsNamed && !IsDisposed()) Node().SetItem("name", name);
    const int saved = SavedBookmarkTag();
    const bool isFirst = saved == 0
        && Context::Root().GetValueOrElse(std::string(BOOKMARK_HUD_PATH) + ".template", "").empty();
    if (*sPendingSelectedType == type || isFirst) SetTarget(Save::YES);
    else if (ToText(saved) == Id()) SetTarget(Save::NO);
}

void BookmarkTagController::Refresh(int /*requestId*/) {
    if (!mAwaitedType.empty()) OnTypeKnown(mAwaitedType);
}

void BookmarkTagController::ResponseOnTags(const std::string& tags) {
    mTagNames = tags;
    const int saved = SavedBookmarkTag();
    if (saved == 0 || ToText(saved) == Id()) SetTarget(saved == 0 ? Save::YES : Save::NO);
}

void BookmarkTagController::SetTarget(Save save) {
    if (*sPendingSelectedType == mTypeName) sPendingSelectedType->clear();
    const Ref<Context> shown = Context::Root().Get(BOOKMARK_HUD_PATH);
    shown->SetItem("template", mTypeName);
    shown->SetItem("type", ">!/objects." + mTypeName);
    shown->SetPlainText("name", Node().Process("[name]"));
    shown->SetItem("level", Node().GetValueOrElse("level", 0));
    shown->SetPlainText("fleetTags", mTagNames);
    int id = 0;
    if (save == Save::NO || !FromText(Id(), id)) return;
    ClientSettingsManager::Inst().SetSetting(SETTING, id);
    if (doors::Maps::Shown()) doors::Hud::OpenFlyout("bookmarks");
}

// ---- Finding a bookmark ----

static std::vector<std::string_view> TagsOf(std::string_view tags) {
    std::vector<std::string_view> all = Split(tags, ';');
    std::erase(all, std::string_view());
    return all;
}

bool BookmarkTagController::HasExactly(const std::vector<Text>& tags) const {
    const std::vector<Text> own = Split(mTagNames, ';');
    return own.size() == tags.size()
        && std::ranges::all_of(tags, [&](Text tag) { return std::ranges::count(own, tag) > 0; });
}

std::vector<Ref<BookmarkTagController>> BookmarkTagController::All() { return AllInBase<BookmarkTagController>(); }

bool BookmarkTagController::BookmarkExists(Text type, Text tags) {
    const std::vector<Text> wanted = TagsOf(tags);
    return std::ranges::any_of(All(), [&](const auto& bookmark) {
        return bookmark->Type() == type || (!wanted.empty() && bookmark->HasExactly(wanted));
    });
}

// Makes one of the bookmarks the target. The best one has this type and these tags. The second best has only the same
// tags. The third best has this type and the same number of tags.
void BookmarkTagController::SetAsTarget(Text type, Text tags, Where where, IfMissing ifMissing) {
    const std::vector<Text> wanted = TagsOf(tags);
    Ref<BookmarkTagController> best;
    int bestRank = 0;
    for (const auto& bookmark : All()) {
        const bool isOfType = bookmark->Type() == type, hasAll = bookmark->HasExactly(wanted);
        const bool hasAsMany = wanted.empty() || Split(bookmark->TagNames(), ';').size() == wanted.size();
        int rank = 0;
        if (isOfType && (hasAll || wanted.empty())) rank = 3;
        else if (hasAll && !wanted.empty()) rank = 2;
        else if (isOfType && hasAsMany) rank = 1;
        if (rank == 0 || rank < bestRank || bestRank == 3) continue;
        best = bookmark;
        bestRank = rank;
    }
    if (best) return best->SetTarget(Save::YES);
    const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms();
    if (ifMissing == IfMissing::NOTHING || !comms) return;
    // The first argument only identifies the order, so that it isn't sent again before the server has answered.
    PendingOrder::Send(fmt::format("bookmark {}", type), [&] {
        *sPendingSelectedType = type;
        comms->BookmarkTag(type, tags, static_cast<int>(where));
    });
}

Ref<BookmarkTagController> BookmarkTagController::Target() {
    return FindInBase<BookmarkTagController>(ToText(SavedBookmarkTag()));
}

}  // namespace qd
