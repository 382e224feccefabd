#pragma once
#include "Lib/Engine/GameData/ContextNode.h"

namespace qd {

// Refers to another node by its path from the root, without keeping that node alive. There are two types:
// - ">/path" follows the path each time. Use it if the target may change.
// - ">!/path" remembers the target until any container or redirect of the tree is replaced or removed. Use it for
// definitions.
class RedirectedContextNode final : public ContextNode {
public:
    enum class RedirectionType : uint8_t { NONE, GLOBAL_REDIRECT, CONSTANT_GLOBAL_REDIRECT };
    static constexpr int REDIRECT_RECURSE_MAX = 10;
    static constexpr std::string_view GLOBAL_REDIRECT_PATTERN = ">/", CONST_GLOBAL_REDIRECT_PATTERN = ">!/";
    static RedirectionType IsRedirectString(std::string_view text);

    // `path` may begin with ">/" or ">!/", but doesn't have to.
    explicit RedirectedContextNode(RedirectionType type, std::string_view path = {});
    RedirectionType RedirType() const { return mType; }
    std::string_view GetRedirectPath() const { return std::string_view(mText).substr(Pattern().size()); }
    std::string_view Text() const { return mText; }  // with ">/" or ">!/"
    // If the text has changed, everything that shows this node is bound again.
    void SetPath(std::string_view text);
    ContextNode* Resolve();  // null if the target doesn't exist, or if redirects refer to each other
    void Serialize(Serializer& serializer) override;
    std::string_view RecordType() const override;
    static void ForgetTargets() { ++sLosses; }

private:
    std::string_view Pattern() const {
        return mType == RedirectionType::GLOBAL_REDIRECT ? GLOBAL_REDIRECT_PATTERN : CONST_GLOBAL_REDIRECT_PATTERN;
    }
    static inline int sRedirectRecurseCount = 0;
    static inline uint32_t sLosses = 0;
    const RedirectionType mType;
    std::string mText;
    WeakRef<ContextNode> mContext;
    uint32_t mLossesThen = 0;
};

}  // namespace qd
