// How long a frame of a full screen takes: 300 images and 100 texts at 640 by 1136. `Copy` is the yardstick: a plain
// copy of as many pixels.
#include <benchmark/benchmark.h>

#include <cmath>

#include "engine/drawing/Screen.h"
#include "engine/object/ClassOf.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace dorvo {
namespace {

constexpr int width = 640, height = 1136;

/// A round button with soft edges.
Ref<Sprite> button(int size) {
    Picture picture(size, size);
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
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
        for (int i = 0; i < 299; ++i) {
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
        object->rectTransform()->setAnchorMin({0, 0});
        object->rectTransform()->setAnchorMax({0, 0});
        object->rectTransform()->setAnchoredPosition({x, y});
        object->rectTransform()->setSizeDelta({across, up});
        Ref<T> graphic = object->add<T>();
        graphics.push_back(graphic);
        return graphic;
    }
    void move(int frame) {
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
        benchmark::DoNotOptimize(to.pixels.data());
        benchmark::ClobberMemory();
    }
}

void EverythingMoves(benchmark::State& state) {
    FullScreen screen(state.range(0) / 100.0f);
    int frame = 0;
    for (auto _ : state) {
        screen.move(++frame);
        Screen::draw();
    }
    state.counters["part of a frame"] =
        benchmark::Counter(1.0 / 30, benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
}

void OneTextChanges(benchmark::State& state) {
    FullScreen screen(1);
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
        screen.graphics.back()->sceneObject().setActive(active = !active);
        Screen::draw();
    }
}

void NothingChanges(benchmark::State& state) {
    FullScreen screen(1);
    for (auto _ : state) Screen::draw();
}

BENCHMARK(Copy)->Unit(benchmark::kMillisecond);
BENCHMARK(EverythingMoves)->ArgName("percent")->Arg(100)->Arg(90)->Unit(benchmark::kMillisecond);
BENCHMARK(OneTextChanges)->Unit(benchmark::kMillisecond);
BENCHMARK(ObjectsComeAndGo)->Unit(benchmark::kMillisecond);
BENCHMARK(NothingChanges)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace dorvo

BENCHMARK_MAIN();
