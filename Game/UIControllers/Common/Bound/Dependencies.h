// What an item needs before it can be had: "[dependsOn]" lists definitions between commas.
#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Platform/Templates/Template.h"

namespace qd {

class MultiStateButton;

// Base of what follows the definitions that a text names.
class ContextListedObjectsComponent : public ContextBindComponent {
    DESCRIBED(ContextListedObjectsComponent, ContextBindComponent)
public:
    FIELD(std::string, m_BindString);                   // expands to their ids
    FIELD(std::string, m_SplitCharacter) = ",";         // any of these separates
    FIELD(std::string, m_Prefix) = "/objects.";
    DESCRIBED_END
    void SetBindString(std::string_view text);
protected:
    std::string_view GetBindString() override { return mAllBinds = m_BindString + mObjectBinds; }
    void UpdateValue(Context& context) final;
    virtual void ChangeIds(Context&, std::vector<std::string>& /*ids*/) {}
    virtual void ShowObjects(const std::vector<Ref<Context>>& objects) = 0;         // told again when one's "cur" changes
private:
    static constexpr Logger log = Log::GetLoggerForClass<ContextListedObjectsComponent>();
    std::string mAllBinds, mObjectBinds;
};

// Shows some things while anything is missing, and others once all is there.
class ContextConditionalOnDependencies : public ContextListedObjectsComponent {
    DESCRIBED(ContextConditionalOnDependencies, ContextListedObjectsComponent)
public:
    FIELD(bool, m_UseResearchDepends) = true;           // what is researched for the item counts in its place
    FIELD(std::vector<WeakRef<ZelObject>>, m_ShowOnMissingDepends);
    FIELD(std::vector<WeakRef<ZelObject>>, m_ShowOnAllDependsOk);
    DESCRIBED_END
protected:
    void ChangeIds(Context& context, std::vector<std::string>& ids) override;
    void ShowObjects(const std::vector<Ref<Context>>& objects) override;
};

// A row for each of them.
class ContextDependsOnSpawner : public ContextListedObjectsComponent {
    DESCRIBED(ContextDependsOnSpawner, ContextListedObjectsComponent)
public:
    FIELD(TemplateRef, m_Template);
    FIELD(TemplateRef, m_BlueprintTemplate);            // of blueprints; none: the same
    FIELD(WeakRef<SceneObject>, m_TargetPosition);      // where they stand; none: its own object
    DESCRIBED_END
protected:
    void ShowObjects(const std::vector<Ref<Context>>& objects) override;
private:
    std::vector<std::string> mShownPaths;
    std::vector<WeakRef<SceneObject>> mGeneratedChildren;
};

// Shows that things of a category take less time for now.
class ContextCostModifierComponent : public ContextBindComponent {
    DESCRIBED(ContextCostModifierComponent, ContextBindComponent)
public:
    FIELD(std::string, m_Category);                     // "refitship"
    FIELD(std::vector<WeakRef<SceneObject>>, m_HighlightObjects);
    FIELD(WeakRef<MultiStateButton>, m_VisualDependencyButton);         // they are hidden while it is disabled
    FIELD(WeakRef<ContextPathComponent>, m_PathComponent);              // leads to what changes the time
    DESCRIBED_END
    void SetCategory(std::string_view category);
    void SetVisualDependencyButton(MultiStateButton* button);
protected:
    void OnCreated() override;
    std::string_view GetBindString() override { return "[isOverweight]"; }
    void UpdateValue(Context&) override { Show(); }
private:
    void Show();
};

}  // namespace qd
