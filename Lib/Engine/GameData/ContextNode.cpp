#include "Lib/Engine/GameData/ContextNode.h"
#include "Lib/Core/Data/SerializbleTypes.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/GameData/RedirectedContextNode.h"

namespace qd {

using Kind = ContextValue::Kind;
using RedirectionType = RedirectedContextNode::RedirectionType;

// One class stands for several record types: an empty value takes the kind that its type is made with.
static const RecordMaker<ValueContextNode, 0> INT_RECORD("ValueIntContextNode");
static const RecordMaker<ValueContextNode, int64_t{0}> LONG_RECORD("ValueLongContextNode");
static const RecordMaker<ValueContextNode, 0.0f> FLOAT_RECORD("ValueFloatContextNode");
static const RecordMaker<ValueContextNode> TEXT_RECORD("ValueStringContextNode");
static const RecordMaker<RedirectedContextNode, RedirectionType::GLOBAL_REDIRECT> REDIRECT_RECORD("GlobalRedirectedContextNode");
static const RecordMaker<RedirectedContextNode, RedirectionType::CONSTANT_GLOBAL_REDIRECT> CONSTANT_REDIRECT_RECORD("ConstantGlobalRedirectedContextNode");

// ---- Any node ----

void ContextNode::ResetStaticDataNode() { Counter = Deleted = BindList::ActiveBinds = 0; }

ContextNode* ContextNode::ResolveRedirect() { return static_cast<RedirectedContextNode*>(this)->Resolve(); }

ContextValue ContextNode::GetValue() const {
    if (mIs == Is::VALUE) return static_cast<const ValueContextNode*>(this)->GetValue();
    if (IsContainer()) log.Error("get value on a non-context name []");
    return {};
}
ContextValue ContextNode::GetRawValue() const {
    if (mIs == Is::REDIRECT) return static_cast<const RedirectedContextNode*>(this)->Text();
    return IsContainer() ? ContextValue(const_cast<ContextNode*>(this)) : GetValue();
}

bool ContextNode::AddBind(IBindable& bindable) {
    if (mIs == Is::CONTAINER) return false;
    if (!mBinds) mBinds.reset(new BindList);
    mBinds->Add(bindable);
    return true;
}
void ContextNode::RemoveBind(IBindable& bindable) { if (mBinds) mBinds->Remove(bindable); }
void ContextNode::TriggerRebind() {
    if (mBinds) mBinds->Rebind();
}

void ContextBinds::Remove(IBindable& bindable) {
    for (const auto& node : std::exchange(mNodes, {})) node->RemoveBind(bindable);
}

// ---- Values ----

void ValueContextNode::Keep(const ContextValue& value) {
    mIsPlain = value.GetKind() == Kind::PLAIN_TEXT;
    int number = 0;
    int64_t wide = 0;
    float real = 0;
    switch (value.GetKind()) {
        case Kind::INT: mValue = (static_cast<void>(value.Read(number)), number); break;
        case Kind::LONG: mValue = (static_cast<void>(value.Read(wide)), wide); break;
        case Kind::FLOAT: mValue = (static_cast<void>(value.Read(real)), real); break;
        case Kind::TEXT:
        case Kind::PLAIN_TEXT:
            if (auto* text = std::get_if<std::string>(&mValue)) *text = value.Text();
            else mValue = std::string(value.Text());
            break;
        default: mValue = std::monostate();
    }
}

bool ValueContextNode::SetValue(const ContextValue& value) {
    const ContextValue present = GetValue();
    if (value == present) return true;
    const bool fits = present.IsText() ? value.IsText() || !value : !present || present.GetKind() == value.GetKind();
    if (!fits || value.Node()) return false;
    Keep(value);
    if (mBinds) mBinds->Update();                       // may end this node
    return true;
}

std::string_view ValueContextNode::RecordType() const {
    switch (mValue.index()) {
        case 1: return "ValueIntContextNode";
        case 2: return "ValueLongContextNode";
        case 3: return "ValueFloatContextNode";
        default: return "ValueStringContextNode";
    }
}

void ValueContextNode::Serialize(Serializer& serializer) {
    switch (mValue.index()) {
        case 1: return serializer.SerializeInt(std::get<1>(mValue));
        case 2: return serializer.SerializeLong(std::get<2>(mValue));
        case 3: return serializer.SerializeFloat(std::get<3>(mValue));
    }
    std::optional<std::string> text;
    if (auto* held = std::get_if<std::string>(&mValue)) text = std::move(*held);
    serializer.SerializeString(text);
    if (text) mValue = std::move(*text);
    else mValue = std::monostate();
}

// ---- Redirects ----

RedirectionType RedirectedContextNode::IsRedirectString(std::string_view text) {
    if (text.starts_with(GLOBAL_REDIRECT_PATTERN)) return RedirectionType::GLOBAL_REDIRECT;
    if (text.starts_with(CONST_GLOBAL_REDIRECT_PATTERN)) return RedirectionType::CONSTANT_GLOBAL_REDIRECT;
    return RedirectionType::NONE;
}

static std::string_view PathOf(std::string_view text) {
    using Node = RedirectedContextNode;
    const RedirectionType type = Node::IsRedirectString(text);
    if (type != RedirectionType::NONE)
        text.remove_prefix(type == RedirectionType::GLOBAL_REDIRECT ? Node::GLOBAL_REDIRECT_PATTERN.size() : Node::CONST_GLOBAL_REDIRECT_PATTERN.size());
    return text;
}

RedirectedContextNode::RedirectedContextNode(RedirectionType type, std::string_view path) : ContextNode(Is::REDIRECT), mType(type) {
    mText = std::string(Pattern()).append(PathOf(path));
}

void RedirectedContextNode::SetPath(std::string_view text) {
    const std::string_view path = PathOf(text);
    if (path == GetRedirectPath()) return;
    mText = std::string(Pattern()).append(path);
    mContext = nullptr;
    TriggerRebind();
}

ContextNode* RedirectedContextNode::Resolve() {
    if (ContextNode* known = mContext.Get()) return known;
    struct Resolving {
        Resolving() { ++sRedirectRecurseCount; }
        ~Resolving() { --sRedirectRecurseCount; }
    } resolving;
    if (sRedirectRecurseCount >= REDIRECT_RECURSE_MAX) {
        log.Remote("CRITICAL.RedirectedContextNode.RecursiveLoop", "Recursive context redirect detected. Context path: ", mText);
        return nullptr;
    }
    std::string_view path = GetRedirectPath();
    std::string cleaned;                                // callers join redirect texts to paths
    if (path.find('>') != std::string_view::npos) {
        cleaned = path;
        for (std::string_view pattern : {CONST_GLOBAL_REDIRECT_PATTERN, GLOBAL_REDIRECT_PATTERN})
            for (size_t at; (at = cleaned.find(pattern)) != std::string::npos; ) cleaned.erase(at, pattern.size());
        path = cleaned;
    }
    ContextNode* found = Context::Root().GetDataNode(path);
    if (found && mType == RedirectionType::CONSTANT_GLOBAL_REDIRECT) {
        DebugUtils::Assert(found->GetContext(), "Constant global redirections should only be to Context nodes. Type: ", TypeName(typeid(*found)), ", Path: ", path);
        mContext = found;
    }
    return found;
}

std::string_view RedirectedContextNode::RecordType() const {
    return mType == RedirectionType::GLOBAL_REDIRECT ? "GlobalRedirectedContextNode" : "ConstantGlobalRedirectedContextNode";
}

void RedirectedContextNode::Serialize(Serializer& serializer) {
    std::string path(GetRedirectPath());
    serializer.SerializeString(path);
    mText = std::string(Pattern()) + path;
    mContext = nullptr;
}

}  // namespace qd
