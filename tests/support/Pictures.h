#pragma once
#include <gtest/gtest.h>

#include <string>

namespace dorvo::testing {

/// Draws the screen and compares it with tests/data/pictures/NAME.png, as a person would: single pixels and shades may
/// differ a little. What was drawn instead is written to the build folder, to be looked at and, if it is right, kept.
::testing::AssertionResult screenLooksLike(const std::string& name);

}  // namespace dorvo::testing
