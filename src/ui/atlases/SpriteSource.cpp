/*
 * Splits a sprite's text at its last dot into the atlas path and the sprite's name, and can turn
 * the path into a request for that atlas.
 */
#include "ui/atlases/SpriteSource.h"

#include "config/DorvoVer.h"
#include "resources/ResTempData.h"

namespace dorvo {

SpriteSource::SpriteSource(const std::string& source) {
    std::size_t dot = source.rfind('.');
    atlasKey = source.substr(0, dot);
    if (dot != source.npos) spriteName = source.substr(dot + 1);
}

std::string SpriteSource::withRegion(const std::string& source) {
    return source.empty() || source.starts_with(DorvoVer::res_v) ? source : DorvoVer::res_v + source;
}

void SpriteSource::askForAtlas(ResTempData& request) const {
    request.type = ResTempFields().type;  // a scene object
    // A further dot ends the url: from "a/b.c.ok" the key is "a/b.c", the url "a/b" and the atlas
    // "b".
    request.url = atlasKey.substr(0, atlasKey.find('.'));
    request.setAtlas(request.url.substr(request.url.rfind('/') + 1));
    request.userResourcesLoad = true;
}

}  // namespace dorvo
