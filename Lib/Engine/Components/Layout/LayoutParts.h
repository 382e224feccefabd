#pragma once
#include "Lib/Engine/Components/Table/ZelTableComponent.h"
#include "Platform/Base/Event.h"
#include "Platform/Templates/Template.h"

namespace qd {

// Gives the active children of its widget equal parts of its width or height.
class UIWidgetDivider : public ZelBehaviour {
public:
    enum class Direction { Vertical, Horizontal };
    DESCRIBED(UIWidgetDivider, ZelBehaviour)
public:
    FIELD(int, padding) = 0;
    FIELD(Direction, direction) = Direction::Horizontal;
    FIELD(int, maxWidgets) = -1;                        // so many parts at most; -1: as many as there are children
    DESCRIBED_END
    void Reposition();                                  // after its children have changed
protected:
    void OnFirstFrame() override;
};

// A table with a row for each of the given definitions.
class RowContextObjectsComponent : public ZelTableComponent {
    DESCRIBED(RowContextObjectsComponent, ZelTableComponent)
public:
    FIELD(TemplateRef, m_ObjectTemplate);
    DESCRIBED_END
    void Init(const std::vector<std::string>& objectIds);
};

// Objects of one template that are used again.
class GenericUIPoolComponent : public ZelBehaviour {
    DESCRIBED(GenericUIPoolComponent, ZelBehaviour)
public:
    FIELD(TemplateRef, m_ItemTemplate);
    FIELD(WeakRef<SceneObject>, m_PoolRoot);            // holds those that aren't used
    DESCRIBED_END
    SceneObject* GetItem(SceneObject& parent);          // null without a template
    void ReturnToPool(SceneObject& item);
    void TriggerItemPressed(std::string_view item) { OnItemPressed.Raise(item); }
    Event<std::string_view> OnItemPressed;
private:
    std::vector<WeakRef<SceneObject>> mObjectPool;      // the last one is the next
};
// What the rows of some lists are made from.
struct ZelRowWithItemPool : ZelObject {
    std::string ContextPath, ParentContextPath, Params;
    WeakRef<GenericUIPoolComponent> ItemPool;
};

// Hides some objects for the first frames.
class DelayedEnable : public ZelBehaviour {
    DESCRIBED(DelayedEnable, ZelBehaviour)
public:
    FIELD(int, NumFrames) = 3;
    FIELD(std::vector<WeakRef<SceneObject>>, Objects);
    DESCRIBED_END
protected:
    void OnFirstFrame() override;
    void OnFrame() override;
private:
    void SetAllActive(bool active);
};

// Opens a page in the system's browser when it is clicked.
class SpawnExternalUrlComponent : public ZelBehaviour {
    DESCRIBED(SpawnExternalUrlComponent, ZelBehaviour)
public:
    FIELD(std::string, m_URL);
    METHOD(OnClick);
    DESCRIBED_END
    void OnClick();
};

// Loads files one after another, so that they are there when they are needed, and then goes. It keeps them as long.
class BackgroundSequentialPreloaderComponent : public ZelBehaviour {
    DESCRIBED(BackgroundSequentialPreloaderComponent, ZelBehaviour)
public:
    FIELD(std::vector<std::string>, m_PreloadList);
    DESCRIBED_END
protected:
    void OnEnabled() override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<BackgroundSequentialPreloaderComponent>();
    void LoadNext();
    void OnLoaded(Ref<ZelObject> asset, const std::string& url);
    void OnFailed(std::string_view url);
    size_t m_NextIndex = 0;
    bool mIsLoading = false;
};

}  // namespace qd
