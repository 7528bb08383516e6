#pragma once
#include <QString>
#include <array>

namespace nCtrSConsts {

enum TTipoCreditoInterno { tciNenhum, tciFederal, tciEstadual, tciMunicipal, tciSindical, tciGPS, tciFGTS, tciFolhaPagamento };
enum TTipoCredito {
    tcNenhum,
    tcPagamentoDARF,
    tcCompensacaoPagIndevido,
    tcOutrasCompensacoes,
    tcParcelamentoDebito,
    tcSuspensaoDebito,
    tcDeducaoDARF,
    tcPagamentoNormal,
};
enum TSituacaoDebito { sdAberto = 1, sdParcial = 2, sdQuitado = 3 };
/// The option "Contabiliza" of an establishment.
enum TModoContabilizacao { mcNenhum = 0, mcDepois = 1, mcAoGravar = 2 };

struct TTipoCreditoInternoHelper {
    static QString Descricao(TTipoCreditoInterno tipo);
    static QString DescricaoPlural(TTipoCreditoInterno tipo);
    static QString DescricaoPluralMaiusculo(TTipoCreditoInterno tipo) { return DescricaoPlural(tipo).toUpper(); }
};
struct TTipoCreditoHelper {
    static QString Descricao(TTipoCredito tipo);
};

/// A kind of tax debit, with the names under which its debits and their settlements are kept and posted.
struct TnTipoDebito {
    TTipoCreditoInterno Tipo;
    const char *Nome; ///< as tables, classes and parameters have it
    const char *CampoChave;
    const char *OrigemDebito, *PrefixoDebito;
    const char *OrigemCredito, *PrefixoCredito;
    const char *Movimento; ///< of the debit's accounting window

    QString TabelaDebito() const { return "DEBITO" + QString(Nome).toUpper(); }
    QString TabelaCredito() const { return "CREDITO" + QString(Nome).toUpper(); }
    /// A payroll debit has no tax and no end of period, and its settlements have no fine or interest.
    bool TemImposto() const { return Tipo != tciFolhaPagamento; }
    bool TemPrevisao() const { return Tipo < tciFGTS; }
    /// The date on which a debit is posted.
    const char *CampoDataFinal() const { return TemImposto() ? "DATAFINAL" : "DATAVENCIMENTO"; }
    /// The column that says whose debit it is, where there is one.
    const char *CampoTipo() const { return Tipo == tciSindical ? "TIPODEBITO" : Tipo == tciGPS ? "TIPOGPS" : nullptr; }
};
inline constexpr std::array<TnTipoDebito, 7> TiposDebito = {{
    {tciFederal, "Federal", "CHAVEDEBITOFED", "A", "DF", "F", "CF", "DF"},
    {tciEstadual, "Estadual", "CHAVEDEBITOEST", "B", "DE", "E", "CE", "DE"},
    {tciMunicipal, "Municipal", "CHAVEDEBITOMUN", "C", "DM", "M", "CM", "DM"},
    {tciSindical, "Sindical", "CHAVEDEBITOSIND", "D", "DS", "S", "CS", "DS"},
    {tciGPS, "GPS", "CHAVEDEBITOGPS", "X", "DG", "G", "CG", "GS"},
    {tciFGTS, "FGTS", "CHAVEDEBITOFGTS", "FD", "DFC", "FC", "CFC", "DT"},
    {tciFolhaPagamento, "Folha", "CHAVEDEBITOFOLHA", "Y", "FD", "Z", "FC", "FD"},
}};
/// Raises for none.
const TnTipoDebito &TipoDebito(int64_t tipo);
/// By the origin of its debits or settlements; nothing for any other text.
const TnTipoDebito *TipoDaOrigem(const QString &origem);
bool EhOrigemDebito(const QString &origem);

/// Tax codes with their variations.
inline constexpr const char *ImpostosGrupo110[] = {"1068-1", "4095-1", "4112-1", "4112-2", "4138-1",
                                                   "4138-2", "4153-1", "4153-2", "4166-1", "4166-2"};

inline constexpr char nCtrSEmpresaNaoSelecionada[] = "Nenhuma empresa está selecionada!";
inline constexpr char nCtrSEstabNaoSelecionada[] = "Nenhuma matriz ou filial está selecionada!";

}
