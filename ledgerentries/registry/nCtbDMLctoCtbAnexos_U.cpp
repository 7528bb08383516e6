/*
 * Keeps the records that hang on one accounting entry, each reached by company and entry key. The
 * base closes the dataset, sets both keys as its choice, opens it and starts editing, and it
 * closes the form after storing or deleting. Validations run the inherited check first, then query
 * the database and refuse by throwing an EnField on the offending field. The fiscal to corporate
 * relation and the chart derive straight from TnDMClientDataSet, so they have none of this closing
 * behaviour.
 */
#include "nCtbDMLctoCtbAnexos_U.h"
#include "nCtbRotinas.h"
#include "nFrmConGridPlanos.h"
#include "nSQLTexto.h"
#include "nUtil.h"
#include "nUtilDB.h"

using namespace nCtbRotinas;

namespace nCtbDMLctoCtbAnexos_U {

void TnCtbDMAnexo::Abrir(int64_t empresa, int64_t chave)
{
    // The dataset is closed before the choice changes, so that the open below reads the record of
    // this entry and not the one shown before.
    nClientDataSet.Close();
    SetEscolha("CODIGOEMPRESA", empresa);
    SetEscolha("CHAVELCTOCTB", chave);
    nClientDataSetOpen();
    ConfigurarActionForm({nActFInserir, nActFConsultar, nActFPrimeiro, nActFAnterior, nActFProximo, nActFUltimo}, false);
    EdEnabledField("CHAVELCTOCTB", false);
}

void TnCtbDMAnexo::Editar(int64_t empresa, int64_t chave)
{
    Abrir(empresa, chave);
    nClientDataSet.Edit();
}

void TnCtbDMAnexo::Fechar() const
{
    // Storing can also happen with no form to show, and then there is nothing to close.
    if (PodeConfigurarVisual())
        Form()->Fechar();
}

// ---- out-of-period date

void TnCtbDMLctoCtbExtemp::ValidarDado()
{
    TnCtbDMAnexo::ValidarDado();
    const Variant empresa = Campo("CODIGOEMPRESA").AsVariant();
    // The opener may hand over the establishment; 0 means that it didn't, and the stored entry is
    // asked for it.
    const Variant estab = CodigoEstab != 0 ? Variant(CodigoEstab)
                                           : PegarValorCampo("LCTOCTB", "CODIGOESTAB", "CODIGOEMPRESA = :EMPRESA and CHAVELCTOCTB = :CHAVE",
                                                             {empresa, Campo("CHAVELCTOCTB").AsVariant()});
    const auto opcoes = ExecutarSQL(
        "select DATAINIGER from OPCAOSPEDCTBDET where CODIGOEMPRESA = :pEmpresa and CODIGOESTAB = :pCodigoEstab order by DATAOPCAO desc",
        {empresa, estab});
    // The newest option comes first in the query, so its start date is the one compared. An equal
    // date is refused too: with a start on 01/01/2024, 31/12/2023 passes and 01/01/2024 doesn't.
    if (Campo("DATAEXTEMP").AsDateTime() >= opcoes->Fields(0).AsDateTime())
        throw EnField("DATAEXTEMP", "A data da ocorrência deve ser anterior à data de início da escrituração.");
}

// ---- participants

void TnCtbDMLctoCtbParticipante::DataModuleCreate()
{
    TnCtbDMAnexo::DataModuleCreate();
    for (const char *campo : {"CODIGOPARTDEB", "CODIGOPARTCRED"})
        PegarDefinicao(campo).OnFiltrarLink = [this](const TField &participante, QString &condicao) {
            Add(condicao, Permitidos(participante), " and ");
        };
}

// The field's name decides which account counts. With company 5 and debit account 120 the test is
// "CODIGOEMPRESA = 5 and CONTACTB = 120"; if no participant is linked to it, the empty result
// means no restriction.
QString TnCtbDMLctoCtbParticipante::Permitidos(const TField &participante) const
{
    const QString daConta = Format("CODIGOEMPRESA = %d and CONTACTB = %d",
                                   {CodigoEmpresa, participante.FieldName == "CODIGOPARTDEB" ? ContaDebito : ContaCredito});
    return PegarTemRegistro("PLANOESPECPARTICIPANTE", daConta)
        ? "CODIGOPART in (select CODIGOPART from PLANOESPECPARTICIPANTE where " + daConta + ")"
        : QString();
}

void TnCtbDMLctoCtbParticipante::ValidarDado()
{
    TnCtbDMAnexo::ValidarDado();
    // An empty side is accepted. A filled one must pass the same restriction as the search, since
    // a code can be typed without searching.
    for (const TField *participante : {&Campo("CODIGOPARTDEB"), &Campo("CODIGOPARTCRED")})
        if (!participante->IsNull()
            && !PegarTemRegistro("PARTICIPANTE",
                                 "CODIGOEMPRESA = :EMPRESA and CODIGOPART = :PARTICIPANTE" + TemDados(" and ", Permitidos(*participante)),
                                 {Campo("CODIGOEMPRESA").AsVariant(), participante->AsVariant()}))
            throw EnField(*participante, participante->ConstraintErrorMessage);
}

void TnCtbDMLctoCtbParticipante::FiltrarChaveLctoCtb()
{
    // The outdated participant is cleared in the table before Editar reads the record, otherwise
    // the form would still show it.
    for (const auto &[coluna, alterou] : {std::pair("CODIGOPARTDEB", AlterouContaDebito), {"CODIGOPARTCRED", AlterouContaCredito}})
        if (alterou)
            UpDateValorCampo("LCTOCTBPARTICIPANTE", coluna, {}, "CODIGOEMPRESA = :EMPRESA and CHAVELCTOCTB = :CHAVE",
                             {CodigoEmpresa, ChaveLctoCtb});
    Editar(CodigoEmpresa, ChaveLctoCtb);
}

// ---- Q100

void TnCtbDMLctoCtbQ100::DataModuleCreate()
{
    TnCtbDMAnexo::DataModuleCreate();
    Campo("CODIGOPESSOA").OnSetText = CODIGOPESSOASetText;
    PegarDefinicao("CODIGOCONTABANCARIA").OnFiltrarLink = [this](const TField &, QString &condicao) {
        Add(condicao, Format("(CODIGOEMPRESA = %d or CODIGOEMPRESA is null)", {Campo("CODIGOEMPRESA").AsInteger()}), " and ");
    };
}

void TnCtbDMLctoCtbQ100::ConfigurarCampo(TField *campo)
{
    TnCtbDMAnexo::ConfigurarCampo(campo);
    if (!Trata(campo, "ORIGEMRECURSO"))
        return;
    const bool peloBanco = Campo("ORIGEMRECURSO").AsString() == "111";
    // Only origin 111 needs a bank account. For another origin the field is disabled and emptied,
    // so that no account from an earlier choice is stored.
    EdRequiredField("CODIGOCONTABANCARIA", peloBanco);
    if (!EdEnabledField("CODIGOCONTABANCARIA", peloBanco))
        EdClearField("CODIGOCONTABANCARIA");
}

void TnCtbDMLctoCtbQ100::nClientDataSetNewRecord()
{
    if (const auto pessoa = TnCodigoParticipanteSugestao::Pegar(Campo("CODIGOEMPRESA").AsInteger(), Campo("CHAVELCTOCTB").AsInteger()))
        Campo("CODIGOPESSOA") = *pessoa;
}

void TnCtbDMLctoCtbQ100::nClientDataSetAfterCancel()
{
    // Cancelling a new record leaves the dataset empty, and the form with nothing to show.
    // Cancelling a change leaves the stored record in view.
    if (nClientDataSet.IsEmpty())
        Fechar();
}

// ---- fiscal and corporate entries

void TnCtbDMRelacLctoCtbIFRS::DataModuleCreate()
{
    TnDMClientDataSet::DataModuleCreate();
    for (const auto &[campo, livro] : {std::pair("CHAVELCTOCTBFIS", "LF"), {"CHAVELCTOCTBSOC", "LS"}})
        PegarDefinicao(campo).OnFiltrarLink = [livro](const TField &, QString &condicao) {
            Add(condicao, "TIPOLANCAMENTO = " + ValorParaSQL(livro), " and ");
        };
}

void TnCtbDCPlanoEspec::AntesConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::AntesConfigurar(form);
    form.Plano = {"CLASSIFCONTA", "TIPOCONTA", "CODIGOEMPRESA"};
}

using TnCtbFCPlanoEspec = TnFrmConGridPlanos;
// The comma expression makes the registration part of initialising a static, so it runs without
// being called. The name must equal what GetFormClass of TnCtbDCPlanoEspec returns.
[[maybe_unused]] static const bool registrado = (RegistrarFrm("TnCtbFCPlanoEspec", FabricaFrm<TnCtbFCPlanoEspec>()), true);

N_CLASSE(TnCtbDMLctoCtbExtemp);
N_CLASSE(TnCtbDMLctoCtbParticipante);
N_CLASSE(TnCtbDMLctoCtbQ100);
N_CLASSE(TnCtbDMRelacLctoCtbIFRS);
N_CLASSE(TnCtbDCPlanoEspec);

}
