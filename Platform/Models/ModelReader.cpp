/*
 * Turns the bytes of a glTF binary file into a Model. The constructor finds the JSON and the
 * binary chunk, then ReadAll goes through the JSON's lists one after another. Numbers take one
 * path: a shape, skin or clip names an accessor, Numbers checks it and asks View for the bytes,
 * and VectorAt groups the result into vectors. Indices and sizes are checked on the way in, and x
 * is mirrored wherever positions, directions, rotations or matrices are stored. An error leaves by
 * an exception that Model::Read turns into null and a text.
 */
#include "Platform/Base/ByteReader.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/Reading.h"
#include "Platform/Base/Text.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Models/Model.h"
#include <numeric>

namespace qd {

// Reads one file. On an error it throws a text that begins with the place in the file's JSON. `Model::Read` catches it.
class ModelReader {
public:
    // Open is called in the body, when all fields have their first values, because it already
    // needs `mPlace` for its error texts.
    ModelReader(std::string_view file, Model& model) : mModel(model) { Open(file); }

    void ReadAll();

private:
    // Produces texts such as "meshes 2: it has no primitives". As it doesn't return, the code
    // after a failed check may rely on what was checked.
    [[noreturn]] void Fail(const std::string& text) const { throw std::runtime_error(mPlace + ": " + text); }

    void Open(std::string_view file);
    const Json& List(const char* name) const;
    const Json& Item(const char* list, size_t index);  // also remembers the place in `mPlace`, for error texts
    template <class T> T Get(const Json& json, const char* name, T otherwise) const;
    std::vector<float> Reals(const Json& json, const char* name, size_t count) const;
    // Reads an index into a list with `count` items. Returns `NONE` if `json` has no such value.
    int Place(const Json& json, const char* name, size_t count) const;

    // Reads a value from the object "extras", where files have values that the glTF format doesn't define.
    template <class T> T Extra(const Json& json, const char* name, T otherwise) const {
        // A missing "extras", or one that isn't an object, counts as having no values. A value of
        // the wrong type inside it is still an error, through Get.
        const auto extras = json.find("extras");
        return extras != json.end() && extras->is_object() ? Get(*extras, name, otherwise) : otherwise;
    }

    std::string_view View(size_t index);
    // reads a list of the file (an "accessor"), whose elements consist of `parts` numbers each
    std::vector<double> Numbers(size_t index, int parts);
    template <class N> static double NumberAt(const char* from, bool isShare);

    void ReadImages();
    void ReadMaterials();
    int ImageOf(const Json& material, const char* name);
    void ReadShapes();
    void ReadPart(const Json& part, Model::Part& to);
    void ReadNodes();
    void ReadPlacement(const Json& json, Model::Node& node) const;
    void ReadSkins();
    void ReadClips();

    // Limits how many numbers are read in all. Otherwise, a small file could use a lot of memory by referring to the
    // same numbers again and again.
    static constexpr size_t MOST_NUMBERS = 16 << 20;
    Model& mModel;
    // List, Item and the loops over them hold references into this object, so it must not change
    // after Open.
    Json mJson;
    // Points into the bytes given to the constructor, which must outlive the reader.
    std::string_view mBinary;
    // Item moves this to the entry it returns. A method that looks into a second list therefore
    // saves the text and puts it back, or later errors would name the wrong place.
    std::string mPlace = "file";
    // One budget for the whole file: a list that is read twice is counted twice.
    size_t mNumbersLeft = MOST_NUMBERS;
    std::vector<int> mNodePlaces;  // for each node of the file, its index in `Model::Nodes`
};

// The file's coordinates are right-handed. Changing the sign of x converts them to the client's.
static Vector3 Mirrored(const Vector3& v) { return {-v.x, v.y, v.z}; }

// Mirroring x turns rotations about y and z the other way but leaves those about x alone. A
// quarter turn about y, (0, 0.71, 0, 0.71), becomes (0, -0.71, 0, 0.71).
static Vector4 MirroredRotation(const Vector4& v) { return {v.x, -v.y, -v.z, v.w}; }

static Matrix4 Mirrored(Matrix4 matrix) {
    // This is the product mirror * matrix * mirror, which changes the sign of the first row and
    // the first column. The element they share would change twice, so the loop starts at 1.
    for (int i = 1; i < 4; ++i) {
        matrix[0][i] = -matrix[0][i];
        matrix[i][0] = -matrix[i][0];
    }
    return matrix;
}

// ---- The file and its JSON ----

void ModelReader::Open(std::string_view file) {
    constexpr uint32_t JSON_CHUNK = 0x4E4F534A, BINARY_CHUNK = 0x004E4942;
    ByteReader reader(file);
    if (reader.Take(4) != "glTF") Fail("expected a glTF binary file");
    if (const auto version = reader.Read<uint32_t>(); version != 2)
        Fail(FillPlaceholders("expected version 2, found {0}", version));
    // This is the file's total length. The loop below goes by the bytes that are really left
    // instead.
    reader.Skip(4);
    std::string_view text;
    // Each chunk begins with 8 bytes, its size and its kind, so fewer remaining bytes can't hold
    // another one and are ignored.
    while (reader.Left() >= 8) {
        const auto size = reader.Read<uint32_t>(), kind = reader.Read<uint32_t>();
        const std::string_view chunk = reader.Take(size);
        if (reader.HasFailed()) Fail(FillPlaceholders("a part of {0} bytes is cut", size));
        // The first chunk of each kind that isn't empty counts. Chunks of other kinds are passed
        // over.
        if (kind == JSON_CHUNK && text.empty()) text = chunk;
        if (kind == BINARY_CHUNK && mBinary.empty()) mBinary = chunk;
    }
    std::string problem;
    if (!ParseJson(text, mJson, &problem)) Fail(problem);
    if (!mJson.is_object()) Fail("its JSON is no object");
}

const Json& ModelReader::List(const char* name) const {
    // never destroyed, since worker threads may still use it at the program's end
    static const Json& EMPTY = *new Json(Json::array());
    // A missing list counts as empty, so loops over it do nothing and Item reports that the entry
    // doesn't exist.
    const auto list = mJson.find(name);
    if (list == mJson.end()) return EMPTY;
    if (!list->is_array()) Fail(std::string(name) + " is no list");
    return *list;
}

const Json& ModelReader::Item(const char* list, size_t index) {
    const Json& items = List(list);
    // Checked before `mPlace` moves, so the error names the entry with the wrong reference, as in
    // "meshes 0: there is no accessors 7". The next check is about the entry itself and comes
    // after the move.
    if (index >= items.size()) Fail(FillPlaceholders("there is no {0} {1}", list, index));
    mPlace = FillPlaceholders("{0} {1}", list, index);
    if (!items[index].is_object()) Fail("it is no object");
    return items[index];
}

template <class T> T ModelReader::Get(const Json& json, const char* name, T otherwise) const {
    // Only a missing value gives `otherwise`. One of the wrong type is an error, so a misspelt
    // number isn't silently replaced. For size_t, both -1 and 2.5 are refused.
    const auto value = json.find(name);
    if (value == json.end()) return otherwise;
    if constexpr (std::is_same_v<T, size_t>) {
        if (!value->is_number_unsigned()) Fail(std::string(name) + " is no whole number from 0 on");
    } else if constexpr (std::is_same_v<T, float>) {
        if (!value->is_number()) Fail(std::string(name) + " is no number");
    } else if constexpr (std::is_same_v<T, bool>) {
        if (!value->is_boolean()) Fail(std::string(name) + " is neither true nor false");
    } else if (!value->is_string()) {
        // This branch takes every other T, so a new type of number needs a branch of its own
        // above.
        Fail(std::string(name) + " is no text");
    }
    return value->get<T>();
}

std::vector<float> ModelReader::Reals(const Json& json, const char* name, size_t count) const {
    const auto list = json.find(name);
    // An empty result means that the value is missing. Otherwise there are exactly `count`
    // numbers, which lets callers use fixed indices after testing for empty.
    if (list == json.end()) return {};
    if (!list->is_array() || list->size() != count || !std::ranges::all_of(*list, &Json::is_number))
        Fail(FillPlaceholders("{0} isn't a list of {1} numbers", name, count));
    return list->get<std::vector<float>>();
}

int ModelReader::Place(const Json& json, const char* name, size_t count) const {
    if (!json.contains(name)) return Model::NONE;
    const size_t place = Get<size_t>(json, name, 0);
    // Later code uses the index without another test. `count` must therefore be the size of the
    // very list that the index is for, and that list must be complete by now.
    if (place >= count) Fail(FillPlaceholders("{0} {1} doesn't exist", name, place));
    return static_cast<int>(place);
}

// ---- Numbers ----

std::string_view ModelReader::View(size_t index) {
    // Item leaves `mPlace` at the view, so callers have to set it back to their own entry.
    const Json& view = Item("bufferViews", index);
    const size_t from = Get<size_t>(view, "byteOffset", 0), size = Get<size_t>(view, "byteLength", 0);
    // Only buffer 0 is accepted, the binary chunk of this file. The size is compared with what is
    // left after `from`, since the sum of two huge numbers could wrap round: of 100 bytes, 70 from
    // 40 on fail because 70 > 60.
    if (Get<size_t>(view, "buffer", 0) != 0 || from > mBinary.size() || size > mBinary.size() - from)
        Fail(FillPlaceholders("bytes {0} and {1} on aren't within the file's {2}", from, size, mBinary.size()));
    return mBinary.substr(from, size);
}

template <class N> double ModelReader::NumberAt(const char* from, bool isShare) {
    N number;
    // Copied rather than read through a cast pointer, because the bytes may lie at any address,
    // aligned or not.
    std::memcpy(&number, from, sizeof number);
    // A share maps the whole range of an integer type to 0 to 1, or -1 to 1 if it is signed. For
    // uint8_t, 51 gives 0.2. For int8_t, -127 gives -1, and -128 would give slightly less, so it
    // is raised to -1.
    return isShare ? std::max(static_cast<double>(number) / std::numeric_limits<N>::max(), -1.0)
                   : static_cast<double>(number);
}

std::vector<double> ModelReader::Numbers(size_t index, int parts) {
    // Names the entry that wants the numbers. It is needed for the error about the type and is put
    // back at the end.
    const std::string user = mPlace;
    const Json& json = Item("accessors", index);
    if (!json.contains("bufferView") || json.contains("sparse"))
        Fail("numbers without a view, or with exceptions, aren't read");

    struct Kind {
        size_t Code;
        size_t Size;
        double (*Read)(const char* from, bool isShare);
    };

    // Each row has the format's code, the bytes of one number and its reader. Floats ignore
    // `isShare`, since dividing them by the greatest float would leave almost nothing. The results
    // are doubles, which hold every uint32_t exactly, while a float would round vertex numbers
    // above 16777216.
    constexpr Kind KINDS[] = {{5120, 1, NumberAt<int8_t>}, {5121, 1, NumberAt<uint8_t>}, {5122, 2, NumberAt<int16_t>},
        {5123, 2, NumberAt<uint16_t>}, {5125, 4, NumberAt<uint32_t>},
        {5126, 4, [](const char* from, bool) { return NumberAt<float>(from, false); }}};
    const size_t code = Get<size_t>(json, "componentType", 0);
    const Kind* kind = std::ranges::find(KINDS, code, &Kind::Code);
    if (kind == std::end(KINDS)) Fail(FillPlaceholders("componentType {0} is unknown", code));
    const auto type = Get<std::string>(json, "type", "");
    constexpr std::pair<std::string_view, int> TYPES[] = {
        {"SCALAR", 1}, {"VEC2", 2}, {"VEC3", 3}, {"VEC4", 4}, {"MAT4", 16}};
    const auto found = std::ranges::find(TYPES, type, [](const auto& known) { return known.first; });
    // The caller fixes how many numbers an element has, so that VectorAt later splits the flat
    // list at the right places.
    if (found == std::end(TYPES) || found->second != parts)
        Fail(FillPlaceholders("{0} needs {1} numbers each, found {2}", user, parts, type));

    const size_t count = Get<size_t>(json, "count", 0), offset = Get<size_t>(json, "byteOffset", 0);
    const size_t viewIndex = Get<size_t>(json, "bufferView", 0);
    const size_t size = kind->Size * static_cast<size_t>(parts);
    const std::string_view view = View(viewIndex);
    // Without a stride, the elements follow each other directly. A smaller one than an element is
    // raised to its size, which also keeps the divisor below from being 0. View has already proved
    // that `viewIndex` exists, so it must be called first.
    const size_t stride = std::max(Get<size_t>(List("bufferViews")[viewIndex], "byteStride", size), size);
    mPlace = FillPlaceholders("accessors {0}", index);
    // The tests build on each other: each subtraction is reached only when it can't go below 0.
    // With a view of 100 bytes, offset 4, size 12 and stride 16, (100 - 4 - 12) / 16 is 5, so up
    // to 6 elements fit. The last one then ends at byte 96. An empty list is refused too, and
    // ReadClips relies on that.
    if (count == 0 || offset > view.size() || size > view.size() - offset
        || count - 1 > (view.size() - offset - size) / stride)
        Fail(FillPlaceholders(
            "{0} times {1} bytes from {2} on aren't within the view's {3}", count, stride, offset, view.size()));
    // Can't overflow, since `count` is now known to be no greater than the number of bytes in the
    // view.
    const size_t total = count * static_cast<size_t>(parts);
    // Checked before the memory is reserved.
    if (total > mNumbersLeft) Fail(FillPlaceholders("a model may have {0} numbers in all", MOST_NUMBERS));
    mNumbersLeft -= total;

    const bool isShare = Get(json, "normalized", false);
    std::vector<double> numbers;
    numbers.reserve(total);
    for (size_t item = 0; item < count; ++item)
        for (size_t part = 0; part < static_cast<size_t>(parts); ++part)
            numbers.push_back(kind->Read(view.data() + offset + item * stride + part * kind->Size, isShare));
    mPlace = user;
    return numbers;
}

template <class V> static V VectorAt(const std::vector<double>& numbers, size_t item) {
    // `item` counts whole vectors: for a Vector3, item 2 starts at number 6. The caller has to
    // keep it within the list.
    constexpr size_t LENGTH = V::length();
    V vector;
    for (size_t i = 0; i < LENGTH; ++i) vector[static_cast<int>(i)] = static_cast<float>(numbers[item * LENGTH + i]);
    return vector;
}

// ---- Pictures and materials ----

void ModelReader::ReadImages() {
    for (size_t i = 0; i < List("images").size(); ++i) {
        const Json& json = Item("images", i);
        if (!json.contains("bufferView")) Fail("only pictures inside the file are read");
        const std::string_view file = View(Get<size_t>(json, "bufferView", 0));
        // View has moved the place to its own entry, but errors in the picture belong to the
        // image.
        mPlace = FillPlaceholders("images {0}", i);
        std::string problem;
        // Each entry of the file adds exactly one image, so an index from the file is also the
        // index in `Images`.
        if (!ReadImage(file, mModel.Images.emplace_back(), &problem)) Fail(problem);
    }
}

int ModelReader::ImageOf(const Json& json, const char* name) {
    const auto use = json.find(name);
    if (use == json.end()) return Model::NONE;
    const std::string user = mPlace;
    // The way leads over two lists: {"index": 3} in the material names texture 3, and its "source"
    // names the image. A material without the entry has no image, but an entry that leads to no
    // texture is an error.
    const int texture = use->is_object() ? Place(*use, "index", List("textures").size()) : Model::NONE;
    if (texture == Model::NONE) Fail(std::string(name) + " names no texture");
    const int image = Place(Item("textures", static_cast<size_t>(texture)), "source", mModel.Images.size());
    mPlace = user;
    return image;
}

void ModelReader::ReadMaterials() {
    for (size_t i = 0; i < List("materials").size(); ++i) {
        const Json& json = Item("materials", i);
        static const Json& NOTHING = *new Json(Json::object());
        const auto surface = json.find("pbrMetallicRoughness");
        // An empty object takes the place of a missing surface, so the lookups below find nothing
        // and need no special case.
        const Json& look = surface == json.end() || !surface->is_object() ? NOTHING : *surface;
        const std::vector<float> tint = Reals(look, "baseColorFactor", 4);
        // ImageOf checks against `Images` and restores `mPlace`, so an error in a later field
        // still names this material. Of the format's alpha modes, only "BLEND" makes it
        // transparent.
        mModel.Materials.push_back({.Name = Get<std::string>(json, "name", ""),
            .Tint = tint.empty() ? Color::WHITE : Color(tint[0], tint[1], tint[2], tint[3]),
            .MainImage = ImageOf(look, "baseColorTexture"),
            .BumpImage = ImageOf(json, "normalTexture"),
            .ShineImage = ImageOf(look, "metallicRoughnessTexture"),
            .GlowImage = ImageOf(json, "emissiveTexture"),
            .IsTransparent = Get<std::string>(json, "alphaMode", "") == "BLEND",
            .ShowsBack = Get(json, "doubleSided", false),
            .Shader = Extra<std::string>(json, "Shader", ""),
            .File = Extra<std::string>(json, "Material", "")});
    }
}

// ---- Shapes ----

void ModelReader::ReadShapes() {
    for (size_t i = 0; i < List("meshes").size(); ++i) {
        const Json& json = Item("meshes", i);
        // One shape for each mesh, in the same order, lets nodes use the file's index unchanged.
        // The reference stays valid because `Shapes` doesn't grow until the next round.
        Model::Shape& shape = mModel.Shapes.emplace_back(Get<std::string>(json, "name", ""));
        const auto parts = json.find("primitives");
        if (parts == json.end() || !parts->is_array()) Fail("it has no primitives");
        for (const Json& part : *parts) ReadPart(part, shape.Parts.emplace_back());
    }
}

void ModelReader::ReadPart(const Json& json, Model::Part& part) {
    constexpr size_t TRIANGLES = 4;
    const auto channels = json.is_object() ? json.find("attributes") : json.end();
    if (channels == json.end() || !channels->is_object() || !channels->contains("POSITION"))
        Fail("a part of it has no positions");
    if (Get<size_t>(json, "mode", TRIANGLES) != TRIANGLES) Fail("only triangles are read");
    // Stays `NONE` if the part names no material.
    part.Material = Place(json, "material", mModel.Materials.size());

    const std::vector<double> positions = Numbers(Get<size_t>(*channels, "POSITION", 0), 3);
    // The positions decide how many vertices there are. They are read first because all other
    // channels are compared with them and write into these vertices.
    part.Vertices.resize(positions.size() / 3);
    for (size_t i = 0; i < part.Vertices.size(); ++i)
        part.Vertices[i].Position = Mirrored(VectorAt<Vector3>(positions, i));

    const auto forEach = [&](const char* channel, int parts, auto set) {
        // Returns whether the channel exists, so that missing normals can be calculated below. A
        // channel of another length is an error, since its values couldn't be matched to the
        // vertices.
        if (!channels->contains(channel)) return false;
        const std::vector<double> numbers = Numbers(Get<size_t>(*channels, channel, 0), parts);
        if (numbers.size() != part.Vertices.size() * static_cast<size_t>(parts))
            Fail(std::string(channel) + " and POSITION differ in number");
        for (size_t i = 0; i < part.Vertices.size(); ++i) set(part.Vertices[i], numbers, i);
        return true;
    };
    const bool hasNormals = forEach("NORMAL", 3, [](ModelVertex& vertex, const auto& numbers, size_t i) {
        vertex.Normal = Mirrored(VectorAt<Vector3>(numbers, i));
    });
    forEach("TANGENT", 4, [](ModelVertex& vertex, const auto& numbers, size_t i) {
        const auto tangent = VectorAt<Vector4>(numbers, i);
        // The third axis of a bump map is cross(normal, tangent) * w. Mirroring reverses a cross
        // product, so w has to change its sign along with x.
        vertex.Tangent = {-tangent.x, tangent.y, tangent.z, -tangent.w};
    });
    forEach("TEXCOORD_0", 2, [](ModelVertex& vertex, const auto& numbers, size_t i) {
        const auto place = VectorAt<Vector2>(numbers, i);
        // The file counts y from the top of the picture, the client from the bottom: 0.25 becomes
        // 0.75.
        vertex.Uv = {place.x, 1 - place.y};
    });
    // A colour has three or four numbers: opacity may be missing.
    const auto readColors = [&](const char* channel, Color32 ModelVertex::* field) {
        const auto accessor = channels->find(channel);
        if (accessor == channels->end()) return;
        const std::string user = mPlace;
        // Numbers accepts only the exact number of parts, so the type must be known beforehand. A
        // type that is neither VEC3 nor VEC4 takes the branch for four and fails there.
        const bool hasAlpha = Get<std::string>(Item("accessors", Get<size_t>(*channels, channel, 0)), "type", "")
            != "VEC3";
        mPlace = user;
        if (hasAlpha)
            forEach(channel, 4, [&](ModelVertex& vertex, const auto& numbers, size_t i) {
                vertex.*field = Color(VectorAt<Vector4>(numbers, i));
            });
        else
            forEach(channel, 3, [&](ModelVertex& vertex, const auto& numbers, size_t i) {
                // Without opacity, the colour is fully opaque.
                vertex.*field = Color(Vector4(VectorAt<Vector3>(numbers, i), 1));
            });
    };
    readColors("COLOR_0", &ModelVertex::Tint);
    readColors("COLOR_1", &ModelVertex::Sun);
    // In the file, up to four bones can move a vertex. Only the one with the greatest weight is used.
    if (channels->contains("JOINTS_0") && channels->contains("WEIGHTS_0")) {
        const std::vector<double> weights = Numbers(Get<size_t>(*channels, "WEIGHTS_0", 0), 4);
        if (weights.size() != part.Vertices.size() * 4) Fail("WEIGHTS_0 and POSITION differ in number");
        forEach("JOINTS_0", 4, [&](ModelVertex& vertex, const auto& numbers, size_t i) {
            // With the weights 0.1, 0.6, 0.3 and 0, the second is the greatest, so the second
            // joint of this vertex is taken. Of equal weights, the first wins. The number is a
            // place in the skin's list of bones, not in `Nodes`, and ReadSkins checks it once the
            // skins are known.
            const auto first = weights.begin() + static_cast<std::ptrdiff_t>(i * 4);
            vertex.Bone = static_cast<float>(
                numbers[i * 4 + static_cast<size_t>(std::max_element(first, first + 4) - first)]);
        });
    }

    if (json.contains("indices")) {
        const std::vector<double> indices = Numbers(Get<size_t>(json, "indices", 0), 1);
        // Must come before the conversion to uint32_t, which is undefined for doubles out of its
        // range.
        if (!std::ranges::all_of(
                indices, [&](double index) { return index >= 0 && index < static_cast<double>(part.Vertices.size()); }))
            Fail("a triangle names a vertex that doesn't exist");
        part.Triangles.assign(indices.begin(), indices.end());
    } else {
        // Without indices, each three vertices in a row form a triangle.
        part.Triangles.resize(part.Vertices.size());
        std::iota(part.Triangles.begin(), part.Triangles.end(), 0);
    }
    // The loops below reach for i + 1 and i + 2 and depend on this.
    if (part.Triangles.size() % 3 != 0) Fail("its triangles don't have three corners each");
    // In the client, the corners of triangles run clockwise, in the file counter-clockwise.
    for (size_t i = 0; i < part.Triangles.size(); i += 3) std::swap(part.Triangles[i + 1], part.Triangles[i + 2]);
    // What follows needs the swapped corners, or the calculated normals would point inwards. A
    // triangle (0, 0, 0), (1, 0, 0), (0, 1, 0) in the file faces +z. Mirrored and swapped, its
    // edges are (0, 1, 0) and (-1, 0, 0), whose cross product is again (0, 0, 1).
    if (hasNormals) return;
    for (size_t i = 0; i < part.Triangles.size(); i += 3) {
        ModelVertex* corners[] = {&part.Vertices[part.Triangles[i]], &part.Vertices[part.Triangles[i + 1]],
            &part.Vertices[part.Triangles[i + 2]]};
        // The product's length is twice the triangle's area, so large triangles count for more in
        // the sum at a shared vertex.
        const Vector3 normal = cross(
            corners[1]->Position - corners[0]->Position, corners[2]->Position - corners[0]->Position);
        for (ModelVertex* corner : corners) corner->Normal += normal;
    }
    // A sum too short to have a direction becomes 0 instead of being divided by 0.
    for (ModelVertex& vertex : part.Vertices) vertex.Normal = Normalized(vertex.Normal);
}

// ---- Nodes ----

// Lists the nodes so that each parent comes before its children.
void ModelReader::ReadNodes() {
    const size_t count = List("nodes").size();
    // The file lists children, but `Model` needs parents. This first pass turns the relation round
    // and checks all children, so the second can use them without tests.
    std::vector<int> parents(count, Model::NONE);
    for (size_t i = 0; i < count; ++i) {
        const Json& json = Item("nodes", i);
        const auto children = json.find("children");
        if (children == json.end()) continue;
        if (!children->is_array()) Fail("children is no list");
        for (const Json& child : *children) {
            if (!child.is_number_unsigned() || child.get<size_t>() >= count) Fail("a child of it doesn't exist");
            int& parent = parents[child.get<size_t>()];
            // With two parents, a node would be reached twice. Naming the same child twice in one
            // list fails here as well.
            if (parent != Model::NONE) Fail(FillPlaceholders("its child {0} has another parent", child.get<size_t>()));
            parent = static_cast<int>(i);
        }
    }
    mNodePlaces.assign(count, Model::NONE);
    std::vector<size_t> open;
    // `open` is a stack, so the roots go in from last to first to come out in the file's order. If
    // node 0 has the child 2 and node 1 is another root, the order is 0, 2, 1 and `mNodePlaces`
    // becomes 0, 2, 1.
    for (size_t i = count; i-- > 0;)
        if (parents[i] == Model::NONE) open.push_back(i);
    while (!open.empty()) {
        const size_t index = open.back();
        open.pop_back();
        const Json& json = Item("nodes", index);
        mNodePlaces[index] = static_cast<int>(mModel.Nodes.size());
        Model::Node& node = mModel.Nodes.emplace_back();
        node.Name = Get<std::string>(json, "name", "");
        // The parent's place is already known, because children are put on the stack only when
        // their parent is taken off.
        if (parents[index] != Model::NONE) node.Parent = mNodePlaces[static_cast<size_t>(parents[index])];
        node.Shape = Place(json, "mesh", mModel.Shapes.size());
        // Checked against the file's list, since `Skins` is still empty: skins need `mNodePlaces`
        // and are read after the nodes.
        node.Skin = Place(json, "skin", List("skins").size());
        ReadPlacement(json, node);
        if (const auto children = json.find("children"); children != json.end())
            for (auto child = children->rbegin(); child != children->rend(); ++child)
                open.push_back(child->get<size_t>());
    }
    // Nodes in a circle all have a parent, so no root leads to them and they are missing here. The
    // place is set to the whole list, as the last node visited has nothing to do with the error.
    if (mModel.Nodes.size() != count) {
        mPlace = "nodes";
        Fail("some are their own parents");
    }
}

void ModelReader::ReadPlacement(const Json& json, Model::Node& node) const {
    // `Node` keeps the three parts separately, and animations replace them one by one.
    if (json.contains("matrix")) Fail("its place must be written as translation, rotation and scale");
    if (const auto place = Reals(json, "translation", 3); !place.empty())
        node.Position = Mirrored({place[0], place[1], place[2]});
    // The scale keeps its sign, because mirroring an axis doesn't change how far things stretch
    // along it. Values that are missing leave the defaults of `Node`.
    if (const auto scale = Reals(json, "scale", 3); !scale.empty()) node.Scale = {scale[0], scale[1], scale[2]};
    if (const auto turn = Reals(json, "rotation", 4); !turn.empty()) {
        const Vector4 rotation = MirroredRotation({turn[0], turn[1], turn[2], turn[3]});
        node.Rotation = Quaternion(rotation.w, rotation.x, rotation.y, rotation.z);
    }
}

void ModelReader::ReadSkins() {
    for (size_t i = 0; i < List("skins").size(); ++i) {
        const Json& json = Item("skins", i);
        Model::Skin& skin = mModel.Skins.emplace_back();
        const auto bones = json.find("joints");
        if (bones == json.end() || !bones->is_array()) Fail("it has no joints");
        for (const Json& bone : *bones) {
            if (!bone.is_number_unsigned() || bone.get<size_t>() >= mNodePlaces.size())
                Fail("a joint of it doesn't exist");
            // The file's node numbers are translated, since ReadNodes may have changed the order.
            skin.Bones.push_back(mNodePlaces[bone.get<size_t>()]);
        }
        if (skin.Bones.size() > MAX_BONES)
            Fail(FillPlaceholders("{0} bones are more than {1}", skin.Bones.size(), MAX_BONES));
        // Without matrices in the file, each bone has the identity, so the bones and poses are
        // equal in number either way.
        skin.BindPoses.assign(skin.Bones.size(), Matrix4(1));
        if (!json.contains("inverseBindMatrices")) continue;
        const std::vector<double> numbers = Numbers(Get<size_t>(json, "inverseBindMatrices", 0), 16);
        if (numbers.size() != skin.Bones.size() * 16) Fail("its joints and matrices differ in number");
        for (size_t bone = 0; bone < skin.Bones.size(); ++bone) {
            Matrix4 pose;
            // The file stores matrices column by column, as GLM does. Column 1 of bone 2 is
            // therefore vector 9 of the list.
            for (int column = 0; column < 4; ++column)
                pose[column] = VectorAt<Vector4>(numbers, bone * 4 + static_cast<size_t>(column));
            skin.BindPoses[bone] = Mirrored(pose);
        }
    }
    // Only now are shapes, nodes and skins all known. The check goes by node because the skin
    // belongs to the node, and two nodes may show one shape with different skins.
    mPlace = "nodes";
    for (const Model::Node& node : mModel.Nodes) {
        if (node.Skin == Model::NONE || node.Shape == Model::NONE) continue;
        const size_t bones = mModel.Skins[static_cast<size_t>(node.Skin)].Bones.size();
        // The comparison is written as "not less", so that a bone number that isn't a number fails
        // too.
        for (const Model::Part& part : mModel.Shapes[static_cast<size_t>(node.Shape)].Parts)
            for (const ModelVertex& vertex : part.Vertices)
                if (!(vertex.Bone < static_cast<float>(bones)))
                    Fail("a vertex of " + node.Name + " follows a bone that doesn't exist");
    }
}

// ---- Animations ----

void ModelReader::ReadClips() {
    using Track = Model::Track;
    constexpr std::pair<std::string_view, Track::Kind> KINDS[] = {
        {"translation", Track::Kind::POSITION}, {"rotation", Track::Kind::ROTATION}, {"scale", Track::Kind::SCALE}};
    for (size_t i = 0; i < List("animations").size(); ++i) {
        const Json& json = Item("animations", i);
        Model::Clip& clip = mModel.Clips.emplace_back();
        if (const auto extras = json.find("extras"); extras != json.end() && extras->is_object()) {
            // With `SERVICE`, unknown fields aren't an error. Other programs may have added some.
            Reading reading{.From = Reading::Source::SERVICE};
            // Fills only the fields of the base class. The name is set afterwards, so the
            // animation's own name replaces anything read here.
            if (!ReadValue(static_cast<AnimationClip&>(clip), *extras, reading)) Fail(reading.Problems.front());
        }
        clip.Name = Get<std::string>(json, "name", "");
        const auto channels = json.find("channels"), samplers = json.find("samplers");
        if (channels == json.end() || !channels->is_array() || samplers == json.end() || !samplers->is_array())
            Fail("it has no channels or samplers");
        for (const Json& channel : *channels) {
            const auto target = channel.is_object() ? channel.find("target") : channel.end();
            if (target == channel.end() || !target->is_object()) Fail("a channel of it has no target");
            const auto kind = std::ranges::find(
                KINDS, Get<std::string>(*target, "path", ""), [](const auto& known) { return known.first; });
            // Both are checked before the channel can be skipped, so a wrong index is an error
            // even in a channel that isn't used.
            const int node = Place(*target, "node", mNodePlaces.size()),
                      place = Place(channel, "sampler", samplers->size());
            // Skips channels that change something `Model` doesn't have.
            if (kind == std::end(KINDS) || node == Model::NONE) continue;
            if (place == Model::NONE || !(*samplers)[static_cast<size_t>(place)].is_object())
                Fail("a channel of it has no sampler");
            const Json& sampler = (*samplers)[static_cast<size_t>(place)];

            Track& track = clip.Tracks.emplace_back(kind->second);
            // Uses the place in `Model::Nodes`, by which ModelAnimator finds the object.
            track.Node = mNodePlaces[static_cast<size_t>(node)];
            const auto blend = Get<std::string>(sampler, "interpolation", "LINEAR");
            // An unknown name of a blend counts as linear.
            if (blend == "STEP") track.Between = Track::Blend::STEP;
            else track.Between = blend == "CUBICSPLINE" ? Track::Blend::CUBIC : Track::Blend::LINEAR;
            const std::vector<double> times = Numbers(Get<size_t>(sampler, "input", 0), 1);
            track.Times.assign(times.begin(), times.end());
            // Track::At searches the times by halves and would find wrong places in an unsorted
            // list. Equal times are allowed.
            if (!std::ranges::is_sorted(track.Times)) Fail("its times don't rise");
            const bool turns = track.Moves == Track::Kind::ROTATION;
            const std::vector<double> values = Numbers(Get<size_t>(sampler, "output", 0), turns ? 4 : 3);
            const size_t count = values.size() / (turns ? 4 : 3);
            // A cubic track with 5 times needs 15 entries, since each has two tangents besides its
            // value. Track::At calculates its indices from this ratio and doesn't check them.
            if (count != track.Times.size() * (track.Between == Track::Blend::CUBIC ? 3 : 1))
                Fail("its times and values differ in number");
            for (size_t item = 0; item < count; ++item) {
                // The tangents of cubic tracks are mirrored in the same way as the values, so the
                // curves keep their shape. Scales stay unchanged, as in ReadPlacement.
                if (turns) track.Values.push_back(MirroredRotation(VectorAt<Vector4>(values, item)));
                else if (const auto value = VectorAt<Vector3>(values, item); track.Moves == Track::Kind::SCALE)
                    track.Values.emplace_back(value, 0);
                else track.Values.emplace_back(Mirrored(value), 0);
            }
            // There is a last time, because Numbers refuses empty lists. The clip lasts as long as
            // its longest track.
            clip.Length = std::max(clip.Length, track.Times.back());
        }
    }
}

void ModelReader::ReadAll() {
    // The order matters, because indices are checked against lists that must be complete:
    // materials name images, shapes name materials, nodes name shapes, and skins and clips need
    // the `mNodePlaces` that ReadNodes fills.
    ReadImages();
    ReadMaterials();
    ReadShapes();
    ReadNodes();
    ReadSkins();
    ReadClips();
}

Ref<Model> Model::Read(std::string_view file, std::string* problem) {
    try {
        const auto model = New<Model>();
        // The reader exists only for this statement, so no view of `file` outlasts the call.
        ModelReader(file, *model).ReadAll();
        return model;
    } catch (const std::exception& error) {
        // Besides the texts of Fail, this catches other standard exceptions, such as those for a
        // lack of memory. The half-filled model is released, and `problem` is written only here.
        if (problem) *problem = error.what();
        return nullptr;
    }
}

}  // namespace qd
