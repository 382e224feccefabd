#pragma once
#include "Lib/Engine/Components/Values/Labels.h"
#include "Lib/Engine/Components/Values/Textures.h"
#include "Platform/Widgets/Tween.h"

namespace qd {

class ContextMenuController;
class ExpandableContextPanel;

// One part of the information below the menu's buttons. The menu fills the panel. If the panel has anything to show,
// `ExpandableContextPanel` places it, and makes it visible once there is room.
class ContextMenuPanel : public ZelBehaviour {
    DESCRIBED(ContextMenuPanel, ZelBehaviour)
    DESCRIBED_END
public:
    virtual void Init(ContextMenuController& menu);
    virtual void Clear() { Object().SetActive(false); }
    virtual int GetHeight() const { return 90; }
    virtual bool OnAddPanel(ExpandableContextPanel& /*area*/) { return true; }
    virtual void OnPanelVisible(bool isVisible) { mIsVisible = isVisible; }
    virtual bool TriggerContextMenuFromKey(int /*action*/) { return false; }
    // presses the panel's own button; returns false if there is none, or if it is disabled
    virtual bool Press() { return false; }
    // the panel belongs to the menu's previous content, and `CleanPanels` removes it unless the menu adds it again
    bool IsDirty = false;
protected:
    WeakRef<ContextMenuController> mController;
    bool mIsVisible = false;
};

// The area below the menu's buttons. It contains the panels, one below the other.
class ExpandableContextPanel : public ZelBehaviour {
    DESCRIBED(ExpandableContextPanel, ZelBehaviour)
    FIELD(Vector3, m_DefaultItemPosition);  // where the lowest panel is
    REQUIRED_FIELD(WeakRef<HeightTween>, mHeightTween);
    REQUIRED_FIELD(WeakRef<AlphaTween>, mAlphaTween);
    REQUIRED_FIELD(WeakRef<Widget>, mWidget);
    FIELD(WeakRef<SceneObject>, m_Frame);  // shown while any part of the area is visible
    DESCRIBED_END
public:
    bool IsOpen() const { return mIsOpen; }
    int CurrentHeight() const { return mWidget->Height(); }
    int FinalHeight() const { return mIsOpen ? mHeightTween->To() : 0; }
    bool IsPanelVisible(const ContextMenuPanel& panel) const {
        return std::ranges::find(mVisibleChildren, &panel, &WeakRef<ContextMenuPanel>::Get) != mVisibleChildren.end();
    }
    const std::vector<WeakRef<ContextMenuPanel>>& VisibleChildren() const { return mVisibleChildren; }

    void AddPanel(ContextMenuPanel& panel, bool forceReposition = false);
    void RemovePanel(ContextMenuPanel& panel);
    void MarkPanelsAsDirty();
    void CleanPanels();  // removes panels that the menu hasn't added again
    void ClearVisibleObjects();
    void OnPanelsLoaded(bool forceOpen, bool userOpenPreference);  // call this after the last `AddPanel`
    void Reposition();

    void Display();
    void Hide();
    // opens or closes the area, and plays a sound
    void Toggle();
    void Reset();  // closes the area without an animation, since the menu is hidden
protected:
    void OnCreated() override;
private:
    int AlignPanels() const;
    void ShowAllPanels(bool show);
    void OnHeightChanged();
    void OnHeightTweenFinished();
    void OnFadeFinished();
    std::vector<WeakRef<ContextMenuPanel>> mVisibleChildren;
    bool mIsOpen = false, mLoaded = false;
};

// Shows lines of text. Unused rows are kept and used again.
class ContextMenuInfoPanel : public ContextMenuPanel {
    DESCRIBED(ContextMenuInfoPanel, ContextMenuPanel)
    REQUIRED_FIELD(WeakRef<SceneObject>, PoolObject);
    FIELD(int, TopPadding) = 0;
    FIELD(int, BottomPadding) = 0;
    FIELD(int, InnerPadding) = 0;
    FIELD(ThemeColor, m_ReasonColor) = Color::WHITE;
    REQUIRED_FIELD(WeakRef<Widget>, ContainerWidget);
    DESCRIBED_END
public:
    void Init(ContextMenuController& menu) override;
    void Clear() override;
    int GetHeight() const override { return ContainerWidget->Height(); }
    // Adds a text, unless it is there already or `contextPath` doesn't exist. A `REASON` says why a button is disabled,
    // and is shown first, right below the buttons.
    enum class Kind { FACT, REASON };
    void SetLabel(std::string_view text, bool isDynamic, std::string_view contextPath, Kind kind = Kind::FACT);
    void LightClear();
private:
    struct Row {
        WeakRef<SceneObject> Object;
        std::string Text, Path;
    };
    bool ContextIsValid(std::string_view path) const;
    void Sort();
    std::vector<Row> mVisibleListItems;
};

// Shows what a building is doing now, such as an upgrade, with some texts and a picture.
class ContextMenuProcessPanel : public ContextMenuPanel {
    DESCRIBED(ContextMenuProcessPanel, ContextMenuPanel)
    FIELD(WeakRef<SceneObject>, ImageSpriteContainer);
    // `SetLabel` finds a text by its position in this list
    FIELD(std::vector<WeakRef<ContextLabelComponent>>, mLabels);
    FIELD(int, m_Height) = 90;
    DESCRIBED_END
public:
    void Clear() override;
    int GetHeight() const override { return m_Height; }
    void SetLabel(int position, std::string_view text, bool isDynamic, std::string_view contextPath);
    void SetImage(std::string_view atlas, std::string_view image);
private:
    static constexpr Logger log = Log::GetLoggerForClass<ContextMenuProcessPanel>();
};

}  // namespace qd
