#pragma once
#include "Lib/Core/Data/Serializer.h"
#include "Lib/Core/Logger.h"
#include "Lib/Engine/GameData/BindList.h"
#include "Lib/Engine/GameData/ContextValue.h"
#include <memory>

namespace qd {

class Context;

// A node of the data tree: a value, a container of other nodes, or a redirect, which refers to another node by its
// path. A node doesn't know its key or its parent, and can be in several containers. Main thread.
class ContextNode : public ISerializable {
public:
    // How many nodes have been created and destroyed. The difference should be the same after each game session.
    static inline int Counter = 0, Deleted = 0;
    static void ResetStaticDataNode();
    static constexpr Logger log = Log::GetLoggerForClass<ContextNode>();

    ~ContextNode() override;
    ContextValue GetValue() const;     // for a container this is an error, which is logged
    ContextValue GetRawValue() const;  // for a redirect, its text; for a container, the container
    bool IsValue() const { return mIs == Is::VALUE; }
    // For a redirect, returns the node to which it refers, or null.
    ContextNode* GetContextNode() { return mIs == Is::REDIRECT ? ResolveRedirect() : this; }
    // like `GetContextNode`, but null if the result isn't a container
    Context* GetContext() { return AsContext(GetContextNode()); }

    void AddBind(IBindable& bindable);
    virtual void RemoveBind(IBindable& bindable);
    virtual void TriggerRebind();  // makes everything that shows this node bind again

protected:
    friend class Context;
    friend class ContextEntry;
    // `LIST` is a container that notifies objects of all its changes. `MAP` is a `ContextMap`. `FREE_MAP` is a
    // `ContextMap` that accepts any value.
    enum class Is : uint8_t { VALUE, REDIRECT, LIST, CONTAINER, MAP, FREE_MAP };
    explicit ContextNode(Is kind);
    bool IsContainer() const { return mIs >= Is::LIST; }
    BindListPtr mBinds;
    const Is mIs;
private:
    ContextNode* ResolveRedirect();
    static Context* AsContext(ContextNode* node);
};

// What a container stores for a key: a plain value or a node. To save memory, a value only becomes a node when
// something binds to it or a redirect refers to it.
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
    bool KeepNumber(ContextValue value) {  // false if the types are different
        if (mValue.GetKind() != value.GetKind()) return false;
        mValue = value;
        return true;
    }
    void Keep(ContextValue value) {
        if (mValue.IsNumber() && value.IsNumber()) mValue = value;
        else KeepAny(value);
    }
    ContextNode& MakeNode();  // moves the value into a new node, without copying texts
private:
    void KeepAny(ContextValue value);
    static void Drop(ContextValue value);
    // For texts, this entry owns the memory. Its size is stored in front of the text.
    ContextValue mValue;
};

// A node with one value. The first value that is set decides the type. Values of other types are rejected.
class ValueContextNode final : public ContextNode {
public:
    explicit ValueContextNode(ContextValue value = {}) : ValueContextNode(ContextEntry(value)) {}
    explicit ValueContextNode(ContextEntry&& value) : ContextNode(Is::VALUE), mValue(std::move(value)) {}
    ContextValue GetValue() const { return mValue.Get(); }
    // If the value has changed, notifies the objects that show it. False if the value has the wrong type.
    [[nodiscard]] bool SetValue(ContextValue value);
    void Serialize(Serializer& serializer) override;
    std::string_view RecordType() const override;
private:
    ContextEntry mValue;
};

// All nodes to which one object is bound, so that its binds can be removed. This list keeps the nodes alive.
class BoundNodes {
public:
    BoundNodes();
    ~BoundNodes();
    void Add(ContextNode& node);
    void Remove(IBindable& bindable);
    int Count() const { return static_cast<int>(mNodes.size()); }
private:
    std::vector<Ref<ContextNode>> mNodes;
};

}  // namespace qd
