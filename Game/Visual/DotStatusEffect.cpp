/*
 * Shows an icon for a repeated effect, with a ring that fills during each interval, a count, and a
 * short swelling at a hit. DotStatusEffect loads the icon's template, keeps commands that arrive
 * before it, and passes them on in order once the display exists. The display is idle until a
 * start command; later commands set its timers and count, and OnFrame moves the ring, the opacity
 * and the swelling on between them.
 */
#include "Game/Visual/DotStatusEffect.h"
#include "Game/Visual/ScenePass.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Core/Math/ColorUtils.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Lib/Engine/UIManagement/WidgetHelper.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Templates/Template.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/Sprite.h"
#include "Platform/Widgets/WidgetDepths.h"

namespace qd {

DESCRIBE(DotStatusEffectDisplay)

// ---- The icon ----

template <class T> static T ValueAt(const std::vector<std::string>& command, size_t index) {
    // A field that is missing or can't be read counts as zero, so short commands are allowed.
    T value{};
    if (index < command.size() && !FromText(command[index], value)) value = {};
    return value;
}

void DotStatusEffectDisplay::ProcessCommand(const std::vector<std::string>& command) {
    // The ring isn't set to the server's time if it differs by fewer seconds than this.
    constexpr float TOLERANCE = 0.2f;

    enum Code { START, TICKS, TICK, SYNC = 10 };

    const int code = command.empty() ? -1 : ValueAt<int>(command, 0);
    // A start is accepted only while idle, and other commands only after it. A second start is
    // therefore ignored.
    if ((code == START) != (mState == State::IDLE)) return;
    // The share of the interval that has passed. For START and TICKS the same field holds
    // something else, and this value isn't used.
    const float ratio = std::min(ValueAt<float>(command, 1), 1.0f);
    switch (code) {
        case START: return Start(ValueAt<float>(command, 1), command.size() > 2 ? command[2] : "");
        case TICKS:
            SetNumTicks(ValueAt<int>(command, 1));
            mIsActive = true;
            return;
        case TICK: Tick(ratio, ValueAt<int>(command, 3)); break;
        case SYNC:
            // With an interval of 2 and a ratio of 0.5 the server's time is 1. A ring at 0.9 is
            // left alone, so that it doesn't jerk, while one at 0.7 is set to 1.
            if (std::abs(mInterval * ratio - mIntervalTimer) > TOLERANCE) mIntervalTimer = mInterval * ratio;
            SetNumTicks(ValueAt<int>(command, 3));
            break;
        default: return;
    }
    // Reached only by TICK and SYNC: their field 2 says that the effect pauses or ends. If it is
    // missing, the effect stays active.
    mIsActive = !ValueAt<bool>(command, 2);
}

void DotStatusEffectDisplay::Start(float interval, std::string_view damageType) {
    mInterval = interval;
    // Set before the search for a colour, so the icon also runs if the damage type isn't found.
    mState = State::RUN;
    const Ref<Context> types = Context::Root().Exists("damageTypes");
    if (!types || !iconSprite) return;
    for (const std::string_view key : types->Keys()) {
        const Context* type = types->Exists(key);
        if (!type || type->GetValueOrElse("dataName", "") != damageType) continue;
        Color color;
        (void)ColorUtils::TryHexToColor(type->GetValueOrElse("damageTypeColour", ""), color);
        iconSprite->SetColor(color);
        return;
    }
}

void DotStatusEffectDisplay::SetNumTicks(int value) {
    if (std::exchange(mNumTicks, value) != value && tickLabel) tickLabel->SetText(value < 1 ? "" : ToText(value));
}

static constexpr float TICK_TIME = 0.5f;  // seconds for which the icon swells at a hit

void DotStatusEffectDisplay::SetTickTimer(float value) {
    constexpr float SWELLING = 0.2f;
    mTickTimer = value;
    mState = value < TICK_TIME ? State::TICK : State::RUN;
    // `way` goes from 0 to 1 and back. At 0.125 s it is 0.5 and the scale 1.05, at 0.25 s the
    // scale peaks at 1.2, and from 0.5 s on it is 1 again.
    const float part = std::min(value / TICK_TIME, 1.0f), way = 2 * std::min(part, 1 - part);
    if (rootWidget) rootWidget->Object().SetLocalScale(Vector3(1 + way * way * SWELLING));
}

void DotStatusEffectDisplay::Tick(float ratio, int ticks) {
    mIntervalTimer = ratio * mInterval;
    SetNumTicks(ticks);
    // The swelling starts as late as the hit is reported: with an interval of 2, a ratio of 0.1
    // starts it at 0.2 s, and a ratio of 0.5 shows none.
    SetTickTimer(mIntervalTimer);
}

void DotStatusEffectDisplay::OnFrame() {
    constexpr float FADING = 5;  // the change of opacity in a second
    if (mState == State::IDLE || !rootWidget) return;
    const float dt = TimeManager::GetDt();
    // The ring stays full until the next command, since only the server starts a new interval.
    mIntervalTimer = mIsActive ? std::min(mIntervalTimer + dt, mInterval) : 0;
    // Fading in or out takes a fifth of a second.
    rootWidget->SetAlpha(std::clamp(rootWidget->Alpha() + (mIsActive ? dt : -dt) * FADING, 0.0f, 1.0f));
    if (intervalSprite) intervalSprite->SetFillAmount(mInterval > 0 ? mIntervalTimer / mInterval : 0);
    if (mState == State::TICK) SetTickTimer(mTickTimer + dt);
}

void DotStatusEffectDisplay::Render(const Vector2& position, float scale) {
    WidgetHelper::AttachToWorldPosition(&Object(), position);
    Object().SetLocalScale(Vector3(scale));
}

void DotStatusEffectDisplay::SetVisible(bool value) {
    if (rootWidget) rootWidget->Object().SetActive(value);
}

// ---- The icon in the row of effects ----

DotStatusEffect::DotStatusEffect(std::string_view modifier) : FxInstance(modifier, {31, 30}, {0, 0}, false) {
    DataManager::Inst().Load("UIAssets/ShipUI/DotStatusEffect.template",
        DataManager::LoadedCall::Make<&DotStatusEffect::OnTemplateLoaded>(this));
}

void DotStatusEffect::OnTemplateLoaded(Ref<ZelObject> content) {
    const auto* file = dynamic_cast<const Template*>(content.Get());
    SceneObject* root = UIManager::Inst().UIRoot();
    if (!file || !root || mIsCleared) return;  // the effect ended before the template was loaded
    SceneObject* layer = root->FindChild("Scene");
    mDisplay = AddChild(layer ? *layer : *root, *file).Get<DotStatusEffectDisplay>();
    if (!mDisplay) return;
    // Earlier changes of visibility found no display, so the current state is applied now.
    OnVisibleChanged();
    // The kept commands run in the order in which they came, as the start must be first.
    for (const std::vector<std::string>& command : std::exchange(mPendingCommands, {}))
        mDisplay->ProcessCommand(command);
}

void DotStatusEffect::ProcessCommand(const std::vector<std::string>& command) {
    if (mDisplay) mDisplay->ProcessCommand(command);
    else if (!mIsCleared) mPendingCommands.push_back(command);
}

void DotStatusEffect::OnVisibleChanged() {
    if (mDisplay) mDisplay->SetVisible(IsVisible());
}

void DotStatusEffect::Clear() {
    // Keeps a template that is loaded later from making an icon, and later commands from piling
    // up.
    mIsCleared = true;
    mPendingCommands.clear();
    if (mDisplay) mDisplay->Object().Destroy();
}

void DotStatusEffect::Show(const Vector2& position, float /*depth*/, float intensity) {
    const Camera* camera = Camera::Main();
    // Dividing by the interface unit keeps the icon's size in step with the scene: with a unit of
    // 2, an intensity of 1 gives a scale of 0.5.
    if (mDisplay && camera) mDisplay->Render(position, intensity / UIEffectsPass::InterfaceUnit(*camera));
}

}  // namespace qd
