/*
 * Counts the steps of a long job in a total and a partial pair of numbers, and has Atualizar show
 * each change. Both Inc methods end in Avancar, the one place where a request to stop takes
 * effect.
 */
#include "nProgresso.h"
#include "nClientDataSet.h"
#include "nExcecoes.h"

namespace {
std::unique_ptr<TnFraProgresso> (*fabricar)() = nullptr;
}

void TnFraProgresso::ConfigurarProgressoTotal(int minimo, int maximo, const QString &texto)
{
    Posicao = minimo;
    Total = maximo;
    MostrarTexto(texto);
}

void TnFraProgresso::ConfigurarProgressoTotal(const TnClientDataSet &dados, const QString &texto)
{
    ConfigurarProgressoTotal(0, dados.RecordCount(), texto);
}

void TnFraProgresso::IncProgressoTotal(const QString &texto, int passo)
{
    Posicao += passo;
    // An empty text keeps the one already shown, whereas configuring replaces it even with an
    // empty one.
    if (!texto.isEmpty())
        TextoTotal = texto;
    Avancar();
}

void TnFraProgresso::ConfigurarProgressoParcial(int minimo, int maximo, const QString &texto)
{
    PosicaoParcial = minimo;
    TotalParcial = maximo;
    TextoParcial = texto;
    Atualizar();
}

void TnFraProgresso::ConfigurarProgressoParcial(const TnClientDataSet &dados, const QString &texto)
{
    ConfigurarProgressoParcial(0, dados.RecordCount(), texto);
}

void TnFraProgresso::IncProgressoParcial(const QString &texto, int passo)
{
    PosicaoParcial += passo;
    if (!texto.isEmpty())
        TextoParcial = texto;
    Avancar();
}

void TnFraProgresso::Avancar()
{
    // Updating comes first because it may let a click through to Cancelar, which then stops this
    // very step.
    Atualizar();
    if (cancelado)
        Abort();
}

// Without a factory the plain base object still counts, and shows nothing.
std::unique_ptr<TnFraProgresso> CriarProgresso() { return fabricar ? fabricar() : std::make_unique<TnFraProgresso>(); }

void SetFabricaProgresso(std::unique_ptr<TnFraProgresso> (*fabrica)()) { fabricar = fabrica; }
