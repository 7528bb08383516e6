#pragma once

/// A module that wants to know when the person comes back to its form from another tab or window. The form's first
/// appearance doesn't count, nor does the closing of a dialog over it.
class IFormAtivavel {
public:
    virtual ~IFormAtivavel() = default;
    virtual void FormActivate() = 0;
};
