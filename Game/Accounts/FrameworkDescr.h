// The answers of the account services about friends and new versions. The fields are named as in their JSON.
#pragma once
#include "Platform/Base/Describe.h"

namespace qd {

struct FrameworkFriendsDescr {
    DESCRIBED_RECORD(FrameworkFriendsDescr)
    FIELD(int, userid) = 0;
    FIELD(int, level) = 0;
    FIELD(int, planetId) = 0;
    FIELD(std::string, nickname);
    DESCRIBED_END
};
struct FrameworkFriendsFullDescr {
    DESCRIBED_RECORD(FrameworkFriendsFullDescr)
    FIELD(FrameworkFriendsDescr, friends);
    DESCRIBED_END
};

struct FrameworkReleaseNotesPaging {
    DESCRIBED_RECORD(FrameworkReleaseNotesPaging)
    FIELD(int, previousId) = 0;
    FIELD(int, nextId) = 0;
    DESCRIBED_END
};
struct FrameworkLocalisationObject {
    DESCRIBED_RECORD(FrameworkLocalisationObject)
    FIELD(std::string, lang);
    FIELD(std::string, popupHeading);
    FIELD(std::string, popupTitle);
    FIELD(std::string, youtubeCode);
    FIELD(std::string, imageLink);
    FIELD(std::string, body);
    FIELD(std::string, imageButtonText);
    DESCRIBED_END
};
struct FrameworkReleaseNotes {
    DESCRIBED_RECORD(FrameworkReleaseNotes)
    FIELD(int, noteId) = 0;
    FIELD(std::string, popupHeading);
    // The JSON names this field "template". `FIELD` can't declare it, because `template` is a C++ keyword.
    template <class Make> static constexpr auto MemberAt(AtLine<__LINE__>, Make) {
        return Make::template Field<&Self::Template>("template");
    }
    FIELD(std::string, popupTitle);
    FIELD(std::string, popupDate);
    FIELD(std::string, youtubeCode);
    FIELD(std::string, imageLink);
    FIELD(std::string, body);
    FIELD(std::string, imageButtonText);
    FIELD(double, eventTime) = 0;
    FIELD(std::vector<FrameworkLocalisationObject>, localisation);
    std::string Template;
    DESCRIBED_END
};
struct FrameworkReleaseNotesDescr {
    DESCRIBED_RECORD(FrameworkReleaseNotesDescr)
    FIELD(int, error) = 0;
    FIELD(FrameworkReleaseNotes, releaseNotes);
    FIELD(FrameworkReleaseNotesPaging, paging);
    DESCRIBED_END
    // Null when there are no release notes in this language.
    const FrameworkLocalisationObject* GetLocalisedReleaseNotes(std::string_view language) const;
};

}  // namespace qd
