#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Lib/Core/SessionValue.h"
#include "Platform/Base/Value.h"
#include "Platform/Math/Vector.h"

namespace qd {

// The common base of bookmarks for places and for kinds of fleets.
class BaseBookmarkController : public BaseObjectController {
public:
    std::string GetContextMenuTag() const override { return "Bookmark"; }
    void Delete();  // removes the bookmark at once, without waiting for the server
    // These functions show the change at once, too. Until the server has handled the change, any other value that it
    // sends is an older one and isn't shown.
    void SetFlag(int flag) { Set("flag", flag, Node().GetValueOrElse("flag", 0)); }
    void SetName(const std::string& name) { Set("name", name, Node().GetValueOrElse("name", "")); }
    void OnPropertySet(std::string_view name, const Value& value) override;
    bool DispatchEvent(Tokens line) override;
protected:
    virtual void Show(std::string_view name, const Value& value);
private:
    struct Change {
        std::string Name;
        Value Chosen{}, Told{};  // the player's value, and the one that the server has sent since then, if any
        int AckNumber = 0;
    };
    void Set(std::string_view name, const Value& value, const Value& before);
    void OnAck();
    std::vector<Change> mChanges;  // changes that the server has yet to handle
};

// A bookmark of a place on a map.
class BookmarkController : public BaseBookmarkController {
    using Text = std::string_view;
public:
    void OnPropertySet(Text name, const Value& value) override;
    int MapId() const { return mMapId; }
    Vector2 Pos() const { return mPos; }  // in the map's units
    // The place as players read it: "MAP,X,Y". For a planet, which moves, ",PLANET" follows; for any other object,
    // ",0,ID".
    const std::string& ClientPos() const { return mClientPos; }
    int Planet() const;  // the planet's number; 0: the bookmark is of something else

    Event<Vector2> OnPosChanged;
private:
    static const PropertyTable<BookmarkController> PROPERTIES;
    void ResponseOnMap(int mapId);
    void ResponseOnX(int x) { MoveTo({x, mPos.y}); }
    void ResponseOnY(int y) { MoveTo({mPos.x, y}); }
    void ResponseOnClientPos(std::string place);
    void MoveTo(Vector2 pos);
    int mMapId = -1;
    Vector2 mPos{};
    std::string mClientPos;
};

// A bookmark of a kind of fleet. "hud.bookmarks.lastTarget" is the bookmark whose fleets the player looks for now. It
// is kept until the next start of the game.
class BookmarkTagController : public BaseBookmarkController {
    using Text = std::string_view;
public:
    static constexpr Text BOOKMARK_HUD_PATH = "hud.bookmarks.lastTarget";
    enum class Where { PLANET, SECTOR };  // the server's numbers
    enum class IfMissing { NOTHING, ADD };

    void Dispose() override;
    void OnPropertySet(Text name, const Value& value) override;
    const std::string& Type() const { return mTypeName; }      // the fleet's definition, "objects.TYPE"
    const std::string& TagNames() const { return mTagNames; }  // the tags that a fleet must have, "elite;ore"
    enum class Save { NO, YES };
    void SetTarget(Save save);

    // Makes the bookmark of this type, or with all of these tags, the current target.
    static void SetAsTarget(Text type, Text tags, Where where, IfMissing ifMissing);
    static bool BookmarkExists(Text type, Text tags);
    static Ref<BookmarkTagController> Target();  // the current target, which is shown beside the map
private:
    static const PropertyTable<BookmarkTagController> PROPERTIES;
    void Show(Text name, const Value& value) override;
    void ShowNameOfTarget() const;
    void ResponseOnType(const std::string& type);
    void OnTypeKnown(Text known);
    void Refresh(int requestId);
    void ResponseOnTags(const std::string& tags);
    bool HasAll(const std::vector<Text>& tags) const;  // has all of these tags, and no others
    static std::vector<Ref<BookmarkTagController>> All();
    std::string mTypeName, mTagNames, mAwaitedType;
    bool mIsNamed = false;  // the bookmark has its own name; otherwise it is named after its type
    // The type of a bookmark that was ordered. That bookmark becomes the target when the server sends it.
    inline static SessionValue<std::string> sPendingSelectedType;
};

}  // namespace qd
