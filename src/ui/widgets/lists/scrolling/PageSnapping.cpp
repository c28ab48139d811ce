/*
 * Steps from a drag through settling to snapping, driven by one call of step a frame. waitForRest
 * watches how far the content moves and then has chooseTarget fix a page, towards which step pulls
 * the view. An arrival is owed only after a drag and is reported once.
 */
#include "ui/widgets/lists/scrolling/PageSnapping.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/time/Clock.h"
#include "engine/ui/controls/ScrollRect.h"

namespace dorvo {
namespace {

constexpr float restingStep = 10;  // units a frame
constexpr double shortestWait = 0.01;

}  // namespace

void PageSnapping::beginDrag() {
    state_ = State::dragged;
    if (applies()) owesArrival_ = true;
}

void PageSnapping::endDrag() {
    state_ = State::settling;
    keepScrollTime = lastLocation = 0;
}

void PageSnapping::reset() {
    state_ = State::idle;
    owesArrival_ = false;
    pageNum = targetIndex = 0;
    targetPos = 0;
}

bool PageSnapping::step(ScrollRect& view, int axis) {
    if (!applies()) return false;
    if (state_ == State::dragged && !view.isDragging()) endDrag();  // the item that would have told has gone
    if (state_ == State::settling) waitForRest(view, axis);
    if (state_ != State::snapping) return false;
    // The share of the remaining way covered in this frame: smooting 10 and a delta of 0.02 give a
    // fifth. The clamp keeps a long frame from overshooting.
    float pull = std::clamp(static_cast<float>(Clock::delta()) * smooting, 0.0f, 1.0f);
    view.setNormalizedPosition(axis, std::lerp(view.normalizedPosition(axis), targetPos, pull));
    return std::abs(view.normalizedPosition(axis) - targetPos) < distanceEnd && std::exchange(owesArrival_, false);
}

void PageSnapping::waitForRest(const ScrollRect& view, int axis) {
    keepScrollTime += Clock::realDelta();
    float location = view.content()->anchoredPosition()[axis], last = std::exchange(lastLocation, location);
    // The first frame after a drag only records a location, as there is nothing to compare it
    // with. After that, a move from 400 to 408 counts as slow enough and one to 412 doesn't.
    if (last == 0 || std::abs(location - last) >= restingStep || keepScrollTime < shortestWait) return;
    state_ = State::snapping;
    chooseTarget(view.normalizedPosition(axis), axis);
}

/// Halfway between two pages it takes the earlier one.
void PageSnapping::chooseTarget(float position, int axis) {
    // On the vertical axis the first page is at 1, so the share is turned round.
    auto fromStart = [&](double share) { return axis == 0 ? share : 1 - share; };
    double lastPage = pageNum - 1;
    // With 5 pages on axis 0, position 0.4 gives ceil(1.6 - 0.5) = 2 and a target of 0.5. The
    // division below needs more than one page, which step has checked through applies.
    targetIndex = static_cast<std::int32_t>(std::clamp(std::ceil(fromStart(position) * lastPage - 0.5), 0.0, lastPage));
    targetPos = static_cast<float>(fromStart(targetIndex / lastPage));
}

}  // namespace dorvo
