#pragma once
#include "nDMVariaveisRegra_U.h"

namespace nFisDMControleRegra_U {

/// The values of fiscal records under the names that formulas use. Load or find a record, then compute:
///     ControleRegra().CarregarLctoBDEntradaCompleto(empresa, chave, tabela, cfop);
///     ControleRegra().ExecutarFormula("vlrContabil - vlrIPI")
/// Origins: "A" entry, "B" and "D" exit, "C" withheld entry; "E" and "F" a payment of an entry's or an exit's duplicate.
/// A record that the database doesn't have is a row of zeros. Table 0, CFOP 0 and rate -1 mean all.
class TnFisDMControleRegra : public nDMVariaveisRegra_U::TnDMVariaveisRegra {
public:
    TnFisDMControleRegra();
    void Refresh() override;

    // ---- entries and exits
    bool ProcurarLcto(int64_t empresa, const QString &origem, int64_t chave, bool carregar = true);
    bool CarregarLcto(int64_t empresa, const QString &origem, int64_t chave);
    void AdicionarLcto(int64_t empresa, const QString &origem, int64_t chave) { Adicionar({empresa, origem, chave}); }
    /// Forgets it, so that it is read again.
    void AtualizarLcto(int64_t empresa, const QString &origem, int64_t chave);
    /// A fresh row that has nothing but vlrContabil.
    void CarregarLctoVlrContabil(int64_t empresa, const QString &origem, int64_t chave, double valor);

    // A fresh row with all that the accounting table's rules name. "filtrarCFOP" counts for the sums of ICMS and ISS only.
    void CarregarLctoBDEntradaCompleto(int64_t empresa, int64_t chave, int64_t tabela = 0, int64_t cfop = 0, double aliquota = -1,
                                       bool filtrarCFOP = true)
    {
        CarregarCompleto({empresa, "A", chave}, tabela, cfop, aliquota, filtrarCFOP, tabela);
    }
    void CarregarLctoBDSaidaCompleto(int64_t empresa, int64_t chave, int64_t tabela = 0, int64_t cfop = 0, double aliquota = -1,
                                     bool filtrarCFOP = true)
    {
        CarregarCompleto({empresa, "B", chave}, tabela, cfop, aliquota, filtrarCFOP, tabela);
    }
    /// The same for a table that the CFOP has for a tax: the sums are those of all its lines, whose own table is another, or of those
    /// alone that are posted by "daLinha".
    void CarregarLctoBDDoCFOP(int64_t empresa, const QString &origem, int64_t chave, int64_t tabela, int64_t cfop, int64_t daLinha = 0)
    {
        CarregarCompleto({empresa, origem, chave}, tabela, cfop, -1, true, daLinha);
    }
    static constexpr int64_t SemTabela = -1; ///< lines that neither have a table nor a CFOP with one
    void CarregarLctoBDEntradaRetCompleto(int64_t empresa, int64_t chave);

    // The header and the lines by CFOP, into the record's row. The table must be loaded (FiltrarTabelaCtb).
    void CarregarLctoBDEntrada(int64_t empresa, int64_t chave, int64_t tabela, int64_t cfop)
    {
        LerDocumento({empresa, "A", chave}, tabela, cfop, tabela);
    }
    void CarregarLctoBDSaida(int64_t empresa, int64_t chave, int64_t tabela, int64_t cfop)
    {
        LerDocumento({empresa, "B", chave}, tabela, cfop, tabela);
    }

    // One group, into the current row. A CFOP and rate without complements take those of the whole document.
    void CarregarLctoBDEntradaCompl(int64_t empresa, int64_t chave, int64_t cfop, double aliquota)
    {
        LerCompl({empresa, "A", chave}, cfop, aliquota);
    }
    void CarregarLctoBDSaidaCompl(int64_t empresa, int64_t chave, int64_t cfop, double aliquota)
    {
        LerCompl({empresa, "B", chave}, cfop, aliquota);
    }
    void CarregarLctoBDEntradaSubTribut(int64_t empresa, int64_t chave, int64_t cfop, double aliquota)
    {
        LerSubTribut({empresa, "A", chave}, cfop, aliquota);
    }
    void CarregarLctoBDSaidaSubTribut(int64_t empresa, int64_t chave, int64_t cfop, double aliquota)
    {
        LerSubTribut({empresa, "B", chave}, cfop, aliquota);
    }
    void CarregarLctoBDEntradaPISCOFINSOutros(int64_t empresa, int64_t chave, int64_t cfop) { LerPisCofins({empresa, "A", chave}, cfop); }
    void CarregarLctoBDSaidaPISCOFINSOutros(int64_t empresa, int64_t chave, int64_t cfop) { LerPisCofins({empresa, "B", chave}, cfop); }
    void CarregarLctoDBEntradaAnexo(int64_t empresa, int64_t chave, int64_t anexo);
    void CarregarLctoBDEntradaRet(int64_t empresa, int64_t chave);
    void CarregarLctoBDSaidaRet(int64_t empresa, int64_t chave);

    // ---- payments of duplicates. The owner is the supplier of an entry, the establishment of an exit.
    bool ProcurarDuplicata(int64_t empresa, const QString &origem, int64_t chave, int64_t dono, const QString &parcela, int64_t seq,
                           bool carregar = true);
    bool CarregarDuplicata(int64_t empresa, const QString &origem, int64_t chave, int64_t dono, const QString &parcela, int64_t seq);
    void AdicionarDuplicata(int64_t empresa, const QString &origem, int64_t chave, int64_t dono, const QString &parcela, int64_t seq)
    {
        Adicionar({empresa, origem, chave, dono, parcela, seq});
    }
    void AtualizarDuplicata(int64_t empresa, const QString &origem, int64_t chave, int64_t dono, const QString &parcela, int64_t seq)
    {
        Retirar({empresa, origem, chave, dono, parcela, seq});
    }
    // Into the row that it has: a payment that is gone leaves its values there.
    void CarregarPgtoBDDuplicataEntCompleto(int64_t empresa, int64_t chave, int64_t pessoa, const QString &parcela, int64_t seq)
    {
        RelerPagamento(empresa, "E", chave, pessoa, parcela, seq);
    }
    void CarregarPgtoBDDuplicataSaiCompleto(int64_t empresa, int64_t chave, int64_t estab, const QString &parcela, int64_t seq)
    {
        RelerPagamento(empresa, "F", chave, estab, parcela, seq);
    }

    // ---- a whole period at once
    /// Keeps the taxes of the documents that have ICMS on a CFOP of purpose 0 or 4, in the place of an earlier period's.
    void CarregarDadosImpostos(const QString &origem, int64_t empresa, int64_t estab, TDateTime dataInicial, TDateTime dataFinal);
    /// A fresh row from what was kept, without asking the database.
    void CarregarLctoBDCompleto(const QString &origem, int64_t empresa, int64_t chave, int64_t cfop);
    /// Its header and lines by CFOP; the others write one group into the current row.
    void CarregarLctoBD(const QString &origem, int64_t empresa, int64_t chave, int64_t cfop);
    void CarregarLctoBDCompl(int64_t chave) { Somar(periodo.Compl, chave); }
    void CarregarLctoBDSubTribut(int64_t chave, int64_t cfop) { Somar(periodo.SubTribut, chave, cfop); }
    void CarregarLctoBDPISCOFINSOutros(int64_t chave, int64_t cfop) { Somar(periodo.PisCofins, chave, cfop); }
    void CarregarLctoBDAnexo(int64_t chave) { Somar(periodo.Anexo, chave); }
    void CarregarLctoBDRetido(int64_t chave) { Somar(periodo.Retido, chave); }

    /// "ENT" or "SAI", as in the names of tables and keys.
    static QString GetOrigem(const QString &origem) { return origem == "A" ? "ENT" : "SAI"; }
    static QString PegarSQL(const TnClientDataSet &dados) { return dados.CommandText; }

private:
    using TnCursor = std::unique_ptr<TnClientDataSet>;
    struct TnDocumento {
        int64_t Empresa;
        QString Origem;
        int64_t Chave;

        bool Entrada() const { return Origem == "A"; }
        /// Its rows in the header's table or in a child ("COMPL").
        QString Select(const QString &colunas, const char *filha) const;
        bool operator==(const TnDocumento &) const = default;
    };

    void CarregarCompleto(const TnDocumento &documento, int64_t tabela, int64_t cfop, double aliquota, bool filtrarCFOP, int64_t daLinha);
    void LerDocumento(const TnDocumento &documento, int64_t tabela, int64_t cfop, int64_t daLinha);
    void LerCompl(const TnDocumento &documento, int64_t cfop, double aliquota);
    void LerSubTribut(const TnDocumento &documento, int64_t cfop, double aliquota);
    void LerPisCofins(const TnDocumento &documento, int64_t cfop);
    void LerPagamento(int64_t empresa, const QString &origem, int64_t chave, int64_t dono, const QString &parcela, int64_t seq);
    void RelerPagamento(int64_t empresa, const QString &origem, int64_t chave, int64_t dono, const QString &parcela, int64_t seq);
    void SomarLinhas(TnClientDataSet &linhas);
    void Somar(const TnCursor &grupo, int64_t chave, int64_t cfop = 0);
    bool NoPeriodo(const QString &origem, int64_t empresa) const { return periodo.Empresa == empresa && periodo.Lado == GetOrigem(origem); }

    /// The complements of the document that was asked for last, by CFOP and rate.
    TnCursor complementos;
    std::optional<TnDocumento> dosComplementos;
    /// Each begins with the document's key and a CFOP, which is 0 where the group has none.
    struct {
        int64_t Empresa = 0;
        QString Lado;
        TnCursor Cabecalho, Linhas, Compl, SubTribut, PisCofins, Anexo, Retido;
    } periodo;
};

TnFisDMControleRegra &ControleRegra();
void RegistrarControleRegra();

}
