// How long a frame of a full screen takes: 300 images and 100 texts at 640 by 1136. `Copy` is the yardstick: a plain
// copy of as many pixels. Large frames are painted on several threads: the processor time is that of all of them.
#include "engine/drawing/Drawing.h"

#include <benchmark/benchmark.h>

#include <cmath>

#include "engine/drawing/Screen.h"
#include "engine/drawing/renderers/MeshRenderer.h"
#include "engine/object/ClassOf.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace dorvo {
namespace {

// The benchmarks set up a scene once and then time Screen::draw after one kind of change each: all
// graphics move, one text differs, an object comes or goes, a mesh turns, or nothing happens.
// FullScreen builds the scene of widgets and lists its graphics in the order they were made, which
// the benchmarks rely on to pick one. Its destructor ends the scene at once, so the next benchmark
// does not draw it too. Stamps225 needs no scene and calls Drawing::pass on a texture of its own.
constexpr int width = 640, height = 1136;

/// A round button with soft edges.
Ref<Sprite> button(int size) {
    Picture picture(size, size);
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            // The distance from the pixel's centre to the rim, positive inside. Times 128 it
            // becomes the opacity, so the rim fades over about two pixels: at size 60, pixel (59,
            // 30) lies 0.496 inside and gets 63, while the middle is capped at 255.
            float edge = size / 2.0f - std::hypot(x + 0.5f - size / 2.0f, y + 0.5f - size / 2.0f);
            picture.at(x, y) = {100 + x, 80 + y, 200, int(std::clamp(edge * 128, 0.0f, 255.0f))};
        }
    return create<Sprite>(create<Texture2D>(std::move(picture)));
}

/// A background, and rows of buttons with a name under every third.
struct FullScreen {
    Ref<SceneObject> root = SceneObject::makeRect("UI Root");
    std::vector<Ref<Graphic>> graphics;

    explicit FullScreen(float stretch) {
        Screen::setSize(width, height);
        root->add<Canvas>();
        place<Image>(width / 2, height / 2, width, height)->setColor({0.1f, 0.2f, 0.3f, 1});
        Ref<Sprite> sprite = button(60);
        // With the background these make 300 images, and every third one from 0 to 297 brings a
        // text, 100 in all.
        for (int i = 0; i < 299; ++i) {
            // Fifteen to a row: number 17 lands at (126, 95). The buttons are 60 wide but only 38
            // apart, so neighbours overlap and have to be blended.
            float x = 50 + i % 15 * 38.0f, y = 40 + i / 15 * 55.0f;
            place<Image>(x, y, 60 * stretch, 60 * stretch)->setSprite(sprite);
            if (i % 3 != 0) continue;
            Ref<Text> text = place<Text>(x, y, 120, 30);
            text->setText("第" + std::to_string(i) + "关 Start");
            text->setFontSize(20);
        }
    }
    template <class T>
    Ref<T> place(float x, float y, float across, float up) {
        Ref<SceneObject> object = SceneObject::makeRect("graphic", root->rectTransform());
        // Both anchors lie in the parent's corner, so positions count from there and sizeDelta is
        // the full size.
        object->rectTransform()->setAnchorMin({0, 0});
        object->rectTransform()->setAnchorMax({0, 0});
        object->rectTransform()->setAnchoredPosition({x, y});
        object->rectTransform()->setSizeDelta({across, up});
        Ref<T> graphic = object->add<T>();
        graphics.push_back(graphic);
        return graphic;
    }
    void move(int frame) {
        // The steps to the right and left cancel out over 20 frames, those up and down over 10, so
        // the graphics never drift off the screen however long the benchmark runs.
        for (const Ref<Graphic>& graphic : graphics) {
            Vector2 at = graphic->rectTransform().anchoredPosition();
            graphic->rectTransform().setAnchoredPosition(at +
                                                         Vector2(frame % 20 < 10 ? 1 : -1, frame % 10 < 5 ? 1 : -1));
        }
    }
    ~FullScreen() { root->destroyNow(); }
};

void Copy(benchmark::State& state) {
    Picture from(width, height, {1, 2, 3}), to(width, height);
    for (auto _ : state) {
        std::copy(from.pixels.begin(), from.pixels.end(), to.pixels.begin());
        // Without these two the compiler could see that nobody reads the copy and leave it out.
        benchmark::DoNotOptimize(to.pixels.data());
        benchmark::ClobberMemory();
    }
}

void EverythingMoves(benchmark::State& state) {
    // At 100 percent a button covers exactly its 60 pixels. At 90 it covers 54, so its picture has
    // to be scaled, and the second argument turns every graphic by that many degrees.
    FullScreen screen(state.range(0) / 100.0f);
    for (const Ref<Graphic>& graphic : screen.graphics)
        graphic->transform().setLocalEulerAngles({0, 0, float(state.range(1))});
    int frame = 0;
    for (auto _ : state) {
        screen.move(++frame);
        Screen::draw();
    }
    // The rate is taken per pass and then inverted, which gives the time of a frame divided by a
    // thirtieth of a second: 5 ms show up as 0.15.
    state.counters["part of a frame"] =
        benchmark::Counter(1.0 / 30, benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
}

void OneTextChanges(benchmark::State& state) {
    FullScreen screen(1);
    // Number 0 is the background and 1 the first button, so 2 is the first text.
    Ref<Text> text = as<Text>(screen.graphics[2]);
    int frame = 0;
    for (auto _ : state) {
        text->setText(std::to_string(++frame));
        Screen::draw();
    }
}

/// Something was switched on or off, so that everything is gathered anew.
void ObjectsComeAndGo(benchmark::State& state) {
    FullScreen screen(1);
    bool active = true;
    for (auto _ : state) {
        // The last graphic is button 298, which has no text. It goes in one pass and comes back in
        // the next.
        screen.graphics.back()->sceneObject().setActive(active = !active);
        Screen::draw();
    }
}

void NothingChanges(benchmark::State& state) {
    FullScreen screen(1);
    for (auto _ : state) Screen::draw();
}

/// Rolling hills of 20,000 textured triangles that fill the screen, with their depth.
void Mesh20000(benchmark::State& state) {
    Screen::setSize(width, height);
    VertexList hills;
    for (std::uint32_t y = 0; y <= 100; ++y)
        for (std::uint32_t x = 0; x <= 100; ++x) {
            // The grid spans 7 by 12.5 units, and the waves keep its depth between 9.5 and 10.5.
            Vector3 place((x - 50.0f) * 0.07f, (y - 50.0f) * 0.125f, 10 + std::sin(x * 0.2f) * std::cos(y * 0.2f) / 2);
            std::uint32_t corner = hills.add({place, {}, Vector2(x, y) / 100.0f});
            // Corners in the first row or column have no neighbour below or to the left, so no
            // square ends there. The other 100 by 100 corners give two triangles each.
            if (x == 0 || y == 0) continue;
            // A row has 101 corners, so corner - 101 is the one below and corner - 102 the one
            // diagonally below. At x = 1, y = 1 the corner is 102 and the triangles are (0, 101,
            // 102) and (0, 102, 1).
            hills.addTriangle(corner - 102, corner - 1, corner);
            hills.addTriangle(corner - 102, corner, corner - 101);
        }
    Ref<SceneObject> eye = SceneObject::make("camera"), object = SceneObject::make("hills");
    eye->add<Camera>();
    Ref<MeshRenderer> renderer = object->add<MeshRenderer>();
    renderer->setMesh(create<Mesh>());
    renderer->mesh()->setGeometry(hills);
    std::vector<Shader::Pass> solid{{{}, Shader::Blend::opaque, true, true}};
    renderer->setSharedMaterial(create<Material>(create<Shader>("solid", solid, 2000)));
    renderer->sharedMaterial()->set("_MainTex", button(512)->texture());
    int frame = 0;
    for (auto _ : state) {
        // The angle runs through 0 to 4 degrees, so each draw finds the mesh changed.
        object->transform().setLocalEulerAngles({0, 0, float(++frame % 5)});
        Screen::draw();
    }
    eye->destroyNow(), object->destroyNow();
}

/// A frame's worth of a painter's stamps, each a pass over a layer as large as the screen.
void Stamps225(benchmark::State& state) {
    Ref<RenderTexture> layer = create<RenderTexture>(width, height);
    Ref<Texture> brush = button(60)->texture();
    Vector2 place(0);
    // Both functions hold place by reference, so one material serves all stamps. That also means
    // place has to outlive the material, as it does by being declared first.
    auto stamp = [&](const DrawItem&, Shading& shading) {
        shading.vertexStep = [&](std::size_t, Vertex& vertex, float*) {
            // Scales the corner to 50 pixels, moves it and divides by the layer's size, which
            // gives a fraction of the layer. For stamp 10, place is 14, so a corner at x = 1 ends
            // up at 64 / 640 = 0.1.
            vertex.position = {(Vector2(vertex.position) * 50.0f + place) / Vector2(width, height), 0};
        };
    };
    Ref<Material> material = create<Material>(create<Shader>("stamp", std::vector<Shader::Pass>{{stamp}}));
    for (auto _ : state)
        for (int i = 0; i < 225; ++i) place = Vector2(i * 1.4f), Drawing::pass(brush, layer, *material, 0);
}

BENCHMARK(Copy)->Unit(benchmark::kMillisecond);
BENCHMARK(EverythingMoves)
    ->ArgNames({"percent", "degrees"})
    ->Args({100, 0})
    ->Args({90, 0})
    ->Args({100, 5})
    ->MeasureProcessCPUTime()
    ->Unit(benchmark::kMillisecond);
BENCHMARK(Mesh20000)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);
BENCHMARK(Stamps225)->Unit(benchmark::kMillisecond);
BENCHMARK(OneTextChanges)->Unit(benchmark::kMillisecond);
BENCHMARK(ObjectsComeAndGo)->Unit(benchmark::kMillisecond);
BENCHMARK(NothingChanges)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace dorvo

BENCHMARK_MAIN();
