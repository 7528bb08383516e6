#include "nFisQuarvelValidarConfiguracaoPadrao_U.h"
#include "nBlockCommand.h"
#include "nHTTP.h"
#include "nProgresso.h"
#include "nSQLTexto.h"
#include "nServicoJSON.h"
#include "nUtil.h"
#include "nUtilInclusao.h"
#include <QScopeGuard>

using namespace nServicoJSON;

namespace nFisQuarvel {

using TnValidar = TnFisQuarvelValidarConfiguracaoPadrao;
static constexpr int CodigosPorLote = 501;

void TnValidar::ValidarConfiguracaoPadrao()
{
    const auto liberar = qScopeGuard([this] { DestruirObjetos(); });
    CriarListas();
    CarregarDados();
    MontarLotes();
    ConsultarConfiguracaoPadrao();
    SalvarConfiguracoes();
}

void TnValidar::CriarListas()
{
    lotes.clear();
    configuracoes.clear();
}

void TnValidar::DestruirObjetos()
{
    produtos.reset();
    CriarListas();
}

// ---- the products

void TnValidar::CarregarDados() { produtos = ExecutarSQLReadOnly(GetSql(), GetParamsSql()); }

QString TnValidar::GetSqlProduto() const
{
    return "select P.CODIGONCM, P.CODIGOPRODUTO from PRODUTO P where P.CODIGOEMPRESA = :pCodigoEmpresa"
        + FilterInterval("P.CODIGOPRODUTO", parametros.CodigoProduto, true) + " group by P.CODIGONCM, P.CODIGOPRODUTO";
}

QString TnValidar::GetSqlMov()
{
    const QString lado = "select P.CODIGONCM, P.CODIGOPRODUTO from %1 L "
                         "join PRODUTO P on P.CODIGOEMPRESA = L.CODIGOEMPRESA and P.CODIGOPRODUTO = L.CODIGOPRODUTO "
                         "where L.CODIGOEMPRESA = :pCodigoEmpresa and L.CODIGOESTAB = :pCodigoEstab "
                         "and L.DATALCTOFIS between :pDataInicial and :pDataFinal group by P.CODIGONCM, P.CODIGOPRODUTO";
    return lado.arg("LCTOFISENTPRODUTO") + " union " + lado.arg("LCTOFISSAIPRODUTO");
}

VariantList TnValidar::GetParamsSql() const
{
    if (parametros.Configurar == 0)
        return {parametros.CodigoEmpresa};
    return {parametros.CodigoEmpresa, parametros.CodigoEstab, parametros.DataInicial, parametros.DataFinal};
}

void TnValidar::MontarLotes()
{
    for (produtos->First(); !produtos->Eof();) {
        QJsonArray lote;
        for (; !produtos->Eof() && lote.size() < CodigosPorLote; produtos->Next())
            lote.append(LimparStrToInteger(Produto().CODIGONCM.AsString()));
        lotes << Escrever(lote);
    }
}

// ---- the service

QString TnValidar::GetUrlPost()
{
    const QString endereco = ExigirEndereco("Orvalo");
    return (endereco.contains("://") ? "" : "https://") + endereco + "/api/v1/NCM/ValidarCESTByNCM";
}

void TnValidar::ConsultarConfiguracaoPadrao()
{
    const auto progresso = CriarProgresso();
    progresso->MostrarSimples();
    progresso->ConfigurarProgressoTotal(0, int(lotes.size()), "Enviando dados NCM...");
    for (int contador = 200; const QString &lote : lotes) {
        progresso->IncProgressoTotal(Format("Enviando dados NCM %d...", {contador += 200}));
        QString resposta;
        EnviarJSon(lote, GetUrlPost(), resposta);
        AdicionarConfiguracaoNCM(resposta);
    }
}

void TnValidar::EnviarJSon(const QString &json, const QString &endereco, QString &resposta)
{
    const auto progresso = CriarProgresso();
    try {
        Tentar(3, [&](int) {
            progresso->IncProgressoTotal("Enviando dados...");
            resposta = DecodificarPagina(TnHTTP(TipoJSON).PostHttps(endereco, json.toUtf8()));
        });
    } catch (const Exception &erro) {
        throw Exception("Problemas de conexão ao enviar os dados " + erro.Message() + TenteMaisTarde);
    }
}

void TnValidar::AdicionarConfiguracaoNCM(const QString &resposta)
{
    for (const QJsonValue item : LerLista(resposta, "data")) {
        const auto possui = [&](const QString &nome) { return ValidarCampoConfiguracao(Texto(item[nome])); };
        configuracoes.try_emplace(Texto(item["ncm"]), RecDadosConfiguracaoNCM{possui("exNCM"), possui("exTIPI"), possui("cest")});
    }
}

void TnValidar::CarregarRecordNCMConfiguracao(const QString &ncm, RecDadosConfiguracaoNCM &configuracao) const
{
    const auto achada = configuracoes.find(LimparStrToInteger(ncm));
    configuracao = achada == configuracoes.end() ? RecDadosConfiguracaoNCM() : achada->second;
}

// ---- the table, which has all products under establishment 1

void TnValidar::SalvarConfiguracoes()
{
    TBlockCommand bloco;
    produtos->ForEach([&] {
        RecDadosConfiguracaoNCM configuracao;
        CarregarRecordNCMConfiguracao(Produto().CODIGONCM.AsString(), configuracao);
        bloco.Add(GetSqlInsertOrUpdate(configuracao));
    });
    GravarBanco(bloco);
}

QString TnValidar::GetSqlInsertOrUpdate(const RecDadosConfiguracaoNCM &configuracao) const
{
    const bool existe = PegarTemRegistro("AUDITORRELACPRODUTOCARAC", "CODIGOEMPRESA = :EMPRESA and CODIGOPRODUTO = :PRODUTO",
                                         {parametros.CodigoEmpresa, Produto().CODIGOPRODUTO.AsInteger()});
    return existe ? GetSqlUpadate(configuracao) : GetSqlInsert(configuracao);
}

QString TnValidar::GetSqlInsert(const RecDadosConfiguracaoNCM &configuracao) const
{
    return "insert into AUDITORRELACPRODUTOCARAC (CODIGOEMPRESA, CODIGOESTAB, CODIGOPRODUTO, CODIGONCM, CONFIGCEST, CONFIGEXTIPI, CONFIGCARAC) "
           "values ("
        + ValorParaSQL(VariantList{parametros.CodigoEmpresa, 1, Produto().CODIGOPRODUTO.AsInteger(), Produto().CODIGONCM.AsString(),
                                   configuracao.PossuiCest, configuracao.PossuiTIPI, configuracao.PossuiCarac})
        + ')';
}

QString TnValidar::GetSqlUpadate(const RecDadosConfiguracaoNCM &configuracao) const
{
    return Format("update AUDITORRELACPRODUTOCARAC set CONFIGCEST = %s, CONFIGEXTIPI = %s, CONFIGCARAC = %s "
                  "where CODIGOEMPRESA = %d and CODIGOESTAB = 1 and CODIGOPRODUTO = %d",
                  {ValorParaSQL(configuracao.PossuiCest), ValorParaSQL(configuracao.PossuiTIPI), ValorParaSQL(configuracao.PossuiCarac),
                   parametros.CodigoEmpresa, Produto().CODIGOPRODUTO.AsInteger()});
}

void TnValidar::GravarBanco(TBlockCommand &bloco)
{
    try {
        bloco.ExecutarComTransacao();
    } catch (const Exception &erro) {
        throw Exception("Problema ao gravar os registros no Banco de Dados! Mensagem original: " + erro.Message());
    }
}

}
