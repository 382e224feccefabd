// The information below the context menu's buttons.
#pragma once
#include "Lib/Engine/Components/Values/Labels.h"
#include "Lib/Engine/Components/Values/Textures.h"
#include "Platform/Widgets/Tween.h"

namespace qd {

class ContextMenuController;
class ExpandableContextPanel;

// One part of the area below the buttons, the `ExpandableContextPanel`. The menu fills the panel. The area asks the
// panel whether it has anything to show, places it, and makes it visible once the area has grown.
class ContextMenuPanel : public ZelBehaviour {
    DESCRIBED(ContextMenuPanel, ZelBehaviour)
    DESCRIBED_END
public:
    virtual void Init(ContextMenuController& menu);
    virtual void Clear() { Object().SetActive(false); }
    virtual int GetHeight() const { return 90; }  // units
    virtual bool OnAddPanel(ExpandableContextPanel& /*area*/) { return true; }
    virtual void OnPanelVisible(bool isVisible) { mIsVisible = isVisible; }
    virtual bool TriggerContextMenuFromKey(int /*action*/) { return false; }
    virtual bool Press() { return false; }  // presses the panel's own button; false if it has none, or that is disabled
    bool IsDirty = false;  // the panel was shown before; `CleanPanels` removes it unless the menu adds it again
protected:
    WeakRef<ContextMenuController> mController;
    bool mIsVisible = false;
};

// The area below the buttons. It is as high as its panels together, and the last panel is the lowest.
class ExpandableContextPanel : public ZelBehaviour {
    DESCRIBED(ExpandableContextPanel, ZelBehaviour)
    FIELD(Vector3, m_DefaultItemPosition);  // where the lowest panel stands
    REQUIRED_FIELD(WeakRef<HeightTween>, mHeightTween);
    REQUIRED_FIELD(WeakRef<AlphaTween>, mAlphaTween);  // when it ends, the area is invisible
    REQUIRED_FIELD(WeakRef<Widget>, mWidget);
    FIELD(WeakRef<SceneObject>, m_Frame);  // shown while the area has any height
    DESCRIBED_END
public:
    bool IsOpen() const { return mIsOpen; }
    int CurrentHeight() const { return mWidget->Height(); }
    int FinalHeight() const { return mIsOpen ? mHeightTween->To() : 0; }  // the height when the animation has ended
    bool IsPanelVisible(const ContextMenuPanel& panel) const {
        return std::ranges::find(mVisibleChildren, &panel, &WeakRef<ContextMenuPanel>::Get) != mVisibleChildren.end();
    }
    const std::vector<WeakRef<ContextMenuPanel>>& VisibleChildren() const { return mVisibleChildren; }

    void AddPanel(ContextMenuPanel& panel, bool forceReposition = false);
    void RemovePanel(ContextMenuPanel& panel);
    void MarkPanelsAsDirty();
    void CleanPanels();  // removes panels that weren't added again
    void ClearVisibleObjects();
    void OnPanelsLoaded(bool forceOpen, bool userOpenPreference);  // call it after the last `AddPanel`
    void Reposition();

    void Display();
    void Hide();
    void Toggle();  // for a press of the player: opens or closes the area, and plays a sound
    void Reset();   // closes without an animation, while the menu is hidden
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

// Lines of text, from a pool of rows.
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
    // Adds a text unless it is there already, or its path doesn't exist. A `REASON` says why a button can't be pressed.
    // It is the first text, right below the buttons.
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

// What a building is busy with: some texts and a picture.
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
