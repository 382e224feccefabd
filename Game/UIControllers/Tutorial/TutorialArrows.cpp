#include "Game/UIControllers/Tutorial/TutorialArrows.h"
#include "Game/Controllers/Meta/FleetQuery.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/Fleets/FleetTravel.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Game/Views/Maps/MetaView.h"
#include "Lib/Engine/Script/ScriptIds.h"
#include "Lib/Engine/UIManagement/HudObstacle.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/InterfaceRoot.h"

namespace qd {

DESCRIBE(ArrowSpriteModes)
DESCRIBE(ArrowDialogController)

WeakRef<ArrowDialogController> ArrowDialogController::sNewest;

std::optional<Rect> ArrowDialogController::PointedAt() {
    const Ref<const ArrowDialogController> arrow = sNewest.Hold();
    const bool isSeen = arrow && arrow->Object().IsActiveInHierarchy()
        && !(arrow->ArrowSprite && arrow->ArrowSprite->FinalAlpha() <= 0);
    return isSeen ? std::optional(arrow->mSeen) : std::nullopt;
}

// the rotation for each direction; the arrow in the template points down
constexpr float DEGREES[] = {-90, 90, 180, 0};

void ArrowDialogController::SetArrowMode(std::string_view mode) {
    if (!ArrowSprite) return;
    const auto found = std::ranges::find(
        Modes, mode, [](const ArrowSpriteModes& row) { return std::string_view(row.Mode); });
    if (mode.empty() && !DefaultSprite.empty()) ArrowSprite->SetName(DefaultSprite);
    else if (!mode.empty() && found != Modes.end()) ArrowSprite->SetName(found->SpriteName);
}

void ArrowDialogController::SetArrowDir(ArrowDir dir) {
    if (dir < ArrowDir::Left || dir > ArrowDir::Down)
        return log.Error("SetArrowDir: Unknown arrow direction: ", static_cast<int>(dir));
    mDir = dir;
    Object().SetLocalRotation(AngleAxis(DEGREES[static_cast<int>(dir)], AXIS_Z));
    Follow();
}

// ---- Choosing the first visible target ----

void ArrowDialogController::SetTargets(std::string_view list) {
    mHasTargetList = true;
    mTargets.clear();
    for (const std::string_view target : Split(list, ','))
        if (!target.empty()) mTargets.emplace_back(target);
    OnLateFrame();
}

void ArrowDialogController::EndList() {
    if (std::exchange(mHasTargetList, false) && ArrowSprite) ArrowSprite->SetAlpha(1);
}

void ArrowDialogController::SetEntityTarget(Entity* entity) {
    EndList();
    FollowEntityDialog::SetEntityTarget(entity);
}

void ArrowDialogController::SetGridPosTarget(const Vector2& cell) {
    EndList();
    FollowEntityDialog::SetGridPosTarget(cell);
}

// Whether the object has this type. For enemies on a map, the type is the name of their template.
static bool HasObjectType(const ObjectController& object, std::string_view type) {
    const auto* fleet = dynamic_cast<const MetaFleetController*>(&object);
    const Context* node = object.CurrentContext();
    return fleet ? fleet->FleetTemplate() == type : node && node->GetValueOrElse("type.type", "") == type;
}

static Entity* FindInView(std::string_view type) {
    auto* view = dynamic_cast<CommonView*>(ISceneView::Current());
    if (!view || UIManager::Inst().IsFullScreenDialogOpen()) return nullptr;
    const MetaView* map = MetaView::Current();
    if (const auto* enemy = map ? map->FindNearestTarget(SelectedFleet(), {.Type = std::string(type)}) : nullptr)
        return view->GetEntityFromController(*enemy);
    const auto find = [&](bool isUnarmed) {
        return view->Controller().FindObj<ObjectController>([&](const ObjectController& each) {
            return HasObjectType(each, type)
                && (!isUnarmed || each.CurrentContext()->GetValueOrElse("isUnarmed", 0) != 0);
        });
    };
    const auto needy = find(true);  // if there are several objects of this type, prefers one without weapons
    const auto object = needy ? needy : find(false);
    return object ? view->GetEntityFromController(*object) : nullptr;
}

// Whether the selected fleet is already flying to an enemy of this type. The arrow is hidden then.
static bool IsSelectedFleetFlyingTo(std::string_view type) {
    const MetaView* map = MetaView::Current();
    const ProxyFleet* fleet = SelectedFleet();
    return map && fleet && map->ShownController().FindObj<MetaFleetController>([&](const MetaFleetController& each) {
        return HasObjectType(each, type) && fleet->IsOnItsWayTo(each);
    });
}

// Whether the open context menu belongs to an object of this type. An arrow for another object must not point to its
// buttons.
static bool IsMenuAbout(std::string_view type) {
    auto* view = dynamic_cast<CommonView*>(ISceneView::Current());
    return view && view->Controller().FindObj<ObjectController>([&](const ObjectController& each) {
        return doors::Hud::IsCurrentContextTarget(each) && HasObjectType(each, type);
    });
}

// If the selected fleet can't take orders, finds the tab of a fleet that can.
static SceneObject* FindFleetThatCanGo() {
    const Ref<FleetManager> fleets = MetaView::Current() ? doors::RootView::Fleets() : nullptr;
    if (!fleets || FleetTravel::WhyNot(fleets->CurrentSelectedFleet()).empty()) return nullptr;
    for (const Ref<ProxyFleet>& fleet : fleets->ProxyFleets())
        if (SceneObject* tab = FleetTravel::WhyNot(fleet.Get()).empty()
                ? ScriptIDRegistry::Inst().GetObject(fleet->Id())
                : nullptr;
            tab && tab->IsActiveInHierarchy())
            return tab;
    return nullptr;
}

bool ArrowDialogController::FollowFirst() {
    constexpr std::string_view OBJECT = "object:";
    const auto object = std::ranges::find_if(mTargets, [&](const auto& each) { return each.starts_with(OBJECT); });
    const std::string_view type = object != mTargets.end() ? std::string_view(*object).substr(OBJECT.size()) : "";
    if (!type.empty() && IsSelectedFleetFlyingTo(type)) return false;
    if (std::ranges::count(mTargets, "contextMenu.Attack"))
        if (SceneObject* tab = FindFleetThatCanGo()) return mIsOutsideMenu = true, SetSceneObjectTarget(tab), true;
    for (const std::string_view target : mTargets) {
        mIsOutsideMenu = !target.starts_with("contextMenu.");
        if (!mIsOutsideMenu && !type.empty() && !IsMenuAbout(type)) continue;
        if (target.starts_with(OBJECT)) {
            if (Entity* entity = FindInView(type)) {
                FollowEntityDialog::SetEntityTarget(entity);
                return true;
            }
        } else if (SceneObject* part = ScriptIDRegistry::Inst().GetObject(target); part && part->IsActiveInHierarchy())
            return SetSceneObjectTarget(part), true;
    }
    return false;
}

void ArrowDialogController::OnLateFrame() {
    if (!mHasTargetList) return FollowEntityDialog::OnLateFrame();
    const bool isSeen = Context::Root().GetValueOrElse("dialog.tut.isHere", 1) == 1 && FollowFirst();
    if (ArrowSprite) ArrowSprite->SetAlpha(isSeen ? 1 : 0);
}

// Returns how low an arrow at this place can be without covering a building's marker, which the player may want to tap.
static float TopOfMarkerAt(const Vector2& place) {
    const SceneObject* root = UIManager::Inst().UIRoot();
    const SceneObject* layer = root ? root->FindChild("Scene/Markers") : nullptr;
    float top = place.y;
    for (const Ref<SceneObject>& marker : layer ? layer->Children() : std::vector<Ref<SceneObject>>()) {
        const SceneObject* body = marker->FindChild("Body");
        const auto* area = body && body->IsActiveInHierarchy() ? body->Get<InterfaceElement>() : nullptr;
        const Rect seen = area ? area->WorldRect() : Rect();
        if (Rect{seen.x, seen.y - seen.height / 2, seen.width, 2 * seen.height}.Contains(place))
            top = std::max(top, seen.Max().y);
    }
    return top;
}

// For each direction of an arrow: the direction from its tip to its tail.
constexpr Vector2 TAIL_DIRECTIONS[] = {{1, 0}, {-1, 0}, {0, -1}, {0, 1}};

// The area that an arrow covers if its tip is at `place`, relative to the middle of the screen.
static Rect ArrowAreaAt(const Vector2& place, const Vector2& center, ArrowDialogController::ArrowDir dir) {
    constexpr float WIDTH = 80, LENGTH = 92;
    const Vector2 behind = TAIL_DIRECTIONS[static_cast<int>(dir)],
                  half = (behind.x != 0 ? Vector2(LENGTH, WIDTH) : Vector2(WIDTH, LENGTH)) / 2.0f,
                  middle = place - center + behind * (LENGTH / 2);
    return {middle.x - half.x, middle.y - half.y, 2 * half.x, 2 * half.y};
}

// Returns how low an arrow at this place can be without covering the name in a context menu.
static float LowestArrowY(const Vector2& place, const Vector2& center) {
    constexpr float EDGE = 30;
    const std::span<const Rect> menu = doors::Hud::ContextMenuAreas();
    const Rect arrow = ArrowAreaAt(place, center, ArrowDialogController::ArrowDir::Down);
    const Rect hidden = menu.empty() ? Rect() : menu.front().Intersection(arrow);
    if (hidden.width <= 0 || hidden.height <= 0) return place.y;
    const float below = menu.front().y + center.y - arrow.height;
    return below > place.y - EDGE ? below : menu.front().Max().y + center.y;
}

// Whether an arrow would cover a part of the head-up display or a menu. The part that contains the arrow's target
// doesn't count.
static bool HidesHud(const Rect& arrow, std::optional<Vector2> target) {
    const auto isHidden = [&](const Rect& part) {
        const Rect hidden = part.Intersection(arrow);
        return hidden.width > 1 && hidden.height > 1 && !(target && part.Contains(*target));
    };
    return std::ranges::any_of(HudObstacle::VisibleAreas(), isHidden)
        || std::ranges::any_of(doors::Hud::ContextMenuAreas(), isHidden);
}

// Where to put the arrow if its target isn't visible: on the way from the target to the middle of the screen, at the
// first place where the arrow covers nothing else.
static Vector2 PlaceOnTheWay(Vector2 place, const Vector2& target, const Vector2& center) {
    constexpr float ROUND = 46, STEP = 12;
    for (; length(center - place) > 2 * ROUND; place += normalize(center - place) * STEP)
        if (const Vector2 middle = place - center - normalize(target - place) * ROUND;
            !HidesHud({middle.x - ROUND, middle.y - ROUND, 2 * ROUND, 2 * ROUND}, {}))
            break;
    return place;
}

void ArrowDialogController::PlaceOver(const Rect& seen) {
    // the empty part at each edge of a building's picture; 1 would be the whole picture
    constexpr float DEPTH = 0.18f;
    constexpr float ROOM = 100;  // the room that is needed for an arrow at the left of its target
    sNewest = this;
    mSeen = seen;
    const Vector2 half{seen.width / 2, seen.height / 2}, middle = seen.Center();
    const Vector2 center(InterfaceRoot::Main().Object().Position()), corner = InterfaceRoot::Main().Size() / 2.0f;
    // Usually the arrow is above its target. If it would cover other buttons, prices or a text there, it is beside the
    // target.
    const bool isInterface = Target(), isAtBorder = isInterface && seen.Max().x >= center.x + corner.x - 1,
               isInDialog = UIManager::Inst().IsFullScreenDialogOpen(),
               isBelowText = isInterface && (isInDialog || (mIsOutsideMenu && middle.y > center.y))
        && seen.Min().x > center.x - corner.x + ROOM;
    const float reach = isInterface ? 1 : 1 - 2 * DEPTH;
    const auto placeFor = [&](ArrowDir way) {
        Vector2 place = middle + TAIL_DIRECTIONS[static_cast<int>(way)] * half * reach;
        if (way != ArrowDir::Down) return place;
        if (!isInterface) place.y = TopOfMarkerAt(place);
        else if (!mIsOutsideMenu) place.y = LowestArrowY(place, center);
        return place;
    };
    ArrowDir way = (isAtBorder || isBelowText) && mDir == ArrowDir::Down ? ArrowDir::Right : mDir;
    const Rect screen = Rect::Between(-corner, corner);
    const auto target = isInterface ? std::optional(middle - center) : std::nullopt;
    const auto isFree = [&](ArrowDir each) {
        const Rect arrow = ArrowAreaAt(placeFor(each), center, each);
        return screen.Contains(arrow.Min()) && screen.Contains(arrow.Max()) && !HidesHud(arrow, target);
    };
    const bool isHiding = !isInDialog && HidesHud(ArrowAreaAt(placeFor(way), center, way), target);
    constexpr ArrowDir OTHERS[] = {ArrowDir::Right, ArrowDir::Left, ArrowDir::Up};
    const auto* other = isHiding ? std::ranges::find_if(OTHERS, isFree) : std::end(OTHERS);
    if (other != std::end(OTHERS)) way = *other;
    const Vector2 place = placeFor(way);
    // The least distance between the arrow and the edges of the screen. If the target is farther out or behind the
    // head-up display, the arrow shows in which direction the player must scroll.
    constexpr float MARGIN = 90;
    Vector2 seenPlace = clamp(place, center - corner + MARGIN, center + corner - MARGIN);
    const bool isBeside = !isInterface && (seenPlace != place || (isHiding && other == std::end(OTHERS)));
    if (isBeside) seenPlace = PlaceOnTheWay(seenPlace, middle, center);
    const Vector2 ahead = middle - seenPlace;
    Object().SetLocalRotation(
        AngleAxis(isBeside ? glm::degrees(std::atan2(ahead.x, -ahead.y)) : DEGREES[static_cast<int>(way)], AXIS_Z));
    Object().SetPosition({isBeside ? seenPlace : place, 0});
}

}  // namespace qd
