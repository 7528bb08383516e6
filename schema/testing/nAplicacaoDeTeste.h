#pragma once
#include "nProjeto.h"

struct LinhaDeComandoDeTeste {
    char Nome[6] = "teste", *Argumentos[2] = {Nome, nullptr};
    int Quantos = 1;
};

/// What windows need, for as long as it exists. The programs' own TnAplicacao shows an error that rises from an event and brings
/// real dialogs; under a plain QApplication the error reaches the test.
template <class Aplicacao = TnAplicacao> class AplicacaoDeTeste : LinhaDeComandoDeTeste, public Aplicacao {
public:
    AplicacaoDeTeste() : Aplicacao(Quantos, Argumentos) {}
};

/// A fixture whose tests share one.
template <class Fixture, class Aplicacao = TnAplicacao> class ComJanelas : public Fixture {
protected:
    static void SetUpTestSuite() { new AplicacaoDeTeste<Aplicacao>; }
    static void TearDownTestSuite() { delete qApp; }
};
