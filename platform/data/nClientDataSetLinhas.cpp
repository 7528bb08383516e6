// The client dataset: the visible rows, and moving among them.
#include "nClientDataSet.h"
#include "nDMConexao.h"
#include "nFiltro.h"
#include "nPosicaoLida.h"
#include <QScopedValueRollback>

size_t TnClientDataSet::Visiveis() const
{
    AjustarFaixa();
    return faixaAte - faixaDe;
}

uint32_t TnClientDataSet::LinhaEm(size_t numero) const { return Lista()[faixaDe + numero]; }

// Works out where the range begins and ends in the current list, again only when the list has
// another version. faixaAte is exclusive. If the end of the range lies before its beginning, say 3
// against 5, the maximum makes both 5 and Visiveis gives 0 instead of wrapping around.
void TnClientDataSet::AjustarFaixa() const
{
    if (versaoFaixa == VersaoLista())
        return;
    versaoFaixa = VersaoLista();
    faixaDe = comFaixa ? dados->Posicao(indice->Ordem, Lista(), faixaInicio, false) : 0;
    faixaAte = comFaixa ? std::max(faixaDe, dados->Posicao(indice->Ordem, Lista(), faixaFim, true)) : Lista().size();
}

// The result counts from the start of the range: place 12 in the list is 2 when the range begins
// at 10. SIZE_MAX means that the row is outside the range or not in the list.
size_t TnClientDataSet::PosicaoDe(uint32_t outra) const
{
    AjustarFaixa();
    const size_t numero = dados->Posicao(indice->Ordem, Lista(), outra);
    return numero < faixaDe || numero >= faixaAte || Lista()[numero] != outra ? SIZE_MAX : numero - faixaDe;
}

void TnClientDataSet::AjustarPosicao() const
{
    if (versaoPosicao == VersaoLista())
        return;
    versaoPosicao = VersaoLista();
    AjustarFaixa();
    // If the row is no longer visible, posicao keeps its last value.
    if (linha != TnTabelaMem::Nenhuma)
        if (const size_t achada = PosicaoDe(linha); achada != SIZE_MAX)
            posicao = achada;
}

bool TnClientDataSet::NaFaixa(uint32_t outra) const
{
    return !comFaixa || (dados->Comparar(indice->Ordem, outra, faixaInicio) >= 0 && dados->Comparar(indice->Ordem, outra, faixaFim) <= 0);
}

Variant TnClientDataSet::ValorDaLinha(uint32_t outra, const TField &campo) const
{
    if (!campo.Calculado)
        return campo.DataType == ftBlob ? Ler(campo.coluna, Coluna(campo).Celula(outra)) : Coluna(campo).Valor(outra);
    return NaLinha(outra, [&] { return campo.AsVariant(); });
}

bool TnClientDataSet::PassaNoFiltro(uint32_t outra) const
{
    if (!filtrado)
        return true;
    // The written condition comes first, so the handler is asked only about rows that already
    // passed it.
    if (filtro && !filtro->Aceita(outra))
        return false;
    return !OnFilterRecord || NaLinha(outra, [&] { return OnFilterRecord(const_cast<TnClientDataSet &>(*this)); });
}

void TnClientDataSet::RefazerVisao()
{
    versaoFaixa = versaoPosicao = UINT64_MAX;
    // The old view is switched off first, because the loop below uses the bounds of the range as
    // places in the index.
    comVisao = false;
    if (!filtrado || !(filtro || OnFilterRecord))
        return;
    AjustarFaixa();
    std::vector<uint32_t> passam;
    for (size_t i = faixaDe, ate = faixaAte; i < ate; ++i)
        if (const uint32_t outra = indice->Linhas[i]; PassaNoFiltro(outra))
            passam.push_back(outra);
    visao.Atribuir(passam);
    comVisao = true;
    visaoInteira = !comFaixa;
    // The bounds now have to be places in the view instead of the index, so they are marked as
    // outdated again.
    versaoFaixa = versaoPosicao = UINT64_MAX;
    ++versaoVisao;
}

void TnClientDataSet::MudarFaixa()
{
    // A handler may answer otherwise from one range to the next; a written condition doesn't.
    if (comVisao && visaoInteira && !OnFilterRecord && !temCalculados)
        versaoFaixa = versaoPosicao = UINT64_MAX;
    else
        RefazerVisao();
}

void TnClientDataSet::IncluirNaVisao(uint32_t primeira)
{
    // Without an order new rows belong at the end, and only they need the filter. In an order they
    // may belong anywhere, so the view is rebuilt.
    if (!comVisao || !indice->Ordem.Partes.empty()) {
        RefazerVisao();
        return;
    }
    for (uint32_t nova = primeira; nova < dados->Total(); ++nova)
        if (PassaNoFiltro(nova))
            visao.Inserir(visao.size(), nova);
    ++versaoVisao;
    if (SemLinha() && !Editando() && !visao.empty())
        First(); // the filter had let nothing through so far
}

// Has to run before the values change: the row is found in the view by its order, and with new
// values it would be looked for in the wrong place. What it notes, ordemMuda, visaoAntes and
// posicaoAntes, is used by DepoisDeMudar. Without a list of values the order counts as changed.
void TnClientDataSet::AntesDeMudar(uint32_t outra, const std::vector<std::pair<int, TnCelula>> *valores)
{
    if (!Active())
        return;
    ordemMuda = !valores || std::ranges::any_of(*valores, [&](const auto &valor) { return indice->Ordem.Usa(valor.first); });
    if (comVisao) {
        visaoAntes = dados->Posicao(indice->Ordem, visao, outra);
        if (visaoAntes == visao.size() || visao[visaoAntes] != outra)
            visaoAntes = SIZE_MAX;
    }
    if (outra == linha) {
        AjustarPosicao();
        posicaoAntes = posicao;
    }
}

void TnClientDataSet::DepoisDeMudar(uint32_t outra)
{
    if (!Active())
        return;
    if (comVisao) {
        const bool estava = visaoAntes != SIZE_MAX, esta = dados->Viva(outra) && (visaoInteira || NaFaixa(outra)) && PassaNoFiltro(outra);
        // A row that stays in the view and keeps its order columns needs no move. Otherwise it is
        // taken out before its new place is sought, so that the search runs over rows that are
        // still in order.
        if (estava != esta || (esta && ordemMuda)) {
            if (estava)
                visao.Remover(visaoAntes);
            if (esta)
                visao.Inserir(dados->Posicao(indice->Ordem, visao, outra), outra);
            ++versaoVisao;
        }
    }
    if (linhaCalculada == outra)
        calculoValido = false;
    if (outra == linha && !(comVisao ? PosicaoDe(outra) != SIZE_MAX : dados->Viva(outra) && NaFaixa(outra)))
        Reposicionar(posicaoAntes); // the next row comes under the cursor
    else if (SemLinha() && !Editando())
        Reposicionar(0); // the first row of an empty view
}

void TnClientDataSet::DepoisDeEsvaziar()
{
    visao = {};
    ++versaoVisao;
    linha = linhaEmEdicao = TnTabelaMem::Nenhuma;
    bof = eof = true;
    if (Editando())
        estado = dsBrowse;
    const auto ouvintes = observadores;
    for (TnObservadorDados *observador : ouvintes)
        observador->LinhasPerdidas(*this);
}

// ---- moving

void TnClientDataSet::IrPara(uint32_t destino, bool novoBof, bool novoEof)
{
    linha = destino;
    bof = novoBof;
    eof = novoEof;
    // The position isn't known yet; the outdated version makes AjustarPosicao look for it when it
    // is needed.
    versaoPosicao = UINT64_MAX;
}

// Goes to a place among the visible rows, at most the last: 7 of 5 rows gives position 4, and
// SIZE_MAX the last row. With no rows the cursor has none, and bof and eof are both true.
// Otherwise both are cleared, so First and Last set theirs afterwards.
void TnClientDataSet::Reposicionar(size_t destino)
{
    const size_t total = Visiveis();
    if (total == 0) {
        IrPara(TnTabelaMem::Nenhuma, true, true);
        return;
    }
    posicao = std::min(destino, total - 1);
    linha = LinhaEm(posicao);
    bof = eof = false;
    versaoPosicao = comVisao ? versaoVisao : indice->Versao;
}

void TnClientDataSet::Sincronizar()
{
    for (TnClientDataSet *detalhe : detalhes)
        detalhe->SeguirMestre();
}

void TnClientDataSet::Avisar(void (TnObservadorDados::*aviso)(TnClientDataSet &))
{
    // While controls are disabled nothing is sent; EnableControls makes up for it with a single
    // DadosMudaram, whatever the notices were.
    if (controlesDesligados > 0) {
        mudouSemControles = true;
        return;
    }
    const auto ouvintes = observadores; // one may leave while it is told
    for (TnObservadorDados *observador : ouvintes)
        (observador->*aviso)(*this);
}

/// The rows belong to other cursors too, and to whoever looks at those.
void TnClientDataSet::AvisarLinhas()
{
    if (dados->Cursores().size() == 1 && observadores.empty())
        return;
    const auto cursores = dados->Cursores();
    for (TnClientDataSet *cursor : cursores)
        if (cursor->Active())
            cursor->Avisar(&TnObservadorDados::DadosMudaram);
}

void TnClientDataSet::AvisarConfiguracao(TField &campo)
{
    const auto ouvintes = observadores;
    for (TnObservadorDados *observador : ouvintes)
        observador->CampoConfigurado(*this, campo);
}

void TnClientDataSet::EnableControls()
{
    // Calls can be nested, and only the one that brings the count to 0 sends the notice. A call
    // without a matching disable is ignored.
    if (controlesDesligados == 0 || --controlesDesligados > 0)
        return;
    if (std::exchange(mudouSemControles, false))
        Avisar(&TnObservadorDados::DadosMudaram);
}

void TnClientDataSet::First()
{
    Exigir(Active(), "O conjunto de dados está fechado.");
    CheckBrowseMode();
    if (BeforeScroll)
        BeforeScroll(*this);
    Reposicionar(0);
    bof = true;
    Sincronizar();
    if (AfterScroll)
        AfterScroll(*this);
    Avisar(&TnObservadorDados::RegistroMudou);
}

void TnClientDataSet::Last()
{
    Exigir(Active(), "O conjunto de dados está fechado.");
    CheckBrowseMode();
    // Without this the cursor would stop at the last row loaded so far.
    FetchAll();
    if (BeforeScroll)
        BeforeScroll(*this);
    Reposicionar(SIZE_MAX);
    eof = true;
    Sincronizar();
    if (AfterScroll)
        AfterScroll(*this);
    Avisar(&TnObservadorDados::RegistroMudou);
}

void TnClientDataSet::Next() { MoveBy(1); }
void TnClientDataSet::Prior() { MoveBy(-1); }

// Moves as far as the rows allow and returns the steps really made. From position 2 of 5 rows, a
// distance of 10 asks for 12, ends at 4 and returns 2, with eof true. Reaching the first or last
// row exactly sets neither bof nor eof; only going past it does.
int TnClientDataSet::MoveBy(int distancia)
{
    Exigir(Active(), "O conjunto de dados está fechado.");
    if (Editando())
        CheckBrowseMode();
    if (distancia == 0 || SemLinha())
        return 0;
    if (BeforeScroll)
        BeforeScroll(*this);
    AjustarPosicao();
    // Packets are loaded until the target is among the visible rows or none are left. One packet
    // may add nothing visible under a filter, hence the loop.
    while (resultado && posicao + size_t(std::max(distancia, 0)) >= Visiveis() && GetNextPacket()) {
    }
    // In an order, loaded rows may have come before the current one and moved its position.
    AjustarPosicao();
    const auto total = ptrdiff_t(Visiveis());
    const auto desejada = ptrdiff_t(posicao) + distancia;
    const auto nova = std::clamp<ptrdiff_t>(desejada, 0, total - 1);
    const int andou = int(nova - ptrdiff_t(posicao));
    posicao = size_t(nova);
    linha = LinhaEm(posicao);
    bof = desejada < 0;
    eof = desejada >= total;
    if (!detalhes.empty())
        Sincronizar();
    if (AfterScroll)
        AfterScroll(*this);
    if (!observadores.empty())
        Avisar(&TnObservadorDados::RegistroMudou);
    return andou;
}

int TnClientDataSet::RecordCount() const { return Active() ? int(Visiveis()) : 0; }

int TnClientDataSet::RecNo() const
{
    if (SemLinha())
        return 0;
    AjustarPosicao();
    return int(posicao) + 1;
}

void TnClientDataSet::SetRecNo(int numero) { MoveBy(numero - RecNo()); }

// A bookmark is a row number; the row must still be alive and also visible under the present range
// and filter.
bool TnClientDataSet::BookmarkValid(TBookmark marca) const { return dados->Viva(marca) && PosicaoDe(marca) != SIZE_MAX; }

bool TnClientDataSet::GotoBookmark(TBookmark marca)
{
    CheckBrowseMode();
    if (!BookmarkValid(marca))
        return false;
    if (BeforeScroll)
        BeforeScroll(*this);
    IrPara(marca);
    Sincronizar();
    if (AfterScroll)
        AfterScroll(*this);
    Avisar(&TnObservadorDados::RegistroMudou);
    return true;
}

void TnClientDataSet::RestoreBookmark()
{
    if (marcas.empty())
        return;
    const TBookmark marca = marcas.back();
    // The bookmark leaves the stack even when its row can't be reached any more.
    marcas.pop_back();
    GotoBookmark(marca);
}

void TnClientDataSet::ForEach(const std::function<void()> &procedimento)
{
    const TBookmark marca = GetBookmark();
    FetchAll();
    First();
    // Writing the column of the order or of the filter moves rows, and a deletion brings the next one under the cursor.
    std::vector<uint32_t> linhas(Visiveis());
    for (size_t i = 0; i < linhas.size(); ++i)
        linhas[i] = LinhaEm(i);
    for (size_t i = 0; i < linhas.size(); ++i) {
        // First already stands on the first row and has raised its scroll events, so they are
        // raised here only from the second on.
        if (i > 0) {
            Exigir(Active(), "O conjunto de dados está fechado.");
            CheckBrowseMode();
            // Deleted rows are skipped, but one that has meanwhile left the filter or the range is
            // still visited.
            if (!dados->Viva(linhas[i]))
                continue;
            if (BeforeScroll)
                BeforeScroll(*this);
            IrPara(linhas[i]);
            // While the list is unchanged, the row is still at number i, which spares the search
            // for its position.
            if (i < Visiveis() && LinhaEm(i) == linha) {
                posicao = i;
                versaoPosicao = VersaoLista();
            }
            if (!detalhes.empty())
                Sincronizar();
            if (AfterScroll)
                AfterScroll(*this);
            if (!observadores.empty())
                Avisar(&TnObservadorDados::RegistroMudou);
        }
        procedimento();
    }
    if (!GotoBookmark(marca))
        First();
}

namespace {

thread_local std::pair<const TnClientDataSet *, int> lidaAgora;

}

int PosicaoLida(const TnClientDataSet &dados) { return lidaAgora.first == &dados ? lidaAgora.second : -1; }

void TnClientDataSet::NaPosicao(int numero, const std::function<void()> &leitura)
{
    if (numero < 0 || size_t(numero) >= Visiveis())
        return;
    // The previous value returns at the end, also after an exception, so one reading may run
    // inside another. Outside a reading, or for another dataset, PosicaoLida answers -1.
    const QScopedValueRollback marca(lidaAgora, {this, numero});
    NaLinha(LinhaEm(size_t(numero)), leitura);
}

// Goes through the loaded rows that are alive, whatever the range and the filter, and without
// moving the cursor through scroll events.
void TnClientDataSet::EmTodas(const std::function<void()> &leitura) const
{
    for (uint32_t outra = 0; outra < dados->Total(); ++outra)
        if (dados->Viva(outra))
            NaLinha(outra, leitura);
}
