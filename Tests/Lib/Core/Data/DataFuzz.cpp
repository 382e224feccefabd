/*
 * Feeds arbitrary bytes to the readers of records, descriptor packs, bundle manifests and client
 * settings. Input they accept is then used once, by a lookup or by setting a value, except for
 * records, where success and result must agree.
 */
#include "Lib/Core/Data/BinaryDescriptorPack.h"
#include "Lib/Core/Data/BundleManifest.h"
#include "Lib/Core/Data/Serializer.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Platform/Base/Json.h"
#include "Tests/Support/Fuzz.h"

namespace qd {

static std::string DataText(std::span<const uint8_t> bytes) {
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

FUZZ(ReadRecord) {
    const std::string input = DataText(bytes);
    Reader reader(input);
    Ref<ISerializable> record;
    reader.SerializeClass(record);
    EXPECT_TRUE(!record || !reader.HasFailed());  // a record is either complete or missing
}

FUZZ(ReadDescriptorPack) {
    const auto pack = BinaryDescriptorPack::Read(DataText(bytes));
    std::string document;
    if (pack) (void)pack->Find("a/b.txt", document);
}

FUZZ(ReadManifest) {
    // Pack builds the bundle around the bytes, so the variation reaches the parser of the manifest
    // and doesn't stop at the container.
    const auto file = Bundle::Open(Bundle::Pack(std::vector<PackedFile>{{"manifest.txt", DataText(bytes)}}));
    BundleManifest manifest;
    std::string problem;
    if (manifest.Read(*file, *file, problem)) (void)manifest.Find("ui/a.png");
}

FUZZ(ReadSettings) {
    Json entry;
    if (!ParseJson(DataText(bytes), entry) || !entry.is_object()) return;
    if (const auto setting = IClientSettingValue::Make(entry, "key")) (void)setting->SetValueFromString("1");
}

}  // namespace qd
