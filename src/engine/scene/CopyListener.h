#pragma once

namespace dorvo {

class Component;

/// For a component that has put something aside to put it back later, or made an asset for its object. That is no field
/// that scripts and templates could set; but a copy looks as changed as its original, and needs it too.
class CopyListener {
public:
    virtual ~CopyListener() = default;
    /// Called on the copy once all its parts have their fields, before any of them wakes up.
    virtual void onCopied(const Component& original) = 0;
};

}  // namespace dorvo
