#pragma once

/// -1, 0 or 1, as the payroll's ordering functions answer. For several keys: Ordem(std::tie(…), std::tie(…)).
template <class T> int Ordem(const T &a, const T &b) { return a == b ? 0 : a > b ? 1 : -1; }
