/*
 * Maps file extensions to the functions that turn a file's content into assets. Loading has two
 * steps: an open function parses or decodes what it can without other assets and returns a
 * closure, and the closure creates the object, asking its AssetSource for whatever the file refers
 * to. The closure holds what the first step has prepared. A third function, where a kind has one,
 * lists the names that the closure will probably ask for. AssetSource picks a row of the table by
 * extension and wanted class.
 */
#include "engine/assets/AssetKinds.h"

#include <algorithm>
#include <filesystem>

#include "engine/assets/AssetSource.h"
#include "engine/assets/SceneFile.h"
#include "engine/assets/TextAsset.h"
#include "engine/data/Json.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/RenderTexture.h"
#include "engine/drawing/Sprite.h"
#include "engine/models/Gltf.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"
#include "engine/sound/SoundClip.h"
#include "engine/text/Font.h"

namespace dorvo {
namespace {

/// Read as JSON, a text takes up to 60 times its size.
constexpr std::size_t largestDescription = 4 << 20;

// The limit is checked before the parsing: at 60 times its size, 4 MB of text may already take 240
// MB. The view points into the file's content, so the file must outlive it.
std::string_view descriptionIn(const AssetFile& file) {
    if (file.content.size() > largestDescription) throw FormatError("a description has 4 MB at most");
    return file.text();
}

/// Whatever stands between quotes and looks like the name of an asset: it has a folder, or ends like such a file.
std::vector<std::string> quotedFiles(const AssetFile& file) {
    std::vector<std::string> names;
    std::string_view rest = descriptionIn(file);
    // Cuts at each quote without telling opening from closing ones, so the stretches between
    // strings are pieces too. In {"icon": "ui/a.png"} the pieces are the brace, icon, the colon
    // and ui/a.png, and only the last has a dot or a slash.
    for (std::size_t quote; (quote = rest.find('"')) != rest.npos; rest.remove_prefix(quote + 1)) {
        std::string_view piece = rest.substr(0, quote);
        if (piece.find_first_of("./") == piece.npos) continue;
        std::string name = text::toLower(piece);
        // A piece with a dot but no slash must end in a known extension, which drops numbers such
        // as 0.5 between two strings.
        if (name.find('/') != name.npos || isAsset(name)) names.push_back(std::move(name));
    }
    return names;
}

// For sprites, whose last step loads the texture of the same file.
std::vector<std::string> ownFile(const AssetFile& file) { return {file.name}; }

FinishAsset openText(AssetFile file) {
    // The shared pointer lets the closure move the bytes out instead of copying them, though it is
    // const itself. Copies of the closure share these bytes, so the last step can run only once.
    auto content = std::make_shared<Bytes>(std::move(file.content));
    return [content](AssetSource&) { return create<TextAsset>(std::move(*content)); };
}

FinishAsset openTemplate(AssetFile file) {
    // Parsed here, while the objects are built in the last step, since build() needs the source.
    auto description = std::make_shared<const SceneFile>(descriptionIn(file));
    return [description](AssetSource& source) -> Ref<Object> {
        SceneObject::Assembly assembly;
        std::vector<Ref<SceneObject>> roots = description->build(assembly, source);
        if (roots.size() != 1) throw FormatError("a template has one root, not " + std::to_string(roots.size()));
        roots.front()->becomeTemplate();
        return roots.front();
    };
}

/// `{"class": "PackConfig", "fields": {…}}`
FinishAsset openData(AssetFile file) {
    Value content = json::parse(descriptionIn(file));
    return [content](AssetSource& source) -> Ref<Object> {
        Ref<Dictionary> description = content.as<Dictionary>();
        if (!description) throw FormatError("it must stand in {}");
        const ClassInfo& info = ClassRegistry::require(description->get("class").text());
        // The class name comes from the file, so it must be a class that can be made and derives
        // from Asset; otherwise a file could create objects of other kinds.
        if (!info.make || !info.isA(classOf<Asset>())) throw FormatError("a " + info.name + " is no data asset");
        Ref<Object> data = info.make();
        setFields(*data, description->get("fields"), source);
        return data;
    };
}

FinishAsset openPicture(AssetFile file) {
    // A picture that can't be decoded stays an empty optional. The closure then answers none,
    // which AssetSource::finish() reports as a damaged file.
    auto picture = std::make_shared<std::optional<Picture>>(Picture::decode(file.content));
    return
        [picture](AssetSource&) -> Ref<Object> { return *picture ? create<Texture2D>(std::move(**picture)) : nullptr; };
}

/// The whole picture as a sprite.
FinishAsset openSprite(AssetFile file) {
    // Keeps just the name and drops the content. The texture comes from the source under that same
    // name, so the sprite shares the one that the source remembers for the file instead of
    // decoding a second.
    return [name = file.name](AssetSource& source) -> Ref<Object> {
        Ref<Texture2D> texture = source.load<Texture2D>(name);
        return texture ? create<Sprite>(texture) : nullptr;
    };
}

/// A texture to draw into: `{"width": 640, "height": 1136}`
FinishAsset openTarget(AssetFile file) {
    Value content = json::parse(descriptionIn(file));
    return [content](AssetSource&) -> Ref<Object> {
        Ref<Dictionary> size = content.as<Dictionary>();
        if (!size) throw FormatError("it must stand in {}");
        return create<RenderTexture>(size->get("width").int32(), size->get("height").int32());
    };
}

FinishAsset openSound(AssetFile file) {
    // Nothing is decoded in this step; the bytes are kept and handed to the clip in the last one.
    auto content = std::make_shared<Bytes>(std::move(file.content));
    return [content](AssetSource&) { return SoundClip::load("", std::move(*content)); };
}

/// The asset that a file means by a name which counts from its own folder.
std::string nameBeside(const std::string& file, const std::string& name) {
    // Works on the text alone, as names in a source need not be paths on a disk. In
    // models/hero.gltf, ../tex/Skin.png means tex/skin.png; the lower case matches how names are
    // looked up.
    return text::toLower((std::filesystem::path(file).parent_path() / name).lexically_normal().string());
}

std::vector<std::string> filesOfModel(const AssetFile& file) {
    std::vector<std::string> names = filesBesideGltf(file.content);
    for (std::string& name : names) name = nameBeside(file.name, name);
    return names;
}

Model readWithFilesOf(AssetSource& source, const AssetFile& file) {
    // require() throws instead of answering none, so the two readers below need no test. Buffers
    // are asked for as TextAsset because that is the class the table gives to .bin files.
    auto asset = [&](const std::string& name, const ClassInfo& kind) {
        return source.require(nameBeside(file.name, name), kind);
    };
    return readGltf(
        file.content,
        {[&](const std::string& name) { return as<TextAsset>(asset(name, classOf<TextAsset>()))->bytes(); },
         [&](const std::string& name) { return as<Texture2D>(asset(name, classOf<Texture2D>()))->picture(); }});
}

/// One file holds several assets: `make` picks one. A model that is spread over files is read only in the last step.
template <auto make>
FinishAsset openModel(AssetFile file) {
    // The files beside a model come from the source, which is at hand only in the last step, so
    // here the content is just kept. A model in one piece is read at once. Template, mesh and clip
    // are separate kinds, and each reads the file for itself.
    if (!filesBesideGltf(file.content).empty())
        return [kept = std::make_shared<const AssetFile>(std::move(file))](AssetSource& source) -> Ref<Object> {
            return (readWithFilesOf(source, *kept).*make)();
        };
    auto model = std::make_shared<const Model>(readGltf(file.content));
    return [model](AssetSource&) -> Ref<Object> { return (*model.*make)(); };
}

/// A number, a vector or colour of 4 numbers, or a texture by its name.
Value materialValue(const Value& plain, AssetSource& source) {
    if (plain.isNumber()) return plain.single();
    static constexpr Parameter vector{ParameterKind::vector4};
    // A texture that can't be found makes require() throw, which fails the whole material rather
    // than leaving one property unset.
    return plain.isText() ? source.require(plain.text(), classOf<Texture>()) : json::adapt(vector, plain, nullptr);
}

FinishAsset openFont(AssetFile file) {
    auto content = std::make_shared<Bytes>(std::move(file.content));
    return [content](AssetSource&) { return Font::load(std::move(*content)); };
}

/// `{"shader": "dorvo/DorvoUIShader", "keywords": ["…"], "properties": {"_Color": [1, 1, 1, 1], "_MainTex": "a.png"}}`
FinishAsset openMaterial(AssetFile file) {
    Value content = json::parse(descriptionIn(file));
    return [content](AssetSource& source) -> Ref<Object> {
        Ref<Dictionary> description = content.as<Dictionary>();
        if (!description) throw FormatError("it must stand in {}");
        std::string shaderName = description->get("shader").text();
        Ref<Shader> shader = Shader::find(shaderName);
        if (!shader) throw FormatError("there is no shader " + shaderName);
        Ref<Material> material = create<Material>(shader);
        // Keywords and properties are optional: when one isn't a list or a dictionary, it is
        // skipped.
        if (Ref<List> keywords = description->get("keywords").as<List>())
            for (const Value& keyword : keywords->items) material->enableKeyword(keyword.text());
        if (Ref<Dictionary> properties = description->get("properties").as<Dictionary>())
            for (auto& [name, value] : properties->entries) material->set(name.text(), materialValue(value, source));
        return material;
    };
}

}  // namespace

const std::vector<AssetKind>& assetKinds() {
    // The order of rows matters, since AssetSource::find() takes the first one that fits: a .png
    // asked for as Object becomes a Texture2D, and as Sprite a sprite. AssetSource keeps pointers
    // to these rows, so the table must not change once it is built.
    static const std::vector<AssetKind> kinds{
        {".template", &classOf<SceneObject>, openTemplate, quotedFiles},
        {".data", &classOf<Asset>, openData, quotedFiles},
        {".png", &classOf<Texture2D>, openPicture},
        {".png", &classOf<Sprite>, openSprite, ownFile},
        {".jpg", &classOf<Texture2D>, openPicture},
        {".jpg", &classOf<Sprite>, openSprite, ownFile},
        {".jpeg", &classOf<Texture2D>, openPicture},
        {".jpeg", &classOf<Sprite>, openSprite, ownFile},
        {".target", &classOf<RenderTexture>, openTarget},
        {".ogg", &classOf<SoundClip>, openSound},
        {".wav", &classOf<SoundClip>, openSound},
        {".mp3", &classOf<SoundClip>, openSound},
        {".ttf", &classOf<Font>, openFont},
        {".otf", &classOf<Font>, openFont},
        {".mat", &classOf<Material>, openMaterial, quotedFiles},
        {".glb", &classOf<SceneObject>, openModel<&Model::makeTemplate>, filesOfModel},
        {".glb", &classOf<Mesh>, openModel<&Model::makeFirstMesh>, filesOfModel},
        {".glb", &classOf<AnimationClip>, openModel<&Model::makeFirstClip>, filesOfModel},
        {".gltf", &classOf<SceneObject>, openModel<&Model::makeTemplate>, filesOfModel},
        {".gltf", &classOf<Mesh>, openModel<&Model::makeFirstMesh>, filesOfModel},
        {".gltf", &classOf<AnimationClip>, openModel<&Model::makeFirstClip>, filesOfModel},
        {".txt", &classOf<TextAsset>, openText},
        {".json", &classOf<TextAsset>, openText},
        {".xml", &classOf<TextAsset>, openText},
        {".lua", &classOf<TextAsset>, openText},
        {".bytes", &classOf<TextAsset>, openText},
        {".bin", &classOf<TextAsset>, openText},
    };
    return kinds;
}

bool isAsset(std::string_view name) {
    return std::ranges::any_of(assetKinds(), [&](const AssetKind& kind) { return name.ends_with(kind.extension); });
}

const ClassInfo* classDescribedBy(const std::function<Bytes()>& read) {
    try {
        // read() is called inside the try, so an Error from reading counts like one from parsing.
        // The temporary file lives to the end of the statement, which keeps the view valid during
        // the parse.
        Ref<Dictionary> description = json::parse(descriptionIn({"", read()})).as<Dictionary>();
        // find() answers none for an unknown class.
        return description ? ClassRegistry::find(description->get("class").text()) : nullptr;
    } catch (const Error&) {
        return nullptr;  // whoever loads it is told why
    }
}

}  // namespace dorvo
