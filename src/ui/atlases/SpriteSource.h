#pragma once
#include <optional>
#include <string>

namespace dorvo {

class ResTempData;

/// The text by which widgets name a sprite: the path of its atlas, a dot, and its name.
///
///     SpriteSource source(SpriteSource::withRegion("atlas2/common/commonatlas.ok"));
///     if (Ref<UIAtlas> atlas = DorvoThemeManager::getAtlas(source.atlasKey)) …
///     else source.askForAtlas(*request);
struct SpriteSource {
    explicit SpriteSource(const std::string& source);
    /// With the folder of the build's region in front, unless it is empty or has that already.
    static std::string withRegion(const std::string& source);
    /// Makes a request one for its atlas.
    void askForAtlas(ResTempData& request) const;

    std::string atlasKey;                   // before the last dot; all of it without one
    std::optional<std::string> spriteName;  // none without a dot
};

}  // namespace dorvo
