/*
 * Keeps the owners and agents of a property: their shares, who is in charge and who is written
 * off. The base class holds the rules, and its two subclasses add the detail with the bank
 * accounts. While a form is open, AtualizarForm renews the buttons, the notices and the total;
 * ValidarDado makes the checks that can throw. Shares are summed from the table plus the row being
 * edited, but after AbrirParaManutencao from the rows in memory, where several can change before
 * they are stored.
 */
#include "realtymenuDMIMOVELPESSOA_U.h"
#include "nConfirma.h"
#include "nDMPowerParam.h"
#include "nDialogos.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "zIriUtils.h"

using namespace zIriTipos;

namespace realtymenuDMIMOVELPESSOA_U {

namespace {

// Shares are added and compared as whole millionths, so that 100% is exactly 100,000,000.
constexpr int64_t Escala = 1'000'000, Inteiro = 100 * Escala;
constexpr int Vermelho = 0x0000FF;
constexpr const char *Total = "EditTotal", *Repasses = "TnMOBDMIMOVELPESSOAREPASSE";

}

void TnMobDMIMOVELPESSOA::DataModuleCreate()
{
    TnDMClientDataSet::DataModuleCreate();
    // An active person has no date; writing one off puts in the current time, which AlterarBaixa
    // then replaces.
    Campo("BAIXA").OnChange = [this](TField &) { Campo("DTBAIXA") = Ativa() ? Variant() : Variant(Now()); };
}

QString TnMobDMIMOVELPESSOA::NomeVinculo() const { return PegarTipoVinculo() == gpAngariador ? "Angariador" : "Proprietário"; }

void TnMobDMIMOVELPESSOA::DoMontarFiltro(QString &condicao) const
{
    if (!Form() && !DmMaster() && !emManutencao) // code that writes through the registry finds both kinds
        return;
    // The brackets keep an "or" in the given condition from getting round the kind: "a or b"
    // becomes "(a or b) and t_t.TIPOVINCULO = ...".
    condicao = TemDados("(", condicao, ") and ") + "t_t.TIPOVINCULO = " + THelperEnumStr(PegarTipoVinculo());
}

void TnMobDMIMOVELPESSOA::nClientDataSetNewRecord()
{
    TnDMClientDataSet::nClientDataSetNewRecord();
    Campo("TIPOVINCULO") = PegarTipoVinculo();
    // A new person is in charge unless another active one already is.
    Campo("RESPONSAVEL") = TemOutroResponsavel() ? "0" : "1";
}

void TnMobDMIMOVELPESSOA::AbrirParaManutencao(int64_t escritorio, int64_t imovel, TTipoGrupoPessoa vinculo)
{
    // Set before the open, because DoMontarFiltro reads it to limit the rows to one kind.
    emManutencao = vinculo;
    nClientDataSet.OnGravar = nullptr;
    SetEscolha("CODIGOESCRIT", escritorio);
    SetEscolha("CODIGOIMOVEL", imovel);
    nClientDataSetOpen();
}

// ---- the form

void TnMobDMIMOVELPESSOA::DepoisConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::DepoisConfigurar(form);
    CriarBotao(form, true);
    CriarBotao(form, false);
    form.CriarTotal("Total % " + NomeVinculo());
    // Without a form or a master the filter lets both kinds in; now that there is a form, reading
    // again leaves one.
    if (!DmMaster())
        Refresh();
    AtualizarForm();
}

void TnMobDMIMOVELPESSOA::CriarBotao(TnFormulario &form, bool baixar)
{
    const QString verbo = baixar ? "Desativar" : "Ativar";
    // Captures copies, as the button calls this after CriarBotao has returned.
    const auto perguntar = [=, this] {
        if (ConfirmaSemVolta(QString("Deseja %1 este registro ?").arg(verbo.toLower())))
            AlterarBaixa(baixar);
    };
    form.CriarToolButton(verbo + " Pessoa", verbo + " Pessoa", baixar ? "Ctrl+D" : "Ctrl+A", perguntar, baixar ? "cancelar" : "gravar");
}

void TnMobDMIMOVELPESSOA::ConfigurarCampo(TField *campo)
{
    TnDMClientDataSet::ConfigurarCampo(campo);
    AtualizarForm();
}

void TnMobDMIMOVELPESSOA::AtualizarForm()
{
    if (!Form())
        return;
    const int64_t repasse = Campo("TIPOREPASSE").AsInteger();
    if (!Importacao())
        EdVisibleDetalhe(Repasses, repasse == rpDepositoRateado || repasse == rpChequeRateado);
    // A row that is still being inserted can be neither written off nor reactivated.
    const bool gravada = nClientDataSet.Active() && !nClientDataSet.IsEmpty() && nClientDataSet.State() != dsInsert;
    HabilitaDesabilitaActions("actDesativarPessoa", gravada && Ativa());
    HabilitaDesabilitaActions("actAtivarPessoa", gravada && !Ativa());
    // With false it sets the notice without throwing, so a half-typed row can be shown.
    VerificarResponsavel(false);
    AtualizarTotalPorcentagem();
}

void TnMobDMIMOVELPESSOA::nClientDataSetAfterPost()
{
    TnDMClientDataSet::nClientDataSetAfterPost();
    AtualizarForm();
}

/// A new property has nobody yet.
void TnMobDMIMOVELPESSOA::nClientDataSetAfterClose()
{
    TnDMClientDataSet::nClientDataSetAfterClose();
    if (!Form())
        return;
    // These are set directly, since AtualizarForm works from the current row and the data is
    // closed.
    HabilitaDesabilitaActions("actDesativarPessoa", false);
    HabilitaDesabilitaActions("actAtivarPessoa", false);
    Form()->Anotar(Total, {}, Vermelho);
    Form()->SetTotal(Total, FormatFloat("#,##0.0000", 0));
}

// ---- shares and who is in charge

Variant TnMobDMIMOVELPESSOA::DasOutras(const QString &agregado, const QString &condicao) const
{
    // A stored row under edit is left out, because its typed values are added separately. If A has
    // 60 and B 40, editing A to 50 gives 40 here and 90 in all. In other states 0 stands for no
    // person, and a new row isn't in the table yet.
    const int64_t emEdicao = nClientDataSet.State() == dsEdit ? Campo("CODIGOPESSOAFIN").AsInteger() : 0;
    return PegarValorCampo(
        "IMOVELPESSOA", agregado,
        "CODIGOESCRIT = :ESCRIT and CODIGOIMOVEL = :IMOVEL and BAIXA = '0' and TIPOVINCULO = :VINCULO and CODIGOPESSOAFIN <> :PESSOA"
            + condicao,
        {Campo("CODIGOESCRIT").AsInteger(), Campo("CODIGOIMOVEL").AsInteger(), PegarTipoVinculo(), emEdicao});
}

double TnMobDMIMOVELPESSOA::PorcentagemDasOutras() const
{
    if (!emManutencao)
        return DasOutras("sum(PORCENTAGEM)").AsFloat();
    double soma = 0;
    // The row being typed is left out by its bookmark; Nenhuma leaves none out.
    const auto emEdicao = nClientDataSet.Editando() ? nClientDataSet.GetBookmark() : TnTabelaMem::Nenhuma;
    // Inside EmTodas, Campo and Ativa refer to the row being visited.
    nClientDataSet.EmTodas([&] {
        if (nClientDataSet.GetBookmark() != emEdicao && Ativa())
            soma += Campo("PORCENTAGEM").AsFloat();
    });
    return soma;
}

// A full total comes out as exactly 100, which AvisarRepasses relies on when it compares with ==.
double TnMobDMIMOVELPESSOA::PegarTotalPorcentagem() const { return double(TotalPorcentagem()) / Escala; }

int64_t TnMobDMIMOVELPESSOA::TotalPorcentagem() const
{
    // Outside an edit the current row is already in the sum of the others, and an inactive one
    // adds nothing.
    const double desta = nClientDataSet.Editando() && Ativa() ? Campo("PORCENTAGEM").AsFloat() : 0;
    return Round(PorcentagemDasOutras() * Escala) + Round(desta * Escala);
}

void TnMobDMIMOVELPESSOA::AtualizarTotalPorcentagem()
{
    if (!Form())
        return;
    const int64_t total = TotalPorcentagem();
    const QString aviso = QString("Atenção. A soma da porcentagem está %1 que 100%.").arg(total > Inteiro ? "maior" : "menor");
    // A total of 99.5 is noted as "menor" and 100.5 as "maior"; exactly 100 or an empty list
    // clears the notice.
    Form()->Anotar(Total, total == Inteiro || nClientDataSet.IsEmpty() ? QString() : aviso, Vermelho);
    Form()->SetTotal(Total, FormatFloat("#,##0.0000", double(total) / Escala));
}

void TnMobDMIMOVELPESSOA::VerificarPorcentagem()
{
    AtualizarTotalPorcentagem();
    // Too little is only noted, so that shares can be entered person by person; too much throws.
    if (nClientDataSet.Editando() && TotalPorcentagem() > Inteiro)
        throw EnField(Campo("PORCENTAGEM"), "Atenção. Porcentagem excede 100%.");
}

// Looks in the table or, in maintenance, in the rows in memory, and counts active persons other
// than the one being edited.
bool TnMobDMIMOVELPESSOA::TemOutroResponsavel() const
{
    if (!emManutencao)
        return DasOutras("count(*)", " and RESPONSAVEL = '1'").AsInteger() > 0;
    bool tem = false;
    const auto emEdicao = nClientDataSet.Editando() ? nClientDataSet.GetBookmark() : TnTabelaMem::Nenhuma;
    nClientDataSet.EmTodas([&] { tem = tem || (nClientDataSet.GetBookmark() != emEdicao && Ativa() && Campo("RESPONSAVEL").AsBoolean()); });
    return tem;
}

void TnMobDMIMOVELPESSOA::VerificarResponsavel(bool validar)
{
    const TField &responsavel = Campo("RESPONSAVEL");
    const bool outra = DasOutras("count(*)", " and RESPONSAVEL = '1'").AsInteger() > 0;
    const bool esta = nClientDataSet.Editando() && Ativa() && responsavel.AsBoolean();
    if (Form())
        Form()->SetMensagemTotais(outra || esta || nClientDataSet.IsEmpty()
                                      ? QString()
                                      : QString("Atenção. Não há nenhum %1 ativo para este imóvel.").arg(NomeVinculo()));
    // Throws for a new row or a newly set mark. A row that was already in charge can still be
    // edited while another one is too.
    if (validar && esta && outra && (nClientDataSet.State() == dsInsert || !responsavel.OldValue().AsBoolean()))
        throw EnField(responsavel, QString("Atenção. Tem mais de um %1 responsável por este imóvel.").arg(NomeVinculo()));
}

bool TnMobDMIMOVELPESSOA::VerificaGrupoPessoa(int64_t pessoa, TTipoGrupoPessoa grupo)
{
    return PegarTemRegistro("PESSOAGRUPO", "CODIGOPESSOAFIN = :PESSOA and TIPOGRUPOPESSOA = :GRUPO", {pessoa, grupo});
}

void TnMobDMIMOVELPESSOA::VerificarVinculo() const
{
    const TField &pessoa = Campo("CODIGOPESSOAFIN");
    const bool proprietario = PegarTipoVinculo() != gpAngariador;
    // BAIXA isn't part of the condition, so a written-off link of the other kind also stops the
    // insert.
    if (nClientDataSet.State() == dsInsert
        && PegarTemRegistro("IMOVELPESSOA",
                            "CODIGOESCRIT = :ESCRIT and CODIGOIMOVEL = :IMOVEL and CODIGOPESSOAFIN = :PESSOA and TIPOVINCULO <> :VINCULO",
                            {Campo("CODIGOESCRIT").AsInteger(), Campo("CODIGOIMOVEL").AsInteger(), pessoa.AsInteger(), PegarTipoVinculo()}))
        throw EnField(pessoa,
                      QString("Esta pessoa já consta como %1 deste imóvel, e não pode constar também como %2.")
                          .arg(proprietario ? "angariador" : "proprietário", proprietario ? "proprietário" : "angariador"));
}

void TnMobDMIMOVELPESSOA::ValidarDado()
{
    TnDMClientDataSet::ValidarDado();
    VerificarVinculo();
    // In maintenance this doesn't throw: the table may still name the former person in charge
    // while the rows in memory name the next.
    VerificarResponsavel(!emManutencao);
    VerificarPorcentagem();
    // In maintenance the group is left to nDataSetProviderAfterUpdateRecord, which adds the person
    // as the row is written.
    if (!emManutencao)
        IncluirNoGrupo(Campo("CODIGOPESSOAFIN").AsInteger());
}

void TnMobDMIMOVELPESSOA::nDataSetProviderAfterUpdateRecord(TnDelta &linha)
{
    TnDMClientDataSet::nDataSetProviderAfterUpdateRecord(linha);
    if (emManutencao && linha.Kind != ukDelete)
        IncluirNoGrupo(linha.NewValue("CODIGOPESSOAFIN").AsInteger());
}

void TnMobDMIMOVELPESSOA::IncluirNoGrupo(int64_t pessoa) const
{
    if (!VerificaGrupoPessoa(pessoa, PegarTipoVinculo()))
        zIriUtils::SetGrupoPessoa(pessoa, PegarTipoVinculo());
}

// ---- writing off

void TnMobDMIMOVELPESSOA::nClientDataSetBeforeDelete()
{
    TnDMClientDataSet::nClientDataSetBeforeDelete();
    // An active person has to be written off before the row can be deleted.
    if (Ativa())
        throw EnField(Campo("CODIGOPESSOAFIN"), "Não pode excluir uma pessoa que não esteja baixada");
}

void TnMobDMIMOVELPESSOA::AlterarBaixa(bool baixar)
{
    TnpqPowerParam pedido;
    const TnpqParamItem data = pedido.AddParam(
        "pDataBaixa", {{"Dicionario", "DICDATA"}, {"DisplayLabel", "Informe a data da baixa do Proprietário"}, {"Required", true}});
    // Only writing off asks for a date; cancelling leaves before the row is put into edit.
    if (baixar && !SolicitarParametros(pedido, "Data da Baixa"))
        return;
    TnEdicao edicao(nClientDataSet);
    Campo("BAIXA") = baixar ? "1" : "0";
    if (baixar) {
        // The share isn't kept: after a reactivation it is still 0 and has to be entered again.
        Campo("PORCENTAGEM") = 0;
        // Must come after BAIXA, whose OnChange puts the current time into this field.
        Campo("DTBAIXA") = data.AsDate();
    }
    Campo("RESPONSAVEL") = "0";
    edicao.Post();
}

// ---- the two tabs of a property

void TnMobDMIMOVELPESSOAProp::DepoisConfigurar(TnFormulario &form)
{
    // Created before the base's call, because its AtualizarForm shows or hides this detail.
    CriarDetalhe(Repasses, ChavePrimaria(), "Contas do Proprietário");
    TnMobDMIMOVELPESSOA::DepoisConfigurar(form);
    form.CriarToolButton("Contatos", "Contatos", "F6", [this] { MostrarContatos(); }, "buscar");
}

void TnMobDMIMOVELPESSOAProp::nClientDataSetBeforePost()
{
    TnMobDMIMOVELPESSOA::nClientDataSetBeforePost();
    // Compared before the post, while OldValue still has the stored share; the message waits until
    // the row is written.
    if (!(Campo("PORCENTAGEM").OldValue() == Campo("PORCENTAGEM").AsVariant()))
        DepoisDeGravar([this] { AvisarRepasses(); });
}

/// Said once the shares are complete again.
void TnMobDMIMOVELPESSOAProp::AvisarRepasses()
{
    // Going from 50/50 to 40/60 by way of 40/50 says nothing at 90 and speaks at 100. It also
    // needs the property's form and an owner's receipt whose title has SITUACAO 0.
    if (DmMaster() && DmMaster()->Form() && PegarTotalPorcentagem() == 100
        && PegarTemRegistro("RECIBOTITULOS R join TITULOS T on T.CODIGOESCRIT = R.CODIGOESCRIT and T.CODIGOTITULO = R.CODIGOTITULO",
                            "R.CODIGOESCRIT = :ESCRIT and R.CODIGOIMOVEL = :IMOVEL and R.TIPOPESSOA = :PROPRIETARIO and T.SITUACAO = 0",
                            {Campo("CODIGOESCRIT").AsVariant(), Campo("CODIGOIMOVEL").AsVariant(), gpProprietario}))
        nShowMessage("Os repasses em aberto deste imóvel continuam com a participação anterior. Para dividi-los de novo, exclua os recibos "
                     "deles e gere-os outra vez.");
}

void TnMobDMIMOVELPESSOAProp::MostrarContatos()
{
    if (Campo("CODIGOPESSOAFIN").IsNull())
        return;
    const auto contatos = ExigirDMNovo<TnDMPowerParam>("TnMobDPConsultaPessoaContato");
    contatos->Param("pCodigoPessoaFin") = Campo("CODIGOPESSOAFIN").AsVariant();
    contatos->Campo("pCodigoPessoaFin").DisplayLabel = "Proprietário";
    contatos->CriarForm();
    contatos->EdEnabledField("pCodigoPessoaFin", false);
    // A process that runs on opening isn't run here as well, so the contacts aren't fetched twice.
    if (!contatos->ExecutaAoAbrir())
        contatos->Executar();
    ShowModal(*contatos);
}

void TnMobDMIMOVELPESSOAAng::DepoisConfigurar(TnFormulario &form)
{
    // Comes before the base's call for the same reason as in the owners' tab.
    CriarDetalhe(Repasses, ChavePrimaria(), "Contas do Angariador");
    TnMobDMIMOVELPESSOA::DepoisConfigurar(form);
}

N_CLASSE(TnMobDMIMOVELPESSOA);
N_CLASSE(TnMobDMIMOVELPESSOAProp);
N_CLASSE(TnMobDMIMOVELPESSOAAng);

}
