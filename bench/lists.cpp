// A frame of a long list that is flung, drawing included, beside the same picture made of plain images and texts that
// only move. `jump` fills every item anew in each frame.
#include <benchmark/benchmark.h>

#include "engine/drawing/Screen.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/RectMask.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/ScrollRect.h"
#include "resources/DorvoObjectPool.h"
#include "ui/widgets/lists/DorvoItemRender.h"
#include "ui/widgets/lists/scrolling/DorvoGridScroll.h"

using namespace dorvo;

namespace {

// Builds the same picture in two ways and times its frames with drawing. `plain` shifts a fixed
// set of cells, while `scrolled` has a DorvoGridScroll fill its items from a pool whose pattern is
// one such cell. Both get window, content and cells from Stage, so what differs is the work of the
// list. A row is 1120 / 14 = 80 high, and both keep one row more than fits.
constexpr int width = 640, height = 1120, rows = 14, rowHeight = height / rows;

// Anchors and pivot all lie in the upper left corner, where y grows upwards: a place further down
// in the parent has a negative y.
Ref<SceneObject> topLeft(const Ref<SceneObject>& parent, Vector2 place, Vector2 size) {
    Ref<SceneObject> object = SceneObject::makeRect("one", parent->rectTransform());
    RectTransform& rectangle = *object->rectTransform();
    rectangle.setAnchorMin({0, 1}), rectangle.setAnchorMax({0, 1}), rectangle.setPivot({0, 1});
    rectangle.setAnchoredPosition(place), rectangle.setSizeDelta(size);
    return object;
}

struct Stage {
    int columns;
    Ref<SceneObject> root = SceneObject::makeRect("root"), window, content;

    explicit Stage(int across) : columns(across) {
        Clock::setStep(0.03);
        Screen::setSize(width, height);
        root->add<Canvas>();
        window = topLeft(root, {0, 0}, {width, height});
        window->add<RectMask>();
        content = topLeft(window, {0, 0}, {width, height});
    }
    // Window, content and cells all hang below the root, so destroying it clears the scene for the
    // next benchmark.
    ~Stage() { root->destroyNow(); }

    Ref<SceneObject> cell(const Ref<SceneObject>& parent, int entry) const {
        Vector2 size(width / columns, rowHeight);
        // Entries run from left to right, then down. With 4 columns a cell is 160 by 80, and entry
        // 6 falls in column 2 of row 1, at (320, -80).
        Ref<SceneObject> object = topLeft(parent, Vector2(entry % columns, -(entry / columns)) * size, size);
        // The image has to be made before the label: `scrolled` finds the text of an item as its
        // child 1.
        topLeft(object, {3, -3}, size - 6.0f)->add<Image>()->setColor({1, 0.8f, 0.9f, 0.9f});
        Ref<Text> label = topLeft(object, {10, -20}, size - 20.0f)->add<Text>();
        label->setFontSize(24);
        name(*label, entry);
        return object;
    }
    static void name(Text& label, int entry) { label.setText("好友 " + std::to_string(entry)); }
    // A greater y lifts the content, which brings lower rows into the window.
    void scrollTo(int y) const { content->rectTransform()->setAnchoredPosition({0, y}); }
};

void plain(benchmark::State& bench, int columns) {
    Stage stage(columns);
    // The additional row fills the gap at the bottom while the top row is partly pushed out.
    for (int entry = 0; entry < (rows + 1) * columns; ++entry) stage.cell(stage.content, entry);
    int y = 0;
    for (auto _ : bench) {
        // Wrapping at one row height keeps the window covered: y goes 47, then 94 % 80 = 14, and
        // never passes 79.
        stage.scrollTo(y = (y + 47) % rowHeight);
        World::frame();
    }
}

void scrolled(benchmark::State& bench, int columns, int entries, int step) {
    Stage stage(columns);
    // The pattern hangs below the root and not in the content, and is switched off, so it doesn't
    // show up in the picture itself.
    Ref<SceneObject> pattern = stage.cell(stage.root, 0);
    pattern->setActive(false);
    // The pool's two names must match the list's s_createItemRenderer and bindPop below, and it is
    // set up before the list gets its data.
    DorvoObjectPool::addPool("cell", pattern, "bench");
    stage.window->add<ScrollRect>()->setContent(stage.content->rectTransform());
    Ref<DorvoGridScroll> list = stage.window->add<DorvoGridScroll>();
    list->setViewportCol(columns), list->setViewportRow(rows);
    list->setItemWidth(width / columns), list->setItemHeight(rowHeight);
    list->s_createItemRenderer = "cell", list->bindPop = "bench";
    list->setDataProviderLua(0, entries);
    // The list has 30 untimed frames to fill itself. The comparison holds only if it then has as
    // many items as `plain` has cells, 15 for one column and 60 for four. After SkipWithError the
    // timed loop doesn't run, but the pool is still removed.
    for (int frame = 0; frame < 30; ++frame) World::frame();
    if (std::ssize(list->items()) != (rows + 1) * columns) bench.SkipWithError("the list wasn't filled");

    int y = 0;
    for (auto _ : bench) {
        // The remainder keeps the window within the list: 5,000 entries in 4 columns make 1,250
        // rows, so y stays below 1250 * 80 - 1120 = 98,880. A step of 4747 passes 59 rows, far
        // more than the 15 in use, so no entry stays in view.
        stage.scrollTo(y = (y + step) % (entries / columns * rowHeight - height));
        list->onScroll(true);
        // In place of the scripts.
        for (const Ref<DorvoItemRender>& item : list->items())
            stage.name(*item->getChild(1)->sceneObject().get<Text>(), item->dataID);
        World::frame();
    }
    // Done while the pattern still exists, and with the values given to addPool, since the next
    // run registers "cell" with a pattern of its own.
    DorvoObjectPool::removePool("cell", pattern, "bench");
}

}  // namespace

BENCHMARK_CAPTURE(plain, list, 1)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();
BENCHMARK_CAPTURE(scrolled, list, 1, 10000, 47)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();
BENCHMARK_CAPTURE(plain, grid, 4)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();
BENCHMARK_CAPTURE(scrolled, grid, 4, 5000, 47)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();
BENCHMARK_CAPTURE(scrolled, jump, 4, 5000, 4747)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();

BENCHMARK_MAIN();
