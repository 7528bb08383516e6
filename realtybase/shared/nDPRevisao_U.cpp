#include "nDPRevisao_U.h"
#include "nCampoNaTela.h"
#include "nConfirma.h"
#include "nFuncoesConfigurador.h"
#include "nParametrosDescritos.h"
#include "nSemControles.h"
#include "nTabelasLidas.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include <QScopeGuard>
#include <QScopedValueRollback>

namespace nDPRevisao_U {

void TnDPRevisao::DataModuleCreate()
{
    TnDMPowerParamTab::DataModuleCreate();
    ActionGravar = ActionCancelar = true;
    nClientDataSet.AutoInsert = false;
    nDBGrid.ReadOnly = !nClientDataSet.FindField(marca);
    // Esc brings back the values of before, and with them what they followed from.
    nClientDataSet.BeforeEdit = [this](TnClientDataSet &linha) { antesDaEdicao = acompanhados[linha.GetBookmark()]; };
    nClientDataSet.BeforeCancel = [this](TnClientDataSet &linha) {
        if (linha.State() == dsEdit)
            acompanhados[linha.GetBookmark()] = antesDaEdicao;
    };
}

void TnDPRevisao::DepoisConfigurar(TnFormulario &form)
{
    TnDMPowerParamTab::DepoisConfigurar(form);
    CriarTab(linhas);
    if (nClientDataSet.FindField(marca))
        form.CriarToolButton("Marcar Todos", "Marcar todas as linhas", "F6",
                             [this] { TnFuncoesConfigurador::ReplicarDados(nClientDataSet, {{marca, 1}}); });
}

/// Nobody loses marks or amounts by correcting a parameter, unless it is meant so.
void TnDPRevisao::npqPowerParamParamChange(TnpqParamItem param)
{
    const auto listado = listados.find(&param.Campo);
    const bool temListado = listado != listados.end();
    if (voltando || (temListado && listado->second == param.Campo.AsVariant())) // the rows still belong to it
        return;
    const bool digitado = CampoComFoco() == &param.Campo; // the question takes the keys away
    if (temListado && Form() && !Executando() && !SeguindoDia() && param.Campo.Definicao.Visible && !PerguntaAoListar().isEmpty()
        && !ConfirmaSemVolta(QString("Com outro valor em \"%1\", as linhas têm de ser listadas de novo, e o que foi marcado ou digitado "
                                     "nelas se perde. Mudar mesmo assim?")
                                 .arg(param.Campo.Caption()))) {
        const QScopedValueRollback agora(voltando, true);
        param = listado->second;
        if (digitado)
            Abort(); // whoever stores from within the field goes on there, and nothing is stored yet
        return;
    }
    Descartar();
}

/// The next form begins without the rows of this one.
void TnDPRevisao::DoFormDestroy()
{
    listados.clear();
    TnDMPowerParamTab::DoFormDestroy();
}

void TnDPRevisao::Executar()
{
    TnDMPowerParamTab::Executar();
    Descartar();
    nClientDataSet.DisableControls();
    const auto mostrar = qScopeGuard([this] {
        if (nClientDataSet.Active()) // a refusal may have come before the rows
            nClientDataSet.First();
        nClientDataSet.EnableControls();
    });
    Repropor();
    if (nClientDataSet.IsEmpty())
        Msg(ntMsgAviso, NadaProposto());
}

QString TnDPRevisao::NadaProposto() const
{
    return "Não há " + linhas.toLower() + " para estes parâmetros." + TemDados("\n\n", DescreverParametros(*this).join('\n'));
}

void TnDPRevisao::actGravarExecute()
{
    if (!TemAlteracao())
        return;
    ConfirmarSemMarca();
    {
        const TnTabelasLidas doPlano({"FPRCONTA", "FPRHISTORICO", "PESSOAGRUPO", "ESCRITORIO"}); // each entry asks for its accounts
        Gravar();
    }
    if (nClientDataSet.IsEmpty() && nClientDataSet.FindField(marca))
        Reler();
    ContarMensagens();
}

/// Whoever types an amount means its row: without its mark it isn't stored, and the others are listed anew.
void TnDPRevisao::ConfirmarSemMarca()
{
    const TField *campo = nClientDataSet.FindField(marca);
    if (!campo)
        return;
    nClientDataSet.CheckBrowseMode();
    int marcadas = 0, esquecidas = 0;
    TnClientDataSet::TBookmark primeira = 0;
    nClientDataSet.ForEach([&] {
        if (campo->AsBoolean())
            ++marcadas;
        else if (Digitada() && ++esquecidas == 1)
            primeira = nClientDataSet.GetBookmark();
    });
    if (marcadas == 0 || esquecidas == 0
        || ConfirmaSemVolta(QString("Linhas em que algo foi digitado e que não estão marcadas: %1. Elas não são gravadas, e o que foi "
                                    "digitado nelas se perde.\n\nGravar só as marcadas?")
                                .arg(esquecidas)))
        return;
    nClientDataSet.GotoBookmark(primeira);
    Abort();
}

/// Whether something beside the mark of the row has been typed. An empty amount is 0.
bool TnDPRevisao::Digitada() const
{
    const TField *campo = nClientDataSet.FindField(marca);
    bool digitou = false;
    for (int i = 0; (nClientDataSet.Editando() || nClientDataSet.LinhaAlterada()) && !digitou && i < nClientDataSet.FieldCount(); ++i) {
        const TField &outro = nClientDataSet.Fields(i);
        const Variant agora = outro.AsVariant(), antes = outro.OldValue();
        digitou = &outro != campo && (outro.DataType <= ftFloat ? agora.AsFloat() != antes.AsFloat() : agora != antes);
    }
    return digitou;
}

/// From then on, what changes in the rows was typed by the person.
void TnDPRevisao::Repropor()
{
    acompanhados.clear();
    for (int i = 0; i < GetCount(); ++i)
        listados[&GetParams(i).Campo] = GetParams(i).Campo.AsVariant();
    nClientDataSet.nLogChanges = false;
    SetTemAlteracao(Propor());
    nClientDataSet.nLogChanges = true;
}

/// What is still open stands where the marked rows were.
void TnDPRevisao::Reler()
try {
    const TnSemControles semControles(nClientDataSet);
    Repropor();
    nClientDataSet.First();
} catch (const Exception &) { // what was stored stays so, and the next run tells what is wrong
    Descartar();
}

/// Rows that nobody has marked are only what the run has read, unless something was typed there.
QString TnDPRevisao::PerguntaAoSair() const
{
    const QString pergunta = TnDMPowerParamTab::PerguntaAoSair();
    const TField *campo = nClientDataSet.FindField(marca);
    if (pergunta.isEmpty() || !campo)
        return pergunta;
    int marcadas = 0;
    bool digitou = false;
    nClientDataSet.EmTodas([&] {
        marcadas += campo->AsBoolean();
        digitou = digitou || Digitada();
    });
    return marcadas == 0 && !digitou ? QString() : QString("%1\n\nLinhas marcadas: %2").arg(pergunta).arg(marcadas);
}

/// Listing again what nobody has touched loses nothing.
QString TnDPRevisao::PerguntaAoListar() const
{
    return nClientDataSet.FindField(marca) || nClientDataSet.ChangeCount() > 0 || nClientDataSet.Modified() ? PerguntaAoSair() : QString();
}

void TnDPRevisao::Descartar()
{
    if (!nClientDataSet.IsEmpty())
        EmptyDataSetCDS(nClientDataSet);
    if (TemAlteracao())
        SetTemAlteracao(false);
}

TnClientDataSet::TBookmark TnDPRevisao::ProporLinha(std::initializer_list<std::pair<const char *, Variant>> valores,
                                                    const TnClientDataSet *origem)
{
    TnEdicao edicao(nClientDataSet, TnEdicao::Nova);
    if (origem)
        SincronizeDataSetValues(*origem, nClientDataSet);
    for (const auto &[coluna, valor] : valores)
        if (TField *campo = nClientDataSet.FindField(coluna))
            *campo = valor;
    edicao.Post();
    return nClientDataSet.GetBookmark();
}

void TnDPRevisao::Acompanhar(const QString &coluna, const Variant &valor)
{
    TField &campo = nClientDataSet[coluna];
    if (nClientDataSet.State() == dsInsert) {
        campo = valor;
        return;
    }
    std::map<QString, Variant> &daLinha = acompanhados[nClientDataSet.GetBookmark()];
    const auto antes = daLinha.find(coluna);
    if (campo.AsVariant() != (antes == daLinha.end() ? campo.OldValue() : antes->second))
        return;
    campo = valor;
    daLinha[coluna] = campo.AsVariant();
}

void TnDPRevisao::ParaCadaMarcada(const std::function<void()> &acao)
{
    nClientDataSet.CheckBrowseMode();
    int marcadas = 0;
    nClientDataSet.ForEach([&] {
        if (nClientDataSet[marca].AsBoolean()) {
            ++marcadas;
            acao();
        }
    });
    if (marcadas == 0)
        throw Exception("Marque ao menos uma linha.");
}

QString TnDPRevisao::Retrato(TnClientDataSet &lidos)
{
    QStringList linhas;
    lidos.ForEach([&] {
        QStringList valores;
        for (int i = 0; i < lidos.FieldCount(); ++i)
            valores << lidos.Fields(i).AsVariant().AsString();
        linhas << valores.join('\t');
    });
    return linhas.join('\n');
}

bool TnDPRevisao::MesmosDados(const TnClientDataSet &mostrada, const TnClientDataSet &atual, const QString &menos)
{
    for (int i = 0; i < mostrada.FieldCount(); ++i)
        if (const TField &campo = mostrada.Fields(i);
            campo.DataType < ftString && campo.FieldName != menos && !(campo.AsVariant() == atual.Fields(i).AsVariant()))
            return false;
    return true;
}

}
