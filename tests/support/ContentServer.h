#pragma once
#include <string>

#include "../../tools/packing/Publication.h"
#include "../../tools/packing/Writers.h"
#include "../../tools/serving/HttpServer.h"
#include "support/Paths.h"

namespace dorvo::testing {

/// A content server in the test's own process, made as `make_content` makes one, and the app that asks it. Programs
/// that the test starts trust its certificate, and so does the test's process unless it has asked a server before.
///
///     ContentServer server;
///     server.script("GameMain", "…");
///     server.publish();                                 // then start the program with --content server.app()
///     server.script("GameMain", "… changed …");
///     std::string package = server.publish().patches + "/1.pkg";
///     HttpAnswer cutOff = server.http.file(package);    // the true answer, to be spoilt
///     cutOff.breakAfter = 10;
///     server.http.answer(package, cutOff);
///     server.http.forgetAnswers();                      // a good server again
class ContentServer {
public:
    /// With a copy of what ships, and a main script that does nothing.
    ContentServer();

    /// "ui/Login" is the module "ui.Login".
    void script(const std::string& name, const std::string& text) const;
    /// Puts a file into the content's "resources".
    void resource(const std::string& path, const std::string& content) const;
    /// Where they would only be packed again and again.
    void leaveOutSamples() const;
    packing::Publication::Outcome publish() const { return what.publish(); }
    /// The same for an app that is installed already: its folder stays as it is.
    packing::Publication::Outcome publishPatch() const;
    const std::string& app() const { return what.app; }

    TemporaryFolder folder;
    HttpServer http{HttpServer::Kind::both};
    packing::Publication what;  // its address, version and remote keys may be changed
};

}  // namespace dorvo::testing
