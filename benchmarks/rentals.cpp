// The month's receipts of 10,000 properties with two owners each, made, shown and stored by the desk, beside the inserts of the
// same rows alone; then their owners are paid in one transaction, and half of that is taken back. Last come the yearly statements of these
// rents. IMOVEIS in the environment gives another size.

// Links: realtybase
// Opens: realtydict rentaldesk
#include "contar.h"
#include "medir.h"
#include "nBancoNovo.h"
#include "nDMPowerParamGrid.h"
#include "nDateUtil.h"
#include "nSelecao.h"
#include "nTransacao.h"
#include "nUtilDB.h"
#include <QCoreApplication>

namespace {

// Takes a rental office through its months and compares the times at different sizes.
// CriarCarteira stores the properties, people and contracts; Gerar makes a month's receipts,
// PagarEEstornar pays owners and takes half back, SoIncluir repeats the stored rows as plain
// inserts, and DeclararRendas times the yearly statements. They share one database, so the order
// in main matters: payments need the March receipts, and the statements need those of April.
// Property i has contract i, tenant 3i and owners 3i + 1 and 3i + 2.
void CriarCarteira(int imoveis)
{
    TnTransacao transacao;
    for (const char *sql : {
             "insert into ESCRITORIO (CODIGOESCRIT) values (1)",
             "insert into TPIMOVEL (CODIGOTPIMOVEL, DSTPIMOVEL, TIPOIMOVEL) values (1, 'Casa', 0)",
             "update or insert into TIPOLOGRADORO values (1, 'Rua')",
             "insert into LOGRADORO values (1, 'XV de Novembro')",
             "insert into BAIRRO values (1, 'Centro')",
             "insert into ENDERECO values (1, 0, 1, 1, 1, null, null, null)",
             "insert into PESSOAFINANCEIRO (CODIGOPESSOAFIN, NOME, TIPOINSCFEDERAL) values (1, 'Imobiliária', 2)",
             "update or insert into BANCO (CODIGOBANCO) values (1)",
             "insert into AGENCIABANC (CODIGOAGENCIABANC, CODIGOBANCO, NRAGENCIA, NOMEAGENCIA) values (1, 1, 95, 'Centro')",
             "insert into PESSOACONTABANC (CODIGOPESSOAFIN, CODIGOCONTABANC, CODIGOAGENCIABANC) values (1, 1, 1)",
             "insert into IRRF values (1, 10)",
             "insert into IRRFFAIXA values (1, 2428.81, null, 7.5, 182.16)",
             "insert into EMPRESACONFIGURACAO (CODIGOESCRIT, CODIGOEVENTOPROP, CODIGOEVENTOINQUI, CODIGOEVENTOBONIF, CODIGOEVENTOADMIN, "
             "CODIGOEVENTOIRRF, CODIGOEVENTORESCCONT) values (1, 1, 2, 3, 4, 5, 6)",
         })
        ExecutarSQLDireto(sql);
    for (const int conta : {1, 2})
        InsertRegistro("FPRCONTA", "CODIGOCONTA, TIPOCONTA, CLASSIFCONTA", {conta, 2, QString("1.%1").arg(conta)});
    // Codes 1 to 6 are the ones EMPRESACONFIGURACAO was given above, so the two lists must be
    // changed together. The middle numbers are signs: event 4 counts nothing for INQUILINO and -1
    // for PROPRIETARIO.
    for (const VariantList &evento :
         std::vector<VariantList>{{1, 0, 1, 1}, {2, 1, 0, 0}, {3, -1, 0, 0}, {4, 0, -1, 0}, {5, -1, -1, 0}, {6, 1, 0, 0}})
        InsertRegistro("EVENTO", "CODIGOEVENTO, INQUILINO, PROPRIETARIO, IRRF", evento);
    ExecutarSQLDireto("update EVENTO set CODIGOCONTAINQ = 2, CODIGOCONTAPRO = 2");
    for (int i = 1; i <= imoveis; ++i) {
        // Three people for each property: property 1 has 3, 4 and 5, property 2 has 6, 7 and 8.
        // Starting at 3 keeps clear of person 1, who was inserted above.
        for (int pessoa = 3 * i; pessoa < 3 * i + 3; ++pessoa)
            InsertRegistro("PESSOAFINANCEIRO", "CODIGOPESSOAFIN, NOME, TIPOINSCFEDERAL", {pessoa, QString("Pessoa %1").arg(pessoa), 1});
        InsertRegistro("IMOVEL", "CODIGOESCRIT, CODIGOIMOVEL, CODIGOTPIMOVEL, CODIGOENDERECO, NRENDERECO, NEGOCIACAO",
                       {1, i, 1, 1, "10", 1});
        // The two owners hold half each, so a property's rent leads to two payments. The counts in
        // PagarEEstornar depend on this.
        for (const int dono : {1, 2})
            InsertRegistro("IMOVELPESSOA", "CODIGOESCRIT, CODIGOIMOVEL, CODIGOPESSOAFIN, TIPOVINCULO, PORCENTAGEM",
                           {1, i, 3 * i + dono, 1, 50});
        InsertRegistro("CONTRATO", "CODIGOESCRIT, CODIGOCONTRATO, CODIGOIMOVEL, CODIGOPESSOAFIN", {1, i, i, 3 * i});
        // Mixes the cases: every fifth contract has IRRF 1 and every tenth has CONSIDERA 2, so
        // contract 5 differs in the first only and contract 10 in both.
        InsertRegistro("CONTRATOCONFIGURACAO",
                       "CODIGOESCRIT, CODIGOCONTRATO, DTVENCIMENTO, DTVENCBONIF, DTVENCMULTA, DTREPASSE, IRRF, CONSIDERA",
                       {1, i, 10, 5, 11, 15, i % 5 ? "0" : "1", i % 10 ? 1 : 2});
        // Rents go from 1,000 to 7,930 in steps of 70: contract 1 pays 1,070 and contract 100 pays
        // 1,000 again. They lie on both sides of the 2,428.81 in IRRFFAIXA. The term covers all of
        // 2025, and so both months that main makes.
        InsertRegistro("CONTRATOLOCACAO",
                       "CODIGOESCRIT, CODIGOCONTRATO, CODIGOCONTRATOLOCACAO, DTVIGINI, DTVIGFIM, VLRALUGUEL, VLRTAXADMIN",
                       {1, i, 1, EncodeDate(2025, 1, 1), EncodeDate(2025, 12, 31), 1000 + i % 100 * 70, 120});
    }
    transacao.Commit();
}

// Makes and stores the receipts of properties 1 to imoveis for one month of 2025, and returns the
// time of both steps together. The check counts the whole month, so a month can be used only once
// in a run.
double Gerar(int mes, int imoveis)
{
    const auto processo = ExigirDMNovo<TnDMPowerParamTab>("TnLocDPGerarRecibos");
    processo->SetIgnorarLookup(true);
    processo->Param("pReferencia") = EncodeDate(2025, mes, 1);
    processo->Param("pCodigoImovel") = QString("1..%1").arg(imoveis);
    const double tempo = Medir(qPrintable(QString("make and show %1 receipts").arg(imoveis)), [&] { processo->Executar(); })
        + Medir(qPrintable(QString("store %1 receipts").arg(imoveis)), [&] { processo->GravarPeloUsuario(); });
    // One receipt is expected for each property; with fewer, the time would be for less work than
    // it claims.
    if (PegarQtdRegistro("RECIBO", "DTREFERENCIA = :MES", {EncodeDate(2025, mes, 1)}) != imoveis)
        throw Exception("Resultado errado: faltam recibos");
    return tempo;
}

/// Marks every so-manieth row that a process proposes, and stores them.
double Gravar(const QString &passo, TnDMPowerParamTab &processo, int cada)
{
    const double propor = Medir(qPrintable("show what is there to " + passo), [&] { processo.Executar(); });
    TnClientDataSet &linhas = processo.nClientDataSet;
    // Record numbers start at 1. With cada = 1 all rows are marked; with 2 it is rows 1, 3, 5 and
    // so on, which is half of an even number.
    for (int linha = 1; linha <= linhas.RecordCount(); linha += cada) {
        linhas.SetRecNo(linha);
        // Each marked row has an edit of its own, posted before the next record is selected.
        TnEdicao edicao(linhas);
        linhas["GRAVAR"] = "1";
        edicao.Post();
    }
    return propor + Medir(qPrintable(passo), [&] { processo.GravarPeloUsuario(); });
}

/// The owners of so many properties from the first one on: paid by cheque, and every second payment taken back.
std::pair<double, double> PagarEEstornar(int dia, int primeiro, int imoveis)
{
    // The day identifies the batch: the reversal below and the final count both select by this
    // date alone, so each call needs a day of its own.
    const TDateTime data = EncodeDate(2025, 3, dia);
    const auto baixar = ExigirDMNovo<TnDMPowerParamTab>("TnLocDPBaixarRecibos");
    baixar->SetIgnorarLookup(true);
    baixar->Param("pGrupo") = 1;
    baixar->Param("pData") = data;
    baixar->Param("pCodigoConta") = baixar->Param("pForma") = baixar->Param("pCodigoContaBanc") = 1;
    // Two owners per property means two numbers for each one, so the batches start far apart: with
    // 10,000 properties the first starts at 2 and the second at 10,000.
    baixar->Param("pNumeroCheque") = 2 * primeiro;
    // Both ends are included: 2,000 properties from 5,000 on give 5000..6999.
    baixar->Param("pCodigoImovel") = QString("%1..%2").arg(primeiro).arg(primeiro + imoveis - 1);
    const double pagar = Gravar(QString("pay %1 owners").arg(2 * imoveis), *baixar, 1);

    const auto estornar = ExigirDMNovo<TnDMPowerParamTab>("TnLocDPEstornarBaixas");
    estornar->Param("pDataInicial") = estornar->Param("pDataFinal") = data;
    const double estorno = Gravar(QString("take back %1 of them").arg(imoveis), *estornar, 2);
    // Two payments were made for each property and every second one was taken back, so one per
    // property must remain: 4,000 less 2,000 leaves 2,000.
    if (PegarQtdRegistro("FPRCAIXA", "DATACAIXA = :DIA and CODIGOCONTA = 1", {data}) != imoveis)
        throw Exception("Resultado errado: faltam repasses");
    return {pagar, estorno};
}

/// All that was stored, again under other numbers.
double SoIncluir()
{
    // Everything is read into memory before the clock starts, so the time covers only preparing,
    // inserting and committing.
    std::vector<std::pair<QString, std::vector<VariantList>>> tabelas;
    // The rows are inserted in this order too, with RECIBOTITULOS last because its rows name both
    // a receipt and a title.
    for (const QString tabela : {"RECIBO", "RECIBOEVENTO", "TITULOS", "RECIBOTITULOS"}) {
        auto &linhas = tabelas.emplace_back(CriarSQLInsert(tabela), std::vector<VariantList>()).second;
        // Values are bound by position later, so the columns must come in the order that
        // CriarSQLInsert lists them.
        const auto dados = ExecutarSQL("select * from " + tabela);
        dados->ForEach([&] {
            VariantList &linha = linhas.emplace_back();
            for (int i = 0; i < dados->FieldCount(); ++i) {
                const TField &campo = dados->Fields(i);
                // Both codes move up by a million wherever they occur, so copies stay linked to
                // each other: receipt 17 becomes 1,000,017 in all the tables that name it. The
                // month becomes January, which keeps the copies out of the counts and statements
                // that select March or April.
                const bool numero = campo.FieldName == "CODIGORECIBO" || campo.FieldName == "CODIGOTITULO";
                linha.push_back(numero                                  ? Variant(campo.AsInteger() + 1'000'000)
                                    : campo.FieldName == "DTREFERENCIA" ? Variant(EncodeDate(2025, 1, 1))
                                                                        : campo.AsVariant());
            }
        });
    }
    return Medir("the same rows, only inserted", [&] {
        TnTransacao transacao;
        for (const auto &[sql, linhas] : tabelas)
            for (TnSQLPreparado incluir = nDMConexao.Preparar(sql); const VariantList &linha : linhas)
                incluir.Params(linha).Executar();
        transacao.Commit();
    });
}

/// The month's tenants and owners are settled in two years, twice as many in the second one, which takes no more statements to declare.
void DeclararRendas(TDateTime mes, int imoveis)
{
    // Person 3 is the tenant of property 1, so the row exists in any portfolio with at least one
    // property.
    ExecutarSQLDireto("update ESCRITORIO set CODIGORESPPESSOAJURRFB = 3");
    ExecutarSQLDireto("update PESSOAFINANCEIRO set INSCFEDERAL = '529.982.247-25' where CODIGOPESSOAFIN = 3");
    // Leaves event 2 as the only one flagged as rent.
    ExecutarSQLDireto("update EVENTO set VLRALUGUEL = iif(CODIGOEVENTO = 2, 1, 0)");
    // Shared by the two inserts below: the month's receipts with their contracts, from which the
    // tenant's code is taken.
    const QString doMes = " from RECIBO R join CONTRATO K on K.CODIGOESCRIT = R.CODIGOESCRIT and K.CODIGOCONTRATO = R.CODIGOCONTRATO "
                          "where R.DTREFERENCIA = :MES";
    // Gives each receipt a title for its tenant. The offset of 5,000,000 keeps the numbers apart
    // from the copies of SoIncluir, and receipt 17 can be linked to title 5,000,017 without
    // looking it up.
    ExecutarSQLDireto("insert into TITULOS (CODIGOESCRIT, CODIGOTITULO, CODIGOPESSOAFIN) "
                      "select 1, 5000000 + R.CODIGORECIBO, K.CODIGOPESSOAFIN"
                          + doMes,
                      {mes});
    ExecutarSQLDireto("insert into RECIBOTITULOS select 1, R.CODIGORECIBO, 5000000 + R.CODIGORECIBO, R.CODIGOIMOVEL, K.CODIGOPESSOAFIN, 2"
                          + doMes,
                      {mes});
    // Settles the titles linked to the month's receipts, those just added included. With 5,000
    // properties the first 1,666 are paid in 2031 and the other 3,334 in 2032, about twice as
    // many.
    ExecutarSQLDireto(R"(
        insert into TITULOSBAIXA (CODIGOESCRIT, CODIGOTITULO, CODIGOTITULOBAIXA, DTPAGAMENTO)
        select RT.CODIGOESCRIT, RT.CODIGOTITULO, 1, iif(R.CODIGOIMOVEL <= :TERCO, date '2031-05-10', date '2032-05-10')
        from RECIBO R join RECIBOTITULOS RT on RT.CODIGOESCRIT = R.CODIGOESCRIT and RT.CODIGORECIBO = R.CODIGORECIBO
        where R.DTREFERENCIA = :MES)",
                      {imoveis / 3, mes});
    for (const QString nome : {"TnLocDPDimob", "TnLocDPInformeRendimentos"}) {
        const auto declarar = [&](int ano) {
            const auto processo = ExigirDMNovo<TnDMPowerParamTab>(nome);
            processo->Param("pAno") = ano;
            const double tempo = Melhor([&] {
                // Reset inside the repeated part, so the count returned is that of the last run
                // and not a sum over the repetitions.
                TnBancoContado::Comandos = 0;
                return Medir(qPrintable(QString("%1 of %2").arg(nome).arg(ano)), [&] { processo->Executar(); });
            });
            // An empty result would make both the time and the number of statements meaningless.
            if (processo->nClientDataSet.IsEmpty())
                throw Exception("Resultado errado: faltam rendimentos");
            return std::pair(tempo, TnBancoContado::Comandos);
        };
        const auto base = declarar(2031), dobro = declarar(2032);
        Razao("twice the rents of a year", dobro.first, base.first, 2.5);
        // The limit of 1 means that twice the rents may not cost a single extra statement, which
        // would show up if the process queried once per row.
        Razao("… their statements", double(dobro.second), double(base.second), 1);
    }
}

}

int main(int quantos, char **argumentos)
{
    QCoreApplication programa(quantos, argumentos);
    const int imoveis = qEnvironmentVariableIsSet("IMOVEIS") ? qEnvironmentVariableIntValue("IMOVEIS") : 10'000;
    return MedirNoBanco(quantos, argumentos, [&](const TnConfigBanco &config) {
        // The connection is wrapped so that statements are counted; DeclararRendas reads that
        // counter.
        nDMConexao.Conectar(config, std::make_shared<TnBancoContado>(CriarBancoDoSistema(config)));
        for (const char *pacote : {"realtydict", "rentaldesk"})
            AbrirPacote(pacote);
        // Office 1 is the one CriarCarteira fills, and it is selected before any process runs.
        Selecao().SetParam("CODIGOESCRIT", 1);
        CriarCarteira(imoveis);
        const double todos = Gerar(3, imoveis);
        // The batches differ in day and properties: of 10,000, the first pays 1 to 1,000 and the
        // second 5,000 to 6,999. No owner is paid twice, and the second batch is exactly double if
        // the number divides by ten.
        const auto poucos = PagarEEstornar(14, 1, imoveis / 10), dobro = PagarEEstornar(15, imoveis / 2, imoveis / 5);
        Razao("paying twice the owners", dobro.first, poucos.first, 2.5);
        Razao("taking back twice the payments", dobro.second, poucos.second, 2.5);
        // SoIncluir copies whole tables, so it has to run while they hold only the March receipts,
        // before April is made below.
        Razao("receipts against their inserts", todos, SoIncluir(), 2);
        // April is still unused, so the check in Gerar finds just this half.
        Razao("twice the properties", todos, Gerar(4, imoveis / 2), 2.5);
        // Takes the April receipts, which the payments above did not touch, with the same number
        // of properties that they were made for.
        DeclararRendas(EncodeDate(2025, 4, 1), imoveis / 2);
    });
}
