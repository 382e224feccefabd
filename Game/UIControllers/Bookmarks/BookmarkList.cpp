#include "Game/UIControllers/Bookmarks/BookmarkList.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BattleResults/BattleResultController.h"
#include "Game/Controllers/Base/BookmarkController.h"
#include "Game/Controllers/Base/Events/NonResidentialSectorController.h"
#include "Game/Controllers/Combat/CombatBattleParticipantInfo.h"
#include "Game/Controllers/Meta/FleetQuery.h"
#include "Game/Controllers/Meta/MapBookmarks.h"
#include "Game/Controllers/Meta/MapNames.h"
#include "Game/Doors/MapDialogs.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/Utils/MetaUtils.h"
#include "Game/Views/Maps/MapNavigation.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Graphics/GraphicsAssets.h"
#include "Platform/Widgets/Theme.h"

namespace qd {

DESCRIBE(BookmarkList)
DESCRIBE(BookmarkItem)

std::string_view ColorOfFlag(int flag) {
    constexpr std::string_view COLORS[] = {"neutral", "neutral", "flagGold", "ally", "bad", "own"};
    return COLORS[flag > 0 && flag < static_cast<int>(std::size(COLORS)) ? flag : 0];
}

// ---- The list of bookmarks ----

void BookmarkList::OnCreated() {
    doors::RootView::OnBaseChanged.Add<&BookmarkList::MarkStale>(this);
    // bookmarks for sectors of an event are listed only while these sectors are open
    if (const Ref<NonResidentialSectorController> events = doors::Maps::EventSectors())
        for (auto* event : {&events->OnRemoveEventSector, &events->OnRefreshEventSector})
            event->Add<&BookmarkList::MarkStale>(this);
    // The list is updated when the server's answer changes the base.
    if (m_Shows == Kind::ATTACKERS)
        if (const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms()) comms->RequestRecentAttackers();
}

std::vector<std::string> BookmarkList::PathsOf(Kind kind) {
    std::vector<std::pair<int, std::string>> found;
    const auto add = [&](const ObjectController& object) {
        int id = 0;
        if (object.CurrentContext() && FromText(object.Id(), id)) found.emplace_back(-id, object.Path());
    };
    if (kind == Kind::PLACES)
        for (const auto& bookmark : AllInBase<BookmarkController>())
            if (MapBookmarks::IsSectorOpen(*bookmark)) add(*bookmark);
    if (kind == Kind::FLEETS)
        for (const auto& tag : AllInBase<BookmarkTagController>())
            if (!tag->Type().empty()) add(*tag);
    if (kind == Kind::ATTACKERS) {
        const std::string attackers = Context::Root().GetValueOrElse("dialog.bookmarks.recentattackers", "");
        for (const std::string_view path : Split(attackers, ','))
            if (const auto* battle = FindInBase<BattleResultController>(path.substr(path.rfind('.') + 1))) add(*battle);
    }
    std::ranges::sort(found);
    std::vector<std::string> paths;
    for (auto& [order, path] : found) paths.push_back(std::move(path));
    return paths;
}

void BookmarkList::OnFrame() {
    if (std::exchange(mIsStale, false)) m_List->ShowItems(PathsOf(m_Shows));
}

// ---- One bookmark ----

void BookmarkItem::UpdateValue(Context& context) {
    mId = context.GetValueOrElse("Id", "");
    const Ref<ObjectController> object = FindInBase(mId);
    std::string title = context.GetValueOrElse("name", ""), text;
    int flag = context.GetValueOrElse("flag", 0);
    m_Picture->SetName("icon.ship");
    if (const auto* bookmark = dynamic_cast<const BookmarkController*>(object.Get())) {
        text = MapNames::PlaceOf(bookmark->ClientPos());
        const bool isSector = MetaUtils::IsSectorMap(bookmark->MapId()) && bookmark->Planet() == 0;
        const int planet = bookmark->Planet() ? bookmark->Planet() : bookmark->MapId();
        std::string look = "map_" + Context::Root().GetValueOrElse("meta.planetLooks." + ToText(planet), "");
        if (!Assets::Has("UIAssets/Sprites/" + look + ".png", TEXTURE_KIND)) look = "map_ocean_1";
        m_Picture->SetName(isSector ? "map_star_1" : look);
    } else if (const auto* battle = dynamic_cast<const BattleResultController*>(object.Get())) {
        m_Picture->SetName("map_base_2");
        title = battle->OpponentName();
        std::ranges::replace(title, '_', ' ');
        text = Context::Filled("[/s.bookmarks_attacks]", {std::max(context.GetValueOrElse("attackCount", 1), 1)});
        flag = 4;
    } else text = context.Process("[/s.fleets_level]");
    m_Title->SetText(title);
    m_Text->SetText(text);
    m_Edit->SetActive(dynamic_cast<const BaseBookmarkController*>(object.Get()));
    m_Report->SetActive(dynamic_cast<const BattleResultController*>(object.Get()));
    for (Widget* part : {m_Mark.Get(), m_Flag.Get()})
        if (const Color* color = Theme::Current().FindColor(ColorOfFlag(flag))) part->SetColor(*color);
}

static bool IsPlayer(std::string_view opponent) {
    int id = 0;
    return FromText(opponent, id) && id >= CombatBattleParticipantInfo::FIRST_PLAYER;
}

void BookmarkItem::OnBookmarkPress() {
    const Ref<ObjectController> object = FindInBase(mId);
    if (!object) return;
    const auto* battle = dynamic_cast<const BattleResultController*>(object.Get());
    // only players have a base on the map; for other attackers the battle's report opens
    if (battle && !IsPlayer(battle->OpponentId())) return OnReportPressed();
    const auto* bookmark = dynamic_cast<const BookmarkController*>(object.Get());
    // This dialog stays open if the bookmark's map can't be reached. A message then says so.
    if (!bookmark || doors::Maps::IsValidMetaMapId(bookmark->MapId()))
        UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
    if (bookmark)  // the exact place is looked up once the map is loaded, as the object may have moved
        return MapNavigation::Show(
            bookmark->MapId(), [kept = Ref(bookmark)](const MetaController&) { return MapBookmarks::PlaceOf(*kept); });
    if (auto* tag = dynamic_cast<BookmarkTagController*>(object.Get())) {
        tag->SetTarget(BookmarkTagController::Save::YES);
        return doors::Maps::LocateFleet(FleetQuery::OfType(tag->Type(), tag->TagNames()), 0);
    }
    if (battle) doors::Maps::ShowBaseOf(battle->OpponentId());
}

void BookmarkItem::OnEditPressed() { OpenDialog<EditBookmarkInitData>(mId); }

void BookmarkItem::OnReportPressed() {
    const auto report = New<BattleReportInitData>(mId);
    // in front of the star chart, which may contain this list
    report->DialogLayerOverride = {50, 3};
    UIManager::Inst().QueueDialog(report);
}

}  // namespace qd
