/*
 * Builds an account statement of customers or suppliers in the memory table CdsExtrato. Carregar
 * reads the balances from before the period, then the movements in it, and starts each group of
 * office and person with its previous balance. Titles and write-offs come from one union query
 * whose placeholders TnTipoExtrato fills in, so receivables and payables share the code. Amounts
 * are shown without sign, and the side, D or C, carries the direction.
 */
#include "nFprEntidadeExtrato.h"
#include "nFprFuncoes_U.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"

namespace nFprEntidadeExtrato {

// What differs between the two statements: the words that complete table, column and field names,
// the texts, and the side on which titles and write-offs stand.
struct TnTipoExtrato {
    QString Pessoa, Palavra, Silaba;
    QString TextoTitulo, TextoBaixa;
    QString LadoTitulo, LadoBaixa;
    QString Condicao; ///< on the title T
    bool PorNome;

    // Takes the text by value because replace changes it in place. For customers,
    // FPRCONTA<TIPO>BAIXA becomes FPRCONTARECEBERBAIXA and VALOR<T> becomes VALORREC.
    QString operator()(QString sql) const { return sql.replace("<TIPO>", Palavra).replace("<T>", Silaba).replace("<CONDICAO>", Condicao); }
};

namespace {

// What a customer owes is a debit and the payment a credit; for suppliers the sides are swapped.
// The condition applies to a title and to its write-offs, so both drop out together.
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

// Joined at start-up from Movimentos, which has to stand above it. The left joins keep movements
// that lack a document, history or name. The office's name comes from the table of persons, under
// the office's own number.
const QString NoPeriodo = R"(
    select M.*, P.NOME, E.NOME NOMEEMPRESA, E.INSCFEDERAL, C.NUMERONF, C.DESCRTIPODOCCAB, C.HISTORICOCAIXACAB, H.DESCRHISTCTB
    from )"
    + Movimentos + R"(
        left join FPRCONTA<TIPO>CAB C on C.CODIGOESCRIT = M.CODIGOESCRIT and C.CODIGO<TIPO>CAB = M.CABECALHO
        left join FPRHISTORICO H on H.CODIGOHISTCTB = C.CODIGOHISTCTB
        left join PESSOAFINANCEIRO P on P.CODIGOPESSOAFIN = M.CODIGOPESSOAFIN
        left join PESSOAFINANCEIRO E on E.CODIGOPESSOAFIN = M.CODIGOESCRIT
    where M.CODIGOPESSOAFIN is not null and M.DATA between :DE and :ATE)";

/// Before the period, of those who have movements in it. Offices stand apart or together.
const QString SaldosAnteriores = R"(
    select Q.*, (select sum(M.SINAL * M.VALOR) from )"
    + Movimentos + R"( where M.CODIGOPESSOAFIN = Q.CODIGOPESSOAFIN and M.DATA < :DE<DOESCRITORIO>) SALDO
    from (select distinct <ESCRITORIO> CODIGOESCRIT, M.CODIGOPESSOAFIN from )"
    + Movimentos + " where M.CODIGOPESSOAFIN is not null and M.DATA between :DE and :ATE<FILTRO>) Q";

}

TnExtratoCliente::TnExtratoCliente() : TnExtrato(Clientes) {}
TnExtratoFornecedor::TnExtratoFornecedor() : TnExtrato(Fornecedores) {}

TnExtrato::TnExtrato(const TnTipoExtrato &tipo) : tipo(tipo)
{
    // AddLinha appends by position: five fields of office and person, then seven of the movement.
    // A new field has to be added in the same place there and in both callers.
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
    // Without offices to filter by, the movements of all of them are merged for each person.
    const bool porEscritorio = !Trim(CodigoEscrit).isEmpty();
    // Both queries get the same filter, so the balances cover the people who appear in the lines.
    const QString filtro = FiltroInclusion("M.CODIGOPESSOAFIN", pessoas) + FiltroInclusion("M.CODIGOESCRIT", CodigoEscrit);
    const auto saldos = LerSaldosAnteriores(filtro, porEscritorio);
    // The rows of a group have to be adjacent for the loop to notice where one starts. Titles come
    // before write-offs of the same day, because SINAL is sorted downwards.
    const auto linhas = ExecutarSQL(tipo(NoPeriodo) + filtro + " order by " + (porEscritorio ? "M.CODIGOESCRIT, " : "")
                                        + "M.CODIGOPESSOAFIN, M.DATA, M.SINAL desc, M.CABECALHO, M.TITULO, M.CODIGOACERTO",
                                    {DataInicial.Data(), DataFinal.Data()});
    // Empty at first, so the first row differs from it and opens a group too.
    std::optional<TnGrupo> grupo;
    for (const TnClientDataSet &l = *linhas; !l.Eof(); linhas->Next()) {
        // Office 0 stands for all together, as in the query of the balances; otherwise the lookup
        // would miss.
        const TnGrupo atual(porEscritorio ? l["CODIGOESCRIT"].AsInteger() : 0, l["CODIGOPESSOAFIN"].AsInteger());
        if (std::exchange(grupo, atual) != atual)
            AddSaldoAnterior(l, saldos.contains(atual) ? saldos.at(atual) : 0);

        const bool titulo = l["SINAL"].AsInteger() > 0;
        QString historico = nFprFuncoes_U::MontarHistoricoCaixa(l["DESCRHISTCTB"].AsString(), l["HISTORICOCAIXACAB"].AsString());
        // The document's own history is preferred; the movement's text, with its prefix, stands in
        // when that is blank.
        if (Trim(historico).isEmpty())
            historico = (titulo ? tipo.TextoTitulo : tipo.TextoBaixa) + l["OBSERVACAO"].AsString();
        const double valor = l["VALOR"].AsFloat();
        // A negative amount changes sides: a customer's title of -50 is shown as 50 under C, a
        // write-off of -50 as 50 under D.
        AddLinha(l,
                 {l["DATA"].AsVariant(), historico,
                  l["NUMERONF"].AsInteger() > 0 ? "NF Nº " + l["NUMERONF"].AsString() : l["DESCRTIPODOCCAB"].AsString(), std::abs(valor),
                  titulo == (valor >= 0) ? tipo.LadoTitulo : tipo.LadoBaixa, l["CODIGOACERTO"].AsInteger(), l["CABECALHO"].AsInteger()});
    }
    // Customers are sorted by name and suppliers by code. The code follows the name so that
    // namesakes are not mixed.
    CdsExtrato.SetIndexFieldNames((porEscritorio ? "CodigoEscrit;" : "") + (tipo.PorNome ? "Nome" + tipo.Pessoa + u';' : QString())
                                  + "Codigo" + tipo.Pessoa + ";Data");
    CdsExtrato.First();
}

std::map<TnExtrato::TnGrupo, double> TnExtrato::LerSaldosAnteriores(const QString &filtro, bool porEscritorio) const
{
    // With separate offices the inner sum is tied to the office of its row; together, each person
    // has one row with office 0.
    const QString sql = tipo(SaldosAnteriores)
                            .replace("<DOESCRITORIO>", porEscritorio ? " and M.CODIGOESCRIT = Q.CODIGOESCRIT" : "")
                            .replace("<ESCRITORIO>", porEscritorio ? "M.CODIGOESCRIT" : "0")
                            .replace("<FILTRO>", filtro);
    const auto lidos = ExecutarSQL(sql, {DataInicial.Data(), DataFinal.Data()});
    std::map<TnGrupo, double> saldos;
    for (const TnClientDataSet &l = *lidos; !l.Eof(); lidos->Next())
        saldos[{l["CODIGOESCRIT"].AsInteger(), l["CODIGOPESSOAFIN"].AsInteger()}] = l["SALDO"].AsFloat();
    return saldos;
}

void TnExtrato::AddSaldoAnterior(const TnClientDataSet &linha, double saldo)
{
    // Dated one day before the period, so that the index by date keeps it ahead of the group's
    // movements. A balance of 0 has no side.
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
