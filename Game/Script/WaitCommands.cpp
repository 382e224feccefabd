#include "Game/Script/WaitCommands.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Script/InputWatch.h"
#include "Game/Script/ScriptedCrafting.h"
#include "Game/UIControllers/Common/DialogScheduler.h"
#include "Game/UIControllers/Common/PaperDoll/HullSlotGroup.h"
#include "Game/UIControllers/Notices/NotificationItem.h"
#include "Game/Utils/MetaUtils.h"
#include "Game/Views/CommonView.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Script/ScriptIds.h"
#include "Platform/Input/Input.h"
#include "Platform/Widgets/Pointer.h"
#include "Platform/Widgets/ScrollView.h"

namespace qd {

ScriptCommands WaitCommands::GetCommands() const {
    using W = WaitCommands;
    static constexpr ScriptCommand COMMANDS[] = {
        ScriptCommand::Answered<&W::FlashSkip>("flashSkip"),
        ScriptCommand::Answered<&W::WaitForTimeOrAnyInput>("waitForTimeOrAnyInput"),
        ScriptCommand::Answered<&W::WaitForSwipeInputInDirection>("waitForSwipeInputInDirection"),
        ScriptCommand::Answered<&W::WaitForInputOn>("waitForInputOn"),
        ScriptCommand::Answered<&W::WaitForAction>("waitForAction"),
        ScriptCommand::Answered<&W::WaitForInputOn>("waitForClickOnButton"),
        ScriptCommand::Answered<&W::WaitForSlotFilled>("waitForSlotFilled"),
        ScriptCommand::Answered<&W::WaitForInputOn>("waitForFleetTabSelect"),
        ScriptCommand::Answered<&W::WaitForEntityEvent>("waitForEntityEvent"),
        ScriptCommand::Answered<&W::WaitForNotificationClose>("waitForNotificationClose"),
        ScriptCommand::Answered<&W::WaitForDialogClose>("waitForDialogClose"),
        ScriptCommand::Answered<&W::WaitForLoadingScreenClosed>("waitForLoadingScreenClosed"),
        ScriptCommand::Answered<&W::WaitForViewReady>("waitForViewReady"),
        ScriptCommand::Of<&W::WaitForViewSpecific>("waitForViewSpecific"),
        ScriptCommand::Answered<&W::WaitForZelTableActive>("waitForZelTableActive"),
        ScriptCommand::Answered<&W::WaitOnAnimationEvent>("waitOnAnimationEvent"),
        ScriptCommand::Answered<&W::WaitForEntity>("waitForEntity"),
        ScriptCommand::Answered<&W::WaitForScriptObject>("waitForScriptObject"),
        ScriptCommand::Answered<&W::WaitForScriptObjectActive>("waitForScriptObjectActive"),
        ScriptCommand::Answered<&W::WaitForQuiet>("waitForQuiet"),
        ScriptCommand::Answered<&W::CenterOnScrollerIndex>("centerOnScrollerIndex"),
        ScriptCommand::Answered<&W::CenterOnScrollerChild>("centerOnScrollerChild"),
        ScriptCommand::Answered<&W::ReqClientInt>("reqClientInt"),
        ScriptCommand::Answered<&W::ReqClientIntNoParms>("reqClientIntNoParms"),
    };
    return COMMANDS;
}

// ---- Waits for the player ----

void WaitCommands::WaitForTimeOrAnyInput(float seconds) {
    Instance().WaitFor(New<ScriptWaitUntil>(
        [end = seconds == -1 ? std::numeric_limits<double>::max() : TimeManager::GetTimeSeconds() + seconds] {
            const Input& input = Input::Shared();
            return TimeManager::GetTimeSeconds() >= end || input.WasAnythingPressed() || !input.Touches().empty();
        }));
}

// Waits for a swipe. Any movement counts, however short. A tap without a movement counts as a swipe upwards.
class SwipeWait : public ScriptWait {
public:
    enum Direction { LEFT = 1, RIGHT, UP, DOWN };

    explicit SwipeWait(int direction) : mDirection(direction) {
        Pointer::Shared().OnPressed.Add<&SwipeWait::OnPressed>(this);
    }
private:
    static Direction DirectionOf(const Vector2& way) {
        if (std::abs(way.x) > std::abs(way.y)) return way.x < 0 ? LEFT : RIGHT;
        return way.y < 0 ? DOWN : UP;
    }
    void OnPressed(bool isDown) {
        const Vector2 place = Pointer::Shared().Position();
        if (isDown) mStart = place;
        else if (mDirection == DirectionOf(place - mStart)) Finish();
    }

    const int mDirection;
    Vector2 mStart{};
};

void WaitCommands::WaitForSwipeInputInDirection(int direction) { Instance().WaitFor(New<SwipeWait>(direction)); }

// Waits until the player presses one of several elements of the interface. Gives up if none of them appears in time.
class InputWait : public ScriptWait {
public:
    enum class Answers { PLAIN, WITH_INDEX };

    InputWait(const ScriptInstance& owner, std::string_view targets, Answers answers)
        : mTargets(targets), mAnswers(answers),
          mWatch(New<InputWatch>(owner, targets, CallWith<int>::Make<&InputWait::OnInput>(this))) {}

    void Update(float dt) override {
        constexpr float MAX_WAIT = 5;  // seconds
        if (mWatch->FindTargets()) mMissing = 0;
        else if ((mMissing += std::min(dt, 1.f)) > MAX_WAIT) {
            Log::GetLoggerForClass<InputWait>().Error(
                "Unable to find any valid game object to wait for in list: ", mTargets);
            Finish();
        }
    }

    void Dispose() override {
        ScriptWait::Dispose();
        mWatch->Dispose();
    }
private:
    void OnInput(int index) {
        if (mAnswers == Answers::WITH_INDEX) FinishWith(ToText(index));
        else Finish();
    }

    const std::string mTargets;
    const Answers mAnswers;
    Ref<InputWatch> mWatch;
    float mMissing = 0;
};

void WaitCommands::WaitForInputOn(Text targets) {
    Instance().WaitFor(New<InputWait>(Instance(), targets, InputWait::Answers::PLAIN));
}

void WaitCommands::WaitForSlotFilled(Text slots) {
    Instance().WaitFor(New<ScriptWaitUntil>([slots = std::string(slots)] {
        return std::ranges::any_of(Split(slots, ','), [](Text id) {
            const SceneObject* object = ScriptIDRegistry::Inst().GetObject(id);
            const HullSlot* slot = object ? object->Get<HullSlot>() : nullptr;
            return slot && !slot->Slot().Item.empty();
        });
    }));
}

// ---- Waits for the game ----

class EntityEventWait : public ScriptWait {
public:
    EntityEventWait(Entity& entity, std::string_view events) : mEvents(events) {
        entity.OnEntityEvent.Add<&EntityEventWait::OnEvent>(this);
    }
private:
    void OnEvent(std::string_view message, const Value&) {
        if (std::ranges::count(Split(mEvents, ','), message)) Finish();
    }

    const std::string mEvents;
};

void WaitCommands::WaitForEntityEvent(Text entity, Text events) {
    if (Entity* found = Instance().GetEntity(entity)) Instance().WaitFor(New<EntityEventWait>(*found, events));
    else log.Error(this, "Unable to find entity: ", entity);
}

void WaitCommands::WaitForNotificationClose(Text notification) {
    const SceneObject* object = ScriptIDRegistry::Inst().GetObject(notification);
    const auto* row = object ? object->Get<NotificationItem>() : nullptr;
    if (!row || !row->HudNotification())
        return log.Error(this, "Unable to find notification item on script id: ", notification);
    const auto wait = New<ScriptWait>();
    row->HudNotification()->OnClose.Add<&ScriptWait::Finish>(wait.Get());
    Instance().WaitFor(wait);
}

void WaitCommands::WaitForDialogClose(Text dialog) {
    DialogController* found = Instance().Dialogs().GetDialog(dialog);
    if (!found || found->IsDisposed()) return log.Info(this, "Unable to find dialog: ", dialog);
    const auto wait = New<ScriptWait>();
    found->OnDialogClosed.Add<&ScriptWait::Finish>(wait.Get());
    Instance().WaitFor(wait);
}

void WaitCommands::WaitForLoadingScreenClosed() {
    Instance().WaitFor(New<ScriptWaitUntil>([] { return !doors::Hud::IsLoadingScreenActive(); }));
}

void WaitCommands::WaitForViewReady() {
    Instance().WaitFor(New<ScriptWaitUntil>([] { return CommonView::Current() && CommonView::Current()->IsLoaded(); }));
}

void WaitCommands::WaitForZelTableActive(Text dialog) {
    const DynamicZelTableComponent* table = ScriptedCrafting::FindTable(dialog);
    if (table)
        Instance().WaitFor(New<ScriptWaitUntil>([table = WeakRef(table)] { return !table || table->IsRunning(); }));
}

// This wait always lasts until its time limit, as scripts aren't told about events of animations.
void WaitCommands::WaitOnAnimationEvent() { Instance().WaitFor(New<ScriptWait>()); }

void WaitCommands::WaitForEntity(Text entities) {
    Instance().WaitFor(New<ScriptObjectWait>(Instance(), entities, ScriptObjectWait::Kind::VISIBLE_ENTITIES));
}

void WaitCommands::WaitForScriptObject(Text objects) { WaitForScriptObjectActive(objects, false); }

void WaitCommands::WaitForScriptObjectActive(Text objects, bool isActive) {
    using enum ScriptObjectWait::Kind;
    Instance().WaitFor(New<ScriptObjectWait>(Instance(), objects, isActive ? ACTIVE_SCRIPT_OBJECTS : SCRIPT_OBJECTS));
}

// Waits until no reward, dialog or change of view would interrupt a speech.
void WaitCommands::WaitForQuiet() {
    const auto wait = New<ScriptWait>();
    DialogScheduler::Schedule({.Id = "speech." + Instance().Id(),
        .What = DialogScheduler::Kind::SPEECH,
        .Open = Call::Make<&ScriptWait::Finish>(wait.Get())});
    Instance().WaitFor(wait);
}

// ---- Lists that scroll ----

void WaitCommands::CenterOn(SceneObject& scroller, SceneObject* child) {
    auto* center = scroller.Get<qd::CenterOnChild>();
    if (!center) return log.Error(this, "The scroller has nothing that centres its children: ", scroller.Path());
    const auto wait = New<ScriptWait>();
    center->OnFinished.Add<&ScriptWait::Finish>(wait.Get());
    Instance().WaitFor(wait);
    center->CenterOn(*child);
}

void WaitCommands::CenterOnScrollerIndex(Text scroller, int index) {
    SceneObject* object = ScriptIDRegistry::Inst().GetObject(scroller);
    if (!object) log.Error(this, "Could not find object in function CenterOnScrollerIndex.");
    else if (index < 0 || index >= std::ssize(object->Children()))
        log.Error(this, "CenterOnScrollerIndex: Index out of bounds.");
    else CenterOn(*object, object->Children()[static_cast<size_t>(index)].Get());
}

void WaitCommands::CenterOnScrollerChild(Text scroller, Text child) {
    SceneObject *object = ScriptIDRegistry::Inst().GetObject(scroller),
                *found = ScriptIDRegistry::Inst().GetObject(child);
    if (!object || !found) log.Error(this, "Could not find object in function CenterOnScrollChild.");
    else if (found->Parent() != object)
        log.Error(this, "Specified child does not appear to be a child of the parent scroller.");
    else CenterOn(*object, found);
}

// ---- Questions of the server ----

void WaitCommands::RespondWith(Text answer) {
    const auto wait = New<ScriptWait>();
    wait->FinishWith(answer);
    Instance().WaitFor(wait);
}

void WaitCommands::ReqClientInt(Text request, int orElse, Text parameters) {
    if (request == "inputOn")
        return Instance().WaitFor(New<InputWait>(Instance(), parameters, InputWait::Answers::WITH_INDEX));
    if (request == "getLaunchedFleet") return RespondWith(ToText(LaunchedFleet(orElse)));
    if (request == "isDialogOpen") return RespondWith(ScriptIDRegistry::Inst().GetObject(parameters) ? "1" : "0");
    if (request == "scrollZelTableToItem") {
        Text words[2];  // the dialog's tag, and the item
        (void)Split(parameters, ',', words);
        return RespondWith(ScriptedCrafting::ScrollToItem(words[0], words[1]) ? "1" : "0");
    }
    log.Error(this, "Unknown request client int command: ", request, ", responding with default result of: ", orElse);
    RespondWith(ToText(orElse));
}

// The number of an idle fleet in the home sector. If there are several, it is the one that has fought last.
int WaitCommands::LaunchedFleet(int orElse) const {
    const Ref<FleetManager> fleets = doors::RootView::Fleets();
    std::string seen;
    int launched = orElse;
    double foughtAt = -1;  // when the fleet `launched` has last fought; 0 or less if it hasn't
    for (const Ref<ProxyFleet>& fleet : fleets ? fleets->ProxyFleets() : std::vector<Ref<ProxyFleet>>()) {
        const MetaFleetController* there = fleet->MetaFleet();
        const int map = fleet->MapID();
        if (map > 0 && MetaUtils::GetSectorMap(map) == doors::Maps::HomeSector() && there && there->Health() > 0
            && there->ActivityState() == "idle" && (foughtAt <= 0 || fleet->LastBattleAt() > foughtAt)
            && FromText(fleet->Id(), launched))
            foughtAt = fleet->LastBattleAt();
        seen += fmt::format("\n\tFleet ID: {}, MapID: {}, MetaFleet: {}, Fleet in Combat: {}", fleet->Id(), map,
            there != nullptr, fleet->FleetInCombat());
    }
    if (foughtAt < 0) log.Error(this, "Unable to find launched fleet, returning default result. Fleets: ", seen);
    return launched;
}

}  // namespace qd
