#include "Game/UIControllers/Markers/ModuleMarker.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BaseQueueAgent.h"
#include "Game/Controllers/Base/Events/ScriptTriggerController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Entity/BaseModule.h"
#include "Game/UIControllers/Common/ContextMenuAdvice.h"
#include "Game/UIControllers/Common/MenuActions.h"
#include "Game/Views/Base/BaseView.h"
#include "Game/Views/Base/LocateModule.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/UIManagement/HudObstacle.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Lib/Engine/UIManagement/WidgetHelper.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/WidgetDepths.h"

namespace qd {

DESCRIBE(ModuleMarker)
DESCRIBE(BankedResourceText)

static constexpr std::string_view BUSY = "busy", FULL = "full";

// ---- One marker ----

void ModuleMarker::Init(ModuleController& module, std::string_view kind, std::string_view icon) {
    mModule = &module;
    mKind = kind;
    Object().GetOrAdd<ContextPathComponent>().SetPath(module.Path());
    if (mIcon) mIcon->SetName(icon);
    OnLateFrame();
}

bool ModuleMarker::IsFor(const ModuleController& module, std::string_view kind) const {
    return mModule.Get() == &module && mKind == kind;
}

ControlledEntity* ModuleMarker::Entity() const {
    const ControllerEntities* entities = ControllerEntities::Current();
    return mModule && entities ? entities->GetEntityFromController(*mModule) : nullptr;
}

static Vector2 InUnits(const Vector2& pixel) { return Vector2(WidgetHelper::WidgetScreenSpaceToWorld({pixel, 0})); }

// How far a marker must move from `place` so that the head-up display doesn't cover it.
static Vector2 OffsetToAvoidHud(const Vector2& place, const Vector2& size) {
    constexpr float GAP = 8, MAX_STEP = 100;
    Vector2 way{};
    for (const Rect& part : HudObstacle::VisibleAreas()) {
        const Vector2 now = place + way, room(size.x / 2 + GAP, size.y + GAP);
        if (!part.Overlaps({now.x - room.x, now.y - GAP, 2 * room.x, room.y + GAP})) continue;
        const float down = part.y - room.y - now.y, left = part.x - room.x - now.x,
                    right = part.Max().x + room.x - now.x, aside = -left < right ? left : right;
        const Vector2 step = -down < std::abs(aside) ? Vector2(0, down) : Vector2(aside, 0);
        if (length(step) <= MAX_STEP) way += step;
    }
    return way;
}

// How far a marker or text must move sideways so that it doesn't cover others of its kind. This only looks at earlier
// children of the same parent, since later ones move aside themselves. `roomFor` returns how far apart the middles of
// two must be.
template <typename T>
static float OffsetToAvoidOthers(const SceneObject& own, const Vector2& place, const auto& roomFor) {
    constexpr float ROUNDING = 0.5f;
    float aside = 0;
    // after a move, the marker may cover one that was checked before, so all are checked again
    for (bool isFree = false; !isFree;) {
        isFree = true;
        for (const Ref<SceneObject>& other : own.Parent()->Children()) {
            if (other.Get() == &own) break;
            const auto* shown = other->Get<T>();
            const Vector2 room = shown ? roomFor(*shown) : Vector2(0),
                          way = place + Vector2(aside, 0) - Vector2(other->LocalPosition());
            if (std::abs(way.x) >= room.x - ROUNDING || std::abs(way.y) >= room.y) continue;
            // always moves in the same direction, so that the loop ends
            const bool isLeft = aside != 0 ? aside < 0 : way.x < 0;
            aside += (isLeft ? -room.x : room.x) - way.x;
            isFree = false;
        }
    }
    return aside;
}

void ModuleMarker::OnLateFrame() {
    // At this zoom and closer, markers have their full size. `MIN_SCALE` is their smallest scale.
    constexpr float FULL_SIZE_AT = 2.4f, MIN_SCALE = 0.75f;
    // The marker is a little below the top of its building, so that it doesn't seem to belong to the building behind.
    constexpr float BELOW_TOP = 0.25f;
    constexpr float HEIGHT = 80;
    const auto* module = dynamic_cast<const BaseModule*>(Entity());
    const ISceneView* view = ISceneView::Current();
    const ScrollCamera* camera = view ? view->GetScrollCamera() : nullptr;
    const auto seen = module && camera ? view->OnScreen(*module) : std::nullopt;
    const bool isSeen = seen && !module->IsSelected() && !module->IsMoving() && !doors::Hud::IsContextMenuOpen()
        && !UIManager::Inst().IsFullScreenDialogOpen() && !doors::Hud::IsLoadingScreenActive()
        && doors::RootView::BaseComms();  // there is no connection while the game reloads
    m_Body->SetActive(isSeen);
    // A tapped marker is invisible, but still takes taps for a moment.
    if (IsAnswering() && Clock::Seconds() > mAnsweredBy) return Object().Destroy();
    if (!isSeen) return;
    const float scale = std::clamp(
        FULL_SIZE_AT / std::max(camera->CurrentZoomSizeMultiplier(), 0.01f), MIN_SCALE, 1.0f);
    Object().SetLocalScale({scale, scale, 1});
    Vector2 place = InUnits({seen->Center().x, seen->Max().y - seen->height * BELOW_TOP});
    const auto* body = m_Body->Get<InterfaceElement>();
    const Vector2 size = (body ? body->LocalRect().Size() : Vector2(HEIGHT)) * scale;
    if (const float top = InterfaceRoot::Main().Size().y / 2 - size.y; place.y < top + HEIGHT)
        place.y = std::min(place.y, top);
    // done twice, since a marker that moves away from one widget may then be covered by another
    for (int i = 0; i < 2; ++i) {
        place += OffsetToAvoidHud(place, size);
        place.x += OffsetToAvoidOthers<ModuleMarker>(
            Object(), place, [&](const ModuleMarker& marker) { return marker.m_Body->IsActive() ? size : Vector2(0); });
    }
    Object().SetLocalPosition({place, 0});
    const Rect seenAt{place.x - size.x / 2, place.y, size.x, size.y};
    const auto hides = [&](const Rect& part) { return part.Overlaps(seenAt); };
    // A marker that had to move away from its building would seem to belong to another one, so it is hidden.
    const Vector2 corner = InUnits(seen->Min()), other = InUnits(seen->Max());
    const bool isAstray = !Rect::Between(min(corner, other), max(corner, other)).Contains(place);
    if (isAstray || IsCovered({place.x - HEIGHT / 2, place.y, HEIGHT, HEIGHT})
        || std::ranges::any_of(HudObstacle::VisibleAreas(), hides))
        m_Body->SetActive(false);
}

// Whether a toast, such as the one with rewards, covers this area.
bool ModuleMarker::IsCovered(const Rect& place) {
    const auto* toast = dynamic_cast<const Component*>(UIManager::Inst().CurrentToast());
    const auto* area = toast ? toast->Object().Get<InterfaceElement>() : nullptr;
    constexpr float TITLE = 130;  // the height of the toast's title, which is above the toast's own area
    Rect told = area ? area->WorldRect() : Rect();
    told.height += TITLE;
    return area && told.Overlaps(place);
}

// Empties a mine that is full. If that isn't possible, opens the mine's menu, which says why.
void ModuleMarker::OnClick() {
    // Seconds until a tapped marker is removed.
    constexpr double ANSWER = 1;
    const Ref<ModuleController> module = mModule.Hold();
    if (!module || IsAnswering()) return;
    if (mKind != FULL || !MenuActionList::WhyNot(*module, ContextButton::Bank).empty()
        || !MenuActionList::Run(*module, ContextButton::Bank))
        return LocateModule(module->Id());
    mAnsweredBy = Clock::Seconds() + ANSWER;
    if (auto* area = m_Body->Get<InterfaceElement>()) area->SetAlpha(0);
}

// ---- The text about resources from a mine ----

void BankedResourceText::Init(BaseModule& module, int amount) {
    mModule = &module;
    std::string text = "+";
    AppendGrouped(text, static_cast<int64_t>(amount), 0);
    m_Amount->SetText(text);
    const Context* node = module.Controller() ? module.Controller()->CurrentContext() : nullptr;
    m_Icon->SetName(Context::Root().GetValueOrElse(
        "objects." + (node ? node->GetValueOrElse("type.produces", "") : std::string()) + ".resIcon",
        "ui_common_emptysprite"));
    OnLateFrame();
    // `RISES`: how far the text rises. `ICON_GAP`: the gap between two texts, which move aside for each other.
    constexpr float RISES = 110, ICON_GAP = 14;
    mWidth = static_cast<float>(m_Icon->Width()) + m_Amount->WidthOf(text) + ICON_GAP;
    mAside = OffsetToAvoidOthers<BankedResourceText>(Object(), Vector2(Object().LocalPosition()),
        [&](const BankedResourceText& other) { return Vector2((mWidth + other.mWidth) / 2, RISES); });
    OnLateFrame();
}

void BankedResourceText::OnLateFrame() {
    const Ref<BaseModule> module = mModule.Hold();
    const auto seen = module && ISceneView::Current() ? ISceneView::Current()->OnScreen(*module) : std::nullopt;
    if (seen) Object().SetLocalPosition({InUnits(seen->Center()) + Vector2(mAside, 0), 0});
}

// ---- All markers ----

ModuleMarkers::ModuleMarkers(BaseQueueAgent& agent) : mAgent(&agent) {
    agent.OnCTAUpdate.Add<&ModuleMarkers::Request>(this);
    doors::Views::OnViewSwitchComplete.Add<&ModuleMarkers::Request>(this);
    doors::Views::OnControllerDataLoaded.Add<&ModuleMarkers::Request>(this);
    ScriptTriggerController::OnTriggersChanged.Add<&ModuleMarkers::Request>(this);
    BaseModule::OnBanked.Add<&ModuleMarkers::ShowCollected>(this);
}

void ModuleMarkers::Clear() {
    if (mLayer) mLayer->Destroy();
    mLayer = nullptr;
    mMarkers.clear();
}

void ModuleMarkers::Dispose() {
    Disposable::Dispose();
    Clear();
}

void ModuleMarkers::Update(float) {
    const bool isInBase = BaseView::Current() && !doors::Hud::IsLoadingScreenActive();
    if (!isInBase && mLayer) {
        Clear();
        mIsStale = true;
    }
    mIsStale |= std::erase_if(mMarkers, [](const WeakRef<ModuleMarker>& marker) { return !marker; }) > 0;
    if (isInBase && mAgent && std::exchange(mIsStale, false)) ShowMarks();
}

void ModuleMarkers::ShowMarks() {
    SceneObject* root = UIManager::Inst().UIRoot();
    SceneObject* scene = root ? root->FindChild("Scene") : nullptr;
    if (!scene) return;
    if (!mLayer) mLayer = New<SceneObject>("Markers", scene);
    static constexpr std::pair<std::string_view, std::string_view> ICONS[] = {
        {BaseQueueAgent::CTA_UPGRADE, "icon.upgrade"}, {BaseNames::BUILD_QUEUE_BUILD, "icon.build"},
        {BaseNames::BUILD_QUEUE_CRAFTING, "icon.craft"}};
    mKept.clear();
    const Ref<ScriptTriggerController> triggers = mAgent->EnableCTA() ? ScriptTriggerController::Current() : nullptr;
    const bool showsFull = ClientSettingsManager::Inst().GetSettingOrElse(
        BaseQueueAgent::CLIENT_SETTING_MINER_FULL, true);
    for (const Ref<ModuleController>& module : AllInBase<ModuleController>()) {
        if (!module->CurrentContext() || module->IsPlacement()) continue;
        module->Node().SetItem("queueRecommendation", "");
        if (module->Node().GetValueOrElse("visstate", "") == "repairing") Show(*module, BUSY, {});
        else if (mAgent->IsDamagedOrRepairing(*module) || doors::RootView::BaseInCombat()) continue;
        else if (!mAgent->IsPowered(*module)) Show(*module, "unpowered", "icon.alert");
        else if (showsFull && module->Node().GetValueOrElse("visstate", "") == "prodfull")
            Show(*module, FULL,
                Context::Root().GetValueOrElse(
                    "objects." + module->Node().GetValueOrElse("type.produces", "") + ".resIcon", "icon.collect"));
        else if (triggers && BaseQueueAgent::IsModuleIdleOrProducing(*module) && triggers->IsLessonAt(*module))
            Show(*module, "lesson", "icon.help");
    }
    for (const BaseQueueAgent::Mark& mark : mAgent->Marks()) {
        const auto icon = std::ranges::find(
            ICONS, std::string_view(mark.Queue), &std::pair<std::string_view, std::string_view>::first);
        if (mark.IsBusy) {
            Show(*mark.Module, BUSY, {});
            continue;
        }
        Context& node = mark.Module->Node();
        if (node.GetValueOrElse("queueRecommendation", "").empty()) node.SetItem("queueRecommendation", mark.Queue);
        // a building shows only the most important advice
        if (!mark.Queue.starts_with(AdviceFor(node))) continue;
        Show(*mark.Module, mark.Queue, icon == std::end(ICONS) ? "icon.research" : icon->second);
    }
    for (const WeakRef<ModuleMarker>& marker : mMarkers) {
        if (!marker || std::ranges::find(mKept, marker.Get(), &WeakRef<ModuleMarker>::Get) != mKept.end()) continue;
        if (marker->IsAnswering()) mKept.push_back(marker);
        else marker->Object().Destroy();
    }
    mMarkers.swap(mKept);
}

void ModuleMarkers::Show(ModuleController& module, std::string_view kind, std::string_view icon) {
    const auto hasOne = [&](const WeakRef<ModuleMarker>& marker) { return marker && marker->IsFor(module, kind); };
    // a building can be busy with two things, but needs only one marker
    if (std::ranges::any_of(mKept, hasOne)) return;
    if (const auto old = std::ranges::find_if(mMarkers, hasOne); old != mMarkers.end()) return mKept.push_back(*old);
    const Template* content = (kind == BUSY ? mTimer : mPin).Get();
    auto* marker = content ? AddChild(*mLayer, *content).Get<ModuleMarker>() : nullptr;
    if (!marker) return;
    marker->Init(module, kind, icon);
    mKept.emplace_back(marker);
}

void ModuleMarkers::ShowCollected(BaseModule& module, int amount) {
    // While a dialog covers the base, the mine isn't on the screen, and all texts would get the same place.
    if (const ISceneView* view = ISceneView::Current(); !view || !view->OnScreen(module)) return;
    const Template* content = mBanked.Get();
    if (mLayer && content) AddChild(*mLayer, *content).Get<BankedResourceText>()->Init(module, amount);
}

}  // namespace qd
