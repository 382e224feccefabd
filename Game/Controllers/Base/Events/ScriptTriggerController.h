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

// The lessons that the player can still do. What starts a lesson is opening a dialog, opening an object's context menu,
// or pressing a button in that menu. The server runs the lessons' scripts, one at a time.
class ScriptTriggerController : public BaseObjectController {
    using Text = std::string_view;
public:
    static constexpr float START_SCRIPT_TIMEOUT = 2;  // seconds
    // The tag of the popup that the Back key opens during a script.
    static constexpr Text SKIP_QUESTION = "CANCEL_SCRIPTTRIGGER";
    ScriptTriggerController();
    ~ScriptTriggerController() override;
    // The object of this class in the player's base; null until the server has sent it.
    static Ref<ScriptTriggerController> Current();
    static bool Start(Text key);
    void Init() override;
    void Dispose() override;
    bool DispatchEvent(Tokens line) override {
        return EVENTS.Dispatch(*this, line) || BaseObjectController::DispatchEvent(line);
    }
    void OnPropertySet(Text name, const Value& value) override;

    std::string ActiveTrigger() const;  // the key of the lesson whose script runs now; empty: there is none
    bool IsTriggerRunning() const { return !ActiveTrigger().empty(); }
    // Asks the server to run the trigger's script, and locks the interface until the script begins. Returns false if
    // the script can't start now.
    bool Trigger(Text key);
    void Cancel(Text key);

    // ---- Which lessons the player can do ----

    bool IsTriggerPendingCompletion(Text key) const;  // the player still has to do the lesson
    bool IsTriggerCompleted(Text key) const { return !IsTriggerPendingCompletion(key); }
    bool IsTutorialValid(Text key) const;  // the lesson belongs to the version of the tutorial that this player has
    bool HasCompletedTechDepends(Text key) const;
    bool HasCompletedVisualDepends(Text key) const;
    // Whether the player needs the lesson. If not, this function may also mark it as done on the server.
    bool CheckSpecialConditions(Text code, ObjectController* target);

    // ---- The player's actions ----

    void OnUIEvent(Text tag);
    void OnContextMenuClick(ObjectController* selected, ContextButton button);
    void TriggerMissionOnContextMenuDisplay(ObjectController* object);

    // ---- Marks that lead to lessons. Functions return keys of triggers; empty: none ----

    // Returns the lesson that begins when the player presses this button in the object's menu.
    std::string GetContextMenuBreadcrumbScriptCode(ObjectController* object, Text buttonName);
    bool HasActiveContextMenuBreadcrumb(ObjectController* object);
    std::vector<std::string> GetModuleBreadcrumbScriptCodes(const ModuleController& module) const;

    bool IsLessonAt(ModuleController& module);  // a lesson that begins at this building can start now

    static inline Event<> OnTriggersChanged;
private:
    static constexpr Logger log = Log::GetLoggerForClass<ScriptTriggerController>();
    static const LineTable<ScriptTriggerController> EVENTS;

    struct ClickTrigger {
        ContextButton Button;
        std::string Kind;                // the kind of object whose menu has the button; empty: any
        std::vector<std::string> Types;  // the types of objects whose menu has the button; empty: any
        std::string Key;
    };
    struct Breadcrumb {
        std::string ModuleCategory;
        std::vector<std::string> Types;
        std::string Key;
        bool ShowOnModule, IgnoresModule;  // `IgnoresModule`: marks the button in the menus of all objects
    };
    enum class Place { BUTTON, BUTTON_OF_MODULE, MODULE };
    // Checks which lessons the player may begin, each time the player gets or loses something that a lesson requires.
    class RequirementWatcher : public BindableObject {
    public:
        explicit RequirementWatcher(ScriptTriggerController& owner) : mOwner(&owner) {}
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
    // The tags of dialogs, each with the lesson that begins when the dialog opens.
    std::vector<std::pair<std::string, std::string>> mDialogTriggers;
    std::vector<ClickTrigger> mClickTriggers;
    // the buttons that lead to lessons, by name; a button is marked until the player has done its lesson
    std::vector<std::pair<std::string, Breadcrumb>> mBreadcrumbs;
    std::map<std::string, TechDepends, std::less<>> mTechDepends;
    Ref<RequirementWatcher> mRequirementWatcher;
    RunningTimer mRevertLockedInput;  // unlocks the interface if the script doesn't begin in time
};

}  // namespace qd
