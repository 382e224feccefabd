#pragma once
#include "Game/Data/Schema.h"
#include "Lib/Engine/GameData/Context.h"
#include <forward_list>

namespace qd {

// Owns the texts of definitions. The definitions only have pointers to these texts. So no text is changed, and none is
// freed before all definitions are gone.
class DefinitionStringPool final : public ZelObject {
public:
    // New definitions store their texts here. Each time a `DefinitionPack` is read, a new object replaces this one.
    static Ref<DefinitionStringPool> Current;
    std::string_view Keep(std::string_view text) { return *mTexts.emplace_after(mTexts.before_begin(), text); }
private:
    std::forward_list<std::string> mTexts;
};

// One definition of the game: a module, a hull, an event's theme. Its schema says which keys it has. A value is dropped
// if its key isn't in the schema, or if it is of another kind than the schema says. Numbers that were never written are
// 0. Main thread.
class ObjectContext : public Context {
public:
    explicit ObjectContext(const Schema& schema) : mSchema(schema) {}
    explicit ObjectContext(std::string_view schema) : ObjectContext(Schema::Get(schema)) {}
    const Schema& GetSchema() const { return mSchema; }
    std::string_view ObjectType() const { return mSchema.ObjectType(); }
    bool Is(std::string_view schema) const { return mSchema.Name() == schema; }
    bool TryUpdate(std::string_view key, ContextValue value);  // false when the schema has no such key

    ContextEntry* Find(const ContextKey& key, Fallbacks fallbacks) const override;
    ContextValue ReadKey(const ContextKey& key, ReadAs as) const override;
    bool WriteKey(const ContextKey& key, ContextValue value) override;
    void AddValue(const ContextKey& key, ContextValue value) override;
    bool NextKey(int& position, std::string& key) const override;
    void TriggerRebind() override;
    // works only as part of a `DefinitionPack`, which holds the values
    void Serialize(Serializer& serializer) override;
    std::string_view RecordType() const override { return mSchema.Name(); }

private:
    friend class DefinitionPack;
    // one value of a definition; `Slot` is the position of its key in the schema, which also knows the value's type
    struct Value {
        std::string_view GetText() const { return {Text, Length}; }
        void SetText(std::string_view text) {
            Text = text.data();
            Length = static_cast<uint32_t>(text.size());
        }
        uint16_t Slot = 0;
        uint32_t Length = 0;
        union {
            int64_t Long = 0;  // also used for the kind INT
            float Float;
            const char* Text;
        };
    };
    struct Node {
        uint16_t Slot;
        ContextEntry Entry;
    };
    template <class T> static T* At(const std::vector<T>& list, int slot) {  // null if the slot was never written
        const auto found = std::ranges::lower_bound(list, slot, {}, &T::Slot);
        return found != list.end() && found->Slot == slot ? const_cast<T*>(&*found) : nullptr;
    }
    ContextValue ToContextValue(const Value& value) const;
    ContextValue ValueAt(int slot) const;
    ContextValue ValueOf(const InternedKey& key) const;

    const Schema& mSchema;
    // Only the values that were written, sorted by slot. Most definitions use few keys of their schema.
    std::vector<Value> mValues;
    std::vector<Node> mNodes;
    Ref<DefinitionStringPool> mTexts = DefinitionStringPool::Current;
};

// The cost of something. Amounts are multiplied by the price modifier of their category when they are read. Widgets
// that are bound to the cost are updated when the cost or a modifier changes. Main thread.
class CostMulContext final : public ObjectContext {
public:
    explicit CostMulContext(std::string_view multiplierPath = {})
        : ObjectContext("CostMulContext"), mMul(multiplierPath) {}
    static std::string_view GetMultiplierPath(std::string_view resource);  // returns "resources", "coins" or "time"
    std::string GetFullMultiplierMapPath(std::string_view resource) const;
    std::string GetFullMultiplierPath(std::string_view resource) const {
        return GetFullMultiplierMapPath(resource) + ".multiplier";
    }
    int ApplyMultiplier(int amount, std::string_view resource) const;

    ContextEntry* Find(const ContextKey& key, Fallbacks fallbacks) const override;
    ContextValue ReadKey(const ContextKey& key, ReadAs as) const override;
    bool WriteKey(const ContextKey& key, ContextValue value) override;
    void AddCustomBinds(IBindable& bindable, BoundNodes& binds) override;
    void Serialize(Serializer& serializer) override;
private:
    std::string mMul;
};

}  // namespace qd
