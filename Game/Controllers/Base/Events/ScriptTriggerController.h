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

// Which lessons wait for the player, and what starts them: a dialog that opens, a button of the context menu, the menu
// itself. The server runs their scripts, one at a time. Each has a container of this object's node, "triggers.CODE",
// with its definition as "type".
class ScriptTriggerController : public BaseObjectController {
    using Text = std::string_view;
public:
    static constexpr float START_SCRIPT_TIMEOUT = 2;               // seconds
    static constexpr Text SKIP_QUESTION = "CANCEL_SCRIPTTRIGGER";  // the popup that the Back key opens while one runs
    ScriptTriggerController();
    ~ScriptTriggerController() override;
    static Ref<ScriptTriggerController> Current();  // of the player's base; empty before the server has told of it
    static bool Start(Text key);                    // `Trigger` of the current one, if there is one
    void Init() override;
    void Dispose() override;
    bool DispatchEvent(Tokens line) override {
        return EVENTS.Dispatch(*this, line) || BaseObjectController::DispatchEvent(line);
    }
    void OnPropertySet(Text name, const Value& value) override;

    std::string ActiveTrigger() const;  // whose script runs; empty: none
    bool IsTriggerRunning() const { return !ActiveTrigger().empty(); }
    // Asks the server to run its script. The interface is locked until that begins. False when it can't start now.
    bool Trigger(Text key);
    void Cancel(Text key);

    // ---- What is open ----

    bool IsTriggerPendingCompletion(Text key) const;  // the player is still to see it
    bool IsTriggerCompleted(Text key) const { return !IsTriggerPendingCompletion(key); }
    bool IsTutorialValid(Text key) const;  // it is made for this player's version of the lessons
    bool HasCompletedTechDepends(Text key) const;
    bool HasCompletedVisualDepends(Text key) const;
    bool CheckSpecialConditions(Text code, ObjectController* target);  // may tell the server that it isn't needed

    // ---- What the player does ----

    void OnUIEvent(Text tag);  // a dialog has opened
    void OnContextMenuClick(ObjectController* selected, ContextButton button);
    void TriggerMissionOnContextMenuDisplay(ObjectController* object);

    // ---- Marks that lead there; keys of triggers, empty for none ----

    // The trigger that a button in that object's menu leads to.
    std::string GetContextMenuBreadcrumbScriptCode(ObjectController* object, Text buttonName);
    bool HasActiveContextMenuBreadcrumb(ObjectController* object);
    std::vector<std::string> GetModuleBreadcrumbScriptCodes(const ModuleController& module) const;

    bool IsLessonAt(ModuleController& module);  // the player could begin it there now

    static inline Event<> OnTriggersChanged;  // other ones wait now
private:
    static constexpr Logger log = Log::GetLoggerForClass<ScriptTriggerController>();
    static const LineTable<ScriptTriggerController> EVENTS;

    struct ClickTrigger {
        ContextButton Button;
        std::string Kind;                // of the object; empty: any
        std::vector<std::string> Types;  // the same
        std::string Key;
    };
    struct Breadcrumb {
        std::string ModuleCategory;
        std::vector<std::string> Types;
        std::string Key;
        bool ShowOnModule, IgnoresModule;  // `IgnoresModule`: its button is marked in the menu of any object
    };
    enum class Place { BUTTON, BUTTON_OF_MODULE, MODULE };
    // Updates "techComplete" when the player gets or loses what a trigger waits for.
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
    std::vector<std::pair<std::string, std::string>> mDialogTriggers;  // tags of dialogs with their keys
    std::vector<ClickTrigger> mClickTriggers;
    std::vector<std::pair<std::string, Breadcrumb>> mBreadcrumbs;  // by the button's name
    std::map<std::string, TechDepends, std::less<>> mTechDepends;
    Ref<TechBinds> mTechBinds;
    RunningTimer mRevertLockedInput;  // until the script has begun
};

}  // namespace qd
