#pragma once

namespace dorvo::Tolvane {

/// What the painter and the magic photo answer. An operation checks that its engine runs, then its arguments, the
/// stroke and the history, in this order; one that is refused has changed nothing.
enum class ReturnType {
    Success,
    MissPaintMaterial,
    NotInitialize,
    NotPaintEnd,      ///< a stroke is still open
    AlreadyPaintEnd,  ///< there is none to end
    UndoEmpty,
    RedoEmpty,
    InputTexture2DIsNull,
    InputPainterTextHelperIsNull,
    InputPainterTextHelperMeshIsNull,
    InputUICameraIsNull
};

}  // namespace dorvo::Tolvane
