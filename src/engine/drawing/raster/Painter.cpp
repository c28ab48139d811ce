/*
 * Records fills, depth clears and figures as jobs, then replays them into the surface in the order
 * they came. `paint` cuts the rows around the areas into bands, and `paintArea` runs the job list
 * for the part of an area inside a band, so threads share the list but write different rows.
 * `hasDepths_` is followed while recording, so a job already knows whether it has depths to test
 * before painting starts.
 */
#include "engine/drawing/raster/Painter.h"

#include <memory>

#include "engine/drawing/raster/Depths.h"
#include "engine/drawing/raster/PixelRows.h"
#include "engine/drawing/raster/Rectangles.h"
#include "engine/drawing/raster/Triangles.h"
#include "engine/threads/Parallel.h"

namespace dorvo {
namespace {

/// The rows of a band: with their depths they stay in the processor's cache while everything is painted over them.
constexpr int bandHeight = 96;
constexpr float farthest = 1 + 1e-5f;  // what stands on the far plane is still seen

}  // namespace

/// Each thread has its own.
struct Painter::Tools {
    PixelQueue queue;
    Rectangles rectangles;
};

void Painter::fill(PixelRect rect, Color32 color) {
    if (surface_.channels == Surface::Channels::rgb) color.a = 255;
    if (surface_.channels != Surface::Channels::none) jobs_.push_back({Job::Kind::fill, rect, color});
}

void Painter::clearDepth(PixelRect rect) {
    if (!hasDepths_) return;
    jobs_.push_back({Job::Kind::clearDepth, rect});
    // Once the whole surface is cleared nothing can hide a figure, so later ones skip the depth
    // test until one writes depths again.
    hasDepths_ = !rect.covers(surface_.all());
}

void Painter::draw(const Figure& figure) {
    if (figure.bounds.isEmpty()) return;
    if (figure.depthWrite && surface_.hasDepth) {
        // `resize` fills only what it adds, so depths from before stay. It comes before the job is
        // made, so a figure that writes depths and asks for the test also tests against its own
        // shapes.
        surface_.depth.resize(surface_.picture.pixels.size(), farthest);
        hasDepths_ = true;
    }
    jobs_.push_back({Job::Kind::draw, figure.bounds, {}, &figure, figure.depthTest && hasDepths_});
}

/// Waking the other threads costs about as much as laying a million plain pixels.
bool Painter::isWorthThreads(const std::vector<PixelRect>& areas) const {
    std::int64_t work = 0;
    for (const Job& job : jobs_)
        for (const PixelRect& area : areas)
            if (job.figure) work += job.bounds.inside(area).area() * (job.figure->isPlain() ? 1 : 8);
    return work > 2'000'000;
}

void Painter::paint(const std::vector<PixelRect>& areas) {
    PixelRect around;
    for (const PixelRect& area : areas) around = around.with(area.inside(surface_.all()));
    if (around.isEmpty()) return;
    // Rounded up: 200 rows give 295 / 96 = 3 bands, of 96, 96 and 8 rows.
    int bands = (around.height() + bandHeight - 1) / bandHeight;
    Parallel::forEach(bands, isWorthThreads(areas), [&](int band) {
        thread_local auto tools = std::make_unique<Tools>();
        int bottom = around.bottom + band * bandHeight;
        PixelRect rows = around.inside({around.left, bottom, around.right, bottom + bandHeight});
        for (const PixelRect& area : areas) paintArea(area.inside(rows), *tools);
        // Thrown only after the band's areas are done. The exchange empties `error`, or this
        // thread's next band would throw it again.
        if (tools->queue.error) std::rethrow_exception(std::exchange(tools->queue.error, nullptr));
    });
}

void Painter::paintArea(const PixelRect& area, Tools& tools) {
    if (area.isEmpty()) return;
    for (const Job& job : jobs_) {
        PixelRect rect = job.bounds.inside(area);
        if (rect.isEmpty()) continue;
        if (job.kind == Job::Kind::draw) {
            paintFigure(job, rect, tools);
            continue;
        }
        for (int y = rect.bottom; y < rect.top; ++y) {
            std::size_t first = std::size_t(y) * surface_.picture.width() + rect.left;
            if (job.kind == Job::Kind::fill)
                pixels::fill(&surface_.picture.pixels[first], job.color, rect.width());
            else
                std::fill_n(&surface_.depth[first], rect.width(), farthest);
        }
    }
}

void Painter::paintFigure(const Job& job, const PixelRect& area, Tools& tools) {
    PixelQueue& queue = tools.queue;
    queue.begin(surface_, *job.figure, job.testsDepth);
    if (leavesOnlyDepths(queue)) return paintDepths(queue, area), queue.flush();
    for (const Figure::Shape& shape : job.figure->shapes) {
        if (shape.top <= area.bottom || shape.bottom >= area.top) continue;
        if (shape.isRectangle)
            tools.rectangles.paint(queue, shape, area);
        else
            paintTriangle(queue, shape, area);
    }
    // `begin` drops whatever is still queued, and a flush reads the queue's current figure, so the
    // rest must go out before the next job.
    queue.flush();
}

}  // namespace dorvo
