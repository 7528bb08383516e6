#pragma once
#include "nNumerosLctoCtb.h"
#include "nUtilCache_U.h"

namespace nUtilControleLctoPadrao_U {

/// Entries that a company keys again and again. Each row of a programme fills one new entry, and a saved entry is copied into
/// the later months of a period.
///
///     auto &padrao = ControleLctoPadrao();
///     padrao.CodigoEmpresa = empresa;
///     padrao.CodigoLctoProgramado = programa;
///     padrao.CdsLctoProg = &lancamentos;
///     padrao.VerificarCarregarDados();            // the first row; for each further entry:
///     if (padrao.VerificarSequencia(true))
///         padrao.VerificarCarregarDados();
class TnUtilControleLctoPadrao {
public:
    TnUtilControleLctoPadrao() = default;
    TnUtilControleLctoPadrao(int64_t codigoEmpresa, int64_t codigoEstab, TDateTime) : CodigoEmpresa(codigoEmpresa), CodigoEstab(codigoEstab)
    {}

    int64_t CodigoEmpresa = 0;
    int64_t CodigoLctoProgramado = 0;
    TnClientDataSet *CdsLctoProg = nullptr; ///< the caller's entries, on the one in question; set it before each call

    // What all entries get. The person keys what is empty here.
    int64_t CodigoEstab = 0; ///< for rows that ask for it; 0 leaves it to the person
    int64_t CodigoFilial = 0;
    TDateTime DataLanc;
    QString Lote, TipoLancamento, NumeroDOcumento;

    bool LancaProg = false; ///< programmed entries are in use
    bool InserirLcto = false;
    int SeqProg = 0;              ///< how many rows were used
    int64_t OldCodigoEmpresa = 0; ///< of the rows that are here

    /// Fills the entry from the next row, or from the first one of another programme. What the row supplies is locked; the
    /// entry stays in edition.
    void VerificarCarregarDados();
    /// The same from the present row.
    void InserirLctoCTB();
    /// For a new entry: whether a row is left for it, which it then takes. Otherwise: whether the programme is still in use;
    /// that question also switches GerarPeriodo on.
    bool VerificarSequencia(bool inserindo);

    // ---- copies
    TDateTime DataIni, DataFim;
    bool GerarPeriodo = false;
    TnControleTransacao ControleTransacao;
    /// Copies the saved entry into each month after that of DataIni, under the keys that follow its own: all of them or none.
    /// It does so once for each time that GerarPeriodo is switched on.
    void GerarLancamentosPeriodo();

    // ---- the programme's last row. Each question fills the entry first, as VerificarCarregarDados does.
    void TemLctoProg();
    TnClientDataSet &CurLctoProg();
    int TipoCodigoEstab() { return int(CurLctoProg()["TIPOCODIGOESTAB"].AsInteger()); }
    int64_t ContaDebito() { return CurLctoProg()["CONTACTBDEB"].AsInteger(); }
    int64_t ContaCredito() { return CurLctoProg()["CONTACTBCRED"].AsInteger(); }
    int64_t CodigoHistorico() { return CurLctoProg()["CODIGOHISTCTB"].AsInteger(); }
    QString ComplementoHistorico() { return CurLctoProg()["COMPLHIST"].AsString(); }
    double ValorLctoCtb() { return CurLctoProg()["VALORLCTOCTB"].AsFloat(); }

    void CarregarLctoProgramado();
    void VerificarDireitoUsuario() { CarregarLctoProgramado(); }
    /// Ends the programme.
    void LimparChaveOld();
    void LimparControle() {}

private:
    TnClientDataSet &Lancamento() const;
    int64_t EstabDaLinha();
    void FecharLinhas();
    void Copiar(const TnClientDataSet &lancamento, int64_t chave, TDateTime data);

    nUtilCache_U::TnDadosChave<int64_t, int64_t> linhas{
        "select CODIGOEMPRESA, CODIGOLCTOPROG, SEQUENCIA, TIPOCODIGOESTAB, CODIGOESTAB, CONTACTBDEB, CONTACTBCRED, CODIGOHISTCTB, "
        "COMPLHIST, VALORLCTOCTB from TABLCTOCTBPROGESPECDET where CODIGOEMPRESA = :EMPRESA and CODIGOLCTOPROG = :PROGRAMA order by SEQUENCIA"};
    std::optional<int64_t> emUso; ///< the programme whose first row was taken
};

TnUtilControleLctoPadrao &ControleLctoPadrao();
void ControleLctoPadraoDestroy();

}
