#include "Platform/Widgets/WebPage.h"
#include "Tests/Support/Fuzz.h"

namespace qd {

FUZZ(ReadWebPage) {
    const PageText page = PageText::Read(
        {reinterpret_cast<const char*>(bytes.data()), bytes.size()}, "https://site.example/a/b");
    ASSERT_LE(page.Links.size(), bytes.size());
}

}  // namespace qd
