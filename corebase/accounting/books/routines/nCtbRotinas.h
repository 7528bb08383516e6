#pragma once
#include "nVariant.h"
#include <QStringList>
#include <map>
#include <optional>

class TField;
class TnClientDataSet;

/// Routines that everything shares in which accounting entries are keyed or read.
namespace nCtbRotinas {

// ---- the period that a person works on

inline constexpr auto SelecaoDataInicial = "DataLctoCtb_MAIORIGUAL", SelecaoDataFinal = "DataLctoCtb_MENORIGUAL";

/// Warns of a date outside it.
void VerificarPeriodoSelecionado(TDateTime data);
/// Makes this day the period when none is chosen, and answers whether it did.
bool ChecarPeriodoAtivo(TDateTime data);
void LimparPeriodoAtivo();

/// The origins whose entries the user's balances leave out between two dates.
struct TnFiltroLctoCtb {
    TDateTime DataInicial, DataFinal;
    QString Origens; ///< joined by ";"; none: no filter
};
/// It holds until the program ends.
void DefinirFiltroLctoCtb(const TnFiltroLctoCtb &filtro);
TnFiltroLctoCtb CarregarFiltroLctoCtbAtivo();
bool FiltroLctoCtbAtivo();

// ---- accounts

/// The condition on the chart of the accounts that enter the balance sheet.
QString MontarFiltroContaBalanco(int64_t empresa, const QString &alias);
/// The condition on the chart of the accounts at or below these classifications, joined by ";".
QString IncluiExcluiGruposClassif(const QString &classificacoes);
/// Empty for an account that the chart doesn't have.
QString PegarClassifConta(int64_t empresa, int64_t conta);
/// The classification masks of groups 1 to 9.
Variant PegarMascGrupos(int64_t empresa);
/// The code of the account with this alias, or of the only analytic one with this classification; empty when there is none.
/// Of several with the alias the person chooses; where nobody can be asked, it is the first.
QString ProcurarApelido(int64_t empresa, const Variant &mascGrupos, const QString &apelido);
/// Takes a CPF or CNPJ typed in the place of an account: the field gets that person's customer or supplier account. False
/// for any other text; raises when the person has no account in the company.
bool VerificarContaCtbInscrFederal(TField &campo, const QString &texto, int64_t empresa);

/// The person whose registration number was typed into an entry, by company and entry.
class TnCodigoParticipanteSugestao {
public:
    static void Sugerir(int64_t empresa, int64_t chave, int64_t pessoa) { sugestoes[{empresa, chave}] = pessoa; }
    static std::optional<int64_t> Pegar(int64_t empresa, int64_t chave);
    /// The entry was stored under another key than the one shown.
    static void TrocarChave(int64_t empresa, int64_t chave, int64_t nova);

private:
    static std::map<std::pair<int64_t, int64_t>, int64_t> sugestoes;
};

// ---- entries

/// "Normal", "Societário" or "Fiscal".
QString GetDescrTipoLancamento(const QString &tipo);
/// "Gravado por Ana em 10/05/2024 14:30"; empty for a row that was never stored.
QString FormatarNomeDataCadastro(const Variant &usuario, TDateTime momento);
inline constexpr auto LancamentoNaoEncontrado = "Este lançamento encontra-se fora do período selecionado ou não existe!";
/// The condition on the entries of a transaction within a period.
QString FiltroTransacao(int64_t empresa, int64_t transacao, TDateTime de, TDateTime ate);
/// Moves to an entry of the transaction, which is fetched by the condition where the rows lack it.
bool LocalizarTransacaoDM(TnClientDataSet &lancamentos, int64_t empresa, int64_t transacao, const QString &condicao);

// Set-text handlers that take a code or a name.
void CODIGOHISTCTBSetText(TField &campo, const QString &texto);
void CODIGOPESSOASetText(TField &campo, const QString &texto);

}
