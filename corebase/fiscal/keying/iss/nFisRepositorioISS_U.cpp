/*
 * Reads and writes the ISS values of fiscal entries in the database, with SQL put together from
 * the table and column names that GetRecInfoTabelasISS gives for a kind of entry. CarregarVersao
 * turns an establishment into the version whose fields count, and both readers select their fields
 * by it. CarregarValoresParaLcto reads one entry, and its list goes back to GravarValores as the
 * old state to compare with. CarregarValoresISS reads many entries and turns their value rows into
 * columns.
 */
#include "nFisRepositorioISS_U.h"
#include "nBlockCommand.h"
#include "nDMPowerParam.h"
#include "nFisSistemasISS.h"
#include "nSQLTexto.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilInclusao.h"

using namespace nFisSistemasISS;

namespace nFisRepositorioISS_U {
namespace {

// Gives the tail of a where clause that is already open, so it begins with "and". The query must
// call the header table L and the CFOP table F. Both dates are required; any other parameter that
// is missing reads as an empty text.
QString MontarFiltro(const TnpqPowerParam &params)
{
    const auto texto = [&](const char *nome) { return params.ParamExists(nome) ? Trim(params.Param(nome).AsString()) : QString(); };
    QString filtro = " and L.DATALCTOFIS between " + ValorParaSQL(params.Param("pDataInicial").AsDate(), ftDate) + " and "
        + ValorParaSQL(params.Param("pDataFinal").AsDate(), ftDate) + FiltroInclusion("L.CODIGOPESSOA", texto("pCodigoPessoa"))
        + FiltroInclusion("F.CODIGOCFOP", texto("pCodigoCFOP"));
    for (const auto &[parametro, condicao] : {std::pair{"pNumeroLancamentoInicial", "L.NUMERONF >= "},
                                              {"pNumeroLancamentoFinal", "L.NUMERONF <= "},
                                              {"pCodigoUsuario", "L.CODIGOUSUARIO = "}})
        if (!texto(parametro).isEmpty())
            filtro += QString(" and ") + condicao + ValorParaSQL(texto(parametro), ftLargeint);
    return filtro;
}

}

// The texts fill TRecInfoTabelasISS by position, so a member added there needs its text at the
// same place in each case.
TRecInfoTabelasISS TnFisReopositorioISS::GetRecInfoTabelasISS(TTipoCadastro tipo)
{
    switch (tipo) {
    case ttpEntrada: return {"LCTOFISENTVALORISS", "LCTOFISENT", "LCTOFISENTCFOP", "CHAVELCTOFISENT", "LANCAENTRADA", "A"};
    case ttpSaida: return {"LCTOFISSAIVALORISS", "LCTOFISSAI", "LCTOFISSAICFOP", "CHAVELCTOFISSAI", "LANCASAIDA", "B"};
    // The retained entries stand in for their own CFOP table: CarregarValoresISS then joins
    // LCTOFISENTRETIDO to itself by its key.
    case ttpRetido:
        return {"LCTOFISENTRETIDOVALORISS", "LCTOFISENTRETIDO", "LCTOFISENTRETIDO", "CHAVELCTOFISENTRETIDO", "LANCAENTRADARETIDA", "C"};
    }
    return {};
}

/// A version asks for what those before it do: one that isn't registered counts as the last before it, and none as the first.
/// Of the systems that only one municipality has, the municipality decides.
TRecInfoVersao TnFisReopositorioISS::CarregarVersao(int64_t empresa, int64_t estab)
{
    const Variant lugar = PegarValorCampo("ESTAB E join MUNICIPIO M on M.SIGLAESTADO = E.SIGLAESTADO and M.CODIGOMUNIC = E.CODIGOMUNIC",
                                          "M.SIGLAESTADO, M.CODIGOMUNIC, M.SISTEMAISS, M.VERSAOISS",
                                          "E.CODIGOEMPRESA = :EMPRESA and E.CODIGOESTAB = :ESTAB", {empresa, estab});
    const QString estado = lugar[0].AsString();
    // SC0067 with system 27 counts as Especifico here, and 27 is then sought as the version of
    // that system.
    const int64_t municipio = lugar[1].AsInteger(), sistema = SistemaQueConta(estado, municipio, lugar[2].AsInteger());
    const bool proprio = sistema == Especifico;
    // The left join keeps the system's row when no version fits, and CODIGOVERSAO falls to 1. With
    // versions 1, 2 and 4 registered, 3 finds 2 through max and 0 finds 1 through min. An own
    // system takes only its exact number.
    const Variant lido =
        PegarValorCampo(QString("SISTEMAISS S left join VERSAOISS V on V.CODIGOSISTEMA = S.CODIGOSISTEMA and V.VERSAO = %1")
                            .arg(proprio ? "cast(:VERSAO as integer)"
                                         : "coalesce((select max(N.VERSAO) from VERSAOISS N where N.CODIGOSISTEMA = S.CODIGOSISTEMA "
                                           "and N.VERSAO <= :VERSAO), "
                                           "(select min(N.VERSAO) from VERSAOISS N where N.CODIGOSISTEMA = S.CODIGOSISTEMA))"),
                        "S.CODIGOSISTEMA, coalesce(V.CODIGOVERSAO, 1), S.DESCRISAO || ' ' || V.DESCRISAO", "S.CODIGOSISTEMA = :SISTEMA",
                        {proprio ? Variant(SistemaProprio(estado, municipio)) : lugar[3], sistema});
    // Sistema is the number stored for the municipality, not the Especifico that the query may
    // have used.
    return lido.IsNull() ? TRecInfoVersao{} : TRecInfoVersao{lugar[2].AsInteger(), lido[1].AsInteger(), lido[2].AsString()};
}

TValoresISS TnFisReopositorioISS::CarregarValoresParaLcto(const TnClientDataSet &lancamento, int64_t versao,
                                                          const TRecInfoTabelasISS &tabelas)
{
    // The conditions on L stand in the join and not in the where, so a field without a stored
    // value still comes.
    const auto lidos = ExecutarSQL(
        QString("select C.CODIGOCAMPO, C.NOME, L.VALOR from CAMPOISS C "
                "join CAMPOVERSAOISS V on V.CODIGOCAMPO = C.CODIGOCAMPO and V.CODIGOVERSAO = :VERSAO and V.%1 = '1' "
                "left join %2 L on L.CODIGOCAMPO = C.CODIGOCAMPO and L.CODIGOEMPRESA = :EMPRESA and L.%3 = :CHAVE order by V.ORDEM")
            .arg(tabelas.CampoChecagem, tabelas.TabelaValorISS, tabelas.CampoChave),
        {versao, lancamento["CODIGOEMPRESA"].AsInteger(), lancamento[tabelas.CampoChave].AsInteger()});
    TValoresISS valores;
    for (; !lidos->Eof(); lidos->Next())
        valores.push_back({lidos->Fields(0).AsInteger(), lidos->Fields(1).AsString(), lidos->Fields(2).AsString()});
    return valores;
}

void TnFisReopositorioISS::GravarValores(const TValoresISS &valores, const TnClientDataSet &digitados, int64_t empresa, int64_t chave,
                                         const TRecInfoTabelasISS &tabelas)
{
    // A delete followed by an insert serves a field with or without a stored row.
    const QString excluir = QString("delete from %1 where CODIGOEMPRESA = :EMPRESA and %2 = :CHAVE and CODIGOCAMPO = :CAMPO")
                                .arg(tabelas.TabelaValorISS, tabelas.CampoChave);
    const QString incluir = QString("insert into %1 (CODIGOEMPRESA, %2, CODIGOCAMPO, VALOR) values (:EMPRESA, :CHAVE, :CAMPO, :VALOR)")
                                .arg(tabelas.TabelaValorISS, tabelas.CampoChave);
    TBlockCommand comandos;
    for (const TValorISS &valor : valores) {
        const QString texto = digitados[valor.NOME].AsString();
        // Compared as texts. With "5" stored, "7" gives a delete and an insert, a blank gives the
        // delete alone, and "5" gives nothing.
        if (texto == valor.VALOR)
            continue;
        comandos.Add(excluir, {empresa, chave, valor.CODIGOCAMPO});
        if (!Trim(texto).isEmpty())
            comandos.Add(incluir, {empresa, chave, valor.CODIGOCAMPO, texto});
    }
    try {
        comandos.ExecutarComTransacao();
    } catch (const Exception &erro) {
        throw Exception("Problema ao gravar os registros no Banco de Dados! Mensagem original: " + erro.Message());
    }
}

void TnFisReopositorioISS::CarregarValoresISS(TnClientDataSet &destino, const TnpqPowerParam &params, const TRecInfoTabelasISS &tabelas,
                                              const TRecInfoVersao &versao)
{
    // Both queries share this frame and filter, so they see the same entries. The join repeats an
    // entry once for each of its CFOP rows, and distinct makes it one again. A single call of arg
    // fills all six places, so percent signs inside the pieces aren't taken for places.
    const auto ler = [&](const QString &colunas, const QString &juncoes) {
        return ExecutarSQL(
            QString(
                "select distinct L.CODIGOEMPRESA, L.%1 CHAVELCTO, %2 from %3 L join %4 F on F.CODIGOEMPRESA = L.CODIGOEMPRESA and F.%1 = L.%1 %5 "
                "where L.CODIGOEMPRESA = :EMPRESA and L.CODIGOESTAB = :ESTAB%6 order by 1, 2")
                .arg(tabelas.CampoChave, colunas, tabelas.TabelaLancamento, tabelas.TabelaCFOP, juncoes, MontarFiltro(params)),
            {params.Param("pCodigoEmpresa").AsInteger(), params.Param("pCodigoEstab").AsInteger()});
    };
    const auto lancamentos = ler("L.CODIGOESTAB, L.NUMERONF, L.ESPECIENF, L.SERIENF, L.DATALCTOFIS, L.VALORCONTABIL", {});
    const auto valores =
        ler("C.NOME, V.VALOR",
            QString("join %1 V on V.CODIGOEMPRESA = L.CODIGOEMPRESA and V.%2 = L.%2 join CAMPOISS C on C.CODIGOCAMPO = V.CODIGOCAMPO "
                    "join CAMPOVERSAOISS VE on VE.CODIGOCAMPO = C.CODIGOCAMPO and VE.CODIGOVERSAO = %3 and VE.%4 = '1'")
                .arg(tabelas.TabelaValorISS, tabelas.CampoChave, QString::number(versao.Versao), tabelas.CampoChecagem));
    // SetRange works on the current index, so the key must be the index before the loop begins.
    valores->SetIndexFieldNames("CHAVELCTO");
    const auto copiar = [&](const QString &nome, const TField &origem) {
        // A null is passed over and doesn't overwrite what a new row starts with.
        if (TField *campo = destino.FindField(nome); campo && !origem.IsNull())
            *campo = origem;
    };
    // The headers lead, so an entry without ISS values gets its row too.
    for (; !lancamentos->Eof(); lancamentos->Next()) {
        TnEdicao edicao(destino, TnEdicao::Nova);
        for (int i = 0; i < lancamentos->FieldCount(); ++i)
            copiar(lancamentos->Fields(i).FieldName, lancamentos->Fields(i));
        valores->SetRange({lancamentos->FieldByName("CHAVELCTO").AsVariant()});
        valores->ForEach([&] { copiar(valores->FieldByName("NOME").AsString(), valores->FieldByName("VALOR")); });
        edicao.Post();
    }
}

}
