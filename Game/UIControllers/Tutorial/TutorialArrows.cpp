#include "Game/UIControllers/Tutorial/TutorialArrows.h"
#include "Game/Controllers/GameController.h"
#include "Game/Doors/Hud.h"
#include "Game/Views/CommonView.h"
#include "Lib/Engine/Script/ScriptIds.h"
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

constexpr float DEGREES[] = {-90, 90, 180, 0};  // the template's points down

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

// ---- The first of several that can be seen ----

void ArrowDialogController::SetTargets(std::string_view list) {
    mGuides = true;
    mTargets.clear();
    for (const std::string_view target : Split(list, ','))
        if (!target.empty()) mTargets.emplace_back(target);
    OnLateFrame();
}

static Entity* FindInView(std::string_view type) {
    auto* view = dynamic_cast<CommonView*>(ICommonView::Current());
    if (!view || UIManager::Inst().IsFullScreenDialogOpen()) return nullptr;
    const auto* object = view->Controller().FindObj<ObjectController>([&](const ObjectController& each) {
        return each.CurrentContext() && each.CurrentContext()->GetValueOrElse("type.type", "") == type;
    });
    return object ? view->GetEntityFromController(*object) : nullptr;
}

bool ArrowDialogController::FollowFirst() {
    constexpr std::string_view OBJECT = "object:";
    for (const std::string_view target : mTargets) {
        mIsOfDisplay = !target.starts_with("contextMenu.");
        if (target.starts_with(OBJECT)) {
            if (Entity* entity = FindInView(target.substr(OBJECT.size()))) {
                SetEntityTarget(entity);
                return true;
            }
        } else if (SceneObject* part = ScriptIDRegistry::Inst().GetObject(target); part && part->IsActiveInHierarchy())
            return SetSceneObjectTarget(part), true;
    }
    return false;
}

void ArrowDialogController::OnLateFrame() {
    if (!mGuides) return FollowEntityDialog::OnLateFrame();
    const bool isSeen = Context::Root().GetValueOrElse("dialog.tut.isHere", 1) == 1 && FollowFirst();
    if (ArrowSprite) ArrowSprite->SetAlpha(isSeen ? 1 : 0);
}

// A building's own marker stays to be seen and tapped.
static float TopOfMarkerAt(const Vector2& place) {
    const SceneObject* root = UIManager::Inst().UIRoot();
    const SceneObject* layer = root ? root->FindChild("Scene/Markers") : nullptr;
    float top = place.y;
    for (const Ref<SceneObject>& marker : layer ? layer->Children() : std::vector<Ref<SceneObject>>()) {
        const SceneObject* body = marker->FindChild("Body");
        const auto* area = body && body->IsActiveInHierarchy() ? body->Get<InterfaceArea>() : nullptr;
        const Rect seen = area ? area->WorldRect() : Rect();
        if (Rect{seen.x, seen.y - seen.height / 2, seen.width, 2 * seen.height}.Contains(place))
            top = std::max(top, seen.Max().y);
    }
    return top;
}

// A menu's name may lie right above its button: it stays to be read.
static float TopOfNameAt(const Vector2& place, const Vector2& center) {
    constexpr Vector2 ARROW(80, 92);
    const std::span<const Rect> menu = doors::Hud::ContextMenuAreas();
    const Rect arrow{place.x - center.x - ARROW.x / 2, place.y - center.y, ARROW.x, ARROW.y};
    const Rect hidden = menu.empty() ? Rect() : menu.front().Intersection(arrow);
    return hidden.width > 0 && hidden.height > 0 ? menu.front().Max().y + center.y : place.y;
}

void ArrowDialogController::PlaceOver(const Rect& seen) {
    constexpr float DEPTH = 0.18f;  // a building's picture has air around it
    constexpr float ROOM = 100;     // for an arrow from the left
    sNewest = this;
    mSeen = seen;
    const Vector2 half{seen.width / 2, seen.height / 2}, middle = seen.Center();
    const Vector2 center(InterfaceRoot::All().front()->Object().Position()),
        corner = InterfaceRoot::All().front()->Size() / 2.0f;
    // At the border others stand above it, in dialogs what a button costs, and high on the display what it is about.
    const bool isInterface = Target(), isAtBorder = isInterface && seen.Max().x >= center.x + corner.x - 1,
               isInDialog = UIManager::Inst().IsFullScreenDialogOpen(),
               isBelowText = isInterface && (isInDialog || (mIsOfDisplay && middle.y > center.y))
        && seen.Min().x > center.x - corner.x + ROOM;
    const auto way = static_cast<int>((isAtBorder || isBelowText) && mDir == ArrowDir::Down ? ArrowDir::Right : mDir);
    const float reach = isInterface ? 1 : 1 - 2 * DEPTH;
    const Vector2 sides[] = {{half.x * reach, 0}, {-half.x * reach, 0}, {0, -half.y * reach}, {0, half.y * reach}};
    Vector2 place = middle + sides[way];
    if (!isInterface && mDir == ArrowDir::Down) place.y = TopOfMarkerAt(place);
    if (isInterface && !mIsOfDisplay && way == static_cast<int>(ArrowDir::Down)) place.y = TopOfNameAt(place, center);
    // The arrow stays so far within the screen. To what lies beside it, it shows the way to scroll.
    constexpr float MARGIN = 90;
    const Vector2 seenPlace = clamp(place, center - corner + MARGIN, center + corner - MARGIN),
                  ahead = middle - seenPlace;
    const bool isBeside = !isInterface && seenPlace != place;
    Object().SetLocalRotation(AngleAxis(isBeside ? glm::degrees(std::atan2(ahead.x, -ahead.y)) : DEGREES[way], AXIS_Z));
    Object().SetPosition({isBeside ? seenPlace : place, 0});
}

}  // namespace qd
