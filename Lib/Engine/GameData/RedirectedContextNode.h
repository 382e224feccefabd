#pragma once
#include "Lib/Engine/GameData/ContextNode.h"

namespace qd {

// A node that stands for another one, given by its path from the root. There are two types, which are written as texts:
// - ">/path" is looked up at each use, for targets that change
// - ">!/path" is looked up once and remembered until any container or redirect is replaced or removed, for definitions
// Doesn't keep its target alive.
class RedirectedContextNode final : public ContextNode {
public:
    enum class RedirectionType : uint8_t { NONE, GLOBAL_REDIRECT, CONSTANT_GLOBAL_REDIRECT };
    static constexpr int REDIRECT_RECURSE_MAX = 10;
    static constexpr std::string_view GLOBAL_REDIRECT_PATTERN = ">/", CONST_GLOBAL_REDIRECT_PATTERN = ">!/";
    static RedirectionType IsRedirectString(std::string_view text);

    // `path` may begin with ">/" or ">!/", or do without them.
    explicit RedirectedContextNode(RedirectionType type, std::string_view path = {});
    RedirectionType RedirType() const { return mType; }
    std::string_view GetRedirectPath() const { return std::string_view(mText).substr(Pattern().size()); }
    std::string_view Text() const { return mText; }  // the text as it was written
    // makes everything that is bound to this node bind again, unless the text is the same
    void SetPath(std::string_view text);
    ContextNode* Resolve();  // null when nothing is there, or when redirects form a loop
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
