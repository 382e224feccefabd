#pragma once
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"

namespace qd {

class ContextLabelComponent;
class DynamicZelTableComponent;

// Base class for the component on the root object of a row. Rows are used again for other items, so keep an item's
// index or data, and never a row.
class DynamicZelTableItem : public ZelBehaviour {
    DESCRIBED(DynamicZelTableItem, ZelBehaviour)
    // The type of items that this row shows. See `m_TableItemTypeTemplates`.
    FIELD(std::string, m_Type) = std::string(DEFAULT_TYPE);
    DESCRIBED_END
public:
    static constexpr std::string_view DEFAULT_TYPE = "default", HEADING_TYPE = "heading";
    int Id() const { return mId; }  // the item's index in the list; -1 if the row isn't in use
    const Value& Data() const { return mData; }
    DynamicZelTableComponent* Table() const { return mTable.Get(); }
    ContextPathComponent* PathComponent() const { return Object().Get<ContextPathComponent>(); }
    std::string Path() const;  // the path of the item in the data tree
    // Returns a text that identifies the item that `part` shows. In a list, this is the item of the row. Elsewhere, it
    // is a path in the data tree.
    static std::string ItemAt(const SceneObject& part);

    void SetData(int id, const Value& data);
    void ReturnToPool();
    std::string_view GetDataType() const { return m_Type; }
    virtual void Select() {}
    virtual void Deselect() {}
    virtual void FlagItem() {}
protected:
    virtual void OnCreate() {}  // the row has received new data
    virtual void OnReturn() {}  // the row isn't needed any more, but may be used again later
private:
    friend class DynamicZelTableComponent;
    WeakRef<DynamicZelTableComponent> mTable;
    Value mData;
    int mId = -1;
};

class DynamicZelTableClickableItem : public DynamicZelTableItem {
    DESCRIBED(DynamicZelTableClickableItem, DynamicZelTableItem)
    METHOD(OnPressed);
    DESCRIBED_END
public:
    virtual void OnPressed();
};

class DynamicZelTableToggleItem : public DynamicZelTableClickableItem {
    DESCRIBED(DynamicZelTableToggleItem, DynamicZelTableClickableItem)
public:
    FIELD(WeakRef<MultiStateButton>, m_MultiStateButton);
    DESCRIBED_END
    void Select() override {
        if (m_MultiStateButton) m_MultiStateButton->SetSelected(true);
    }
    void Deselect() override {
        if (m_MultiStateButton) m_MultiStateButton->SetSelected(false);
    }
};

// A heading between the items. Its data is the text, which may contain placeholders.
class DynamicZelTableHeading : public DynamicZelTableItem {
    DESCRIBED(DynamicZelTableHeading, DynamicZelTableItem)
    REQUIRED_FIELD(WeakRef<ContextLabelComponent>, m_Text);
    DESCRIBED_END
protected:
    void OnCreate() override;
};

// A row whose data is a path in the data tree.
class DynamicZelTableContextOnlyItem : public DynamicZelTableItem {
    DESCRIBED(DynamicZelTableContextOnlyItem, DynamicZelTableItem)
    DESCRIBED_END
protected:
    void OnCreate() override;
};
class DynamicZelTableContextButton : public DynamicZelTableToggleItem {
    DESCRIBED(DynamicZelTableContextButton, DynamicZelTableToggleItem)
public:
    FIELD(bool, m_VisiblySelectButtonOnPress) = false;
    METHOD(OnDoubleClick);
    DESCRIBED_END
    void OnDoubleClick();
protected:
    void OnCreate() override;
private:
    void OnItemSelected(const Value& data, std::string_view path);
};

}  // namespace qd
