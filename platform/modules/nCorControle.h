#pragma once
#include <functional>

class TField;

/// Gives the background of a field's control a colour, as tables store them: 255 is red. Missing in programs without windows.
inline std::function<void(TField &campo, int cor)> FOnColorirControle;
