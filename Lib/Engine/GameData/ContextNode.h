#pragma once
#include "Lib/Core/Data/Serializer.h"
#include "Lib/Core/Logger.h"
#include "Lib/Engine/GameData/BindList.h"
#include "Lib/Engine/GameData/ContextValue.h"
#include <memory>

namespace qd {

class Context;

// A node of the data tree: a value, a container of other nodes, or a redirect to one. It knows neither its key nor its
// container, so several containers may hold it. Main thread.
class ContextNode : public ISerializable {
public:
    // How many nodes were made and destroyed since the last reset. After each session, the same number must be left
    // alive.
    static inline int Counter = 0, Deleted = 0;
    static void ResetStaticDataNode();
    static constexpr Logger log = Log::GetLoggerForClass<ContextNode>();

    ~ContextNode() override;
    ContextValue GetValue() const;     // a container has none, which is logged
    ContextValue GetRawValue() const;  // a redirect's own text, and a container itself
    bool IsValue() const { return mIs == Is::VALUE; }
    // where a redirect leads, or null
    ContextNode* GetContextNode() { return mIs == Is::REDIRECT ? ResolveRedirect() : this; }
    Context* GetContext() { return AsContext(GetContextNode()); }  // the same node if it is a container, or null

    void AddBind(IBindable& bindable);
    virtual void RemoveBind(IBindable& bindable);
    virtual void TriggerRebind();  // makes everything that is bound to this node bind again

protected:
    friend class Context;
    friend class ContextEntry;
    // LIST: a container that notifies what is bound through it. MAP: a `ContextMap`. FREE_MAP: one that accepts any
    // value.
    enum class Is : uint8_t { VALUE, REDIRECT, LIST, CONTAINER, MAP, FREE_MAP };
    explicit ContextNode(Is kind);
    bool IsContainer() const { return mIs >= Is::LIST; }
    BindListPtr mBinds;
    const Is mIs;
private:
    ContextNode* ResolveRedirect();
    static Context* AsContext(ContextNode* node);
};

// What a container stores for one key: a plain value, or a node. A plain value becomes a node only when something binds
// to it or a redirect leads to it.
class ContextEntry {
public:
    ContextEntry() = default;
    explicit ContextEntry(ContextValue value) { Keep(value); }
    ContextEntry(ContextEntry&& other) noexcept : mValue(std::exchange(other.mValue, {})) {}
    ~ContextEntry() { Drop(mValue); }
    ContextEntry& operator=(ContextEntry&& other) noexcept {
        std::swap(mValue, other.mValue);
        return *this;
    }

    const ContextValue& Get() const { return mValue; }
    ContextNode* Node() const { return mValue.Node(); }
    bool KeepNumber(ContextValue value) {  // false unless the present value has the same type
        if (mValue.GetKind() != value.GetKind()) return false;
        mValue = value;
        return true;
    }
    void Keep(ContextValue value) {
        if (mValue.IsNumber() && value.IsNumber()) mValue = value;
        else KeepAny(value);
    }
    ContextNode& MakeNode();  // moves the value into a new node; the text isn't copied
private:
    void KeepAny(ContextValue value);
    static void Drop(ContextValue value);
    // a text is a copy that belongs to this entry; the size of its memory is stored in front of it
    ContextValue mValue;
};

// One value. It accepts only values of its own type; an empty one takes the type of the first value that is set.
class ValueContextNode final : public ContextNode {
public:
    explicit ValueContextNode(ContextValue value = {}) : ValueContextNode(ContextEntry(value)) {}
    explicit ValueContextNode(ContextEntry&& value) : ContextNode(Is::VALUE), mValue(std::move(value)) {}
    ContextValue GetValue() const { return mValue.Get(); }
    // Notifies what is bound, unless the value is the same. False when the value has the wrong type.
    [[nodiscard]] bool SetValue(ContextValue value);
    void Serialize(Serializer& serializer) override;
    std::string_view RecordType() const override;
private:
    ContextEntry mValue;
};

// All nodes to which a bindable is bound, so that it can unbind from all of them at once. Until then they are kept
// alive.
class ContextBinds {
public:
    ContextBinds();
    ~ContextBinds();
    void Add(ContextNode& node);
    void Remove(IBindable& bindable);
    int Count() const { return static_cast<int>(mNodes.size()); }
private:
    std::vector<Ref<ContextNode>> mNodes;
};

}  // namespace qd
