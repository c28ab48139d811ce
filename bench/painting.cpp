// What painting costs on a canvas of 640 by 1136, with a soft brush of 50 pixels. `PlainBlend` is the yardstick for
// `Stroke`: it lays as many pixels as that frame's stamps cover. A frame at 60 a second has 16.7 ms.
#include <benchmark/benchmark.h>

#include <cmath>

#include "engine/drawing/Texture2D.h"
#include "engine/drawing/raster/PixelRows.h"
#include "engine/files/Folders.h"
#include "engine/scene/SceneObject.h"
#include "host/Options.h"
#include "media/magicphoto/MagicPhotoManager.h"
#include "media/paint/PainterManager.h"

namespace dorvo {
namespace {

using Magic = Tolvane::MagicPhotoManager;
using Painter = Tolvane::PainterManager;

constexpr int width = 640, height = 1136, brushSide = 50, section = 75;

Ref<Texture2D> softBrush() {
    Picture picture(brushSide, brushSide);
    for (int y = 0; y < brushSide; ++y)
        for (int x = 0; x < brushSide; ++x)
            picture.at(x, y) = {255, 60, 150, int(std::max(250 - 10 * std::hypot(x - 24.5, y - 24.5), 0.0))};
    return create<Texture2D>(std::move(picture));
}

void PlainBlend(benchmark::State& state) {
    Picture canvas(width, height, {}), brush = softBrush()->picture();
    for (auto _ : state) {
        for (int stamp = 0; stamp < 2 * section; ++stamp)
            for (int y = 0; y < brushSide; ++y)
                pixels::layOver(canvas.row(stamp + y) + stamp, brush.row(y), {}, brushSide);
        benchmark::DoNotOptimize(canvas.row(0));
    }
}

/// One frame under a fast finger: a whole section with the main and with the effect brush, and the composing.
void Stroke(benchmark::State& state) {
    Painter::Initialize(width, height, 3);
    Painter::ClearUndoRedoState();
    Ref<Texture2D> brush = softBrush();
    Component* painter = SceneObject::find("_PainterManager")->get<Painter>();
    for (auto _ : state) {
        Painter::PaintLine_MainRecordLayer(brush, brush, state.range() / 100.0f, 0.03f, {100, 100}, {145, 160});
        painter->onUpdate();
    }
    Painter::Deinitialize();
}

/// The snapshot at a stroke's beginning and the baking at its end.
void BeginAndEnd(benchmark::State& state) {
    Painter::Initialize(width, height, 3);
    Painter::SetPaintTex2D(create<Texture2D>(width, height));
    Ref<Texture2D> brush = softBrush();
    for (auto _ : state) Painter::PaintPoint_MainLayer(brush, {100, 100}, 1, 1, 0), Painter::PaintEnd();
    Painter::Deinitialize();
}

/// With two strokes from the bottom to the top.
void MagicFrame(benchmark::State& state) {
    Magic::Initialize(width, height, 3);
    Magic::SetPaintTex2D(create<Texture2D>(width, height));
    for (float x : {150, 450}) Magic::PaintTravel({x, 0}, {x, height}, 20), Magic::PaintEnd();
    for (auto _ : state) Magic::GetFinalPaintRTByTime(0.3f);
    Magic::Deinitialize();
}

BENCHMARK(PlainBlend)->Unit(benchmark::kMillisecond);
BENCHMARK(Stroke)->ArgName("percent")->Arg(100)->Arg(130)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);
BENCHMARK(BeginAndEnd)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);
BENCHMARK(MagicFrame)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace dorvo

int main(int argc, char** argv) {
    dorvo::Folders::set({.packagedAssets = dorvo::Options::read({}).content});
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
