#pragma once
#include <gtest/gtest.h>

#include <string>

#include "engine/drawing/Picture.h"

namespace dorvo::testing {

/// Draws the screen and compares it with tests/data/pictures/NAME.png, as a person would: single pixels and shades may
/// differ a little. What was drawn instead is written to the build folder, to be looked at and, if it is right, kept.
::testing::AssertionResult screenLooksLike(const std::string& name);
/// The same for a picture that another program has drawn. `tolerance` is the share of its pixels that may differ.
::testing::AssertionResult looksLike(const Picture& drawn, const std::string& name, double tolerance);

}  // namespace dorvo::testing
