#include "nFprEntidadeExtrato.h"
#include "nFprFuncoes_U.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"

namespace nFprEntidadeExtrato {

struct TnTipoExtrato {
    QString Pessoa, Palavra, Silaba;
    QString TextoTitulo, TextoBaixa;
    QString LadoTitulo, LadoBaixa;
    QString Condicao; ///< on the title T
    bool PorNome;

    QString operator()(QString sql) const { return sql.replace("<TIPO>", Palavra).replace("<T>", Silaba).replace("<CONDICAO>", Condicao); }
};

namespace {

const TnTipoExtrato Clientes{"Cliente", "Receber", "REC", "A Receber. ", "Recebimento. ", "D", "C", "T.SITUACAOREC <> 4", true};
const TnTipoExtrato Fornecedores{"Fornecedor", "Pagar", "PAG", "A Pagar. ", "Pagamento. ", "C", "D", "1 = 1", false};

/// SINAL is 1 for a title, -1 for a write-off.
const QString Movimentos = R"((
    select T.CODIGOESCRIT, T.CODIGOPESSOAFIN, T.CODIGO<TIPO>CAB CABECALHO, T.CODIGO<TIPO> TITULO, T.DATALANCAMENTO<T> DATA, 1 SINAL,
        T.VALOR<T> VALOR, T.HISTORICO<T> OBSERVACAO, 0 CODIGOACERTO
    from FPRCONTA<TIPO> T where <CONDICAO>
    union all
    select T.CODIGOESCRIT, T.CODIGOPESSOAFIN, T.CODIGO<TIPO>CAB, T.CODIGO<TIPO>, B.DATALANCAMENTOBAIXA, -1,
        B.VALORBAIXA, B.HISTORICOBAIXA, B.CODIGOACERTO
    from FPRCONTA<TIPO> T
        join FPRCONTA<TIPO>BAIXA B on B.CODIGOESCRIT = T.CODIGOESCRIT and B.CODIGO<TIPO>CAB = T.CODIGO<TIPO>CAB and B.CODIGO<TIPO> = T.CODIGO<TIPO>
    where <CONDICAO>) M)";

const QString NoPeriodo = R"(
    select M.*, P.NOME, E.NOME NOMEEMPRESA, E.INSCFEDERAL, C.NUMERONF, C.DESCRTIPODOCCAB, C.HISTORICOCAIXACAB, H.DESCRHISTCTB
    from )"
    + Movimentos + R"(
        left join FPRCONTA<TIPO>CAB C on C.CODIGOESCRIT = M.CODIGOESCRIT and C.CODIGO<TIPO>CAB = M.CABECALHO
        left join FPRHISTORICO H on H.CODIGOHISTCTB = C.CODIGOHISTCTB
        left join PESSOAFINANCEIRO P on P.CODIGOPESSOAFIN = M.CODIGOPESSOAFIN
        left join PESSOAFINANCEIRO E on E.CODIGOPESSOAFIN = M.CODIGOESCRIT
    where M.CODIGOPESSOAFIN is not null and M.DATA between :DE and :ATE)";

}

TnExtratoCliente::TnExtratoCliente() : TnExtrato(Clientes) {}
TnExtratoFornecedor::TnExtratoFornecedor() : TnExtrato(Fornecedores) {}

TnExtrato::TnExtrato(const TnTipoExtrato &tipo) : tipo(tipo)
{
    CdsExtrato.FieldDefs = {{"CodigoEscrit", ftInteger},
                            {"NomeEmpresa", ftString, 100},
                            {"InscrFederalEmpresa", ftString, 100},
                            {"Codigo" + tipo.Pessoa, ftInteger},
                            {"Nome" + tipo.Pessoa, ftString, 100},
                            {"Data", ftDate},
                            {"Historico", ftString, 500},
                            {"Documento", ftString, 100},
                            {"Valor", ftFloat},
                            {"CredDeb", ftString, 1},
                            {"CodigoAcerto", ftInteger},
                            {tipo("Codigo<TIPO>Cab"), ftInteger}};
    CdsExtrato.CreateDataSet();
}

void TnExtrato::Carregar(const QString &pessoas)
{
    EmptyDataSetCDS(CdsExtrato);
    const bool porEscritorio = !Trim(CodigoEscrit).isEmpty();
    const auto linhas = ExecutarSQL(
        tipo(NoPeriodo) + FiltroInclusion("M.CODIGOPESSOAFIN", pessoas) + FiltroInclusion("M.CODIGOESCRIT", CodigoEscrit) + " order by "
            + (porEscritorio ? "M.CODIGOESCRIT, " : "") + "M.CODIGOPESSOAFIN, M.DATA, M.SINAL desc, M.CABECALHO, M.TITULO, M.CODIGOACERTO",
        {DataInicial.Data(), DataFinal.Data()});
    std::optional<std::pair<int64_t, int64_t>> grupo;
    for (const TnClientDataSet &l = *linhas; !l.Eof(); linhas->Next()) {
        const std::pair atual(porEscritorio ? l["CODIGOESCRIT"].AsInteger() : 0, l["CODIGOPESSOAFIN"].AsInteger());
        if (std::exchange(grupo, atual) != atual)
            CarregaSaldoAnterior(l, porEscritorio);

        const bool titulo = l["SINAL"].AsInteger() > 0;
        QString historico = nFprFuncoes_U::MontarHistoricoCaixa(l["DESCRHISTCTB"].AsString(), l["HISTORICOCAIXACAB"].AsString());
        if (Trim(historico).isEmpty())
            historico = (titulo ? tipo.TextoTitulo : tipo.TextoBaixa) + l["OBSERVACAO"].AsString();
        const double valor = l["VALOR"].AsFloat();
        AddLinha(l,
                 {l["DATA"].AsVariant(), historico,
                  l["NUMERONF"].AsInteger() > 0 ? "NF Nº " + l["NUMERONF"].AsString() : l["DESCRTIPODOCCAB"].AsString(), std::abs(valor),
                  titulo == (valor >= 0) ? tipo.LadoTitulo : tipo.LadoBaixa, l["CODIGOACERTO"].AsInteger(), l["CABECALHO"].AsInteger()});
    }
    CdsExtrato.SetIndexFieldNames((porEscritorio ? "CodigoEscrit;" : "") + (tipo.PorNome ? "Nome" + tipo.Pessoa + u';' : QString())
                                  + "Codigo" + tipo.Pessoa + ";Data");
    CdsExtrato.First();
}

void TnExtrato::CarregaSaldoAnterior(const TnClientDataSet &linha, bool porEscritorio)
{
    QString condicao = "M.CODIGOPESSOAFIN = :PESSOA and M.DATA < :DATA";
    VariantList valores{linha["CODIGOPESSOAFIN"].AsVariant(), DataInicial.Data()};
    if (porEscritorio) {
        condicao += " and M.CODIGOESCRIT = :ESCRIT";
        valores.push_back(linha["CODIGOESCRIT"].AsVariant());
    }
    const double saldo = PegarValorCampo(tipo(Movimentos), "sum(M.SINAL * M.VALOR)", condicao, valores).AsFloat();
    AddLinha(linha,
             {DataInicial.Data() - 1, "Saldo Anterior", "", std::abs(saldo),
              saldo > 0       ? tipo.LadoTitulo
                  : saldo < 0 ? tipo.LadoBaixa
                              : "",
              0, 0});
}

void TnExtrato::AddLinha(const TnClientDataSet &linha, const VariantList &movimento)
{
    VariantList valores;
    for (const char *coluna : {"CODIGOESCRIT", "NOMEEMPRESA", "INSCFEDERAL", "CODIGOPESSOAFIN", "NOME"})
        valores.push_back(linha[coluna].AsVariant());
    valores.insert(valores.end(), movimento.begin(), movimento.end());
    CdsExtrato.AppendRecord(valores);
}

}
