#include "nPatListagens.h"
#include "nArquivoDeDados.h"
#include "nDateUtil.h"
#include "nSQLTexto.h"
#include "nTransacao.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"

using namespace nPatInterfaces;
using nPatServicos::TnPatServicos::TnListagem;

namespace {

// The books, for a table named C.
constexpr const char *Fiscal = "C.TIPODEPRECIACAO = 1 and C.TIPOCONFIGURACAO = 1";
constexpr const char *Societario = "C.TIPODEPRECIACAO <> 1 and C.TIPOCONFIGURACAO = 1";
constexpr const char *Justo = "C.TIPODEPRECIACAO <> 1 and C.TIPOCONFIGURACAO <> 1";

const QString EmVigor = "CC.DATAINICIAL <= :pDataFinal and (CC.DATAFINAL is null or CC.DATAFINAL >= :pDataFinal)";
const QString DosAtivos = " from PATBEMCONTACONTABIL CC join PATBEM P on P.CODIGOBEM = CC.CODIGOBEM where " + EmVigor
    + " and not exists (select 1 from PATAGLUTINACAO A where A.CODIGOBEM = P.CODIGOBEM)";
const QString PorBem = " order by P.CODIGOBEM, CC.CODIGOBEMCONTACONTABIL";

QString Filtros(std::initializer_list<std::pair<QString, QString>> listas)
{
    QString condicoes;
    for (const auto &[coluna, lista] : listas)
        condicoes += FiltroInclusion(coluna, lista);
    return condicoes;
}

QString DoNumero(int64_t numeroBem) { return numeroBem == 0 ? QString() : " and P.NUMEROBEM = " + ValorParaSQL(numeroBem); }
QString Dinheiro(const QString &expressao, const QString &nome) { return QString("cast(%1 as numeric(18,2)) %2").arg(expressao, nome); }

/// What the asset is worth in each book.
QString Valores()
{
    const QString configuracoes = "from PATCFGBEM C where C.CODIGOBEM = P.CODIGOBEM and ";
    const auto maior = [&](const char *livro) { return "coalesce((select max(C.VALORSOCIETARIO) " + configuracoes + livro + "), 0)"; };
    return Dinheiro("case when exists (select 1 " + configuracoes + Fiscal + ") then P.VALOR else 0 end", "Valor") + ", "
        + Dinheiro(maior(Societario), "ValorSocietario") + ", " + Dinheiro(maior(Justo), "ValorJusto");
}

/// What it was charged in each; write-offs and transfers don't count.
QString Encargos(const QString &periodo, const QString &sufixo = {})
{
    QStringList somas;
    for (const auto &[nome, livro] : {std::pair{"EncargoFiscal", Fiscal}, {"EncargoSocietario", Societario}, {"EncargoJusto", Justo}})
        somas << Dinheiro(QString("(select sum(C.VALOR) from PATENCCONTACONTABIL C where C.CODIGOBEM = P.CODIGOBEM "
                                  "and C.TIPOENCARGO in (1, 6) and %1 and %2)")
                              .arg(livro, periodo),
                          nome + sufixo);
    return somas.join(", ");
}

TnListagem TotalmenteDepreciados(bool fiscal, TnTipoConfiguracao livro, TDateTime de, TDateTime ate, const QString &empresas,
                                 const QString &estabs, const QString &contas)
{
    return ExecutarSQL(QString(R"(
select E.CODIGOESTAB, E.CODIGOBEM, P.DESCRISAO, %1 P.VALOR, P.DATAAQUISICAO, E.DATAFINAL, E.CONTACTB,
    PE.CLASSIFCONTA || ' - ' || PE.DESCRCONTA DESCRCONTA
from PATENCCONTACONTABIL E join PATBEM P on P.CODIGOBEM = E.CODIGOBEM
    join PLANOESPEC PE on PE.CODIGOEMPRESA = P.CODIGOEMPRESA and PE.CONTACTB = E.CONTACTB
where E.DATAFINAL between :pDataInicial and :pDataFinal and E.TIPODEPRECIACAO %2 1 and E.TIPOCONFIGURACAO = :pLivro
    and E.DATAFINAL = (select max(I.DATAFINAL) from PATENCCONTACONTABIL I
                       where I.CODIGOBEM = E.CODIGOBEM and I.TIPODEPRECIACAO = E.TIPODEPRECIACAO and I.TIPOCONFIGURACAO = :pLivro)
    %3 order by E.CODIGOBEM)")
                           .arg(fiscal ? "" : "PE.CLASSIFCONTA,", fiscal ? "=" : "<>",
                                Filtros({{"P.CODIGOEMPRESA", empresas}, {"E.CODIGOESTAB", estabs}, {"E.CONTACTB", contas}})),
                       {de, ate, livro});
}

// ---- balances

/// A chart that charges are allocated in. Its columns are TIPO…, CLASSIF… and DESCR… with its name.
struct TnPlanoDeAlocacao {
    const char *Tabela, *Codigo, *Nome;
};

struct TnPedidoDeSaldos {
    TnPlanoDeAlocacao Plano;
    TDateTime Periodo;
    QString Empresas, Estabs, Codigos;
    int TipoConfiguracao, TipoDepreciacao;
    bool RelacionarConta;
};

/// By kind of charge; the sum is in SALDO and in VALOR.
TnListagem SomarEncargos(const TnPedidoDeSaldos &pedido, const QString &periodo, const VariantList &datas)
{
    const auto &[tabela, codigo, nome] = pedido.Plano;
    QString colunas = QString("E.TIPOENCARGO, E.CODIGOESTAB, ES.APELIDOESTAB, A.TIPO%1 TIPO, A.CLASSIF%1 CLASSIF, E.%2 CODIGOALOCACAO, "
                              "A.DESCR%1 DESCRISAO, A.CLASSIF%1 || ' - ' || A.DESCR%1 DESCRISAOALOCACAO")
                          .arg(nome, codigo);
    QString grupos = QString("E.TIPOENCARGO, E.CODIGOESTAB, ES.APELIDOESTAB, A.TIPO%1, A.CLASSIF%1, E.%2, A.DESCR%1").arg(nome, codigo);
    QString tabelas = QString("PATENCCONTACONTABIL E join PATBEM P on P.CODIGOBEM = E.CODIGOBEM "
                              "join %1 A on A.CODIGOEMPRESA = P.CODIGOEMPRESA and A.%2 = E.%2 "
                              "join ESTAB ES on ES.CODIGOEMPRESA = P.CODIGOEMPRESA and ES.CODIGOESTAB = E.CODIGOESTAB")
                          .arg(tabela, codigo);
    if (pedido.RelacionarConta) {
        colunas += ", E.CONTACTB, CO.CLASSIFCONTA || ' - ' || CO.DESCRCONTA DESCRISAOCONTA";
        grupos += ", E.CONTACTB, CO.CLASSIFCONTA, CO.DESCRCONTA";
        tabelas += " join PLANOESPEC CO on CO.CODIGOEMPRESA = E.CODIGOEMPRESA and CO.CONTACTB = E.CONTACTB";
    }
    const QString condicao = QString("%1 and E.TIPODEPRECIACAO %2 1 and E.TIPOCONFIGURACAO = %3")
                                 .arg(periodo, pedido.TipoDepreciacao == 0 ? "=" : "<>")
                                 .arg(pedido.TipoConfiguracao)
        + Filtros({{"P.CODIGOEMPRESA", pedido.Empresas}, {"E.CODIGOESTAB", pedido.Estabs}, {QString("E.") + codigo, pedido.Codigos}});
    return ExecutarSQL(QString("select %1, %2, %3 from %4 where %5 group by %6 order by 1")
                           .arg(colunas, Dinheiro("sum(E.VALOR)", "SALDO"), Dinheiro("sum(E.VALOR)", "VALOR"), tabelas, condicao, grupos),
                       datas);
}

void SomarTotalSaldo(TnClientDataSet &origem, TnClientDataSet &destino, const char *campo)
{
    const QStringList colunasDaChave = destino.IndexFieldNames().split(';');
    for (; !origem.Eof(); origem.Next()) {
        VariantList chave;
        for (const QString &coluna : colunasDaChave)
            chave.push_back(origem[coluna].AsVariant());
        const bool existe = destino.FindKey(chave);
        TnEdicao edicao(destino, existe ? TnEdicao::Atual : TnEdicao::Nova);
        if (!existe) {
            SincronizeDataSetValues(origem, destino);
            destino["SALDO"] = destino["VALOR"] = 0;
        }
        const int64_t tipo = origem["TIPOENCARGO"].AsInteger();
        const int sinal = tipo == ntePeriodo || tipo == nteTransfEntrada || tipo == nteSaldoInicial ? 1 : -1;
        destino[campo] = destino[campo].AsFloat() + sinal * origem[campo].AsFloat();
        edicao.Post();
    }
}

TnListagem Saldos(const TnPedidoDeSaldos &pedido)
{
    const TDateTime primeiro = StartOfTheMonth(pedido.Periodo), ultimo = EndOfTheMonth(pedido.Periodo).Data();
    const TnListagem ateOMes = SomarEncargos(pedido, "E.DATAINICIAL <= :pPeriodo", {ultimo});
    const TnListagem doMes = SomarEncargos(pedido, "E.DATAINICIAL between :pDe and :pAte and E.TIPOENCARGO <> 6", {primeiro, ultimo});
    auto saldos = std::make_unique<TnClientDataSet>();
    saldos->nLogChanges = false;
    CopiarColunasCDS(*ateOMes, *saldos);
    saldos->SetIndexFieldNames(pedido.RelacionarConta ? "CODIGOESTAB;CODIGOALOCACAO;CONTACTB" : "CODIGOESTAB;CODIGOALOCACAO");
    SomarTotalSaldo(*ateOMes, *saldos, "SALDO");
    SomarTotalSaldo(*doMes, *saldos, "VALOR");
    saldos->First();
    return saldos;
}

TnListagem Comparar(const char *descricao, const char *periodo, const QString &filtros, const VariantList &datas)
{
    return ExecutarSQL(
        QString("select P.CODIGOBEM, CC.CODIGOESTAB, P.DESCRISAO %1, P.NUMEROBEM, P.ADICAO, P.DATAAQUISICAO, %2, CC.CONTACTB, %3")
                .arg(descricao, Valores(), Encargos(periodo))
            + DosAtivos + filtros + PorBem,
        datas);
}

}

namespace nPatServicos::TnPatServicos {

TnListagem ListaBensAtivosPeriodo(TDateTime periodo, const QString &empresas, const QString &estabs, const QString &contas,
                                  const QString &centros, const QString &locais, int64_t numeroBem)
{
    // The configurations that a split makes name no company.
    const QString fiscais = QString("from PATCFGBEM C where C.CODIGOBEM = P.CODIGOBEM and %1 "
                                    "and coalesce(C.CODIGOEMPRESA, P.CODIGOEMPRESA) = P.CODIGOEMPRESA")
                                .arg(Fiscal);
    const QString taxa = QString("(select max(C.PERCENTUALENCARGO) %1 and C.DATAINICIAL = (select max(C.DATAINICIAL) %1))").arg(fiscais);
    return ExecutarSQL(
        QString(
            "select P.CODIGOBEM, CC.CODIGOESTAB, P.DESCRISAO, P.NUMEROBEM, P.ADICAO, P.DATAAQUISICAO, P.QUANTIDADE, %1, P.NUMEROCHAPEIRA, "
            "CC.CONTACTB, CC.CODIGOCENTROCUSTO, CC.CODIGOLOCALFISICO, P.SITUACAO, %2 PERCENTUALENCARGO, %3, %4")
                .arg(Valores(), taxa, Encargos("C.DATAFINAL <= :pDataFinal"),
                     Encargos("C.DATAFINAL between :pDataInicial and :pDataFinal", "Mes"))
            + DosAtivos
            + Filtros({{"P.CODIGOEMPRESA", empresas},
                       {"CC.CODIGOESTAB", estabs},
                       {"CC.CONTACTB", contas},
                       {"CC.CODIGOCENTROCUSTO", centros},
                       {"CC.CODIGOLOCALFISICO", locais}})
            + DoNumero(numeroBem) + PorBem,
        {periodo, StartOfTheMonth(periodo)});
}

TnListagem ListaDocumentoFisBensAtivosPeriodo(TDateTime periodo, const QString &empresas, const QString &estabs, const QString &contas,
                                              const QString &centros, const QString &locais, int64_t numeroBem)
{
    return ExecutarSQL(QString(R"(
select P.CODIGOBEM, DOC.NUMERONF, PES.NOMEPESSOA
from PATBEM P join PATBEMDOCUMENTOFISCAL PD on PD.CODIGOBEM = P.CODIGOBEM and PD.TIPODOCUMENTO = 0
    join LCTODOCUMENTOFISCAL DOC on DOC.CODIGODOCUMENTOFISCAL = PD.CODIGODOCUMENTOFISCAL join PESSOA PES on PES.CODIGOPESSOA = DOC.CODIGOPESSOA
where exists (select 1 from PATBEMCONTACONTABIL CC where CC.CODIGOBEM = P.CODIGOBEM and %1 %2) %3
order by P.CODIGOBEM, DOC.NUMERONF, PES.NOMEPESSOA)")
                           .arg(EmVigor,
                                Filtros({{"CC.CODIGOESTAB", estabs},
                                         {"CC.CONTACTB", contas},
                                         {"CC.CODIGOCENTROCUSTO", centros},
                                         {"CC.CODIGOLOCALFISICO", locais}}),
                                FiltroInclusion("P.CODIGOEMPRESA", empresas) + DoNumero(numeroBem)),
                       {periodo});
}

TnListagem ListaBensTotalmenteDepreciadosFiscal(TDateTime de, TDateTime ate, const QString &empresas, const QString &estabs,
                                                const QString &contas)
{
    return TotalmenteDepreciados(true, ntcfContabil, de, ate, empresas, estabs, contas);
}

TnListagem ListaBensTotalmenteDepreciadosSocietario(TDateTime de, TDateTime ate, const QString &empresas, const QString &estabs,
                                                    const QString &contas)
{
    return TotalmenteDepreciados(false, ntcfContabil, de, ate, empresas, estabs, contas);
}

TnListagem ListaBensTotalmenteDepreciadosJusto(TDateTime de, TDateTime ate, const QString &empresas, const QString &estabs,
                                               const QString &contas)
{
    return TotalmenteDepreciados(false, ntcfValorJusto, de, ate, empresas, estabs, contas);
}

TnListagem ListaEncargosContabeisPeriodo(TDateTime periodo, const QString &empresas, const QString &estabs, const QString &contas,
                                         int tipoConfiguracao, int tipoDepreciacao)
{
    return Saldos({{"PLANOESPEC", "CONTACTB", "CONTA"}, periodo, empresas, estabs, contas, tipoConfiguracao, tipoDepreciacao, false});
}

TnListagem ListaEncargosCentrosPeriodo(TDateTime periodo, const QString &empresas, const QString &estabs, const QString &centros,
                                       int tipoConfiguracao, int tipoDepreciacao, bool relacionarConta)
{
    return Saldos({{"CENTROCUSTO", "CODIGOCENTROCUSTO", "CENTROCUSTO"},
                   periodo,
                   empresas,
                   estabs,
                   centros,
                   tipoConfiguracao,
                   tipoDepreciacao,
                   relacionarConta});
}

TnListagem ListaEncargosLocaisPeriodo(TDateTime periodo, const QString &empresas, const QString &estabs, const QString &locais,
                                      int tipoConfiguracao, int tipoDepreciacao, bool relacionarConta)
{
    return Saldos({{"LOCALFISICO", "CODIGOLOCALFISICO", "LOCALFISICO"},
                   periodo,
                   empresas,
                   estabs,
                   locais,
                   tipoConfiguracao,
                   tipoDepreciacao,
                   relacionarConta});
}

}

namespace nPatServicosEncargo::TnPatServicosEncargo {

TnListagem ListarEncargosComparativos(const QString &empresas, const QString &estabs, const QString &contas, TDateTime dataFinal,
                                      int64_t numeroBem)
{
    return Comparar("DESCRISAO", "C.DATAFINAL <= :pDataFinal",
                    Filtros({{"P.CODIGOEMPRESA", empresas}, {"CC.CODIGOESTAB", estabs}, {"CC.CONTACTB", contas}}) + DoNumero(numeroBem),
                    {EndOfTheMonth(dataFinal).Data()});
}

TnListagem ListarEncargoComparativoDepreciacao(const QString &empresas, const QString &estabs, const QString &contas, TDateTime dataInicial,
                                               TDateTime dataFinal, const QString &numerosBem)
{
    return Comparar(
        "DESCRICAO", "C.DATAINICIAL >= :pDataInicial and C.DATAFINAL <= :pDataFinal",
        Filtros({{"P.CODIGOEMPRESA", empresas}, {"CC.CODIGOESTAB", estabs}, {"CC.CONTACTB", contas}, {"P.NUMEROBEM", numerosBem}}),
        {dataInicial.Data(), EndOfTheMonth(dataFinal).Data()});
}

}
