#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Base/Events/TechDepends.h"
#include "Lib/Core/Logger.h"
#include "Lib/Engine/Event/Process.h"
#include "Lib/Engine/GameData/BindableObject.h"

namespace qd {

class MissionsController;
class ModuleController;
enum class ContextButton;

// Knows which lessons wait for the player, and what starts them: opening a dialog, a button of the context menu, or the
// menu itself. The server runs their scripts, one at a time. Each lesson has a trigger: a container of this object's
// node, "triggers.CODE", with its definition as "type".
class ScriptTriggerController : public BaseObjectController {
    using Text = std::string_view;
public:
    static constexpr float START_SCRIPT_TIMEOUT = 2;  // seconds
    // The tag of the popup that the Back key opens while a script runs.
    static constexpr Text SKIP_QUESTION = "CANCEL_SCRIPTTRIGGER";
    ScriptTriggerController();
    ~ScriptTriggerController() override;
    // the object in the player's base; null until the server has sent it
    static Ref<ScriptTriggerController> Current();
    static bool Start(Text key);  // calls `Trigger` of the current object, if there is one
    void Init() override;
    void Dispose() override;
    bool DispatchEvent(Tokens line) override {
        return EVENTS.Dispatch(*this, line) || BaseObjectController::DispatchEvent(line);
    }
    void OnPropertySet(Text name, const Value& value) override;

    std::string ActiveTrigger() const;  // the trigger whose script runs; empty: none
    bool IsTriggerRunning() const { return !ActiveTrigger().empty(); }
    // Asks the server to run the trigger's script, and locks the interface until the script begins. False if the script
    // can't start now.
    bool Trigger(Text key);
    void Cancel(Text key);

    // ---- Which lessons the player can do ----

    bool IsTriggerPendingCompletion(Text key) const;  // the player hasn't done the lesson yet
    bool IsTriggerCompleted(Text key) const { return !IsTriggerPendingCompletion(key); }
    bool IsTutorialValid(Text key) const;  // the lesson is made for this player's version of the tutorial
    bool HasCompletedTechDepends(Text key) const;
    bool HasCompletedVisualDepends(Text key) const;
    // Whether the lesson is needed. If it isn't, this may mark the lesson as done on the server.
    bool CheckSpecialConditions(Text code, ObjectController* target);

    // ---- What the player does ----

    void OnUIEvent(Text tag);  // call it when a dialog has opened
    void OnContextMenuClick(ObjectController* selected, ContextButton button);
    void TriggerMissionOnContextMenuDisplay(ObjectController* object);

    // ---- Marks that lead to a lesson; they return keys of triggers, empty for none ----

    // The trigger that a button in the object's menu starts.
    std::string GetContextMenuBreadcrumbScriptCode(ObjectController* object, Text buttonName);
    bool HasActiveContextMenuBreadcrumb(ObjectController* object);
    std::vector<std::string> GetModuleBreadcrumbScriptCodes(const ModuleController& module) const;

    bool IsLessonAt(ModuleController& module);  // the player could begin a lesson at this building now

    static inline Event<> OnTriggersChanged;  // raised when the list of waiting lessons has changed
private:
    static constexpr Logger log = Log::GetLoggerForClass<ScriptTriggerController>();
    static const LineTable<ScriptTriggerController> EVENTS;

    struct ClickTrigger {
        ContextButton Button;
        std::string Kind;                // the object's kind; empty: any
        std::vector<std::string> Types;  // the object's types; empty: any
        std::string Key;
    };
    struct Breadcrumb {
        std::string ModuleCategory;
        std::vector<std::string> Types;
        std::string Key;
        bool ShowOnModule, IgnoresModule;  // `IgnoresModule`: the button is marked in the menu of any object
    };
    enum class Place { BUTTON, BUTTON_OF_MODULE, MODULE };
    // Updates "techComplete" when the player gets or loses something on which a trigger depends.
    class TechBinds : public BindableObject {
    public:
        explicit TechBinds(ScriptTriggerController& owner) : mOwner(&owner) {}
        std::string ContextBindPath() const override { return "objects"; }
        std::string GetBindString() const override;
        void UpdateBind() override { mOwner->UpdateTech(); }
    private:
        WeakRef<ScriptTriggerController> mOwner;
    };

    void AddTrigger(Text key, const Context& type);
    Context* TriggerNode(Text key) const {
        return CurrentContext() ? CurrentContext()->Exists("triggers." + std::string(key)) : nullptr;
    }
    void UpdateTech();
    void ResponseOnComplete(LineSubject, Text code) { MarkTriggerAsComplete(code); }
    void MarkTriggerAsComplete(Text code);
    void OnTutorialVersionReceived(int version) { mTutorialVersion = version; }
    void OnStartScriptTimeout();
    void LockInput();
    void StopWaiting();
    bool Matches(const Breadcrumb& crumb, Text category, Text type, Place place) const;
    const MissionsController* Missions() const;
    bool PrepareFirstBuildOfShip(ObjectController*);
    bool IsTurretWithoutGun(ObjectController* target);
    bool NeedsGun(ObjectController* target);
    bool IsDepositEmpty(ObjectController* target);
    bool HasFirstBox(ObjectController*);

    int mTutorialVersion = 0;
    // The tag of a dialog, and the trigger that it starts.
    std::vector<std::pair<std::string, std::string>> mDialogTriggers;
    std::vector<ClickTrigger> mClickTriggers;
    std::vector<std::pair<std::string, Breadcrumb>> mBreadcrumbs;  // the name of a button, and the mark that it gets
    std::map<std::string, TechDepends, std::less<>> mTechDepends;
    Ref<TechBinds> mTechBinds;
    RunningTimer mRevertLockedInput;  // unlocks the interface if the script doesn't begin in time
};

}  // namespace qd
