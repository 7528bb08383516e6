#pragma once

/// A further base of forms that the chosen office or company doesn't concern, and for which PodeFechar means their end: they
/// aren't asked when the person chooses another one.
class IFormSemSelecao {
public:
    virtual ~IFormSemSelecao() = default;
};
