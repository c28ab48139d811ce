// What a frame pays for touch and layout on a full screen: 400 graphics, 300 of which can be touched, six levels deep.
#include <benchmark/benchmark.h>

#include "engine/object/ClassOf.h"
#include "engine/scene/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/events/EventSystem.h"
#include "engine/ui/events/GraphicRaycaster.h"
#include "engine/ui/layout/ContentSizeFitter.h"
#include "engine/ui/layout/LayoutPass.h"
#include "engine/ui/layout/LineLayoutGroup.h"

namespace dorvo {
namespace {

/// Lists of rows, each a button with a name, laid out by their texts.
struct FullScreen {
    Ref<SceneObject> root = SceneObject::makeRect("UI Root");
    std::vector<Ref<Text>> names;

    FullScreen() {
        root->add<Canvas>();
        root->add<GraphicRaycaster>();
        // Ten lists of ten rows, each row with three images and a text: 400 graphics. The texts
        // are no hit targets, which leaves 300.
        for (int i = 0; i < 10; ++i) {
            // The root, two plain levels, the list, the row and its contents make the six levels.
            Ref<SceneObject> list = below(below(below(root)));
            list->add<VerticalLayoutGroup>()->setSpacing(2);
            list->add<ContentSizeFitter>()->setFit(1, ContentSizeFitter::Fit::preferred);
            for (int j = 0; j < 10; ++j) {
                Ref<SceneObject> row = below(list);
                row->add<Image>();
                row->add<HorizontalLayoutGroup>();
                below(row)->add<Image>();
                below(row)->add<Image>();
                names.push_back(below(row)->add<Text>());
                names.back()->setText("第" + std::to_string(j) + "关 Start");
                names.back()->setHitTarget(false);
            }
        }
        // Settles the tree once, so that no benchmark pays for its first layout.
        LayoutPass::run();
    }
    // Destroyed outright, so that the next benchmark doesn't run beside this tree.
    ~FullScreen() { root->destroyNow(); }
    static Ref<SceneObject> below(const Ref<SceneObject>& above) {
        return SceneObject::makeRect("x", above->rectTransform());
    }
};

// The search is given only a point and finds the screen by itself; the variable just has to stay
// alive.
void ObjectUnderTheMouse(benchmark::State& state) {
    FullScreen screen;
    for (auto _ : state)
        benchmark::DoNotOptimize(EventSystem::objectAt({1, 1}));  // beside everything: the longest search
}
void LayoutAfterATextHasChanged(benchmark::State& state) {
    FullScreen screen;
    int count = 0;
    for (auto _ : state) {
        // Goes round the 100 names, and each gets a new text on every visit: the first one "0",
        // then "100". A repeated text might leave nothing to lay out.
        screen.names[count % 100]->setText(std::to_string(count));
        ++count;
        LayoutPass::run();
    }
}
// The base for the benchmark above: the constructor has already done the layout, and nothing
// changes after it.
void LayoutWithoutAChange(benchmark::State& state) {
    FullScreen screen;
    for (auto _ : state) LayoutPass::run();
}

BENCHMARK(ObjectUnderTheMouse)->Unit(benchmark::kMicrosecond);
BENCHMARK(LayoutAfterATextHasChanged)->Unit(benchmark::kMicrosecond);
BENCHMARK(LayoutWithoutAChange)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace dorvo

BENCHMARK_MAIN();
