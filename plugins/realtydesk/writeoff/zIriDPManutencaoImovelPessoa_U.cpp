/*
 * Keeps the people linked to a property in one role, such as its owners, in a grid whose changes
 * wait in memory until they are saved together. Configuring the form opens the dataset and takes a
 * text snapshot of the stored rows; from then on vigia refreshes the buttons and the total
 * whenever the dataset changes. Saving, by Executar or on closing, first checks that one person is
 * in charge, then compares the snapshot with the database, and only then applies the changes.
 */
#include "zIriDPManutencaoImovelPessoa_U.h"
#include "nConfirma.h"
#include "nDicionario.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"

using namespace zIriTipos;
using realtymenuDMIMOVELPESSOA_U::TnMobDMIMOVELPESSOA;

namespace zIriDPManutencaoImovelPessoa_U {

void TnMobDPManutencaoImovelPessoa::DataModuleCreate()
{
    TnDMPowerParamGrid::DataModuleCreate();
    nDBGrid.ReadOnly = nDBGrid.Ordenar = nDBGrid.ConfirmaExclusao = nDBGrid.Pesquisa = false;
    nDBGrid.Incluir = MsgTreeExibir = true;
    vigia.AoMudar = [this] { AtualizarForm(); };
}

void TnMobDPManutencaoImovelPessoa::DepoisConfigurar(TnFormulario &form)
{
    TnDMPowerParamGrid::DepoisConfigurar(form);
    form.Tamanho = {800, 500};
    form.OnCloseQuery = [this] { AntesDeFechar(); };
    // AtualizarForm uses the total and both buttons without testing them, so they are made before
    // the dataset is opened and observed.
    edValorParticipacao = form.CriarTotal("Total Participação(%)");
    FBtPessoaDes = CriarBotao(form, true);
    FBtPessoaAtv = CriarBotao(form, false);
    AbrirPessoas();
    AtualizarForm();
}

void TnMobDPManutencaoImovelPessoa::AbrirPessoas()
{
    FDMImovelPessoa = ExigirDMNovo<TnMobDMIMOVELPESSOA>("TnMobDMIMOVELPESSOA");
    FDMImovelPessoa->AbrirParaManutencao(Param("pCodigoEscrit").AsInteger(), Param("pCodigoImovel").AsInteger(),
                                         TTipoGrupoPessoa(Param("pTIPOVINCULO").AsInteger()));
    for (const char *campo : {"TIPOVINCULO", "BAIXA"})
        FDMImovelPessoa->EdVisibleField(campo, false);
    // From here on each change reaches AtualizarForm, through the callback that DataModuleCreate
    // has set.
    Pessoas().Observar(&vigia);
    nDBGrid.DataSet = &Pessoas();
    lidas = Gravadas();
}

QString TnMobDPManutencaoImovelPessoa::Gravadas() const
{
    // Condenses the rows into one text that can be compared. An active person 2 in charge begins
    // with "2:" and ends with ":01". The fixed order by person makes equal rows give equal text.
    return PegarValorCampo("(select * from IMOVELPESSOA where CODIGOESCRIT = :ESCRIT and CODIGOIMOVEL = :IMOVEL and TIPOVINCULO = :VINCULO "
                           "order by CODIGOPESSOAFIN)",
                           "list(CODIGOPESSOAFIN || ':' || PORCENTAGEM || ':' || BAIXA || RESPONSAVEL)", {},
                           {Param("pCodigoEscrit").AsInteger(), Param("pCodigoImovel").AsInteger(), Param("pTIPOVINCULO").AsInteger()})
        .AsString();
}

TnAcaoForm *TnMobDPManutencaoImovelPessoa::CriarBotao(TnFormulario &form, bool baixar)
{
    const QString verbo = baixar ? "Desativar" : "Ativar";
    // The action runs after this method has returned, so verbo and baixar are captured by value;
    // references to them would dangle.
    const auto perguntar = [=, this] {
        if (ConfirmaSemVolta(QString("Deseja %1 este registro ?").arg(verbo.toLower())))
            AlterarBaixa(baixar);
    };
    return &form.CriarToolButton(verbo + " Pessoa", verbo + " Pessoa", baixar ? "Ctrl+D" : "Ctrl+A", perguntar,
                                 baixar ? "cancelar" : "gravar");
}

void TnMobDPManutencaoImovelPessoa::AlterarBaixa(bool baixar)
{
    TnEdicao edicao(Pessoas());
    Pessoas()["BAIXA"] = baixar ? "1" : "0"; // its date follows
    // Cleared in both directions: a person who is activated again isn't in charge until someone
    // says so.
    Pessoas()["RESPONSAVEL"] = "0";
    edicao.Post();
}

bool TnMobDPManutencaoImovelPessoa::PodeAlterarEnabled(const TField &campo) const
{
    // There is no dataset until AbrirPessoas has run, and Pessoas() can't be asked before that.
    // Fields of other datasets, such as the parameters, keep the base rule.
    if (!FDMImovelPessoa || &campo.DataSet() != &Pessoas())
        return TnDMPowerParamGrid::PodeAlterarEnabled(campo);
    return FDMImovelPessoa->PodeAlterarEnabled(campo) && !Pessoas()["BAIXA"].AsBoolean();
}

void TnMobDPManutencaoImovelPessoa::AtualizarForm()
{
    if (!Form())
        return;
    // A row still being inserted gets neither button, and nor does an empty grid.
    const bool temLinha = !Pessoas().IsEmpty() && Pessoas().State() != dsInsert, baixada = Pessoas()["BAIXA"].AsBoolean();
    FBtPessoaDes->SetEnabled(temLinha && !baixada);
    FBtPessoaAtv->SetEnabled(temLinha && baixada);
    // It is always that of the owners, whichever role the grid shows.
    const double total = FDMImovelPessoa->PegarTipoVinculo() == gpProprietario
        ? FDMImovelPessoa->PegarTotalPorcentagem()
        : PegarValorCampo("IMOVELPESSOA", "sum(PORCENTAGEM)",
                          "CODIGOESCRIT = :ESCRIT and CODIGOIMOVEL = :IMOVEL and BAIXA = '0' and TIPOVINCULO = :VINCULO",
                          {Param("pCodigoEscrit").AsInteger(), Param("pCodigoImovel").AsInteger(), gpProprietario})
              .AsFloat();
    Form()->SetTotal(edValorParticipacao, FormatFloat("#,##0.0000", total));
}

bool TnMobDPManutencaoImovelPessoa::ValidarResponsavel()
{
    Mensagens.Clear();
    // Posts the row being typed so that it is counted too; if the row is refused, the exception
    // leaves from here.
    Pessoas().CheckBrowseMode();
    int responsaveis = 0;
    Pessoas().EmTodas([&] { responsaveis += Pessoas()["RESPONSAVEL"].AsBoolean(); });
    // A property with nobody in this role passes. Otherwise exactly one must be in charge: 0 and 2
    // are both refused.
    if (Pessoas().IsEmpty() || responsaveis == 1)
        return true;
    const TField &vinculo = Pessoas()["TIPOVINCULO"];
    const QString nome =
        vinculo.AsInteger() <= gpProprietario ? vinculo.Text() : Dicionario().PegarNomeValores("TIPOGRUPOPESSOA", vinculo.AsVariant());
    MsgTree(ntMsgErro, "Deve ter apenas um " + nome + " responsável por imóvel");
    return false;
}

/// After a refusal nothing is written, and the changes still wait.
bool TnMobDPManutencaoImovelPessoa::Gravar()
{
    // Otherwise the message below could still carry the text of an earlier attempt.
    FDMImovelPessoa->MsgReconcileError.clear();
    if (Gravadas() != lidas) { // the shares count together
        MsgTree(ntMsgErro, "Outra pessoa mudou as pessoas deste imóvel. Feche esta janela sem gravar e abra de novo.");
        return false;
    }
    if (Pessoas().ApplyUpdates(0) == 0) {
        // The snapshot has to follow the person's own save, or the next one would take these
        // changes for someone else's.
        lidas = Gravadas();
        return true;
    }
    MsgTree(ntMsgErro, FDMImovelPessoa->MsgReconcileError);
    return false;
}

void TnMobDPManutencaoImovelPessoa::Executar()
{
    TnDMPowerParamGrid::Executar();
    // Without a form the dataset was never opened, and there is nothing to save.
    if (FDMImovelPessoa && ValidarResponsavel())
        Gravar();
}

void TnMobDPManutencaoImovelPessoa::AntesDeFechar()
{
    // ChangeCount covers the rows already posted, and Modified the one still being typed.
    if (Pessoas().ChangeCount() > 0 || Pessoas().Modified())
        switch (PerguntarAoSair("Existem alterações pendentes. Deseja gravar as mesmas?")) {
        case TnAoSair::Descartar:
            // The open row is given up first, then the posted changes that were waiting.
            Pessoas().Cancel();
            Pessoas().CancelUpdates();
            return;
        // Abort leaves by an exception, which keeps the window open and never falls into the next
        // case.
        case TnAoSair::Ficar: Abort();
        case TnAoSair::Gravar: break;
        }
    // ChangeCount is read after ValidarResponsavel, because that may have posted the row being
    // typed and so added a change.
    if (!ValidarResponsavel() || (Pessoas().ChangeCount() > 0 && !Gravar()))
        Abort();
}

N_CLASSE(TnMobDPManutencaoImovelPessoa);

}
