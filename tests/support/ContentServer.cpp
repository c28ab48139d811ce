/*
 * Prepares a temporary workspace of content and scripts, serves its published folder over HTTP and
 * lets tests change the sources before publishing.
 */
#include "support/ContentServer.h"

#include <cstdlib>

#include "engine/files/Files.h"

namespace dorvo::testing {

// Building "what" reads the port and the folder, so both members have to be constructed before it.
ContentServer::ContentServer()
    : what{.address = "127.0.0.1:" + std::to_string(http.port()),
           .content = folder / "content",
           .scripts = folder / "scripts",
           .server = folder / "server",
           .app = folder / "app"} {
    // Tests work on a copy, so their changes and removals leave the original content alone.
    std::filesystem::copy(contentFolder(), what.content, std::filesystem::copy_options::recursive);
    script("GameMain", "GameMain = GameMain or {}\nfunction GameMain.Start() end");
    http.serveFolder(what.server);
    Files::write(folder / "certificate.pem", http.certificate());
    // The setting holds for the whole process and replaces an earlier value.
    setenv("DORVO_CERTIFICATE", (folder / "certificate.pem").c_str(), 1);
}

void ContentServer::script(const std::string& name, const std::string& text) const {
    Files::write(what.scripts + "/" + name + ".lua", text);
}

void ContentServer::resource(const std::string& path, const std::string& content) const {
    Files::write(what.content + "/resources/" + path, content);
}

void ContentServer::leaveOutSamples() const {
    for (const char* unused : {"samples", "dressup/girl", "dressup/dress", "dressup/hair", "dressup/hat",
                               "dressup/shoes", "dressup/room.png", "dressup/dressingroom.template", "res/pic"})
        Files::remove(what.content + "/resources/" + unused);
}

// Works on a copy with an empty app path, so the patch goes to the server folder and "what" keeps
// its app path for later.
packing::Publication::Outcome ContentServer::publishPatch() const {
    packing::Publication serverOnly = what;
    serverOnly.app.clear();
    return serverOnly.publish();
}

}  // namespace dorvo::testing
