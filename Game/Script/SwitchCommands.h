#pragma once
#include "Game/Doors/ContextButton.h"
#include "Game/Script/ScriptOverrides.h"
#include "Lib/Engine/Script/ScriptFunctionLibrary.h"

namespace qd {

class Visual;

// Commands that switch off parts of the interface while a script explains another part, and commands that change single
// values of the base.
class SwitchCommands : public ScriptFunctionLibrary {
    using Text = std::string_view;
public:
    ScriptCommands GetCommands() const override;
    static bool AreShortcutKeysOff();
    // shows a visible effect, which ends when no script is running any more
    static void ShowFxOfScript(Visual& visual, Text name, Text group);
    enum PropertyType { StringProperty, IntProperty, BoolProperty, FloatProperty };
    enum class OpenState { Full, Mini, Closed };
private:
    static constexpr Logger log = Log::GetLoggerForClass<SwitchCommands>();
    template <ScriptOverrides::Set SET, bool IS_ON> void Put() { ScriptOverrides::Switch(SET, IS_ON); }
    template <ScriptOverrides::Set SET, bool IS_ON> void PutOf(Text what) { ScriptOverrides::Switch(SET, IS_ON, what); }
    void SetContextMenuDisabled(bool isDisabled);
    void SetContextMenuIgnoreButton(ContextButton button, bool isIgnored);
    void ClearContextMenu();
    void DisableEmptySpaceClick();
    void EnableEmptySpaceClick();
    void SetFleetTabState(OpenState state);
    void SelectFleetTab(int index);
    void ClearAllBattleNotifications();
    void ClearAllSectorActivityNotifications();
    void ClearInputBuffer();
    void OpenMissionDialog(Text mission);
    void SetBaseInstanceProperty(PropertyType type, Text id, Text name, Text value);
    void SetRecentHullsList(Text hulls);
    void CallPostTutorialPixels(bool fromTutorialScript);
    void ShowAllModuleCombatArcs(bool isVisible);
    void ShowModuleCombatArcById(Text module, bool isVisible);
    void PlayFxGroupOnEntity(Text entity, Text group) { SetFxGroup(entity, group, true); }
    void RemoveFxGroupOnEntity(Text entity, Text group) { SetFxGroup(entity, group, false); }
    void SetFxGroup(Text entity, Text group, bool isOn);
};

}  // namespace qd
