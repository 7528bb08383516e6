/*
 * Edits the states: proposes and checks their masks, regions and rates, and lays the stored
 * registrations out anew when a mask changes. The base class does the work on masks and gets field
 * names, messages and the activity table from the constant Estado, while the list Inscricoes says
 * where registrations are stored. While the row is being edited ConfigurarAutoValor fills in what
 * follows from the state and its country. ValidarDado then refuses what does not fit and ends with
 * the question about the new layout, which FormatarInscricoes carries out table by table.
 */
#include "nUtilDB.h"
#include "nZovDMComMascaras_U.h"
#include "nZovSMensagens.h"

using namespace nZovDMComMascaras_U;

namespace nZovDMEstado_U {
namespace {

constexpr int ZonaFrancaOuExterior = 3, Exterior = 6;

constexpr TnZovDMComMascaras::TnUnidade Estado{{"MASCINSCRESTAD", nZovSFormatoMascInscrEstadual, nZovSAtualizarIncricaoEstCadastros},
                                               {"MASCATIVESTAD", nZovSFormatoMascAtivEstadual, nZovSAtualizarAtividadeEstCadastros},
                                               "ATIVESTADUAL",
                                               "CODIGOATIVESTAD",
                                               nZovSErroFormatacaoAtivEstCadastros,
                                               "ngemRREstado"};

/// Where state registrations are stored. %1 is the condition on the state.
constexpr struct {
    // An entry that gives just a table and its key works on INSCRESTAD with the bare condition.
    // PESSOA comes twice because it has two columns, each with its own filter on the rows.
    const char *Tabela, *Chave, *Coluna = "INSCRESTAD", *Linhas = "%1";
} Inscricoes[] = {
    {"PESSOA", "CODIGOPESSOA", "INSCRESTAD", "TIPOINSCR = 2 and %1"},
    {"PESSOA", "CODIGOPESSOA", "INSCRPROD", "PRODUTRURAL = '1' and %1"},
    {"ESTAB", "CODIGOEMPRESA, CODIGOESTAB"},
    {"LCTOFISSAICONFRETE", "CODIGOEMPRESA, CHAVELCTOFISSAI, SEQ"},
    {"GRUPOPRODUTO", "CODIGOEMPRESA, CODIGOGRUPOPRODUTO"},
    {"DACTRANSFCREDITO", "CODIGOEMPRESA, CODIGOESTAB, DATALCTOFIS, NUMEROPROCESSO"},
    {"PESSOAINSCRESTAD", "CODIGOPESSOA, SIGLAESTADO"},
    {"SUBTRIBUTINSCRESTAD", "CODIGOEMPRESA, CODIGOESTAB, SIGLAESTADO"},
    {"GRAFICA", "CODIGOGRAFICA"},
    {"PESSOAFINCLIENTE", "CODIGOPESSOAFIN", "INSCRESTAD",
     "CODIGOPESSOAFIN in (select P.CODIGOPESSOAFIN from PESSOAENDERECO P join VENDERECO V on V.CODIGOENDERECO = P.CODIGOENDERECO "
     "where P.PADRAO = '1' and %1)"},
};

}

/// The states of Brazil, those that stand for another country, and "ZF", the free zone of Manaus.
class TnZovDMEstado : public TnZovDMComMascaras {
public:
    TnZovDMEstado() : TnZovDMComMascaras(Estado) {}
    void ConfigurarAutoValor(TField *campo) override;
    void ValidarDado() override;

protected:
    void FormatarInscricoes(const QString &nova, const QString &antiga, const QString &condicao, const VariantList &chave) override;

private:
    // Anything but "0" counts as Brazilian, an empty field too.
    bool Brasileiro() const { return Campo("ESTADOBRASIL").AsString() != "0"; }
    bool ZonaFranca() const { return Campo("SIGLAESTADO").AsString() == "ZF"; }
};

void TnZovDMEstado::ConfigurarAutoValor(TField *campo)
{
    TnZovDMComMascaras::ConfigurarAutoValor(campo);
    if (!nClientDataSet.Editando())
        return;
    // "ZF" is left out here, so its empty masks stay empty.
    if (Brasileiro() && !ZonaFranca()) {
        ProporMascara("MASCINSCRESTAD");
        if (Campo("UTILIZAATIVEST").AsBoolean())
            ProporMascara("MASCATIVESTAD");
    }
    if (Trata(campo, "SIGLAESTADO") && ZonaFranca())
        Campo("REGIAOFISCAL") = ZonaFrancaOuExterior;
    if (Trata(campo, "ESTADOBRASIL") && !Brasileiro()) {
        Campo("REGIAOFISCAL") = ZonaFrancaOuExterior;
        Campo("REGIAOGEOGR") = Exterior;
    }
}

void TnZovDMEstado::ValidarDado()
{
    TnZovDMComMascaras::ValidarDado();
    ValidarSimplesFederal();
    if (Campo("SIGLAESTADO").AsString().trimmed().size() != 2)
        throw EnField("SIGLAESTADO", nZovSSiglaEstadoIncorreta);
    if (Brasileiro()) {
        // A zero passes and -1 is refused; "ZF" is exempt from these three checks.
        for (const auto &[campo, recusa] : {std::pair<const char *, const char *>{"ALIQICMSEXTERNA", nZovSInformarAliquotaExterna},
                                            {"ALIQICMSINTERNA", nZovSInformarAliquotaInterna},
                                            {"CODIGOSINIEF", nZovSInformarSENIEF}})
            if (!ZonaFranca() && Campo(campo).AsFloat() < 0)
                throw EnField(campo, recusa);
        ValidarMascara(Estado.Inscricao);
        if (Campo("UTILIZAATIVEST").AsBoolean())
            ValidarMascara(Estado.Atividade);
    }
    // Two truth values are compared, and equal ones are the error: a Brazilian state in region 6
    // (true and true), or a foreign one in any other region (false and false).
    if (Brasileiro() == (Campo("REGIAOGEOGR").AsInteger() == Exterior))
        throw EnField("REGIAOGEOGR", Brasileiro() ? nZovSRegiaoGeoExteriorEstados : nZovSRegiaoGeoExteriorNaoEstados);
    PerguntarSeFormata();
}

void TnZovDMEstado::FormatarInscricoes(const QString &nova, const QString &antiga, const QString &condicao, const VariantList &chave)
{
    // The condition takes the place of %1, so the filter of an entry narrows it further. The
    // values in chave belong to that condition and go along unchanged.
    for (const auto &onde : Inscricoes)
        FormatarNovaMascara(nova, antiga, onde.Tabela, onde.Coluna, onde.Chave, QString(onde.Linhas).arg(condicao), chave);
}

N_CLASSE(TnZovDMEstado);

}
