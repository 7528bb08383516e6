/*
 * Checks two web services that describe a company, against a local server that gives queued
 * replies. A run leaves a message, an HTML page and a record of data, and the fixture keeps all
 * three for comparison. The tests cover the change from the free to the paid tier, the failures at
 * each stage of reading a reply, and the translation of codes into those of the database. The last
 * one presses the buttons of the establishment form and sees that the record is filled but not
 * saved.
 */
#include "nDMPowerParamWebChrome.h"
#include "nDadosPessoaRFB.h"
#include "nEscritorioContabil.h"
#include "nHTTP.h"
#include <QJsonDocument>

using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

namespace {

// The markup in the name and in an activity shows whether the page escapes what it is given, and
// "S/N" stands where a number is expected.
const QByteArray DaReceita = R"({"status": "OK", "cnpj": "11.222.333/0001-81", "tipo": "MATRIZ", "abertura": "01/02/2003",
    "nome": "<script>\"A\" & B</script>", "fantasia": "", "natureza_juridica": "206-2", "logradouro": "AVN BRASIL", "numero": "S/N",
    "complemento": "", "cep": "89.010-000", "bairro": "CENTRO", "municipio": "BLUMENAU", "uf": "SC", "email": "a@b.example", "telefone": "",
    "efr": "", "situacao": "ATIVA", "data_situacao": "", "motivo_situacao": "", "situacao_especial": "", "data_situacao_especial": "",
    "atividade_principal": [{"code": "62.01-5-01", "text": "Programas"}],
    "atividades_secundarias": [{"code": "1", "text": "<i>"}, {"code": "2", "text": "Dois"}]})";

// The CNPJ is a JSON number and so has lost its leading zero: 1222333000181 must be shown as
// 01.222.333/0001-81. The activity comes once as a number and once as text, and there is no house
// number.
const QByteArray Aurora = R"({"Sucesso": true, "Pessoa": {"pessoa_cnpj": 1222333000181, "pessoa_nome": "Aurora <SA>", "pessoa_uf": "SC",
    "pessoa_natureza_juridica": "2062", "pessoa_tipologradouro": "AVENIDA", "pessoa_logradouro": "Brasil", "pessoa_cep": "89010000",
    "pessoa_codmunicipio": 4202404, "pessoa_abertura": "01/02/2003", "pessoa_telefone": "(47) 3333-4444", "pessoa_situacao": "08",
    "porte_empresa": "01", "pessoa_atividade_principal": {"code": 6201501}, "AtividadesSecundarias": [{"code": "6201501"}, {"code": "x"}]}})";

// The list travels as text inside "data", not as a JSON array, so a reply has to be parsed twice.
QByteArray DoOrvalo(const QByteArray &elementos) { return QJsonDocument(QJsonObject{{"data", QString('[' + elementos + ']')}}).toJson(); }

class Servicos : public EscritorioContabil {
protected:
    void SetUp() override
    {
        EscritorioContabil::SetUp();
        // Both services share one server; the replies are told apart only by the order in which
        // they are queued.
        for (const char *servico : {"DadosCNPJ", "Orvalo"})
            CriarINIProduto().Gravar("Enderecos", servico, servidor.Endereco());
        CriarINIProduto().Gravar("Tokens", "DadosCNPJ", "abc123");
        // This is the municipality code that the second sample carries.
        Executar("update MUNICIPIO set CODIGORAIS = 4202404");
    }
    /// The last message of the run.
    QString Consultar(const char *classe, std::deque<TnServidorDeTeste::TnResposta> ditas)
    {
        servidor.Respostas = std::move(ditas);
        // Cleared so that a test counts the requests of its latest run alone.
        servidor.Pedidos.clear();
        const auto processo = ExigirDMNovo<TnDMPowerParamWebChrome>(classe);
        processo->Param("pInscricaoFederal") = "11.222.333/0001-81";
        processo->Executar();
        pagina = processo->Navegador.Pagina().toStdString();
        // The cast to a reference raises if the class doesn't offer its data, so a wrong class
        // can't pass unnoticed.
        dados = dynamic_cast<InDadosPessoaRFBHolder &>(*processo).GetDados();
        return processo->Mensagens.Itens().at(0)->Itens.at(0)->Texto;
    }

    TnServidorDeTeste servidor;
    std::string pagina;
    TnDadosPessoaRFB dados;
};

constexpr char Receita[] = "TnZovDPPegarDadosRFBWebService", Orvalo[] = "TnZovMontarHTML", Sucesso[] = "Consulta realizada com sucesso!";

}

TEST_F(Servicos, ThePaidTierAnswersWhenTheFreeOneCannot)
{
    // The first reply, a 429, is for the free tier; the second then answers the paid one.
    EXPECT_EQ(Consultar(Receita, {{429, ""}, {200, DaReceita}}), Sucesso);
    ASSERT_EQ(servidor.Pedidos.size(), 2u);
    // The space after the number marks the end of the path, which proves that the free request has
    // no "/days/10". The token must not be sent with it either.
    EXPECT_THAT(servidor.Pedidos[0].toStdString(), AllOf(HasSubstr("/v1/cnpj/11222333000181 "), Not(HasSubstr("abc123"))));
    EXPECT_THAT(servidor.Pedidos[1].toStdString(), AllOf(HasSubstr("/v1/cnpj/11222333000181/days/10 "), HasSubstr("Bearer abc123")));
    EXPECT_THAT(pagina,
                AllOf(HasSubstr("id=\"nome\">&lt;script&gt;&quot;A&quot; &amp; B"), HasSubstr("<b>1 - &lt;i&gt;</b><br/><b>2 - Dois</b>"),
                      HasSubstr("15/06/2024"), Not(HasSubstr("EPP"))));
    // "AVN BRASIL" is split into the type "Avenida", code 2, and "BRASIL"; "S/N" becomes 0;
    // 01/02/2003 is read with the day first.
    EXPECT_EQ(std::tuple(dados.DescrTipoLograd, dados.CodigoTipoLograd, dados.Endereco, dados.Numero, dados.CodigoMunic,
                         dados.CodigoAtivFederal, dados.DataAbertura),
              std::tuple("Avenida", 2, "BRASIL", 0, 1, "6201-5/01", EncodeDate(2003, 2, 1)));
    // The comma belongs to the street's name and must not cut it at "SC 401".
    servidor.Respostas = {{200, QByteArray(DaReceita).replace("AVN BRASIL", "AVN SC 401, KM 5")}};
    EXPECT_EQ(PegarDadosRFB(nifCNPJ, "11.222.333/0001-81", {}).Endereco, "SC 401, KM 5") << "no page of the revenue is needed";

    Programa().Produto = 2;
    Consultar(Receita, {{200, DaReceita}});
    // The record keeps the name unescaped, since only the page needs escaping. For product 2 the
    // district stays empty although the reply has "CENTRO".
    EXPECT_EQ(dados.RazaoSocial.left(8) + dados.Bairro, "<script>");
}

TEST_F(Servicos, AFailureIsAMessageOfTheRun)
{
    EXPECT_EQ(Consultar(Receita, {{200, R"({"status": "ERROR", "message": "CNPJ inválido"})"}}),
              "Erro ao validar retorno JSON: \r\nCNPJ inválido");
    // A refusal arrives with status 200, so the free tier counts as having answered and the paid
    // one isn't asked.
    EXPECT_EQ(servidor.Pedidos.size(), 1u);
    EXPECT_THAT(pagina, HasSubstr("CNPJ inválido"));
    // Renaming a key makes it missing. The page keeps what was written before that point, such as
    // the district, but the record stays empty.
    EXPECT_TRUE(Consultar(Receita, {{200, QByteArray(DaReceita).replace("data_situacao_especial", "x")}})
                    .startsWith("Erro ao atribuir valores primários no HTML: \r\n"));
    EXPECT_THAT(pagina, AllOf(HasSubstr("CENTRO"), Not(HasSubstr("Programas"))));
    EXPECT_EQ(dados.RazaoSocial, "");
    EXPECT_TRUE(Consultar(Receita, {{200, QByteArray(DaReceita).replace("atividade_principal", "x")}})
                    .startsWith("Erro ao atribuir atividade principal"));
    // No reply is queued, so the wait is cut short; the limit is shared by all requests and must
    // be put back.
    const int limite = std::exchange(TnHTTP::TempoLimite, 100);
    EXPECT_TRUE(Consultar(Receita, {}).startsWith("Erro ao consultar dados da Receita Federal\r\n"));
    TnHTTP::TempoLimite = limite;

    // Three stages can fail: a reply without "data", a company without its fields, and a company
    // the service says it doesn't have.
    EXPECT_EQ(Consultar(Orvalo, {{200, "{}"}}), "A resposta do serviço de dados cadastrais não pôde ser lida.");
    EXPECT_TRUE(Consultar(Orvalo, {{200, DoOrvalo("{}")}}).startsWith("Erro ao atribuir valores primários"));
    EXPECT_EQ(Consultar(Orvalo, {{200, DoOrvalo(R"({"Sucesso": false})")}}), "O CNPJ 11.222.333/0001-81 não foi encontrado.");
}

TEST_F(Servicos, TheDataServicesCodesAreTranslated)
{
    EXPECT_EQ(
        Consultar(
            Orvalo,
            {{200,
              DoOrvalo(Aurora
                       + R"(, {"Sucesso": false}, {"Sucesso": "true", "Pessoa": {"pessoa_nome": "Outra", "pessoa_telefone": "33"}})")}}),
        Sucesso);
    // The codes are spelled out: situation 08 is "BAIXADA" and size 01 is "ME". The activity "x"
    // matches nothing and is shown as it came, and the missing house number becomes "S/N".
    for (const char *parte : {"01.222.333/0001-81", "Aurora &lt;SA&gt;", "206-2 - Limitada", "AVENIDA Brasil", ">S/N<", ">BAIXADA<",
                              "<b>ME</b>", "<b>6201-5/01 - Programas<br/>x</b>"})
        EXPECT_THAT(pagina, HasSubstr(parte));
    // The element marked false is passed over, while "true" as text counts as success. The last
    // company replaces name and telephone, and "33" has no area code; the street type it doesn't
    // give remains from the first.
    EXPECT_EQ(std::tuple(dados.RazaoSocial, dados.DDD, dados.Telefone, dados.CodigoTipoLograd), std::tuple("Outra", "", "33", 2))
        << "the record reads on";
}

TEST_F(Servicos, TheFormsButtonsFillTheRecordWithoutSavingIt)
{
    Abrir("TnZovDMEstab");
    // Buttons are chosen by position: 0 opens the revenue's page, 1 the CAEPF and 2 asks the data
    // service.
    const auto botao = [&](size_t qual) { dm->Form()->Botoes().at(qual)->Execute(); };
    const auto registro = [&] {
        QStringList textos;
        for (const char *campo : {"NOMEESTAB", "CEPENDERESTAB", "CODIGOTIPOLOGRAD", "CODIGOMUNIC", "CODIGOATIVFEDERAL", "DATAINICIOATIV",
                                  "DDDFONE", "NUMEROFONE", "CODIGONATURJURID"})
            textos << Texto(campo);
        return textos.join(u'|');
    };
    servidor.Respostas = {{200, DoOrvalo(Aurora)}};
    botao(2);
    EXPECT_EQ(registro(), "Aurora <SA>|89.010-000|2|1|6201-5/01|01/02/2003|47|33334444|2062");

    // Plays the person at the revenue's page: instead of showing the form it runs the process,
    // hands it the text of a proof and accepts.
    struct Pagina : TnRespostas {
        bool ShowModal(TnDM &modulo) override
        {
            auto &pagina = dynamic_cast<TnDMPowerParamWebChrome &>(modulo);
            pagina.CriarForm();
            pagina.Executar();
            pagina.Navegador.AoNotificar(
                "NOME EMPRESARIAL\nAURORA\nDATA DE ABERTURA\n03/04/2005\nLOGRADOURO\nR SETE\nMUNICÍPIO\nBLUMENAU\nUF\nSC\n"
                "CÓDIGO E DESCRIÇÃO DA ATIVIDADE ECONÔMICA PRINCIPAL\n99.99-9-99 - Outra\n"
                "CÓDIGO E DESCRIÇÃO DA NATUREZA JURÍDICA\n206-2 - Limitada\nSITUAÇÃO CADASTRAL\nATIVA");
            return true;
        }
    } pagina;
    botao(0);
    // The page has no postal code and the field is emptied, but the telephone from the previous
    // button stays.
    EXPECT_EQ(registro(), "AURORA||1|1|9999-9/99|03/04/2005|47|33334444|2062");
    // The table still has the old name: both buttons changed only the record being edited.
    EXPECT_EQ(Linhas("select NOMEESTAB from ESTAB"), "Aurora");

    CriarINIProduto().Apagar("Enderecos", "CAEPF");
    EXPECT_THAT(ErroDe([&] { botao(1); }), HasSubstr("portal do CAEPF. Tente mais tarde.\r\rO endereço"));
}
