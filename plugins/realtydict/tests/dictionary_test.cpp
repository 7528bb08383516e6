/*
 * Runs the entries of the realtydict dictionary against a test database and compares what a user
 * would see: formatted values, error messages, the rows a typed text leads to, the texts beside
 * codes, and the effect of buttons and menus. The fixture opens the package, registers a small
 * consultation for each class that the links need, and inserts a few towns, districts, streets,
 * addresses and persons whose codes the expectations rely on. Tests turn an entry into a live
 * field with Campo, then work on it through TnLinkCampo, ValidarDado or the field's own handlers.
 * Registered classes, the current module and the lists of formula variables are shared by the
 * whole program, so whatever sets them up also takes them down.
 */
#include "nCadastrosDeTeste.h"
#include "nClasses.h"
#include "nDMRegraBaseCalculo_U.h"
#include "nDMPowerParam.h"
#include "nDialogos.h"
#include "nDicionario.h"
#include "nLinkCampo.h"
#include "nPrograma.h"
#include "nSelecao.h"

namespace {

/// The consultations that the entries refer to, each with its statement, its key and the entries of its columns.
struct TConsulta {
    // A key of several columns separates them with semicolons. The statement goes unescaped into a
    // quoted TOML string, so it can't contain a double quote.
    const char *classe, *chave, *sql;
};
// The statements of persons, addresses and districts need their lower-case " order by": the
// helpers that count or list rows insert the where clause just before it. The left join keeps a
// district without addresses, with a null municipality.
const TConsulta Consultas[] = {
    {"TnMobDCPESSOA", "CODIGOPESSOAFIN",
     "select t_t.CODIGOPESSOAFIN, t_t.NOME, t_t.INSCFEDERAL from PESSOAFINANCEIRO t_t order by t_t.NOME"},
    {"TnMobDCMUNICIPIO", "CODIGOMUNICIPIO", "select t_t.CODIGOMUNICIPIO, t_t.NOMEMUNIC, t_t.SIGLAESTADO from MUNICIPIO t_t"},
    {"TnMobDCBAIRRO", "CODIGOMUNICIPIO;CODIGOBAIRRO",
     "select distinct T_T.CODIGOBAIRRO, T_T.NOMEBAIRRO, T_M.CODIGOMUNICIPIO from BAIRRO T_T "
     "left join ENDERECO T_M on T_T.CODIGOBAIRRO = T_M.CODIGOBAIRRO order by T_M.CODIGOMUNICIPIO, T_T.CODIGOBAIRRO"},
    {"TnMobDCLOGRADORO", "CODIGOLOGRADORO", "select t_t.CODIGOLOGRADORO, t_t.NOMELOGRADORO from LOGRADORO t_t"},
    {"TnMobDCTIPOLOGRADORO", "CODIGOTIPOLOGRADORO", "select t_t.CODIGOTIPOLOGRADORO, t_t.DSTIPOLOGRADORO from TIPOLOGRADORO t_t"},
    {"TnMobDCENDERECO", "CODIGOENDERECO",
     "select t_t.CODIGOENDERECO, t_t.CODIGOMUNICIPIO, t_t.CODIGOBAIRRO, t_t.CODIGOTIPOLOGRADORO, t_t.CODIGOLOGRADORO, "
     "t_t.CEP, t_t.COMPLEMENTO, (select T.DSTIPOLOGRADORO || ' ' || L.NOMELOGRADORO from TIPOLOGRADORO T, LOGRADORO L "
     "where T.CODIGOTIPOLOGRADORO = t_t.CODIGOTIPOLOGRADORO and L.CODIGOLOGRADORO = t_t.CODIGOLOGRADORO) TIPOELOGRADORO "
     "from ENDERECO t_t order by t_t.CODIGOENDERECO"},
    {"TnMobDCTPIMOVEL", "CODIGOTPIMOVEL", "select t_t.CODIGOTPIMOVEL, t_t.DSTPIMOVEL from TPIMOVEL t_t"},
    {"TnMobDCIMOVEL", "CODIGOESCRIT;CODIGOIMOVEL",
     "select t_t.CODIGOESCRIT, t_t.CODIGOIMOVEL, t_t.CODIGOEMPREEND, t_t.CODIGOTPIMOVEL, t_t.CODIGOENDERECO, "
     "t_t.NRENDERECO, t_t.COMPLEMENTO from IMOVEL t_t"},
    {"TnMobDCEMPREENDIMENTO", "CODIGOESCRIT;CODIGOEMPREEND",
     "select t_t.CODIGOESCRIT, t_t.CODIGOEMPREEND, t_t.NOMEEMPRE from EMPREENDIMENTO t_t"},
    {"TnMobDCBanco", "CODIGOBANCO", "select t_t.CODIGOBANCO, t_t.NOMEBANCO from BANCO t_t"},
    {"TnMobDCAGENCIABANC", "CODIGOAGENCIABANC",
     "select t_t.CODIGOAGENCIABANC, t_t.CODIGOBANCO, t_t.NRAGENCIA, t_t.NOMEAGENCIA from AGENCIABANC t_t"},
    {"TnMobDCPESSOACONTABANC", "CODIGOPESSOAFIN;CODIGOCONTABANC",
     "select t_t.CODIGOPESSOAFIN, t_t.CODIGOCONTABANC, t_t.CODIGOAGENCIABANC, t_t.NRCONTABANC "
     "from PESSOACONTABANC t_t"},
};

// GoogleTest builds a new fixture for every test, so each one starts with empty parameters and the
// same rows.
class DicionarioImobiliario : public BancoDeTeste {
protected:
    void SetUp() override
    {
        // The database has to be there before the inserts below, so the base goes first here and
        // last in TearDown.
        BancoDeTeste::SetUp();
        AbrirPacote("realtydict");
        for (const TConsulta &consulta : Consultas) {
            // These two keys must precede the field tables: in TOML, a key written after a
            // [Fields.X] header would belong to that table.
            QString toml = QString("ChavePrimaria = \"%1\"\nCommandText = \"%2\"\n").arg(consulta.chave, consulta.sql);
            // Each known code in the statement is tied to the dictionary entry of the same name.
            // The search is for plain text, which works because no code in this list is part of
            // another. The district consultation gets tables for CODIGOMUNICIPIO and CODIGOBAIRRO,
            // for example.
            for (const char *codigo :
                 {"CODIGOPESSOAFIN", "CODIGOMUNICIPIO", "CODIGOBAIRRO", "CODIGOLOGRADORO", "CODIGOTIPOLOGRADORO", "CODIGOENDERECO",
                  "CODIGOTPIMOVEL", "CODIGOIMOVEL", "CODIGOEMPREEND", "CODIGOBANCO", "CODIGOAGENCIABANC", "CODIGOCONTABANC"})
                if (QString::fromLatin1(consulta.sql).contains(QString(codigo)))
                    toml += QString("[Fields.%1]\nDicionario = \"%1\"\n").arg(QString(codigo));
            // The name has to be the one that the entry's link resolves to, since ProcurarClasse
            // and TnLinkCampo find the consultation by it.
            nRegisterClass({consulta.classe, TnDeclaracao::Ler(consulta.classe, toml), {}});
        }
        // Rows that others refer to come first: state, towns, districts and streets before
        // addresses. The odd ones are deliberate: district 3 has no address, person 3 has a
        // twelve-digit number that is neither CPF nor CNPJ, person 4 has a CNPJ with letters, and
        // the two streets are stored without their kind. The state is inserted only if the
        // database doesn't have it yet.
        for (
            const char *sql :
            {"insert into ESTADO (SIGLAESTADO, NOMEESTADO) select 'PR', 'Paraná' from RDB$DATABASE where not exists (select 1 from ESTADO where SIGLAESTADO = 'PR')",
             "insert into MUNICIPIO (SIGLAESTADO, CODIGOMUNIC, NOMEMUNIC, CODIGOMUNICIPIO) values ('PR', 10, 'Curitiba', 10)",
             "insert into MUNICIPIO (SIGLAESTADO, CODIGOMUNIC, NOMEMUNIC, CODIGOMUNICIPIO) values ('PR', 20, 'Londrina', 20)",
             "insert into BAIRRO values (1, 'Centro')", "insert into BAIRRO values (2, 'Água Verde')",
             "insert into BAIRRO values (3, 'Novo Mundo')", "insert into TIPOLOGRADORO values (1, 'Rua')",
             "insert into TIPOLOGRADORO values (2, 'Avenida')", "insert into LOGRADORO values (1, 'XV de Novembro')",
             "insert into LOGRADORO values (2, '7 de Setembro')",
             "insert into ENDERECO values (1, 10, 1, 1, 1, '80.010-000', 'fundos', null)",
             "insert into ENDERECO values (2, 20, 2, 1, 2, '86.010-000', null, null)",
             "insert into PESSOAFINANCEIRO (CODIGOPESSOAFIN, NOME, TIPOINSCFEDERAL, INSCFEDERAL) values (1, 'Érica Conceição', 1, '529.982.247-25')",
             "insert into PESSOAFINANCEIRO (CODIGOPESSOAFIN, NOME, TIPOINSCFEDERAL, INSCFEDERAL) values (2, 'Imóveis Conceição', 2, '11.222.333/0001-81')",
             "insert into PESSOAFINANCEIRO (CODIGOPESSOAFIN, NOME, TIPOINSCFEDERAL, INSCFEDERAL) values (3, 'Érica', 4, '123456789012')",
             "insert into PESSOAFINANCEIRO (CODIGOPESSOAFIN, NOME, TIPOINSCFEDERAL, INSCFEDERAL) values (4, 'Nova Ltda', 2, '12.ABC.345/01DE-35')"})
            Executar(QString::fromUtf8(sql));
    }
    // Undoes SetUp in reverse, so that the next test can register the same classes and open the
    // package again.
    void TearDown() override
    {
        for (const TConsulta &consulta : Consultas)
            nUnRegisterClass(consulta.classe);
        // The fields hold handlers that the package put into their definitions, so they are
        // destroyed before it is closed.
        params.reset();
        FecharPacote("realtydict");
        BancoDeTeste::TearDown();
    }

    /// A field of a form: the parameter of a process, with an entry of the dictionary.
    TField &Campo(const QString &entrada, const Variant &valor = {}, const QString &alias = {})
    {
        // The parameter is created on the first call only. Later calls return the same field with
        // a new value, and a call without a value clears it. The order of first calls is the order
        // of the fields, which matters to FiltrarBairros.
        const QString nome = alias.isEmpty() ? u'p' + entrada : alias;
        if (!params->ParamExists(nome))
            params->AddParam(nome, {{"Dicionario", entrada}});
        params->Campo(nome) = valor;
        return params->Campo(nome);
    }
    /// The key that a typed text leads to; "?" and the count of rows when the person has to choose, "=" for a code as it stands.
    QString Digitar(const TField &campo, const char *texto)
    {
        // The link is built anew from the field, so it sees the field's present value and those of
        // its neighbours.
        const TnLinkCampo link(campo);
        const auto achado = link.Buscar(QString::fromUtf8(texto));
        // A copy, because the insert below changes it.
        QString sql = link.Consulta->Declaracao.CommandText;
        // The order of the checks matters: a code wins over a found key, and a key over a
        // condition that leaves several rows. With a composite key, Propria picks the part that
        // belongs to this field: for a district, the district's code and not the municipality's.
        // "concei" fits persons 1 and 2, so the count gives "?2".
        return achado.EhCodigo      ? "="
            : !achado.Chave.empty() ? achado.Chave[size_t(link.Propria)].AsString()
            : achado.Condicao.isEmpty()
            ? QString()
            : u'?' + Valor("select count(*) from (" + sql.insert(sql.indexOf(" order by"), " where " + achado.Condicao) + ")").AsString();
    }

    // Held by pointer so that a test can replace the whole set between cases; references returned
    // by Campo die with the old set.
    std::unique_ptr<TnpqPowerParam> params = std::make_unique<TnpqPowerParam>();
};

}

// Every entry must name a known column type and be able to configure a field. The few values after
// the loop check the formatting that the entries add.
TEST_F(DicionarioImobiliario, EveryEntryMakesAFieldOfItsOwn)
{
    const QStringList nomes = Dicionario().Nomes();
    // An assertion that stops the test, since the loop would pass without checking anything if the
    // package had loaded no entries.
    ASSERT_GT(nomes.size(), 300);
    for (const QString &nome : nomes) {
        const TnPropriedades &entrada = *Dicionario().Entrada(nome);
        const auto tipo = std::ranges::find(entrada, "Tipo", &TnPropriedade::Nome);
        // The test for end() comes first, so an entry without a type fails here instead of being
        // dereferenced.
        EXPECT_TRUE(tipo != entrada.end() && TipoDaColuna(tipo->Valor.AsString()) != ftUnknown) << nome.toStdString();
        EXPECT_NO_THROW(Campo(nome)) << nome.toStdString();
    }
    // These fields exist since the loop; Campo only gives them values now.
    EXPECT_EQ(Campo("DICVALOR", 1234.5).Text(), "1.234,50");
    EXPECT_EQ(Campo("DICDIA", 5).Text(), "05");
    EXPECT_EQ(Campo("DTREFERENCIA", EncodeDate(2024, 3, 1)).Text(), "03/2024");
    EXPECT_EQ(Campo("TIPOCONSTRUCAOCH", "0;2").Text(), "Alvenaria, Mista");
}

// Each value breaks one rule of its entry, such as 32 for a day of at most 31, and the message is
// compared in full because the user reads it.
TEST_F(DicionarioImobiliario, RefusesWhatAnEntryDoesNotAllow)
{
    const struct {
        const char *entrada;
        Variant valor;
        const char *mensagem;
    } casos[] = {{"DICSIMNAO", "2", "Valor lógico inválido!"},
                 {"NUMEROVKDAVISO", 0, "Número do Aviso Inválido!"},
                 {"DICDIA", 32, "O campo \"Dia\" não aceita mais que 31."},
                 {"DICPERCENTUAL6", 100.5, "O campo \"Percentual %\" não aceita mais que 100."},
                 {"CODIGOTABCTBCTR", 10000, "Código da Tabela Contábil inválido!"}};
    for (const auto &caso : casos) {
        // ValidarDado looks at the whole set, so a refused value left from the previous case could
        // raise its own message instead.
        params = std::make_unique<TnpqPowerParam>();
        Campo(caso.entrada, caso.valor);
        try {
            params->ValidarDado();
            // Reached only when the validation lets the value pass. An exception other than
            // EnField isn't caught here and fails the test as well.
            ADD_FAILURE() << caso.entrada;
        } catch (const EnField &erro) {
            EXPECT_EQ(erro.Message(), QString::fromUtf8(caso.mensagem));
        }
    }
}

TEST_F(DicionarioImobiliario, ModulesAreStoredPlusOne)
{
    // Modulos writes each pair as name=module + 1, so the bare module number would ask for the
    // label of the one before it.
    EXPECT_EQ(Dicionario().PegarNomeValores("CODIGOMODULO", npmnZov + 1), "Gerenciador de Empresas");
    EXPECT_EQ(Campo("CODIGOMODULOLIST", npmnLoc + 1).Text(), "Locação");
}

TEST_F(DicionarioImobiliario, APersonIsFoundByNameCpfAndCnpj)
{
    const TField &pessoa = Campo("CODIGOPESSOAFIN");
    // Eleven or fourteen digits send ProcurarPessoa to INSCFEDERAL with the text formatted as it
    // is stored: "52998224725" becomes "529.982.247-25". "12abc34501de35" has only nine digits, so
    // it is ValidarCNPJ that recognizes it. Twelve digits fit neither form, and the text stays a
    // code although person 3 has that very number.
    const std::pair<const char *, const char *> casos[] = {
        {"52998224725", "1"},    {"529.982.247-25", "1"},
        {"11222333000181", "2"}, {"11.222.333/0001-81", "2"},
        {"12abc34501de35", "4"}, {"erica conceicao", "1"},
        {"IMÓVEIS", "2"},        {"erica", "3"}, // the whole name comes before a part of one
        {"concei", "?2"},        {"2", "="},
        {"ninguém", ""},         {"11144477735", ""},
        {"123456789012", "="}}; // no registration number has twelve digits
    for (const auto &[texto, chave] : casos)
        EXPECT_EQ(Digitar(pessoa, texto), chave) << texto;
}

TEST_F(DicionarioImobiliario, AnAddressIsFoundByPostalCodeAndStreet)
{
    const TField &endereco = Campo("CODIGOENDERECO");
    // Eight digits are looked for as a postal code, whatever the punctuation; seven are not. A
    // text that begins with a kind is compared with TIPOELOGRADORO, so "Rua 7 de Setembro" finds
    // address 2 and "Avenida 7 de Setembro" finds nothing. No address has the code 7, but the
    // street of address 2 has it in its name.
    for (const auto &[texto, chave] : {std::pair{"80010000", "1"},
                                       {"80.010-000", "1"},
                                       {"80010-000", "1"},
                                       {"setembro", "2"},
                                       {"Rua 7 de Setembro", "2"}, // as it is shown
                                       {"Avenida 7 de Setembro", ""},
                                       {"7", "?1"}, // a mistyped code, or a street: the person says
                                       {"8001000", "="},
                                       {"2", "="}})
        EXPECT_EQ(Digitar(endereco, texto), chave) << texto;
}

TEST_F(DicionarioImobiliario, TextsBesideTheCodes)
{
    Executar("insert into TPIMOVEL (CODIGOTPIMOVEL, TIPOIMOVEL, DSTPIMOVEL) values (1, 1, 'Apartamento')");
    // The property below is keyed by office 7, which needs its person first.
    CriarPessoa(7, "Casa Sete", 4);
    CriarEscritorio(7);
    Executar("insert into IMOVEL (CODIGOESCRIT, CODIGOIMOVEL, CODIGOTPIMOVEL, CODIGOENDERECO, NRENDERECO, COMPLEMENTO, NEGOCIACAO, OPCAO) "
             "values (7, 5, 1, 1, '120', 'ap 31', 0, '0')");
    Executar("insert into BANCO (CODIGOBANCO, NOMEBANCO) values (1, 'Banco Um')");
    Executar("insert into AGENCIABANC (CODIGOAGENCIABANC, CODIGOBANCO, NRAGENCIA, NOMEAGENCIA) values (4, 1, 1234, 'Batel')");
    Executar("insert into PESSOACONTABANC (CODIGOPESSOAFIN, CODIGOCONTABANC, CODIGOAGENCIABANC, NRCONTABANC) values (1, 1, 4, '99-0')");
    // The second account has no agency, for the case where the text has nothing to start from.
    Executar("insert into PESSOACONTABANC (CODIGOPESSOAFIN, CODIGOCONTABANC, NRCONTABANC) values (1, 2, '88-0')");

    const auto texto = [&](const char *entrada, int codigo) { return TnLinkCampo(Campo(entrada, codigo)).Texto(); };
    EXPECT_EQ(texto("CODIGOENDERECO", 1), "Rua XV de Novembro, fundos - Centro - Curitiba - PR - 80.010-000");
    EXPECT_EQ(texto("CODIGOENDERECO", 2), "Rua 7 de Setembro - Água Verde - Londrina - PR - 86.010-000");
    // A property's key is CODIGOESCRIT;CODIGOIMOVEL, so the office must stand among the parameters
    // before code 5 means anything.
    Campo("CODIGOESCRIT", 7);
    // The property's number goes between the street and the address's complement, and its own
    // complement follows: "120 fundos ap 31".
    EXPECT_EQ(texto("CODIGOIMOVEL", 5), "Apartamento - Rua XV de Novembro, 120 fundos ap 31 - Centro - Curitiba");
    EXPECT_EQ(Digitar(Campo("CODIGOIMOVEL"), "xv de nov"), "5") << "a property is found by its street";
    EXPECT_EQ(Digitar(Campo("CODIGOIMOVEL"), "rua xv de novembro"), "5");
    EXPECT_EQ(Digitar(Campo("CODIGOIMOVEL"), "avenida xv de novembro"), "");
    // No street name contains the typed text, so ProcurarLogradouro cuts off "RUA " whatever its
    // case and looks for "XV de Novembro".
    EXPECT_EQ(Digitar(Campo("CODIGOLOGRADORO"), "RUA XV de Novembro"), "1") << "nobody registers it twice";
    // An account is numbered within its person, so the person has to be set first.
    Campo("CODIGOPESSOAFIN", 1);
    EXPECT_EQ(texto("CODIGOCONTABANC", 1), "1 - Banco Um   Ag.: 1234 - Batel   Conta: 99-0");
    EXPECT_EQ(texto("CODIGOCONTABANC", 2), "") << "without an agency there is nothing to tell";
    // A null QString equals an empty one in a comparison, so only isNull tells a missing account
    // from one without a text.
    EXPECT_TRUE(texto("CODIGOCONTABANC", 3).isNull()) << "no such account";
}

TEST_F(DicionarioImobiliario, TextsBesideTheCodesOfLaterRegistries)
{
    // One row of each consultation, made up here: its columns, and what a form shows of them.
    const struct {
        // The columns are SQL expressions with aliases, and the casts give the nulls a type. Some
        // entries come twice, the second time with a null, to show what becomes of the separators:
        // "Aluguel | Contábil: 12" shrinks to "Aluguel". CODIGOPAGARCAB, however, keeps its
        // labels: "Venc  | Qtd 0".
        const char *entrada, *colunas, *texto;
    } casos[] = {
        {"CODIGOACERTO", "date '2024-03-01' DATAACERTO, 7 TIPOACERTO, cast(1234.5 as numeric(18,2)) VALORACERTO",
         "01/03/2024 | Integração Faturamento | 1.234,50"},
        {"CODIGOPARCELA", "cast(900 as numeric(18,2)) VALOR, date '2024-04-10' DATAVENCIMENTO, 2 SITUACAO",
         "900,00 | Vencimento 10/04/2024 | Parcial"},
        {"CODIGOCOMISSAOPAG", "cast(50 as numeric(18,2)) VALORCOMISSAO, date '2024-04-10' DATAVENCIMENTO, 1 SITUACAODOC, 'Ana' NOME",
         "50,00 | Vencimento 10/04/2024 | Aberto | Ana"},
        {"CODIGOCOMISSAOPAG",
         "cast(50 as numeric(18,2)) VALORCOMISSAO, date '2024-04-10' DATAVENCIMENTO, 1 SITUACAODOC, cast(null as varchar(9)) NOME",
         "50,00 | Vencimento 10/04/2024 | Aberto"},
        {"CODIGOCOMISSAOREC", "cast(50 as numeric(18,2)) VALOR, date '2024-04-10' DATAVENCIMENTO, 5 SITUACAODOC",
         "50,00 | Vencimento 10/04/2024 | Cancelado"},
        {"CODIGOINTERESSADO", "'Ana' NOME, '0;2' TIPOCONSTRUCAOCH, cast(null as varchar(9)) TIPOESTADOIMOVELCH", "Ana | Alvenaria; Mista"},
        {"CODIGOHISTCTBFPR", "'Aluguel' DESCRHISTCTB, 12 CODIGOHISTCTBCTB", "Aluguel | Contábil: 12"},
        {"CODIGOHISTCTBFPR", "'Aluguel' DESCRHISTCTB, cast(null as integer) CODIGOHISTCTBCTB", "Aluguel"},
        {"SEQINSUMO", "'Areia' DESCRINSUMO, cast(2.5 as numeric(18,6)) QUANTIDADE, 'm3' ABREVIATURA", "Areia - 2,5 m3"},
        {"SEQINSUMO", "cast(null as varchar(9)) DESCRINSUMO, cast(null as numeric(18,6)) QUANTIDADE, 'm3' ABREVIATURA", "0 m3"},
        {"SEQNEGOCIACAO", "date '2024-03-01' DATANEGOCIACAO, cast(1000 as numeric(18,2)) VALORTOTALVENDARECALCULADO",
         "01/03/2024 | Venda Recalc. 1.000,00"},
        {"CODIGOEVENTO", "'1.01' CLASSIFICACAO, '1.01  Aluguel' DSEVENTO", "1.01  Aluguel"},
        {"CODIGOPLACA", "'R1' REFERENCIA, 'Vende-se' DESCRICAO, 2 ALTURA, 3 COMPRIMENTO", "R1 | Vende-se | 2 x 3"},
        {"CODIGOPLACA", "cast(null as varchar(9)) REFERENCIA, 'Vende-se' DESCRICAO, 2 ALTURA, 3 COMPRIMENTO", "Vende-se | 2 x 3"},
        {"CODIGOLOCALCHAVE", "'Recepção' DESCRICAO, 'A' QUADRO, '1' COLUNA, '2' LINHA", "Recepção | Quadro A | Coluna 1 | Linha 2"},
        {"CODIGOBOLETO",
         "'001-9' CODIGOBANCOCOMDIGITO, 'Banco Um' NOMEBANCO, cast(1234.5 as numeric(18,2)) VALORDOCUMENTO, '77' NOSSONUMERO",
         "Banco Um - 001-9 R$ 1.234,50 - 77"},
        {"CODIGOEMPRESACFGBOLETO", "1 CODIGOBANCO, '17' CARTEIRA, '99' CODIGOCEDENTE", "1 - Carteira: 17 - Cód. Cedente: 99"},
        {"CODIGONOTAENT",
         "12 NUMERONOTA, 'NF' ESPECIENOTA, '1' SERIENOTA, date '2024-03-01' DATAENTRADANOTA, cast(5 as numeric(18,2)) VALORTOTALNOTA",
         "12 | NF | 1 | 01/03/2024 | 5,00"},
        {"CODIGOOBRA", "'Torre' DESCROBRA, 'Aurora' NOMEEMPRE", "Torre | Empreend.: Aurora"},
        {"CODIGOPAGARCAB", "cast(null as date) DATAVENCTOPAGCAB, cast(null as integer) PARCELASCAB, cast(5 as numeric(18,2)) VALORPAGCAB",
         "Venc  | Qtd 0 | 5,00"},
        {"CODIGORECIBO", "3 CODIGOIMOVEL, date '2024-03-01' DTVENCIMENTO, cast(800 as numeric(18,2)) VLRALUGUEL",
         "Recibo Nº 1 referente ao Imovel Nº 3, com vencimento em 01/03/2024 no valor de R$ 800,00"},
        {"CODIGOVENDA", "date '2024-03-01' DATAVENDA, 4 TIPOVENDA, cast(250000 as numeric(18,2)) VALORTOTALVENDA",
         "Reserva Locação | 01/03/2024 | 250.000,00"},
        {"CODIGOINSUMO", "'Areia' DESCRINSUMO, 'Básicos' DESCRGRUPO, 'Metro' DESCRUNIDADE", "Areia | Grupo: Básicos | UN Medida: Metro"},
    };
    for (const auto &caso : casos) {
        // A new set each time, so that the field of one case can't serve as part of the key of
        // another.
        params = std::make_unique<TnpqPowerParam>();
        TField &campo = Campo(caso.entrada, 1);
        const TnFieldDefinicao &definicao = campo.Definicao;
        // The link names the class in its module's form, and the registered name follows from it:
        // "realtymenuDCX" would become "TnMobDCX".
        const QString classe = u'T' + QString(definicao.LinkLookupDataSetNome).replace("realtymenu", "nMob");
        QStringList colunas;
        // The lookup's own key names are preferred, because they are the columns that the
        // consultation must return; without them the link's names serve for both sides.
        for (const QString &chave :
             (definicao.LinkLookupKeyFields.isEmpty() ? definicao.LinkKeyFields : definicao.LinkLookupKeyFields).split(u';')) {
            colunas << "1 " + chave;
            // Only the entry's own field exists among the parameters, so the other parts of a
            // composite key are supplied as external variables, with the same 1 as in the row.
            SetExternalVar(chave, 1);
        }
        colunas << QString::fromUtf8(caso.colunas);
        // RDB$DATABASE has exactly one row in Firebird, so the select yields one too. The inner
        // select makes the aliases real columns of t_t, which conditions can then refer to.
        const QString sql = QString("CommandText = \"select t_t.* from (select %1 from RDB$DATABASE) t_t\"").arg(colunas.join(", "));
        nRegisterClass({classe, TnDeclaracao::Ler(classe, sql), {}});
        EXPECT_EQ(TnLinkCampo(campo).Texto(), QString::fromUtf8(caso.texto)) << caso.entrada;
        // Entries that come twice use the same class with other columns, so the name must be free
        // again before the next case.
        nUnRegisterClass(classe);
    }
}

TEST_F(DicionarioImobiliario, DistrictsOfTheMunicipalityComeFirst)
{
    // The municipality is created first because FiltrarBairros searches only the fields that stand
    // before the district.
    Campo("CODIGOMUNICIPIO");
    TField &bairro = Campo("CODIGOBAIRRO");
    // Runs the consultation with the restriction of the moment, or as it stands when there is
    // none, and joins the names in its order.
    const auto oferecidos = [&] {
        QString sql = TnLinkCampo(bairro).Consulta->Declaracao.CommandText;
        const QString condicao = TnLinkCampo(bairro).Restricao();
        return Valor("select list(NOMEBAIRRO) from ("
                     + (condicao.isEmpty() ? sql : sql.insert(sql.indexOf(" order by"), " where " + condicao)) + ")")
            .AsString();
    };
    // Two commas are three names: all the districts.
    EXPECT_EQ(oferecidos().count(u','), 2) << "no municipality, no condition";
    Campo("CODIGOMUNICIPIO", 10);
    // Firebird puts nulls first in an ascending order, so the district without a municipality
    // precedes the one of town 10.
    EXPECT_EQ(oferecidos(), "Novo Mundo,Centro") << "its own, and the one without addresses";

    // A district of other towns can become one of this town too.
    EXPECT_EQ(Digitar(bairro, "agua verde"), "2");
    bairro = 2;
    // The town in the text is the one chosen in the form, not the one where the district already
    // has an address.
    EXPECT_EQ(TnLinkCampo(bairro).Texto(), "Água Verde - Curitiba - PR");
    EXPECT_NO_THROW(params->ValidarDado());
}

TEST_F(DicionarioImobiliario, ReportsOfferTheDistrictsOfSeveralMunicipalities)
{
    // Added directly because Campo passes on nothing but the entry, and multiple selection must be
    // set on both. The municipality again goes first.
    for (const char *entrada : {"CODIGOMUNICIPIO", "CODIGOBAIRRO"})
        params->AddParam(u'p' + QString(entrada), {{"Dicionario", entrada}, {"LinkLookupMultiSelecao", true}});
    // One link serves both calls: Restricao reads the municipality again each time.
    const TnLinkCampo bairro(params->Campo("pCODIGOBAIRRO"));
    const auto oferecidos = [&](const char *municipios) {
        params->Campo("pCODIGOMUNICIPIO") = municipios;
        QString sql = bairro.Consulta->Declaracao.CommandText;
        return Valor("select list(NOMEBAIRRO) from (" + sql.insert(sql.indexOf(" order by"), " where " + bairro.Restricao()) + ")")
            .AsString();
    };
    // With multiple selection the filter drops its "is null" part, so the district without
    // addresses isn't offered.
    EXPECT_EQ(oferecidos("10"), "Centro");
    // A list can mix codes and ranges: 10 by itself, and 20 as the end of 15..20.
    EXPECT_EQ(oferecidos("10;15..20"), "Centro,Água Verde");
}

TEST_F(DicionarioImobiliario, ButtonsChooseFilesAndFolders)
{
    // TnRespostas answers the dialogs while it lives and records their titles; the result joins
    // the first title to what the field holds afterwards.
    const auto apertar = [&](const char *entrada, const QString &resposta) {
        TField &campo = Campo(entrada, "antes");
        TnRespostas respostas{resposta};
        campo.Definicao.OnButtonClick(campo);
        return respostas.Perguntas.value(0) + " > " + campo.AsString();
    };
    EXPECT_EQ(apertar("DICARQUIVOABRIR", "/tmp/a.ofx"), "Abrir Arquivo: Arquivo Origem > /tmp/a.ofx");
    // The chosen name has no suffix, so saving adds the default extension; opening never does.
    EXPECT_EQ(apertar("DICARQUIVOSALVAR", "/tmp/a"), "Gravar Arquivo: Arquivo Destino > /tmp/a.txt");
    EXPECT_EQ(apertar("DICPASTA", ""), "Selecione: Pasta Destino > antes") << "given up";
    EXPECT_EQ(apertar("DICDIRETORIO", "/tmp"), "Selecione: Pasta > /tmp");

    // Answers with a folder inside the suggested one, which proves that EscolherPasta hands the
    // field's value to the dialog.
    struct : TnRespostas {
        QString SelecionarDiretorio(const QString &, const QString &sugestao) override { return sugestao + "/2024"; }
    } dentro;
    TField &pasta = Campo("DICPASTA", "/tmp/notas");
    pasta.Definicao.OnButtonClick(pasta);
    EXPECT_EQ(pasta.AsString(), "/tmp/notas/2024") << "the search begins where the field stands";
}

TEST_F(DicionarioImobiliario, AValueRuleIsWrittenInTheEditorOrPutTogetherFromTheMenu)
{
    using nDMRegraBaseCalculo_U::TnDMRegraBaseCalculo;
    // The module and both lists of variables belong to the whole program, so they are put back at
    // the end for the tests that follow.
    const TnPerModulo modulo = PegarModuloAtual();
    TnDMRegraBaseCalculo::VariaveisLoc = {{"vlrAluguel", "Valor do Aluguel"}, {"vlrMulta", "Multa"}};
    TnDMRegraBaseCalculo::VariaveisFpr = {{"vlrTitulo", "Valor do Título"}};

    // A dataset of its own instead of parameters, because the test follows its state from browsing
    // to editing and back.
    TnClientDataSet regras;
    // The size of 30 is what makes the last addition from the menu fail.
    TField &campo = regras.AddField("REGRAVALOR", ftString, 30);
    campo.Definicao.Dicionario = "REGRAVALOR";
    Dicionario().Configurar(campo);
    regras.CreateDataSet();
    regras.AppendRecord({"vlrMulta"});
    const auto apertar = [&](const QString &resposta) {
        TnRespostas respostas{resposta};
        campo.Definicao.OnButtonClick(campo);
        return respostas.Perguntas.value(0);
    };
    // The menu is built anew on each call, so it follows the module in force at that moment.
    const auto escolher = [&](size_t posicao) { campo.Definicao.OnMenu()[posicao].second(campo); };

    Programa().Modulo = npmnLoc;
    EXPECT_EQ(apertar("pFormula=vlrMulta"), "Regra para Base de Cálculo Locação");
    // EditarFormula returns before Edit when the formula comes back the same, so merely looking at
    // it doesn't leave a change to be saved.
    EXPECT_EQ(regras.State(), dsBrowse) << "nothing has changed";
    apertar("pFormula=vlrMulta * 2");
    EXPECT_EQ(regras.State(), dsEdit);
    EXPECT_EQ(campo.AsString(), "vlrMulta * 2");
    // Back to browsing, so that the next dsEdit can only come from the menu.
    regras.Post();
    EXPECT_EQ(campo.Definicao.OnMenu()[0].first, "Valor do Aluguel");
    escolher(0);
    EXPECT_EQ(campo.AsString(), "vlrMulta * 2 + vlrAluguel");
    EXPECT_EQ(regras.State(), dsEdit);
    // The formula has 25 characters, and " + vlrMulta" would make it 36, more than the 30 allowed.
    EXPECT_THROW(escolher(1), EnField) << "a formula that is cut would compute something else";
    // The length is checked before the field is touched, so the refused addition leaves the
    // formula whole.
    EXPECT_EQ(campo.AsString(), "vlrMulta * 2 + vlrAluguel");

    // Any module but rentals gets the financial editor and its variables.
    Programa().Modulo = npmnFpr;
    apertar("pFormula=");
    // SetText treats an emptied formula like an erased field, so a null is stored and not a blank
    // text.
    EXPECT_TRUE(campo.IsNull());
    escolher(0);
    // A blank field takes the name alone, without a leading " + ".
    EXPECT_EQ(campo.AsString(), "vlrTitulo");
    EXPECT_EQ(apertar("Cancelar"), "Regra para Base de Cálculo Financeiro");
    EXPECT_EQ(campo.AsString(), "vlrTitulo");

    Programa().Modulo = modulo;
    TnDMRegraBaseCalculo::VariaveisLoc.clear();
    TnDMRegraBaseCalculo::VariaveisFpr.clear();
}
