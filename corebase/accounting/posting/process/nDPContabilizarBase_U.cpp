/*
 * Posts the entries of a company's establishments, either into a text file or into the database.
 * Executar reads the parameters and the list of establishments, and Contabilizar creates one inner
 * process that is reused for the whole list. CodigoEstab and NodeEstab say which establishment is
 * under way, and whether Arquivo holds a value decides between the two ways. An export gathers
 * lines in Arquivo and writes them once after the loop, while GerarBancoDados lets the inner
 * process record its own entries. Executar's final step drops the run's state whether or not the
 * run failed.
 */
#include "nDPContabilizarBase_U.h"
#include "nAviso.h"
#include "nCtbSConsts.h"
#include "nDMControleUsuario_U.h"
#include "nDMLctoCtb_U.h"
#include "nDateUtil.h"
#include "nListaEstabAtiva.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include "nUtilConfigParamContabilizar_U.h"
#include <QFileInfo>

using namespace nDMLctoCtb_U;
using namespace nRegistrosLcto;
using nDMDigitacaoCtb::ExigirModulo;
using nDMLctoGer_U::TnDMLctoGer;

namespace nDPContabilizarBase_U {
namespace {

/// The end runs in any case, and may raise too.
void Garantindo(const std::function<void()> &fim, const std::function<void()> &acao)
{
    try {
        acao();
    } catch (...) {
        // If fim raises here, its exception takes the place of the one from acao, because the
        // rethrow below is then not reached.
        fim();
        throw;
    }
    // Outside the try, so that a failure of fim itself doesn't make it run a second time.
    fim();
}

// ---- the lines of the file

QString Valor(double valor) { return QString::number(RoundValor(valor), 'f', 2); }
QString Codigo(const TnCampoMapa &campo) { return QString::number(campo.AsInteger()); }
QString EntreAspas(const TnCampoMapa &campo)
{
    // The pair is replaced before its single characters, so a Windows line break leaves one space
    // and not two.
    return '"' + campo.AsString().replace("\r\n", " ").replace('\r', ' ').replace('\n', ' ') + '"'; // an entry has one line
}

QString Linha(const TMapLctoCtb &lcto, bool comOrigem)
{
    QStringList campos = {Codigo(lcto.CodigoEstab),           FormatDateTime("ddmmyyyy", lcto.DataLctoCtb.AsDateTime()),
                          Codigo(lcto.ContaCtbDeb),           Codigo(lcto.ContaCtbCred),
                          Valor(lcto.ValorLctoCtb.AsFloat()), Codigo(lcto.CodigoHistCtb),
                          EntreAspas(lcto.ComplHist)};
    if (comOrigem)
        campos << EntreAspas(lcto.ChaveOrigem);
    return campos.join(", ");
}

// A debit of 40 on centre 5 gives "XX; D, 5, 40.00"; a part that is neither debit nor credit has
// an empty first field.
QString Linha(const TnRecLctoGer &parte)
{
    const QString lado = parte.NaturLctoCtb == ldDebito ? "D" : parte.NaturLctoCtb == ldCredito ? "C" : "";
    return "XX; " + QStringList{lado, QString::number(parte.CodigoCentroCusto), Valor(parte.ValorLctoGer)}.join(", ");
}

}

// ---- parameters

QString TnDPContabilizarBase::Texto(const QString &parametro) const
{
    // A parameter that the process doesn't declare reads as empty, so callers can ask for optional
    // ones without a check.
    return ParamExists(parametro) ? Trim(Param(parametro).AsString()) : QString();
}

bool TnDPContabilizarBase::Exporta() const { return VarToIntDef(Texto("pTipoContabilizar"), 1) == 1; }

QString TnDPContabilizarBase::CaminhoArquivo() const
{
    const QString caminho = Texto("pArquivo");
    if (caminho.isEmpty())
        throw EnParam("pArquivo", "Nome do arquivo de destino é inválido!");
    // "saida" becomes "saida.txt", while "saida.csv" stays as it is.
    return QFileInfo(caminho).suffix().isEmpty() ? caminho + ".txt" : caminho;
}

bool TnDPContabilizarBase::VerificarOpcao(const QString &opcao) const { return InStrArray(opcao, SepararNomes(Texto("pContabilizar"))); }

void TnDPContabilizarBase::npqPowerParamParamChange(TnpqParamItem item)
{
    nUtilConfigParamContabilizar_U::TnUtilConfigParamContabilizar::GetInstance().ConfiguraParam(*this, item);
}

// ---- the run

void TnDPContabilizarBase::Executar()
{
    TnDMPowerParam::Executar();
    CodigoEmpresa = Param("pCodigoEmpresa").AsInteger();
    if (CodigoEmpresa == 0)
        throw EnParam("pCodigoEmpresa", "Código da empresa inválido.");
    // The period comes first, so that an override of ValidarParams can already rely on DataInicial
    // and DataFinal.
    CarregarData();
    ValidarParams();
    std::vector<int64_t> estabs;
    for (const auto lista = CriarListaEmpresaEstab(QString::number(CodigoEmpresa), Texto("pCodigoEstab")); !lista->Eof(); lista->Next())
        estabs.push_back(lista->FieldByName("CODIGOESTAB").AsInteger());
    // LimparLctoContabilizacao runs before the members are reset, so an override still finds the
    // inner process and the lines.
    const auto fim = [this] {
        LimparLctoContabilizacao();
        DMContabilizacao.reset();
        Arquivo.reset();
        NodeEstab = nullptr;
    };
    Garantindo(fim, [&] { Contabilizar(estabs); });
}

void TnDPContabilizarBase::Contabilizar(const std::vector<int64_t> &estabs)
{
    if (estabs.empty())
        return Msg(ntMsgAviso, "Nenhuma Empresa/Filial encontrada.");
    // Asked before the inner process exists, so a missing file name raises before any
    // establishment is worked on.
    const QString caminho = Exporta() ? CaminhoArquivo() : QString();
    DMContabilizacao = ExigirDMNovo<TnDMPowerParam>(GetClassDPContabilizacao());
    DMContabilizacao->Refresh(); // it reads the system's options there
    // An empty list still counts as a value: an export without lines so far must not be taken for
    // a run to the database.
    Arquivo = Exporta() ? std::optional(QStringList()) : std::nullopt;
    // CodigoEstab is set for the hook, which takes no argument and has to learn from the member
    // which establishment is meant.
    const auto liberado = [this](int64_t estab) {
        CodigoEstab = estab;
        return ValidarPeriodoContabilizado();
    };
    // All are asked in a pass of their own, as a refusal at the third establishment would
    // otherwise come after two were written. An export skips the question.
    if (!Arquivo && !std::ranges::all_of(estabs, liberado))
        return Msg(ntMsgAviso, "Processo cancelado pelo usuário ou já existe contabilização off-line sem vínculo na contabilidade).");

    for (const int64_t estab : estabs) {
        CodigoEstab = estab;
        // Set before the try, since the handler hangs the error under this node.
        NodeEstab = &MsgTree(ntMsgInformacao, CriarTextoItemEstab(CodigoEmpresa, estab));
        try {
            ContabilizarEstab();
        } catch (const std::exception &erro) {
            MsgTree(ntMsgErro, MensagemDe(erro), NodeEstab);
        }
    }
    if (Arquivo)
        GravarArquivo(TemDados("", Arquivo->join("\r\n"), "\r\n"), caminho);
}

void TnDPContabilizarBase::ContabilizarEstab()
{
    ValidarProcessamentoEstab(CodigoEmpresa, CodigoEstab);
    TnDMPowerParam &interno = *DMContabilizacao;
    interno.Param("pCodigoEmpresa") = CodigoEmpresa;
    interno.Param("pCodigoEstab") = CodigoEstab;
    interno.Param("pDataInicial") = DataInicial;
    interno.Param("pDataFinal") = DataFinal;
    // Only an export passes the person's choice on; a run to the database gets 0.
    interno.Param("pConferencia") = Arquivo ? VarToIntDef(Texto("pConferencia")) : 0;
    // After the common parameters, so that an override can also change those.
    ConfigurarDMContabilizacao();
    if (Arquivo)
        return GerarArquivo();
    GerarBancoDados();
    MsgTree(ntMsgConfirmacao, "Contabilização efetuada com sucesso", NodeEstab);
    if (const auto gravados = interno.ParamUnCheck("pQtdeLctosGravados"))
        MsgTree(ntMsgConfirmacao, "Lançamentos contábeis gerados:  " + gravados->AsString(), NodeEstab);
}

void TnDPContabilizarBase::ExecutarInterno(bool gravar)
{
    TnDMPowerParam &interno = *DMContabilizacao;
    interno.Param("pIndividual") = "0";
    interno.Param("pGravarLctoCtb") = gravar ? "1" : "0";
    interno.Param("pExibirProgresso") = ExibirProgresso;
    // Set only where it is needed, because not every inner process declares it. An export gets the
    // same dates from ArrumarDatasPartidasMensais.
    if (gravar && SomentePartidasMensais)
        interno.Param("pSomentePartidasMensais") = "1";
    // The inner process's messages are copied even if it raises, so those it gave before the
    // failure still appear under the establishment.
    Garantindo([&] { nAviso::CopiarMensagens(interno.Mensagens.Itens(), Mensagens, NodeEstab); }, [&] { interno.Executar(); });
}

// ---- to the database

void TnDPContabilizarBase::ChecarEstab()
{
    auto *controle = GetControleEstab();
    // Without an override of GetControleEstab there is no module, and every establishment is
    // refused. PermitirIntegracaoSempre waives the establishment's setting, but not the module.
    if (!controle || !(PermitirIntegracaoSempre || controle->AsBoolean(CodigoEmpresa, CodigoEstab, "UsaContabilidade")))
        throw Exception("O módulo da Contabilidade não está disponível ou esta filial não utiliza contabilização.");
    if (!controle->NoExercicio(CodigoEmpresa, CodigoEstab, DataInicial, DataFinal))
        throw Exception(QString("O período selecionado está fora do exercício social da empresa/filial.")
                        + nCtbSConsts::nCtbSAbrirExercicio);
    nDMControleUsuario_U::ControleUsuario().ChecarLimiteUsuarioCtb(CodigoEmpresa, CodigoEstab, DataInicial, DataFinal);
}

void TnDPContabilizarBase::GerarBancoDados()
{
    ChecarEstab();
    AntesContabilizar();
    // DepoisContabilizar is tied to the inner run alone: if ChecarEstab or AntesContabilizar
    // raises, it isn't called.
    Garantindo([this] { DepoisContabilizar(); }, [this] { ExecutarInterno(true); });
}

// ---- to the file

void TnDPContabilizarBase::ArrumarDatasPartidasMensais()
{
    TnClientDataSet &linhas = ExigirModulo<TnDMLctoCtb>(GetClassDMCtb()).SemRegras();
    TField &data = linhas["DataLctoCtb"];
    for (linhas.First(); !linhas.Eof(); linhas.Next()) {
        TnEdicao edicao(linhas);
        // An entry of 11 February 2024 moves to 29 February 2024.
        data = EndOfTheMonth(data.AsDateTime()).Data();
        edicao.Post();
    }
}

void TnDPContabilizarBase::GerarArquivo()
{
    auto &lancamentos = ExigirModulo<TnDMLctoCtb>(GetClassDMCtb());
    auto &gerenciais = ExigirModulo<TnDMLctoGer>(GetClassDMGer());
    lancamentos.Esvaziar(); // or the rows of the establishment before would come again
    gerenciais.Esvaziar();
    // With false the inner process is told not to write its entries; the lines below are made from
    // the rows in the two keying modules.
    ExecutarInterno(false);
    if (SomentePartidasMensais)
        ArrumarDatasPartidasMensais();

    TnClientDataSet linhas;
    // The clone has its own index and position over the same rows, so sorting and walking it
    // leaves the module's cursor alone.
    linhas.CloneCursor(lancamentos.nClientDataSet);
    linhas.SetIndexFieldNames("CODIGOEMPRESA;CHAVEORIGEM;SEQ");
    MsgTree(ntMsgConfirmacao, "Lançamentos contábeis gerados: " + QString::number(linhas.RecordCount()), NodeEstab);
    // Fetched once, the mapper follows the cursor: each pass of the loop reads the current row
    // through it.
    const TMapLctoCtb &lcto = linhas.PegarMapper<TMapLctoCtb>();
    const auto partes = gerenciais.PorLancamento();
    const bool comOrigem = Texto("pOrigem") == "1";
    for (linhas.First(); !linhas.Eof(); linhas.Next()) {
        *Arquivo << Linha(lcto, comOrigem);
        for (const TnRecLctoGer &parte : partes.De(lcto.Chave()))
            *Arquivo << Linha(parte);
    }
}

}
