#include "Game/UIControllers/Tutorial/FollowEntityDialog.h"
#include "Game/Views/GameView.h"
#include "Lib/Engine/Entity/Entity.h"
#include "Lib/Engine/UIManagement/WidgetHelper.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Widget.h"

namespace qd {

DESCRIBE(ScriptedDialogController)
DESCRIBE(FollowEntityDialog)
DESCRIBE(ResizableSizeTweenedFollowEntityDialog)

// ---- Setting the target ----

void FollowEntityDialog::SetEntityTarget(Entity* entity) {
    DebugUtils::AssertNotNull(entity, "entity");
    mEntity = entity;
    mObject = nullptr;
    mKind = Kind::ENTITY;
    Follow();
}

void FollowEntityDialog::SetSceneObjectTarget(SceneObject* object) {
    DebugUtils::AssertNotNull(object, "object");
    mObject = object;
    mEntity = nullptr;
    mKind = Kind::OBJECT;
    Follow();
}

void FollowEntityDialog::SetGridPosTarget(const Vector2& cell) {
    mEntity = nullptr;
    mObject = nullptr;
    mCell = cell;
    mKind = Kind::CELL;
    Follow();
}

// ---- Following the target at the end of each frame ----

static Rect InUnits(const Rect& pixels) {
    const auto corner = [](const Vector2& pixel) {
        return Vector2(WidgetHelper::WidgetScreenSpaceToWorld({pixel, 0}));
    };
    return Rect::Between(corner(pixels.Min()), corner(pixels.Max()));
}

void FollowEntityDialog::Follow() {
    const ISceneView* view = ISceneView::Current();
    if (mKind == Kind::ENTITY) {
        const Ref<Entity> entity = mEntity.Hold();
        const auto seen = entity && !entity->IsDisposed() && view ? view->OnScreen(*entity) : std::nullopt;
        if (seen) PlaceOver(InUnits(*seen));
    } else if (mKind == Kind::CELL) {
        const auto* game = dynamic_cast<const GameView*>(view);
        const auto seen = game ? game->OnScreen(game->Iso().cartGridToIsoCellCenter(mCell)) : std::nullopt;
        if (seen) PlaceOver(InUnits({seen->x, seen->y, 0, 0}));
    } else if (mKind == Kind::OBJECT && mObject) {
        const auto* element = mObject->Get<InterfaceElement>();
        if (element && WidgitToPosition) FollowWidget(*element);
        else if (element) PlaceOver(element->WorldRect());
        else Object().SetPosition(mObject->Position());
    }
}

void FollowEntityDialog::PlaceOver(const Rect& seen) { Object().SetPosition({seen.Center(), 0}); }

void FollowEntityDialog::FollowWidget(const InterfaceElement& target) {
    const Rect seen = target.WorldRect();  // includes the scale of the dialog that contains the target
    WidgitToPosition->Object().SetPosition({seen.Center(), 0});
    if (!ResizeToTarget) return;
    const auto size = [](float seenSize, int least) { return std::max(static_cast<int>(std::ceil(seenSize)), least); };
    WidgitToPosition->SetSize(
        size(seen.width, WidgitToPosition->MinimumWidth()), size(seen.height, WidgitToPosition->MinimumHeight()));
    OnSizeChanged(WidgitToPosition->Height(), WidgitToPosition->Width());
}

void ResizableSizeTweenedFollowEntityDialog::OnSizeChanged(int height, int width) {
    const auto set = [](auto* tween, int least, int from, int to) {
        if (tween) {
            tween->SetFrom(std::max(least, from));
            tween->SetTo(std::max(least, to));
            // once the animation is over, the frame always has its final size
            if (!tween->IsEnabled()) tween->SetFactor(1);
        }
    };
    const auto least = [](const Tween* tween, int (Widget::*minimum)() const) {
        const Widget* widget = tween ? tween->Object().Get<Widget>() : nullptr;
        return widget ? (widget->*minimum)() : 0;
    };
    set(WidthTweener.Get(), least(WidthTweener.Get(), &Widget::MinimumWidth), width + FromWidthOffset,
        width + ToWidthOffset);
    set(HeightTweener.Get(), least(HeightTweener.Get(), &Widget::MinimumHeight), height + FromHeightOffset,
        height + ToHeightOffset);
}

}  // namespace qd
