#include "Platform/Assets/Bundle.h"
#include "Platform/Base/Console.h"
#include "Platform/Base/Culture.h"
#include "Platform/Base/Text.h"
#include <zip.h>

namespace qd {

// the most bytes that one byte of a ZIP file can become when it is unpacked
constexpr uint64_t MOST_FROM_A_BYTE = 1032;

static std::string LowerCase(std::string_view text) {
    std::string lower;
    AppendLower(lower, text);
    return lower;
}

static std::string TextOf(zip_error_t& error) {
    std::string text = zip_error_strerror(&error);
    zip_error_fini(&error);
    return text;
}

Ref<Bundle> Bundle::Open(std::string bytes, std::string* problem) {
    const auto bundle = New<Bundle>(std::move(bytes));
    const std::string found = bundle->Open();
    if (found.empty()) return bundle;
    if (problem) *problem = found;
    return nullptr;
}

std::string Bundle::Open() {
    zip_error_t error;
    zip_error_init(&error);
    zip_source_t* source = zip_source_buffer_create(mBytes.data(), mBytes.size(), 0, &error);
    mFile = source ? zip_open_from_source(source, ZIP_RDONLY, &error) : nullptr;
    if (!mFile) {
        zip_source_free(source);
        return TextOf(error);
    }
    const auto count = static_cast<size_t>(zip_get_num_entries(mFile, 0));
    for (size_t i = 0; i < count; ++i) {
        const char* name = zip_get_name(mFile, i, ZIP_FL_ENC_GUESS);
        mNames.push_back(LowerCase(name ? name : ""));
        mPlaces.emplace(mNames.back(), i);
    }
    // Files are also found without their folder, and without their ending. If two files then have the same name, the
    // first one is found.
    for (bool withEnding : {true, false})
        for (size_t i = 0; i < count; ++i) {
            const std::string file = mNames[i].substr(mNames[i].rfind('/') + 1);
            mPlaces.emplace(withEnding ? file : file.substr(0, file.rfind('.')), i);
        }
    return {};
}

Bundle::~Bundle() {
    if (mFile) zip_discard(mFile);
}

const std::string* Bundle::Find(std::string_view name) const {
    const auto place = mPlaces.find(LowerCase(name));
    return place == mPlaces.end() ? nullptr : &mNames[place->second];
}

bool Bundle::Read(std::string_view name, std::string& bytes, std::string* problem) const {
    const auto place = mPlaces.find(LowerCase(name));
    std::string read;
    const std::string found = place == mPlaces.end() ? "the bundle has no such file" : Unpack(place->second, read);
    if (found.empty()) bytes = std::move(read);
    else if (problem) *problem = found;
    return found.empty();
}

std::string Bundle::Unpack(size_t index, std::string& bytes) const {
    std::lock_guard lock(mLock);
    zip_stat_t facts;
    if (zip_stat_index(mFile, index, 0, &facts) != 0) return zip_strerror(mFile);
    constexpr uint64_t NEEDED = ZIP_STAT_SIZE | ZIP_STAT_COMP_SIZE;
    if ((facts.valid & NEEDED) != NEEDED || facts.size > MAX_FILE_SIZE || facts.comp_size > mBytes.size()
        || facts.size / MOST_FROM_A_BYTE > facts.comp_size)
        return FillPlaceholders(
            "{0} packed bytes can't hold {1}, or that is more than {2}", facts.comp_size, facts.size, MAX_FILE_SIZE);
    zip_file_t* file = zip_fopen_index(mFile, index, 0);
    if (!file) return zip_strerror(mFile);
    bytes.resize(facts.size);
    const zip_int64_t count = zip_fread(file, bytes.data(), facts.size);
    char end;  // reading beyond the end makes the library check the file's checksum
    std::string problem;
    if (count != static_cast<zip_int64_t>(facts.size) || zip_fread(file, &end, 1) != 0) {
        problem = zip_error_strerror(zip_file_get_error(file));
        if (count >= 0 && problem == "No error") problem = "its size isn't the one that it states";
    }
    zip_fclose(file);
    return problem;
}

std::string Bundle::Pack(std::span<const PackedFile> files) {
    zip_error_t error;
    zip_error_init(&error);
    zip_source_t* target = zip_source_buffer_create(nullptr, 0, 0, &error);
    zip_t* zip = target ? zip_open_from_source(target, ZIP_TRUNCATE, &error) : nullptr;
    if (!zip) throw Error(TextOf(error));
    zip_source_keep(target);
    bool isWhole = true;
    for (const PackedFile& file : files) {
        zip_source_t* source = zip_source_buffer(zip, file.Bytes.data(), file.Bytes.size(), 0);
        const zip_int64_t index = zip_file_add(zip, file.Name.c_str(), source, ZIP_FL_ENC_UTF_8);
        if (index < 0) zip_source_free(source);
        // 1 January 1980: with a fixed date, the same files always give the same bytes
        constexpr zip_uint16_t FIRST_DAY = 1 << 5 | 1;
        isWhole = isWhole && index >= 0
            && zip_file_set_dostime(zip, static_cast<zip_uint64_t>(index), 0, FIRST_DAY, 0) == 0;
    }
    isWhole = isWhole && zip_close(zip) == 0;
    if (!isWhole) zip_discard(zip);

    std::string bytes;
    zip_stat_t facts;
    if (isWhole && zip_source_stat(target, &facts) == 0 && zip_source_open(target) == 0) {
        bytes.resize(facts.size);
        if (zip_source_read(target, bytes.data(), facts.size) != static_cast<zip_int64_t>(facts.size)) bytes.clear();
        zip_source_close(target);
    }
    zip_source_free(target);
    if (bytes.empty()) throw Error("these files can't be packed: there is none, two have one name, or memory is short");
    return bytes;
}

}  // namespace qd
