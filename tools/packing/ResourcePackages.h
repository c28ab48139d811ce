#pragma once
#include "Writers.h"

namespace dorvo::packing {

/// The built-in resources as asset packages, which is how phones open them and how updates replace them.
///
/// The files of one name make one package: "dressup/card.png" and "dressup/card.template" become
/// "res/ui/dressup/card.resbundle". It also holds all that they refer to, so it changes when one of those does, and
/// never shows an older picture that is built into the app. The sprites of an atlas come with that alone. The
/// configuration, the app's own texts and what can't become an asset stay out.
NamedFiles resourcePackages(const NamedFiles& resources);

/// Fails for a name with any dot but that of its ending: patches are looked up by the name up to its last dot, so they
/// would miss it.
void requireOneDot(const std::string& name);

}  // namespace dorvo::packing
