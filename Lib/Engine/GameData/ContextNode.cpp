/*
 * Implements how nodes of the data tree hold values, notify what is bound to them, refer to each
 * other and are saved. A `ContextEntry` owns its text or holds its node, and `KeepAny` and `Drop`
 * must stay in balance for both. `ValueContextNode` wraps such an entry and updates its binds on a
 * change, while a redirect searches its path from the root, which may lead through further
 * redirects. The node counters, the depth of nested redirects and the loss count are shared by all
 * nodes.
 */
#include "Lib/Engine/GameData/ContextNode.h"
#include "Lib/Core/Data/SerializbleTypes.h"
#include "Lib/Core/Logging/RepeatedFaults.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/GameData/RedirectedContextNode.h"

namespace qd {

using Kind = ContextValue::Kind;
using RedirectionType = RedirectedContextNode::RedirectionType;

// Creates an empty redirect when a file is read. Each kind of redirect has its own type name in files.
template <auto TYPE> static Ref<ISerializable> MakeRedirect() { return New<RedirectedContextNode>(TYPE); }

// The zero gives the new node its kind, from which `Serialize` then knows what to read.
template <class T> static Ref<ISerializable> MakeValue() { return New<ValueContextNode>(T()); }

// These names must match those from `RecordType`. A node with the number 5 is saved as
// "ValueIntContextNode", is created again with 0, and then reads the 5.
static const RecordRegistration<ValueContextNode> INT_RECORD("ValueIntContextNode", MakeValue<int>),
    LONG_RECORD("ValueLongContextNode", MakeValue<int64_t>), FLOAT_RECORD("ValueFloatContextNode", MakeValue<float>),
    TEXT_RECORD("ValueStringContextNode");
static const RecordRegistration<RedirectedContextNode> REDIRECT_RECORD(
    "GlobalRedirectedContextNode", MakeRedirect<RedirectionType::GLOBAL_REDIRECT>),
    CONSTANT_REDIRECT_RECORD(
        "ConstantGlobalRedirectedContextNode", MakeRedirect<RedirectionType::CONSTANT_GLOBAL_REDIRECT>);

// ---- ContextNode ----

ContextNode::ContextNode(Is kind) : mIs(kind) { ++Counter; }

ContextNode::~ContextNode() { ++Deleted; }

BoundNodes::BoundNodes() = default;
// Lets go of the nodes without removing any binds, so call `Remove` first.
BoundNodes::~BoundNodes() = default;

void BoundNodes::Add(ContextNode& node) { mNodes.emplace_back(&node); }

// Call this when no nodes are left. Three survivors would later count as 3 deleted but 0 created.
void ContextNode::ResetStaticDataNode() { Counter = Deleted = BindList::ActiveBinds = 0; }

// The cast relies on the check of `mIs` in `GetContextNode`.
ContextNode* ContextNode::ResolveRedirect() { return static_cast<RedirectedContextNode*>(this)->Resolve(); }

// A redirect gives an empty value without an error, so call `GetContextNode` first to read its
// target.
ContextValue ContextNode::GetValue() const {
    if (mIs == Is::VALUE) return static_cast<const ValueContextNode*>(this)->GetValue();
    if (IsContainer()) log.Error("get value on a non-context name []");
    return {};
}

ContextValue ContextNode::GetRawValue() const {
    if (mIs == Is::REDIRECT) return static_cast<const RedirectedContextNode*>(this)->Text();
    return IsContainer() ? ContextValue(const_cast<ContextNode*>(this)) : GetValue();
}

void ContextNode::AddBind(IBindable& bindable) {
    if (!mBinds) mBinds.reset(new BindList);
    mBinds->Add(bindable);  // this may destroy the node
}

void ContextNode::RemoveBind(IBindable& bindable) {
    if (mBinds) mBinds->Remove(bindable);
}

void ContextNode::TriggerRebind() {
    if (mBinds) mBinds->Rebind();
}

void BoundNodes::Remove(IBindable& bindable) {
    // The list is emptied before the loop, so calls made by `RemoveBind` can't disturb the
    // iteration. The old list keeps each node alive until the loop ends.
    for (const auto& node : std::exchange(mNodes, {})) node->RemoveBind(bindable);
}

// ---- ContextEntry and ValueContextNode ----

void ContextEntry::Drop(ContextValue value) {
    if (const ContextNode* node = value.Node()) {
        // Without this container or redirect, paths may lead elsewhere, so redirects must search
        // again. Plain values don't matter here, since remembered targets should be containers.
        if (node->mIs != ContextNode::Is::VALUE) RedirectedContextNode::ForgetTargets();
        node->GetObjectHeader()->Release();
    } else if (value.IsText()) ::operator delete(const_cast<char*>(value.Characters()) - sizeof(uint32_t));
}

// even the smallest block of memory has space for this many characters
constexpr uint32_t MIN_CAPACITY = 20;

void ContextEntry::KeepAny(ContextValue value) {
    const ContextValue old = mValue;
    // Hold the new node before dropping the old one. They may be the same node, which would
    // otherwise be destroyed in between.
    if (const ContextNode* node = value.Node()) node->GetObjectHeader()->Hold();
    if (!value.IsText()) {
        mValue = value;
        return Drop(old);
    }
    // The number in front of a text is the size of its block, not its length. "sword" gets room
    // for 20 characters, so a text of 12 reuses the block, while one of 30 needs a new one.
    uint32_t room = 0;
    if (old.IsText()) std::memcpy(&room, old.Characters() - sizeof room, sizeof room);
    const bool fits = old.IsText() && value.Length() <= room;
    char* text = const_cast<char*>(old.Characters());
    if (!fits) {
        room = std::max(value.Length(), MIN_CAPACITY);
        text = static_cast<char*>(::operator new(sizeof room + room)) + sizeof room;
        std::memcpy(text - sizeof room, &room, sizeof room);
    }
    // `memmove`, since the new text may be a part of the old one.
    if (value.Length() > 0) std::memmove(text, value.Characters(), value.Length());
    mValue = ContextValue({text, value.Length()}, value.GetKind());
    // Dropped only after copying, since the new text may lie in the old block.
    if (!fits) Drop(old);
}

ContextNode& ContextEntry::MakeNode() {
    // The move leaves this entry empty, so `Keep` has nothing to drop and the text's memory now
    // belongs to the node.
    if (!Node()) Keep(New<ValueContextNode>(std::move(*this)));
    return *Node();
}

bool ValueContextNode::SetValue(ContextValue value) {
    // An equal value counts as success, but notifies nobody.
    if (value == mValue.Get()) return true;
    if (!mValue.Get().Takes(value)) return false;
    mValue.Keep(value);
    if (mBinds) mBinds->Update();  // this may destroy the node
    return true;
}

std::string_view ValueContextNode::RecordType() const {
    switch (GetValue().GetKind()) {
        case Kind::INT: return "ValueIntContextNode";
        case Kind::LONG: return "ValueLongContextNode";
        case Kind::FLOAT: return "ValueFloatContextNode";
        default: return "ValueStringContextNode";
    }
}

void ValueContextNode::Serialize(Serializer& serializer) {
    // The argument only selects the type. Reading replaces the value directly, without a type
    // check or an update of binds.
    const auto serialize = [&](auto value) {
        if (!serializer.IsReader()) static_cast<void>(GetValue().Read(value));
        serializer.SerializeFields(value);
        mValue.Keep(value);
    };
    switch (GetValue().GetKind()) {
        case Kind::INT: return serialize(0);
        case Kind::LONG: return serialize(int64_t{0});
        case Kind::FLOAT: return serialize(0.0f);
        default: break;
    }
    // A missing text stands for a node without a value, and is read back as such.
    std::optional<std::string> text;
    if (GetValue()) text = GetValue().Text();
    serializer.SerializeString(text);
    if (serializer.IsReader()) mValue.Keep(text ? ContextValue(*text) : ContextValue());
}

// ---- RedirectedContextNode ----

RedirectionType RedirectedContextNode::IsRedirectString(std::string_view text) {
    if (text.starts_with(GLOBAL_REDIRECT_PATTERN)) return RedirectionType::GLOBAL_REDIRECT;
    if (text.starts_with(CONST_GLOBAL_REDIRECT_PATTERN)) return RedirectionType::CONSTANT_GLOBAL_REDIRECT;
    return RedirectionType::NONE;
}

// Accepts paths with or without a mark. The caller puts its own mark in front, so a text can't
// change the type of an existing redirect.
static std::string_view PathOf(std::string_view text) {
    using Node = RedirectedContextNode;
    const RedirectionType type = Node::IsRedirectString(text);
    if (type != RedirectionType::NONE)
        text.remove_prefix(type == RedirectionType::GLOBAL_REDIRECT ? Node::GLOBAL_REDIRECT_PATTERN.size()
                                                                    : Node::CONST_GLOBAL_REDIRECT_PATTERN.size());
    return text;
}

RedirectedContextNode::RedirectedContextNode(RedirectionType type, std::string_view path)
    : ContextNode(Is::REDIRECT), mType(type) {
    mText = std::string(Pattern()).append(PathOf(path));
}

void RedirectedContextNode::SetPath(std::string_view text) {
    const std::string_view path = PathOf(text);
    if (path == GetRedirectPath()) return;
    mText = std::string(Pattern()).append(path);
    // Must come before the rebind, during which objects may resolve this redirect again and would
    // get the old target.
    mContext = nullptr;
    TriggerRebind();
}

ContextNode* RedirectedContextNode::Resolve() {
    // A remembered target counts only while nothing has been lost since. If it was stored at 7
    // losses, the eighth forces a new search.
    if (mLossesThen == sLosses)
        if (ContextNode* known = mContext.Get()) return known;

    struct Resolving {
        Resolving() { ++sRedirectRecurseCount; }

        ~Resolving() { --sRedirectRecurseCount; }
    } resolving;

    // The search below can call `Resolve` on other redirects, so two that refer to each other
    // would never end. The count includes this call, and drops again on every return.
    if (sRedirectRecurseCount >= REDIRECT_RECURSE_MAX) {
        // Redirects that refer to each other are logged only once, since labels may read them in each frame.
        static auto& sRings = *new RepeatedFaults;
        if (sRings.IsFirst(mText, log))
            log.Remote("CRITICAL.RedirectedContextNode.RecursiveLoop",
                "Recursive context redirect detected. Context path: ", mText);
        return nullptr;
    }
    std::string_view path = GetRedirectPath();
    // A path that was joined from several parts may contain marks of redirects, such as ">/".
    std::string cleaned;
    if (path.find('>') != std::string_view::npos) {
        cleaned = path;
        for (std::string_view pattern : {CONST_GLOBAL_REDIRECT_PATTERN, GLOBAL_REDIRECT_PATTERN})
            for (size_t at = cleaned.find(pattern); at != std::string::npos; at = cleaned.find(pattern))
                cleaned.erase(at, pattern.size());
        path = cleaned;
    }
    ContextNode* found = Context::Root().GetDataNode(path);
    if (found && mType == RedirectionType::CONSTANT_GLOBAL_REDIRECT) {
        DebugUtils::Assert(found->GetContext(),
            "Constant global redirections should only be to Context nodes. Type: ", TypeName(typeid(*found)),
            ", Path: ", path);
        // Other redirects search each time, so they follow whatever is at the path now.
        mContext = found;
        mLossesThen = sLosses;
    }
    return found;
}

std::string_view RedirectedContextNode::RecordType() const {
    return mType == RedirectionType::GLOBAL_REDIRECT ? "GlobalRedirectedContextNode"
                                                     : "ConstantGlobalRedirectedContextNode";
}

// Only the path is saved, since the record's type name already tells the kind of redirect. Writing
// also forgets the target, which costs one more search.
void RedirectedContextNode::Serialize(Serializer& serializer) {
    std::string path(GetRedirectPath());
    serializer.SerializeString(path);
    mText = std::string(Pattern()) + path;
    mContext = nullptr;
}

}  // namespace qd
