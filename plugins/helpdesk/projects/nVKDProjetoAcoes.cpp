// What concerns a project as a whole: its people, its conclusion, its reports and its times.
#include "nCatOrdemServico.h"
#include "nConsultar.h"
#include "nDMPersonalizacao.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nFrmDlgScrollBox.h"
#include "nUtil.h"
#include "nVKDDPProjeto_U.h"
#include "nVKDSFuncoes_U.h"
#include "npqUtil.h"
#include <QScopeGuard>

using namespace nVKDSFuncoes_U;

namespace nVKDDPProjeto_U {
namespace {

const QString DoProjeto = "CODIGOPROJETO = :PROJETO", Analiticos = DoProjeto + " and TIPOPROJETO = 2";
const QString MeuEmExecucao = Analiticos + " and SITUACAOPROJETO = 'I' and CODIGOUSUARIOITEM = :USUARIO";
const QString DesdeOInicio = "DATEDIFF(SECOND, DATAHORAINICIO, CURRENT_TIMESTAMP)";

void Avisar(const QString &texto) { nMessageDlg(texto, mtWarning); }
QString Horas(double minutos) { return ConverteMinutoEmHoraStr(int64_t(std::abs(minutos))); }

/// The logins of the office's users that the person chooses.
QStringList EscolherUsuarios(bool varios)
{
    Variant nomes;
    return Consultar("TnZovDCUsuario", "NOMEUSUARIO", nomes, {.MultiSelecao = varios}) ? SepararNomes(nomes.AsString()) : QStringList();
}

}

// ---- people

int64_t TnVKDDPProjeto::GetUsuarioResponsavel() const
{
    return PegarValorCampo("PROJETO", "CODIGOUSUARIO", DoProjeto, {Sessao.CodigoProjeto}, nSQLConnectionNew()).AsInteger();
}

/// The responsible user rates the project, and leaves these steps to others.
bool TnVKDDPProjeto::Autorizado() const
{
    if (GetUsuarioResponsavel() != PegarCodigoUsuarioCliente())
        return true;
    Avisar("Usuário não autorizado a executar esta ação.");
    return false;
}

void TnVKDDPProjeto::SelecionarResponsavel()
{
    const auto fechar = qScopeGuard(nSQLConnectionNewClose);
    const QString nome = Autorizado() ? EscolherUsuarios(false).value(0) : QString();
    if (nome.isEmpty())
        return;
    if (UpDateValorCampo("PROJETO", "CODIGOUSUARIO", PegarCodigoUsuarioCliente(nome), DoProjeto, {Sessao.CodigoProjeto},
                         nSQLConnectionNew()))
        Sessao.Responsavel = nome;
    else
        nMessageDlg("Não foi possível víncular o usuário responsável", mtWarning, {"OK"});
    Mudou();
}

void TnVKDDPProjeto::SelecionarUsuarios()
{
    const QStringList nomes = EscolherUsuarios(true);
    if (nomes.isEmpty())
        return;
    const auto contar = [this](const QString &texto) {
        if (AoContarUsuarios)
            AoContarUsuarios(texto);
    };
    const auto terminar = qScopeGuard([&] {
        contar(QString::number(FUsuariosSelecionados.size()));
        nSQLConnectionNewClose();
    });
    contar("0");
    std::vector<int64_t> codigos;
    for (const QString &nome : nomes) {
        codigos.push_back(PegarCodigoUsuarioCliente(nome));
        contar(QString("%1/%2").arg(codigos.size()).arg(nomes.size()));
    }
    FUsuariosSelecionados = codigos;
}

// ---- its end

void TnVKDDPProjeto::Avaliar()
{
    if (Sessao.ConclusaoProjeto)
        return nShowMessage("Projeto concluído em " + Variant(Sessao.ConclusaoProjeto).AsString());
    if (Sessao.TipoUsuario == 'N')
        return Avisar("A avaliação deve ser feita pelo usuário responsável pelo projeto!");
    TnFrmDlgScrollBox dialogo("Avaliação implantação/treinamento");
    dialogo.AddParam("pSatisfacao",
                     {{"Tipo", "TnSmallIntField"},
                      {"DisplayLabel", "Satisfação"},
                      {"TipoControle", "ntcComboBox"},
                      {"NomesValores", VariantList{"Bom=1", "Satisfatório=2", "Ruim=3"}},
                      {"Required", true}}) = Sessao.Satisfacao;
    dialogo.AddParam("pComentario", {{"Size", 20000}, {"DisplayLabel", "Comentário"}, {"TipoControle", "ntcMemo"}, {"Required", true}}) =
        Sessao.Comentario;
    dialogo.CriarForm().Tamanho = {500, 400};
    if (!dialogo.ShowModal())
        return;
    const Variant satisfacao = dialogo.PegarValor("pSatisfacao"), comentario = dialogo.PegarValor("pComentario");
    if (!ExecutarSQLDireto("update PROJETO set SATISFACAO = :SATISFACAO, COMENTARIOCONCLUSAO = :COMENTARIO where " + DoProjeto,
                           {satisfacao, comentario, Sessao.CodigoProjeto}, nSQLConnectionNew()))
        throw Exception("Não foi possível realizar a avaliação.");
    Sessao.Satisfacao = satisfacao;
    Sessao.Comentario = comentario.AsString();
    Mudou();
    nMessageDlg("Avaliação registrada com sucesso!");
}

void TnVKDDPProjeto::ConcluirProjeto()
{
    FThread->Esvaziar(); // the last item may have been concluded a moment ago
    if (!Autorizado())
        return;
    TnDMConexao &central = nSQLConnectionNew();
    const VariantList chave{Sessao.CodigoProjeto};
    const Variant projeto = PegarValorCampo("PROJETO", "CONCLUSAOPROJETO, SATISFACAO, COMENTARIOCONCLUSAO", DoProjeto, chave, central);
    if (const Variant conclusao = Sessao.ConclusaoProjeto ? Sessao.ConclusaoProjeto : projeto[0]; !conclusao.IsNull())
        return nShowMessage("Projeto conluído em " + conclusao.AsString());
    if (projeto[1].IsNull() || projeto[2].IsNull())
        return Avisar("Antes de concluir, solicite ao usuário responsável pelo projeto que faça a avaliação deste.");
    if (PegarTemRegistro("PROJETOITEM", Analiticos + " and coalesce(SITUACAOPROJETO, 'P') <> 'C'", chave, central))
        return Avisar("Não é possível concluir o projeto, há itens não concluídos");
    if (!ExecutarSQLDireto("update PROJETO set CONCLUSAOPROJETO = CURRENT_DATE where " + DoProjeto, chave, central))
        throw Exception("Falha na conclusão do projeto!");
    Sessao.ConclusaoProjeto = PegarValorCampo("RDB$DATABASE", "CURRENT_DATE").AsDateTime();
    TextoItem = "Projeto Concluído";
    nTimer.stop();
    Mudou();
    nMessageDlg("Projeto Concluído!");
}

void TnVKDDPProjeto::AbrirItemOS()
{
    if (!Autorizado())
        return;
    TnFrmDlgScrollBox dialogo("Cadastro Item Ordem de Serviço");
    dialogo.AddParam("pVencimento", {{"Dicionario", "DICDATAHORA"}, {"DisplayLabel", "Vencimento"}, {"Required", true}});
    dialogo.AddParam("pDescricao", {{"Dicionario", "VARCHARBIG"}, {"DisplayLabel", "Descrição"}});
    dialogo.CriarForm().Tamanho = {600, 400};
    if (!dialogo.ShowModal())
        return;
    TnDMConexao &central = nSQLConnectionNew();
    const auto incluir = [&](int64_t item) {
        if (!ExecutarSQLDireto(
                "insert into ORDEMSERVICOITEM (NUMEROOS, NUMEROOSITEM, RESUMOOSITEM, CODIGOUSUARIOCAD, CODIGOUSUARIODESTINO, "
                "CODIGOREVENDARESPONSAVEL, CODIGOREVENDAORIGEM, DATACADASTRO, DATALIMITE, STATUS, DATAHORAINICIAL, FATURADO, "
                "DESCROSITEM) select NUMEROOS, :ITEM, RESUMOOS, :USUARIO, :USUARIO, :REVENDA, :REVENDA, CURRENT_DATE, :LIMITE, 0, "
                "CURRENT_TIMESTAMP, 0, :DESCRICAO from ORDEMSERVICO where NUMEROOS = :OS",
                {item, Sessao.CodigoUsuario, nDMPersonalizacao.GetPersoCodigoRevenda(), dialogo.PegarValor("pVencimento"),
                 dialogo.PegarValor("pDescricao"), Sessao.NumeroOS},
                central))
            throw Exception("Não foi possível gravar o novo item.");
    };
    const int64_t item = IncluirComProximoCodigo("ORDEMSERVICOITEM", "NUMEROOSITEM", "NUMEROOS = :OS", {Sessao.NumeroOS}, incluir, central);
    nMessageDlg(QString("Novo item criado n°.: %1 ordem de serviço n°.: %2").arg(item).arg(Sessao.NumeroOS));
}

// ---- reports

void TnVKDDPProjeto::ImprimirProjeto()
{
    const TnPropriedade simNao{"Dicionario", "DICSIMNAO"}, data{"Dicionario", "DICDATA"},
        naImplantacao{"ExpressaoEnabled", "pTipoRelatorio = 1"};
    TnFrmDlgScrollBox dialogo("Relatório do Projeto");
    dialogo.AddParam("pTipoRelatorio",
                     {{"Tipo", "TnSmallIntField"},
                      {"DisplayLabel", "Tipo Relatório"},
                      {"TipoControle", "ntcComboBox"},
                      {"NomesValores", VariantList{"Estrutura=0", "Implantação=1"}}}) = 1;
    dialogo.AddParam("pUsuariosTreinados", {simNao, {"DisplayLabel", "Mostrar Usuários Treinados"}, naImplantacao});
    dialogo.AddParam("pObservacoes", {simNao, {"DisplayLabel", "Mostrar Observações Itens"}, naImplantacao});
    dialogo.AddParam("pDataInicioItem", {data, {"DisplayLabel", "Data Inicial Item"}});
    dialogo.AddParam("pDataFimItem", {data, {"DisplayLabel", "Data Final Item"}});
    dialogo.AddParam("pMeusItens", {simNao, {"DisplayLabel", "Filtrar Meus Itens Treinados"}}) = "0";
    if (!dialogo.ShowModal())
        return;
    ShowReport(RelatorioProjeto,
               {{"pTipoRelatorio", dialogo.PegarValor("pTipoRelatorio")},
                {"pMostrarObserv", dialogo.PegarValor("pUsuariosTreinados")}, // the report takes these two the other way round
                {"pMostrarUsu", dialogo.PegarValor("pObservacoes")},
                {"pDataInicioItem", dialogo.PegarValor("pDataInicioItem")},
                {"pDataFimItem", dialogo.PegarValor("pDataFimItem")},
                {"pUsuario", dialogo.Param("pMeusItens").AsBoolean() ? Sessao.CodigoUsuario : Variant()},
                {"pProjeto", Sessao.CodigoProjeto}});
}

void TnVKDDPProjeto::ImprimirOS()
{
    VariantList subitens;
    for (const auto lidos = ExecutarSQL("select NUMEROOSSUBITEM, RESUMOSUBITEM from ORDEMSERVICOSUBITEM where NUMEROOS = :OS and "
                                        "NUMEROOSITEM = :ITEM order by NUMEROOSSUBITEM",
                                        {Sessao.NumeroOS, Sessao.NumeroOSItem}, nSQLConnectionNew());
         !lidos->Eof(); lidos->Next())
        subitens.push_back(QString("%1 - %2=%1").arg(lidos->Fields(0).AsString(), lidos->Fields(1).AsString()));
    const TnPropriedade inteiro{"Tipo", "TnIntegerField"}, fixo{"Enabled", false};
    TnFrmDlgScrollBox dialogo("Relatório da Ordem de Serviço");
    dialogo.AddParam("pNumeroOS", {inteiro, {"DisplayLabel", "Ordem Serviço"}, fixo}) = Sessao.NumeroOS;
    dialogo.AddParam("pNumeroOSItem", {inteiro, {"DisplayLabel", "Item"}, fixo}) = Sessao.NumeroOSItem;
    dialogo.AddParam("pNumeroOSSubItem",
                     {inteiro, {"DisplayLabel", "Subitem"}, {"TipoControle", "ntcComboBox"}, {"NomesValores", subitens}});
    dialogo.AddParam("pResponsavel", {{"Dicionario", "CODIGOUSUARIO"}, {"DisplayLabel", "Usuário Responsável"}});
    dialogo.AddParam("pQuantidadeVias", {inteiro, {"DisplayLabel", "Quantidade Vias"}}) = 1;
    if (!dialogo.ShowModal())
        return;
    const Variant nome = PegarValorCampo("USUARIO", "NOMEUSUARIO", "CODIGOUSUARIO = :USUARIO", {dialogo.PegarValor("pResponsavel")});
    nCatSfuncoes_U::REVENDAUSUARIOATIVO = nDMPersonalizacao.GetPersoCodigoRevenda();
    ShowReport(RelatorioOS,
               {{"pConsultarPor", "0"},
                {"pNumeroOS", Sessao.NumeroOS},
                {"pNumeroOSItem", Sessao.NumeroOSItem},
                {"pNumeroOSSubItem", dialogo.PegarValor("pNumeroOSSubItem")},
                {"pUsuClienteAss", PegarCodigoUsuarioCliente(nome.IsNull() ? "administrador" : nome.AsString())},
                {"pQuantidadeVias", dialogo.PegarValor("pQuantidadeVias")}});
}

// ---- times

void TnVKDDPProjeto::LerTotais()
{
    TnDMConexao &central = nSQLConnectionNew();
    const auto somar = [&](const QString &parcela, const QString &condicao, const VariantList &valores) {
        return PegarValorCampo("PROJETOITEM", "sum(" + parcela + ")", condicao, valores, central).AsInteger();
    };
    const int64_t segundos = somar(DesdeOInicio, MeuEmExecucao, {Sessao.CodigoProjeto, Sessao.CodigoUsuario})
        + somar("DATEDIFF(SECOND, DATAHORAINICIO, DATAHORACONCLUSAO)", Analiticos + " and SITUACAOPROJETO = 'C'", {Sessao.CodigoProjeto});
    TotalParcial = double(segundos) / 60;
    TotalEstimado = somar("TEMPOESTIMADO", Analiticos, {Sessao.CodigoProjeto});
}

void TnVKDDPProjeto::SetInfoStatusBar(bool doTimer)
{
    if (!Sessao.CodigoProjeto)
        return;
    if (doTimer) {
        TotalParcialItem += FraIniciado != nullptr;
        TotalParcial += FraIniciado != nullptr;
    } else {
        const Variant item = PegarValorCampo("PROJETOITEM", "TEMPOESTIMADO, " + DesdeOInicio, MeuEmExecucao,
                                             {Sessao.CodigoProjeto, Sessao.CodigoUsuario}, nSQLConnectionNew());
        EstimadoItem = item[0].AsInteger();
        TotalParcialItem = item[1].AsFloat() / 60;
    }
    TextoItem = FraIniciado ? QString("Item: %1  Execução: %2  Tempo Estimado: %3")
                                  .arg(FraIniciado->Descricao, Horas(TotalParcialItem), ConverteMinutoEmHoraStr(EstimadoItem))
                            : "Nenhum Item em Execução";
    const double SaldoProjeto = std::floor(TotalParcial) - double(TotalEstimado);
    TextoTotal = QString("Execução Projeto: %1  Tempo Estimado: %2  Saldo: %3%4")
                     .arg(Horas(TotalParcial), ConverteMinutoEmHoraStr(TotalEstimado), SaldoProjeto > 0 ? "-" : "", Horas(SaldoProjeto));
    Mudou();
}

}
