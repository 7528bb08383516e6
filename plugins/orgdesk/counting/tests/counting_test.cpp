/*
 * Runs the counting against a test database and compares its whole result as one line of text.
 * SetUp creates two companies, a second establishment of company 1, the user ANA and configuration
 * 1; each test then inserts records in and around January 2024. Contar stores the subdivisions in
 * the configuration, sets the parameters, executes and writes out the rows. Settings made with
 * Configurar and PorDigitacao stay in force for later counts of the same test, so their order
 * matters.
 */
#include "nCadastrosDeTeste.h"
#include "nOrgDPCalculoApontamentoModulo_U.h"
#include "nUtilDB.h"

namespace {

using TnValores = std::vector<std::pair<QString, Variant>>;
// Days are numbered from 1 January 2024: 31 is the last of the period, 32 is 1 February, 0 is 31
// December and -90 is 2 October 2023.
TDateTime Dia(int dia) { return EncodeDate(2024, 1, 1) + (dia - 1); }
// Plano makes this account the cash account of both companies, with TIPOCONTA 3.
constexpr int Caixa = 1;

class Counting : public BancoDeTeste {
protected:
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        AbrirPacotes({"realtydict", "orgdesk"});
        // Company 2 shows whether counts keep the companies apart and whether the list of
        // companies is obeyed.
        for (const int empresa : {1, 2})
            CriarEmpresa(empresa);
        CriarEstabelecimento(1, 2);
        Executar("insert into USUARIO (CODIGOUSUARIO, NOMEUSUARIO, NOMEUSUARIOCOMPL, SENHAUSUARIO) values (3, 'ANA', 'Ana', 'x')");
        Executar("insert into CFGAPONTMODULO (CODIGOCFGAPONT) values (1)");
    }
    // Columns and values are collected side by side, so their positions agree; a Variant without a
    // value inserts null.
    static void Linha(const QString &tabela, const TnValores &valores)
    {
        QStringList colunas;
        VariantList lista;
        for (const auto &[coluna, valor] : valores) {
            colunas << coluna;
            lista.push_back(valor);
        }
        InsertRegistro(tabela, colunas.join(','), lista);
    }
    static void Configurar(const QString &atribuicoes) { Executar("update CFGAPONTMODULO set " + atribuicoes); }
    // The 2 is AVALIARDATA, by keying. The row stays, so a test that wants to count by the
    // records' dates again must delete it.
    static void PorDigitacao(TnPerModulo modulo) { Executar("insert into CFGAPONTMODULODATA values (1, ?, 2)", {modulo + 1}); }

    /// The rows of January as "company.establishment subdivision user origin: typed/imported/automatic".
    std::string Contar(const char *subDivisoes, const TnValores &parametros = {})
    {
        Executar("update CFGAPONTMODULO set MODULOSUBDIVISAO = ?", {subDivisoes});
        auto &processo = *CriarDM<TnDMPowerParamGrid>("TnOrgDPCalculoApontamentoModulo");
        // Inclusion lists or origins of one count must not reach the next in the same test.
        processo.LimparParamsINI();
        // The test's own values come second and so replace the defaults, as when pQuebra 4 takes
        // the place of 1.
        for (const TnValores &valores :
             {TnValores{{"pDataIni", Dia(1)}, {"pDataFim", Dia(31)}, {"pCodigoCfgApont", 1}, {"pQuebra", 1}}, parametros})
            for (const auto &[nome, valor] : valores)
                processo.Param(nome) = valor;
        processo.Executar();
        // Kept apart from the rows, since modules are reported even when nothing is counted.
        modulos = processo.Param("rModulos").AsString();
        QStringList linhas;
        // The data set isn't open when pQuebra is out of range; the text is then empty, the same
        // as for a count without rows.
        for (TnClientDataSet &r = processo.nClientDataSet; r.Active() && !r.Eof(); r.Next()) {
            // A dash means that the column doesn't exist, which differs from an empty value:
            // counts without companies begin with "-.-".
            const auto ler = [&](const char *nome) { return r.FindField(nome) ? r[nome].AsString() : "-"; };
            // User and origin follow each other without a space: "ANAA" is ANA with origin A, and
            // "ANAB" is ANA with origin B.
            linhas << QString("%1.%2 %3 %4%5: %6/%7/%8")
                          .arg(ler("CodigoEmpresa"), ler("CodigoEstab"), ler("CodigoModulo"), ler("NomeUsuario"), ler("NomeModuloOrigem"),
                               ler("QtdadeDigit"), ler("QtdadeImport"), ler("QtdadeAutom"));
        }
        return linhas.join(" | ").toStdString();
    }

    // Both companies get a cash account, but only company 1 consolidates it. An entry of company 2
    // therefore shows that the company's own setting is respected.
    void Plano()
    {
        for (const int empresa : {1, 2}) {
            for (int conta = 1; conta <= 5; ++conta)
                Linha("PLANOESPEC", {{"CODIGOEMPRESA", empresa}, {"CONTACTB", conta}, {"CLASSIFCONTA", QString("1.%1").arg(conta)}});
            Linha("DEFPLANOESPEC", {{"CODIGOEMPRESA", empresa}, {"CONTACTB", Caixa}, {"TIPOCONTA", 3}});
        }
        Linha("CFGEMPRESACTB", {{"CODIGOEMPRESA", 1}, {"CONSOLIDACONTACAIXA", "1"}});
    }
    // Most cases give only the two accounts and take the rest from the defaults. Empty braces for
    // an account leave it null, which makes an entry with one side.
    struct TnLcto {
        Variant Debito, Credito;
        int Dia = 10;
        const char *Origem = "A";
        int Empresa = 1, Estab = 1;
    };
    // Keys rise in the order of the calls, which is how the cases set out the sequence of entries.
    // Origin 2 puts these entries in the first quantity, so the other two stay free for managerial
    // entries.
    void Lancar(const TnLcto &l)
    {
        Linha("LCTOCTB",
              {{"CODIGOEMPRESA", l.Empresa},
               {"CHAVELCTOCTB", ++chave},
               {"CODIGOESTAB", l.Estab},
               {"VALORLCTOCTB", 10},
               {"DATALCTOCTB", Dia(l.Dia)},
               {"DATAHORALCTOCTB", Dia(l.Dia)},
               {"CONTACTBDEB", l.Debito},
               {"CONTACTBCRED", l.Credito},
               {"CODIGOUSUARIO", 3},
               {"ORIGEMDADO", 2},
               {"CODIGOORIGLCTOCTB", l.Origem}});
    }

    QString modulos;
    // Goes on rising through the whole test, also after records were deleted, so keys don't
    // repeat.
    int chave = 0;
};

}

// The tables hold nothing to count, so the rows are empty; what is tested is that the statements
// are accepted with the lists filled in.
TEST_F(Counting, EveryStatementRunsByBothDates)
{
    // The first pass goes by the records' dates; the second adds a row for each module that turns
    // it to keying.
    for (const bool digitacao : {false, true}) {
        for (const TnPerModulo modulo : {npmnCtb, npmnInv, npmnFpa, npmnCtr, npmnFis, npmnPAT, npmnPro})
            if (digitacao)
                PorDigitacao(modulo);
        Configurar("CONTARLCTOGER = 1, CONSOLIDCONTACAIXA = 1, CODIGOTIPOCALC = '1..7', CODIGOTIPOCONTR = '1'");
        // Lists come in three forms: a single value, values separated by semicolons and a range
        // with "..".
        const TnValores listas = {{"pInclusionEmpresa", "1"}, {"pInclusionEstab", "1;2"}, {"pInclusionUsuario", "0..3"}};
        // 46, 61 and 121 are missing here because they give way to 45, 60 and 120 and their
        // statements wouldn't run; the count below lists them without those.
        EXPECT_EQ(Contar("1;20;40;41;42;43;44;45;47;48;60;62;63;64;65;80;100;101;102;120;122", listas), "");
        // The order is that of the loop in ValidarDado, so inventory, 4, comes before payroll, 3.
        EXPECT_EQ(modulos, "2;4;3;7;5;13;14");
        EXPECT_EQ(Contar("46;61;121", listas), "");
        EXPECT_EQ(modulos, "3;5;14");
    }
    // A configuration that doesn't exist must raise an error instead of giving an empty result.
    EXPECT_THROW(Contar("1", {{"pCodigoCfgApont", 9}}), EnParam);
}

TEST_F(Counting, DocumentsAreCountedByOriginDateAndLayout)
{
    // Dia is the document's date. Digitado is the keying, in days after 31 December at 0:00: 32 is
    // 1 February at midnight, 31.999 is shortly before it and 0.5 is noon of 31 December.
    const struct {
        const char *Lado;
        int Empresa, Estab;
        Variant Origem;
        int Dia;
        double Digitado;
    } notas[] = {
        {"ENT", 1, 1, 2, 31, 32}, {"SAI", 1, 2, 1, 1, 31.999}, {"SAI", 1, 1, {}, 5, 5}, {"ENT", 2, 1, 3, 5, 0.5}, {"ENT", 1, 1, 2, 32, 9}};
    for (const auto &n : notas)
        Linha(QString("LCTOFIS") + n.Lado,
              {{"CODIGOEMPRESA", n.Empresa},
               {QString("CHAVELCTOFIS") + n.Lado, ++chave},
               {"CODIGOESTAB", n.Estab},
               {"CODIGOUSUARIO", 3},
               {"ORIGEMDADO", n.Origem},
               {"DATALCTOFIS", Dia(n.Dia)},
               {"DATAHORALCTOFIS", Dia(0) + n.Digitado}});
    // The document of day 32 is out. A null origin and origin 3 both count as imported, and
    // establishment 2 is folded into 1.
    EXPECT_EQ(Contar("40"), "1.1 40 ANA: 1/1/1 | 2.1 40 ANA: 0/1/0");
    // 46 gives way to 45, and without companies the four documents of January fall into one row.
    EXPECT_EQ(Contar("45;46", {{"pQuebra", 4}}), "-.- 45 ANA: 1/2/1");
    EXPECT_EQ(Contar("40", {{"pDetalharEstab", "1"}, {"pInclusionEmpresa", "1"}}), "1.1 40 ANA: 1/1/0 | 1.2 40 ANA: 0/0/1");
    // Company 2 has only an imported document, so it loses its row instead of showing zeros.
    EXPECT_EQ(Contar("40", {{"pDigitImport", "1;3"}}), "1.1 40 ANA: 1/0/1");
    EXPECT_EQ(Contar("40", {{"pInclusionUsuario", "4"}}), "");
    EXPECT_EQ(Contar("40", {{"pQuebra", 0}}), "");
    // From here on the first document, keyed at the end of the period, and the one of company 2
    // fall out, while the one dated 1 February comes in.
    PorDigitacao(npmnFis);
    Executar("insert into SERVICOESCRIT (CODIGOSERVICOESCRIT) values (77)");
    Executar("insert into CFGAPONTMODULODET values (1, 40, 77)");
    // The list selects establishment 2, but without detail its document is still shown under 1.
    EXPECT_EQ(Contar("40", {{"pCarregarServicoEscrit", "1"}, {"pInclusionEstab", "2"}}), "1.1 40 ANA: 0/0/1");
    // Reads the row that the count above left in the module, as the text of Contar doesn't include
    // the service.
    EXPECT_EQ(CriarDM<TnDMPowerParamGrid>("TnOrgDPCalculoApontamentoModulo")->nClientDataSet["CodigoServicoEscrit"].AsInteger(), 77);
    EXPECT_EQ(Contar("40"), "1.1 40 ANA: 1/1/1");
}

TEST_F(Counting, EachSourceGoesByItsOwnDatesUserAndEstablishment)
{
    // Of each there are three: dated at the last day and keyed after it; dated after it and keyed at its end; and, automatic, both.
    // What a count must not go by is user 0, establishment 1, imported, or in December.
    const QString dono = "CODIGOUSUARIO = 3, ORIGEMDADO = :ORIGEM", alheio = "CODIGOUSUARIO = 0, ORIGEMDADO = 3";
    // In these texts :N, :DIA, :HORA and :ORIGEM are filled in for each record and "@" becomes the
    // side. `dono` is what a count must go by, `alheio` what it must ignore.
    const QString fiscal = "CODIGOEMPRESA = 1, CODIGOESTAB = 2, DATAHORALCTOFIS = :HORA, " + dono;
    const QString nota = "LCTOFIS@: CHAVELCTOFIS@ = :N, DATALCTOFIS = :DIA, " + fiscal, daNota = "CODIGOEMPRESA = 1, CHAVELCTOFIS@ = :N";
    // A document of December in establishment 1. Its products and withholdings have a date and
    // establishment of their own, so counting them by the document's would give nothing; user,
    // origin and keying still come from the document.
    const QString notaAntiga = "LCTOFIS@: CODIGOESTAB = 1, DATALCTOFIS = '2023-12-01', DATAHORALCTOFIS = :HORA, " + daNota + ", " + dono;
    const QString comData = daNota + ", CODIGOESTAB = 2, DATALCTOFIS = :DIA";
    const QString duplicata = "CHAVEDUPLICATA@ = :N, CODIGOPESSOA = 1, DATALCTOFIS = :DIA, " + fiscal;
    const QString pagamento = "CHAVEDUPLICATA@ = :N, NUMEROPARCELA = '001', SEQ = 1, DATAPGTO = :DIA, " + fiscal;
    // The duplicate has neither user nor dates here, so a count of payments must take them from
    // the payment itself.
    const QString paga = "DUPLICATA@: CODIGOEMPRESA = 1, CODIGOESTAB = 2, CHAVEDUPLICATA@ = :N, CODIGOPESSOA = 1";
    const QString bem = "CODIGOEMPRESA = 1, CODIGOPATRIMONIOOBJCTB = :N, ";
    const QString protocolo = "PROTOCOLO: CODIGOPROTOCOLO = :N, CODIGOEMPRESA = 1, CODIGOESTAB = 2, ";
    const QString datado = "DATALCTOPRO = :DIA, " + dono;
    // Used twice for subdivision 80. The line with MOTIVOINVENTARIO 2 lies in January but must not
    // count; otherwise the result by date would be 2/1/2 instead of 1/0/1.
    const QString inventario = "LCTOINV: CODIGOEMPRESA = 1, CODIGOESTAB = 2, DATAHORALCTOINV = :HORA, " + dono;
    // In Linhas a record comes after the ones it refers to. The payments of duplicates have two
    // entries because only the ENT side is given CODIGOPESSOA.
    const struct {
        int SubDivisao;
        QStringList Lados, Linhas;
    } fontes[] = {
        {41, {"ENT"}, {"LCTOFISENTRETIDO: CHAVELCTOFISENTRETIDO = :N, DATALCTOFIS = :DIA, " + fiscal}},
        {42, {"SAI"}, {notaAntiga, "LCTOFIS@RETIDO: " + comData}},
        {43, {"ENT", "SAI"}, {"DUPLICATA@: " + duplicata}},
        {44, {"ENT"}, {paga, "DUPLICATA@PGTO: CODIGOPESSOA = 1, " + pagamento}},
        {44, {"SAI"}, {paga, "DUPLICATA@PGTO: " + pagamento}},
        {46, {"ENT", "SAI"}, {notaAntiga, "LCTOFIS@PRODUTO: SEQ = 1, " + comData}},
        {47, {"SAI"}, {nota, "LCTOFIS@CONFRETE: SEQ = 1, " + daNota}},
        {48, {"ENT", "SAI"}, {nota, "LCTOFIS@CFOP: CODIGOCFOP = 1102, TIPOIMPOSTO = 1, ALIQIMPOSTO = 0, " + daNota}},
        {80,
         {""},
         {"PRODUTO: CODIGOEMPRESA = 1, CODIGOPRODUTO = :N", inventario + ", CODIGOPRODUTO = :N, DATAINVENT = :DIA, MOTIVOINVENTARIO = 1",
          inventario + ", CODIGOPRODUTO = :N, DATAINVENT = '2024-01-02', MOTIVOINVENTARIO = 2"}},
        {100, {""}, {"PATRIMONIOOBJCTB: " + bem + "CODIGOESTAB = 2, DATALCTOPAT = :DIA, DATAHORAUSUARIO = :HORA, " + dono}},
        {101,
         {""},
         {"PATRIMONIOOBJCTB: " + bem + "CODIGOESTAB = 2, " + alheio,
          "PATRIMONIOOBJBAIXA: " + bem + "BAIXA = 1, DATABAIXA = :DIA, DATAHORAUSUARIO = :HORA, " + dono}},
        {120, {""}, {protocolo + "DATAHORACADASTRO = :HORA, " + datado}},
        {121, {""}, {protocolo + alheio, "PROTOCOLOITEM: CODIGOPROTOCOLO = :N, SEQITEMPRO = 1, DATAHORACADASTRO = :HORA, " + datado}},
        {122, {""}, {protocolo + alheio, "PROTOCOLODOCMOVIMENTO: CODIGOPROTOCOLO = :N, DATAHORA = :HORA, " + datado}},
    };
    // Takes "TABLE: COLUMN = value, COLUMN = value" apart. Values go into the statement as they
    // are, so text and dates bring their own quotes, and none may contain a comma followed by a
    // space.
    const auto incluir = [](const QString &linha) {
        QStringList colunas, valores;
        for (const QString &atribuicao : linha.section(": ", 1).split(", ")) {
            colunas << atribuicao.section(" = ", 0, 0);
            valores << atribuicao.section(" = ", 1);
        }
        Executar(QString("insert into %1 (%2) values (%3)").arg(linha.section(": ", 0, 0), colunas.join(','), valores.join(',')));
    };
    Linha("PESSOA", {{"CODIGOPESSOA", 1}, {"NOMEPESSOA", "Fornecedor"}});
    // Without detail, establishment 2 would show as 1 and a wrong source of the establishment
    // would go unnoticed.
    Configurar("DETALHARESTAB = 1");
    for (const auto &fonte : fontes)
        for (const QString &lado : fonte.Lados) {
            // Names the subdivision and side in a failure, as the same expectations run for all
            // sources.
            SCOPED_TRACE(QString::number(fonte.SubDivisao).toStdString() + lado.toStdString());
            // The three have different origins, so the position of a 1 in the result tells which
            // record was counted.
            for (const auto &[dia, hora, origem] : {std::tuple{"'2024-01-31'", "'2024-02-01 00:00'", "2"},
                                                    {"'2024-02-01'", "'2024-01-31 23:59'", "0"},
                                                    {"'2024-01-01'", "'2024-01-01 00:00'", "1"}}) {
                const QString numero = QString::number(++chave);
                // A copy, because replace changes the text in place and the template serves the
                // next record too.
                for (QString linha : fonte.Linhas)
                    incluir(linha.replace('@', lado)
                                .replace(":N", numero)
                                .replace(":DIA", dia)
                                .replace(":HORA", hora)
                                .replace(":ORIGEM", origem));
            }
            const std::string codigo = std::to_string(fonte.SubDivisao);
            const TnValores listas = {{"pInclusionEmpresa", "1"}, {"pInclusionEstab", "2"}, {"pInclusionUsuario", 3}};
            // By date, the typed record of 31 January and the automatic one of 1 January count;
            // the imported one is dated 1 February.
            EXPECT_EQ(Contar(codigo.c_str(), listas), "1.2 " + codigo + " ANA: 1/0/1");
            // One list at a time points to the other value, which appears in the parent record for
            // some sources. A count that filtered by the parent would find something here.
            for (const auto &[lista, outro] : TnValores{{"pInclusionEmpresa", "2"}, {"pInclusionEstab", "1"}, {"pInclusionUsuario", 0}})
                EXPECT_EQ(Contar(codigo.c_str(), {{lista, outro}}), "") << lista.toStdString();
            PorDigitacao(fonte.SubDivisao < 80 ? npmnFis : fonte.SubDivisao == 80 ? npmnInv : fonte.SubDivisao < 120 ? npmnPAT : npmnPro);
            // By keying, 1 February at 0:00 is already out and 31 January at 23:59 still in, so
            // the typed record gives way to the imported one.
            EXPECT_EQ(Contar(codigo.c_str()), "1.2 " + codigo + " ANA: 0/1/1");
            // The next source begins by date again, and may belong to the same module.
            Executar("delete from CFGAPONTMODULODATA");
            // Backwards, so that dependent records go before those they refer to.
            for (auto linha = fonte.Linhas.rbegin(); linha != fonte.Linhas.rend(); ++linha)
                Executar("delete from " + linha->section(": ", 0, 0).replace('@', lado));
        }
}

TEST_F(Counting, EmployeesCountWhereTheyWorkAndChargesWhereTheAssetIs)
{
    // Contract 1 ends on 5 January and 2 on 31 December; 3 starts on 10 January, 4 on 1 February
    // and 5 on 31 January. Only 1, 3 and 5 are active at some time in the period.
    for (const auto &[codigo, admissao, demissao] :
         {std::tuple<int, int, Variant>{1, -90, Dia(5)}, {2, -90, Dia(0)}, {3, 10, {}}, {4, 32, {}}, {5, 31, {}}}) {
        Linha("FUNCCONTRATO",
              {{"CODIGOEMPRESA", 1},
               {"CODIGOFUNCCONTR", codigo},
               {"DATAADM", Dia(admissao)},
               {"DATADEM", demissao},
               {"CODIGOUSUARIO", 3},
               {"ORIGEMDADO", 2}});
        // Each one moves to establishment 2 thirty days after admission. In January, contracts 1
        // and 2 are therefore there already, while 3 and 5 are still in establishment 1.
        for (const int estab : {1, 2})
            Linha("FUNCLOCAL",
                  {{"CODIGOEMPRESA", 1},
                   {"CODIGOFUNCCONTR", codigo},
                   {"DATATRANSF", Dia(admissao + (estab - 1) * 30)},
                   {"CODIGOESTAB", estab}});
    }
    // Both receipts begin in January, but only one is expected: the type of receipt decides too.
    // They have no origin and so count as imported.
    for (const int tipo : {1, 3})
        Linha("RECIBOFERIAS",
              {{"CODIGOEMPRESA", 1},
               {"CODIGOFUNCCONTR", 1},
               {"DATAINICIAL", Dia(-90)},
               {"DATAINICIALFERIAS", Dia(tipo)},
               {"TIPORECIBO", tipo},
               {"CODIGOUSUARIO", 3}});
    Configurar("DETALHARESTAB = 1");
    // Active are 3 and 5 in establishment 1 and contract 1 in 2; admitted are 3 and 5. Subdivision
    // 61 is listed but gives way to 60.
    EXPECT_EQ(Contar("60;61;62;65"), "1.1 60 ANA: 2/0/0 | 1.1 62 ANA: 2/0/0 | 1.2 60 ANA: 1/0/0 | 1.2 65 ANA: 0/1/0");

    // Admissions are keyed before the first day of work.
    Executar("update FUNCCONTRATO set DATAHORALCTO = ?", {Dia(20)});
    PorDigitacao(npmnFpa);
    // All five were keyed on 20 January. Contract 4 starts only in February and has no workplace
    // yet on that day, so it must count in its first one, establishment 1.
    EXPECT_EQ(Contar("62"), "1.1 62 ANA: 3/0/0 | 1.2 62 ANA: 2/0/0");
    Executar("delete from CFGAPONTMODULODATA");

    // The calculations of type 7 go by their payment, the others by their competence.
    for (const auto &[codigo, tipo, competencia, pagamento] : {std::tuple{1, 1, 1, 36}, {2, 1, -30, 5}, {3, 7, -30, 5}, {4, 7, 1, 36}}) {
        Linha("PERIODOCALCULO",
              {{"CODIGOEMPRESA", 1}, {"CODIGOPERCALCULO", codigo}, {"CODIGOTIPOCALC", tipo}, {"COMPET", Dia(competencia)}});
        // Calculations 1 and 3 belong to January and are automatic, 2 and 4 don't and are typed. A
        // wrong choice of date would thus show in the first quantity. DATALOCAL lies before the
        // move, hence establishment 1.
        Linha("FUNCPERCALCULO",
              {{"CODIGOEMPRESA", 1},
               {"CODIGOPERCALCULO", codigo},
               {"CODIGOFUNCCONTR", 1},
               {"DATALOCAL", Dia(-90)},
               {"DATAPGTOFOLHA", Dia(pagamento)},
               {"CODIGOUSUARIO", 3},
               {"ORIGEMDADO", codigo % 2 ? 1 : 2}});
    }
    // Type 1 ends on the day contract 1 does. Type 2 is dated 31 December but paid on 20 January,
    // so it counts only if complementary ones go by payment.
    for (const int tipo : {1, 2})
        Linha("RESCISAO",
              {{"CODIGOEMPRESA", 1},
               {"CODIGOFUNCCONTR", tipo},
               {"COMPLEMENTAR", tipo},
               {"TIPORESCISAO", tipo},
               {"DATARESC", Dia(tipo == 1 ? 5 : 0)},
               {"DATAPGTORESC", Dia(20)},
               {"CODIGOUSUARIO", 3}});
    EXPECT_EQ(Contar("61;63;64"), "1.1 61 ANA: 0/0/2 | 1.2 63 ANA: 0/1/0 | 1.2 64 ANA: 0/1/0");

    Linha("PERIODOAPURADOPAT", {{"CODIGOEMPRESA", 1}, {"DATAINICIAL", Dia(1)}, {"CODIGOUSUARIO", 3}});
    // One charge for each establishment, on assets without a user: ANA can come only from the
    // calculated period, and the establishment only from the asset.
    for (const int estab : {1, 2}) {
        Linha("PATRIMONIOOBJCTB", {{"CODIGOEMPRESA", 1}, {"CODIGOPATRIMONIOOBJCTB", estab}, {"CODIGOESTAB", estab}});
        Linha("PATRIMONIOENCCTB",
              {{"CODIGOEMPRESA", 1}, {"CODIGOPATRIMONIOOBJCTB", estab}, {"DATAINICIAL", Dia(1)}, {"DATAFINAL", Dia(31)}});
    }
    EXPECT_EQ(Contar("102", {{"pInclusionEstab", "2"}}), "1.2 102 ANA: 0/0/1");
}

TEST_F(Counting, TaxDebitsBringTheirCreditsAlong)
{
    const TnValores comuns = {
        {"CODIGOEMPRESA", 1}, {"CODIGOESTAB", 1}, {"CHAVEDEBITOFGTS", 1}, {"CODIGOUSUARIO", 3}, {"DATALCTOCTR", Dia(3)}};
    Linha("DEBITOFGTS", comuns);
    // The credit repeats the debit's columns and adds its own payment date, the one it is counted
    // by.
    TnValores credito = comuns;
    credito.insert(credito.end(), {{"SEQ", 1}, {"DATAPAGAMENTO", Dia(7)}});
    Linha("CREDITOFGTS", credito);
    // Only 20 is listed; the row of 21 comes from VemCom.
    EXPECT_EQ(Contar("20"), "1.1 20 ANA: 0/1/0 | 1.1 21 ANA: 0/1/0");
}

TEST_F(Counting, CashCountsOnceForEachSideAndRunOfADay)
{
    Plano();
    // With consolidation, three debits of cash in one run give 2 + 1 + 1 = 4, and on three days 2
    // + 2 + 2 = 6. Two establishments on the same two days also give 6, not 8, because without
    // detail they share the runs.
    const struct {
        int Consolida, Dobrada;
        // In the case with five entries, the sum is 2 + 1 + 1 + 2 + 0 = 6: cash counts once as
        // debit and once as credit, and the last entry has nothing but a repeated cash account.
        std::vector<TnLcto> Lctos;
        // Where origin B comes between two entries of A, cash counts again in the second: 2 + 2 =
        // 4 for A.
        const char *Esperado;
    } casos[] = {
        {0, 0, {{Caixa, 2}, {Caixa, 3}, {Caixa, 4}}, "1.1 1 ANAA: 3/0/0"},
        {0, 1, {{Caixa, 2}, {Caixa, {}}}, "1.1 1 ANAA: 3/0/0"},
        {1, 0, {{Caixa, 2}, {Caixa, 3}, {Caixa, 4}}, "1.1 1 ANAA: 4/0/0"},
        {1, 0, {{Caixa, 2, 1}, {Caixa, 3, 2}, {Caixa, 4, 3}}, "1.1 1 ANAA: 6/0/0"},
        {1, 0, {{Caixa, 2, 1}, {Caixa, 3, 2}, {Caixa, 4, 1, "A", 1, 2}, {Caixa, 5, 2, "A", 1, 2}}, "1.1 1 ANAA: 6/0/0"},
        {1, 0, {{Caixa, 2}, {2, 3}, {Caixa, 4}, {5, Caixa}, {{}, Caixa}}, "1.1 1 ANAA: 6/0/0"},
        {1, 1, {{Caixa, 2}, {2, 3}, {Caixa, 4}}, "1.1 1 ANAA: 5/0/0"},
        {1, 0, {{Caixa, 2}, {Caixa, 2, 10, "B"}, {Caixa, 2}}, "1.1 1 ANAA: 4/0/0 | 1.1 1 ANAB: 2/0/0"},
        {1, 0, {{Caixa, 2}, {Caixa, 2, 10, "A", 2}}, "1.1 1 ANAA: 2/0/0 | 2.1 1 ANAA: 1/0/0"},
    };
    for (const auto &caso : casos) {
        Executar("delete from LCTOCTB");
        Configurar(QString("CONSOLIDCONTACAIXA = %1, CONTARPARTDOBRADA = %2").arg(caso.Consolida).arg(caso.Dobrada));
        for (const TnLcto &lcto : caso.Lctos)
            Lancar(lcto);
        // The difference of the addresses is the position of the case, counted from 0, and
        // identifies it in a failure.
        EXPECT_EQ(Contar("1"), caso.Esperado) << &caso - casos;
    }
}

TEST_F(Counting, ManagerialEntriesCountOnceAlsoOfALastSingleEntry)
{
    Plano();
    // Company 1 has entries of two origins and company 2 a single one, which comes last. Each gets
    // one managerial entry of origin 1, to be seen in the automatic quantity.
    for (const TnLcto &lcto : {TnLcto{2, 3}, {2, 3, 10, "B"}, {2, 3, 10, "A", 2}}) {
        Lancar(lcto);
        Linha("CENTROCUSTO", {{"CODIGOEMPRESA", lcto.Empresa}, {"CODIGOCENTROCUSTO", chave}});
        Linha("LCTOGER",
              {{"CODIGOEMPRESA", lcto.Empresa},
               {"CHAVELCTOCTB", chave},
               {"NATURLCTOCTB", 1},
               {"CODIGOCENTROCUSTO", chave},
               {"CONTACTB", 2},
               {"DATALCTOCTB", Dia(10)},
               {"VALORLCTOGER", 10},
               {"ORIGEMDADO", 1}});
    }
    Configurar("CONTARLCTOGER = 1");
    // Both managerial entries of company 1 go to origin A, the owner's first, and B gets none.
    // Company 2 has its own although no entry follows.
    EXPECT_EQ(Contar("1"), "1.1 1 ANAA: 1/0/2 | 1.1 1 ANAB: 1/0/0 | 2.1 1 ANAA: 1/0/1");
}
