#pragma once
#include "Lib/Engine/GameData/ContextNode.h"

namespace qd {

// Stands for another node, named by its path from the root. Written as the text ">/path": found anew on every use, for
// targets that change. Or ">!/path": found once and remembered, for definitions, until a container or redirect anywhere
// is replaced or removed. Keeps nothing alive.
class RedirectedContextNode final : public ContextNode {
public:
    enum class RedirectionType : uint8_t { NONE, GLOBAL_REDIRECT, CONSTANT_GLOBAL_REDIRECT };
    static constexpr int REDIRECT_RECURSE_MAX = 10;
    static constexpr std::string_view GLOBAL_REDIRECT_PATTERN = ">/", CONST_GLOBAL_REDIRECT_PATTERN = ">!/";
    static RedirectionType IsRedirectString(std::string_view text);

    // With or without the opening characters.
    explicit RedirectedContextNode(RedirectionType type, std::string_view path = {});
    RedirectionType RedirType() const { return mType; }
    std::string_view GetRedirectPath() const { return std::string_view(mText).substr(Pattern().size()); }
    std::string_view Text() const { return mText; }  // as it was written
    void SetPath(std::string_view text);             // tells who is bound to bind again, unless it is the same
    ContextNode* Resolve();                          // null when nothing is there, or when redirects form a ring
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
