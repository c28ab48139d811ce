#pragma once

namespace dorvo::testing {

/// For a test that makes something fail: from here on exceptions may be logged. In all others that is a failure,
/// because whatever a script or a listener was still to do or to check has been lost.
void expectErrors();

}  // namespace dorvo::testing
