#pragma once
#include "Lib/Engine/GameData/Context.h"

namespace qd {

// An error while a part of the data tree is printed. Contains the keys that lead to the place of the error.
class ContextPathException : public std::exception {
public:
    explicit ContextPathException(std::string_view problem) : mProblem(problem) { Compose(); }
    void AppendPath(std::string_view key);  // each container around the place of the error calls this
    const char* what() const noexcept override { return mMessage.c_str(); }
private:
    void Compose();
    std::string mPath, mProblem, mMessage;
};

namespace ContextUtils {
// Appends the contents of a container to `text`, with one key per line. If `filter` isn't empty, only the key with this
// name is printed. Throws a `ContextPathException` if a container contains itself.
std::string& GetDebugString(const Context& context, std::string& text, std::string_view tab = "\t",
    std::string_view startTab = {}, std::string_view filter = {});
std::string_view RemoveContextStringBrackets(std::string_view text);  // changes "[name]" to "name"
// Adds all keys in brackets that `keys` doesn't contain yet.
void GetUniqueKeysFromContextString(std::string_view text, std::vector<std::string>& keys);
// Returns the path of a definition. `object` is its id, or already the path.
std::string GetObjectContextStringFromStr(std::string_view object);
Context* GetObjectContextFromStr(std::string_view object);  // null if the definition doesn't exist
// The keys of `list` that are numbers from 0 to `count` - 1, in this order. Servers tell the lengths of most lists as
// separate values, which may be wrong. So loops go over these keys, and not up to such a length.
std::vector<int> NumberedKeys(const Context* list, int count);
// Writes two values for a special offer into `output`: its tag as "saleTag", and the text of its banner as
// "saleBannerText".
void CreateSaleTagContext(Context& output, std::string_view saleTag, std::string_view bannerParameter);
}  // namespace ContextUtils

}  // namespace qd
