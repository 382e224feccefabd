#pragma once
#include "Lib/Engine/GameData/Context.h"

namespace qd {

// An error while a part of the tree is printed, with the keys of the place where it happened.
class ContextPathException : public std::exception {
public:
    explicit ContextPathException(std::string_view problem) : mProblem(problem) { Compose(); }
    void AppendPath(std::string_view key);  // called by each container through which the error passes
    const char* what() const noexcept override { return mMessage.c_str(); }
private:
    void Compose();
    std::string mPath, mProblem, mMessage;
};

namespace ContextUtils {
// Adds the contents of a container to `text`, one key per line; redirects are shown as their own text. `filter` selects
// a single key. Throws `ContextPathException` if containers contain each other endlessly.
std::string& GetDebugString(const Context& context, std::string& text, std::string_view tab = "\t",
    std::string_view startTab = {}, std::string_view filter = {});
std::string_view RemoveContextStringBrackets(std::string_view text);  // "[name]" gives "name"
// Adds each key in brackets, unless the list already has it.
void GetUniqueKeysFromContextString(std::string_view text, std::vector<std::string>& keys);
// the path of a definition; `object` is its id or already the path
std::string GetObjectContextStringFromStr(std::string_view object);
Context* GetObjectContextFromStr(std::string_view object);  // null when there is no such definition
// Writes the tag of an offer ("saleTag") and the text of its banner ("saleBannerText") into a container.
void CreateSaleTagContext(Context& output, std::string_view saleTag, std::string_view bannerParameter);
}  // namespace ContextUtils

}  // namespace qd
