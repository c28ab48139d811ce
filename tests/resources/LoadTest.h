/*
 * Gives the resource tests their common steps: making small resources in memory, putting them into
 * a folder or on a server, and asking a loader for them. A test builds a request, passes it to
 * ask, and then waits on the returned Asked while frames run. What the loader reports is gathered
 * as text, so "okok" means two successes and "" means no answer yet.
 */
#pragma once
#include <cstring>
#include <map>

#include "../../tools/serving/HttpServer.h"
#include "core/DorvoEventEnum.h"
#include "engine/assets/AssetPackage.h"
#include "engine/drawing/Texture2D.h"
#include "engine/files/Files.h"
#include "resources/DorvoAssetLoader.h"
#include "resources/DorvoLoader.h"
#include "resources/EngObjectEnum.h"
#include "resources/ResLoadScene.h"
#include "resources/ResManager.h"
#include "support/Frames.h"
#include "support/UiTest.h"

namespace dorvo::testing {

/// The running app, a web server, and small resources whose size or name tells which they are.
class LoadTest : public UiTest {
protected:
    using Type = EngObjectEnum;
    using Contents = std::vector<std::pair<std::string, std::string>>;
    static constexpr const char* loginPage = "<!DOCTYPE html><html><body>Please log in</body></html>";

    /// A loader, and what it has answered: "ok" or "error" for each event.
    struct Asked {
        Ref<ResLoader> loader;
        // Shared with the listeners, which hold their own pointer to it: copies of an Asked see
        // the same text, and an event that comes after they are gone still has somewhere to write.
        std::shared_ptr<std::string> heard = std::make_shared<std::string>();
        Ref<DorvoLoader> plain() const { return as<DorvoLoader>(loader); }
        Ref<Object> asset() const { return as<DorvoAssetLoader>(loader)->data; }
        /// Waits for the first answer.
        std::string end() const {
            // The comma drops the result of framesUntil, so running out of time shows as an empty
            // text.
            return framesUntil([&] { return !heard->empty(); }, 30), *heard;
        }
    };

    template <class Loader = DorvoLoader>
    static Asked ask(const Ref<ResTempData>& request) {
        Asked asked{create<Loader>()};
        auto heard = asked.heard;
        asked.loader->addEventListener(DorvoEventEnum::onCompleteEvent, [heard](DorvoEvent&) { *heard += "ok"; });
        asked.loader->addEventListener(DorvoEventEnum::onErrorEvent, [heard](DorvoEvent&) { *heard += "error"; });
        // Comes after the listeners, because a resource that is already there is answered before
        // load returns.
        asked.loader->load(request);
        return asked;
    }

    template <class Request = ResTempData>
    static Ref<Request> request(const std::string& url, std::int32_t type, const std::string& assetId = "",
                                const std::string& scene = "ui") {
        Ref<Request> made = create<Request>();
        made->url = url;
        made->type = type;
        made->assetId = assetId;
        made->scene = scene;
        ResManager::registerScene(scene);
        return made;
    }

    static std::string picture(int width) { return std::string(view(create<Texture2D>(width, 2)->toPng())); }
    static std::string model(const std::string& name) { return R"({"name": ")" + name + R"("})"; }
    static std::string package(const Contents& files) { return std::string(view(AssetPackage::pack(files))); }
    static std::string sound(std::uint32_t samples) {
        // The sizes and format of a WAV header for 16-bit mono sound at 8000 samples a second. Two
        // 16-bit fields share a number: 0x10001 is format 1 with 1 channel, and 0x100002 is 2
        // bytes a sample with 16 bits. For 100 samples the first size is 236, the file's 244 bytes
        // less 8.
        const std::uint32_t numbers[] = {36 + 2 * samples, 16, 0x10001, 8000, 16000, 0x100002, 2 * samples};
        std::string file = "RIFF....WAVEfmt " + std::string(20, '.') + "data...." + std::string(2 * samples, '\0');
        std::memcpy(&file[4], numbers, 4), std::memcpy(&file[16], numbers + 1, 20),
            std::memcpy(&file[40], numbers + 6, 4);
        return file;
    }
    std::string file(const std::string& name, const std::string& content) {
        Files::write(folder / name, content);
        return folder / name;
    }
    static std::size_t entries() { return ResLoadScene::getCache().size(); }

    TemporaryFolder folder;
    HttpServer server;
};

}  // namespace dorvo::testing
