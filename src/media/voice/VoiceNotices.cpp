/*
 * Translates the voice service's notices for the rest of the app. announce picks the way by the
 * notice's name: entering and leaving a room go to AppNotices with the room and user added, the
 * others become app events. Each known notice is logged through note, which masks its own copy of
 * the fields, so the event still carries the full data.
 */
#include "media/voice/VoiceNotices.h"

#include <algorithm>

#include "app/AppNotices.h"
#include "core/DorvoBehaviour.h"
#include "engine/log/Secrets.h"

namespace dorvo {
namespace {

/// A notice whose fields are passed on as they come.
struct Plain {
    std::string_view notice;
    const char* event;
    bool endsInSpeech = false;
};
constexpr Plain plainNotices[] = {
    {"roomTypeChosen", "OnChangeRoomtypeCallback"},    {"recorded", "OnRecordFileComplete"},
    {"recognised", "OnStreamingSpeechComplete", true}, {"uploaded", "OnUploadFileComplete"},
    {"downloaded", "OnDownloadFileComplete"},          {"played", "OnPlayFileComplete"},
    {"translated", "OnSpeechToTextComplete", true}};

// The first field is recognised by its address and gets no separator: "a" and "b" give "a|b", and
// an empty list gives "".
std::string joined(const std::vector<Value>& fields, const char* separator = "|") {
    std::string all;
    for (const Value& field : fields) all += (&field == fields.data() ? "" : separator) + field.toText();
    return all;
}

// Takes the fields by value because it overwrites them; with a reference the masked texts would
// end up in the event.
void note(const std::string& handler, Arguments fields, bool endsInSpeech = false) {
    for (Value& field : fields)
        if (endsInSpeech && &field == &fields.back())
            field = secrets::lengthOf(field.text());
        else if (field.text().find("://") != std::string::npos)
            field = secrets::address(field.text());  // a file's id
    DorvoDebug::Log(handler + ":" + joined(fields));
}

void send(const char* event, const Value& data, const Value& data2 = {}) {
    DorvoBehaviour::sendAppEvent(create<DorvoEvent>(event, data, data2));
}

void announceMembers(const Arguments& fields) {
    // A missing list counts as an empty one. Fields 5, 7 and the ids "a" and "b" give the data
    // "5|7|a,b", with the copied list as second data.
    Ref<List> ids = fields.at(2).as<List>();
    ids = create<List>(ids ? ids->items : std::vector<Value>());  // the scripts may keep and change theirs
    const std::string data = joined({fields.at(0), fields.at(1), joined(ids->items, ",")});
    note("OnEndpointsUpdateInfo", {fields.at(0), fields.at(1), static_cast<std::int32_t>(ids->items.size())});
    DorvoDebug::Log(data);
    send("OnEndpointsUpdateInfo", data, ids);
}

}  // namespace

void VoiceNotices::announce(const VoiceService::Notice& notice, const std::string& roomId, const std::string& openId) {
    const auto& [name, fields] = notice;
    if (name == "roomEntered") {
        const Arguments told{fields.at(0), roomId, openId, fields.at(1)};
        note("OnEnterRoomComplete", told);
        AppNotices::gcloidVoiceJoinRoom(joined(told));
    } else if (name == "roomLeft") {
        const Arguments told{roomId, openId};
        note("OnExitRoomComplete", told);
        AppNotices::gcloidVoiceQuitRoom(joined(told));
    } else if (name == "roomTypeChanged") {
        note("OnRoomTypeChangedEvent", fields);
        send("OnRoomTypeChangedEvent", fields.at(0).int32());
    } else if (name == "membersChanged") {
        // Handled apart from the table, since its third field is a list.
        announceMembers(fields);
    } else if (auto plain = std::ranges::find(plainNotices, name, &Plain::notice); plain != std::end(plainNotices)) {
        note(plain->event, fields, plain->endsInSpeech);
        send(plain->event, joined(fields));
    }
}

}  // namespace dorvo
