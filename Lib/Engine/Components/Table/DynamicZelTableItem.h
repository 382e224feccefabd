// The rows of lists.
#pragma once
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"

namespace qd {

class ContextLabelComponent;
class DynamicZelTableComponent;

// Base of the component on the root of a row's template. The row is used for one item after another: keep its index or
// data, never the row.
class DynamicZelTableItem : public ZelBehaviour {
    DESCRIBED(DynamicZelTableItem, ZelBehaviour)
    // The kind of items that this row can show, for lists with several kinds of rows.
    FIELD(std::string, m_Type) = std::string(DEFAULT_TYPE);
    DESCRIBED_END
public:
    static constexpr std::string_view DEFAULT_TYPE = "default", HEADING_TYPE = "heading";
    int Id() const { return mId; }  // its index in the list; -1 while it isn't used
    const Value& Data() const { return mData; }
    DynamicZelTableComponent* Table() const { return mTable.Get(); }
    ContextPathComponent* PathComponent() const { return Object().Get<ContextPathComponent>(); }
    std::string Path() const;  // the path of the row's data, from the root
    // Identifies the item to which a part of a row belongs. Outside of lists, this is the path of the container that
    // the part shows.
    static std::string ItemAt(const SceneObject& part);

    void SetData(int id, const Value& data);
    void ReturnToPool();
    std::string_view GetDataType() const { return m_Type; }
    virtual void Select() {}
    virtual void Deselect() {}
    virtual void FlagItem() {}
protected:
    virtual void OnCreate() {}  // called when the row has got new data
    virtual void OnReturn() {}  // called when the row isn't needed at present; another item may use it later
private:
    friend class DynamicZelTableComponent;
    WeakRef<DynamicZelTableComponent> mTable;
    Value mData;
    int mId = -1;
};

class DynamicZelTableClickableItem : public DynamicZelTableItem {
    DESCRIBED(DynamicZelTableClickableItem, DynamicZelTableItem)
    METHOD(OnPressed);  // called by the row's button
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

// A heading between rows. Its data is the text, as content writes it.
class DynamicZelTableHeading : public DynamicZelTableItem {
    DESCRIBED(DynamicZelTableHeading, DynamicZelTableItem)
    REQUIRED_FIELD(WeakRef<ContextLabelComponent>, m_Text);
    DESCRIBED_END
protected:
    void OnCreate() override;
};

// A row whose data is the path of what it shows.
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
