/*
 * Feeds small declarations to the declaration checker and compares the sentences it gives back:
 * none for a sound one, a single one for each faulty one, and a single one for the dictionary. A
 * lambda registers the text under a class name, checks that class and joins the complaints with
 * line breaks, so an unexpected second complaint shows up too. The lookup class that the first
 * check registers stays until the end, because the later steps resolve their links through it.
 */
#include "nBancoDeTeste.h"
#include "nConferencia.h"
#include "nDMPowerParam.h"
#include "nDicionario.h"

struct Conferencia : BancoDeTeste {};

TEST_F(Conferencia, NamesTheModuleTheFieldAndWhatIsMissing)
{
    Dicionario().Carregar("teste", R"(
        [DICTIPO]
        DisplayLabel = "Tipo"
        [CODIGOTPIMOVEL]
        LinkLookupDataSetNome = "realtymenuDCTPIMOVEL"
        LinkLookupResultField = "DSTPIMOVEL"
        [CODIGONADA]
        LinkLookupCadastro = "realtymenuDMNada")");
    const auto conferir = [](const QString &nome, const QString &toml) {
        nRegisterClass({nome, TnDeclaracao::Ler(nome, toml), {}});
        QStringList textos;
        for (const TnFalhaDeclaracao &falha : ConferirDeclaracao(*ProcurarClasse(nome)))
            textos << falha.Texto;
        return textos.join(u'\n');
    };
    const QString consulta = "CommandText = \"select t_t.CODIGOTPIMOVEL, t_t.DSTPIMOVEL from TPIMOVEL t_t\"\n";
    // This sound declaration has to come first: it leaves TnMobDCTPIMOVEL registered, and case
    // TnMobDMg finds that class through the dictionary's link before it can complain about the
    // column NOME.
    EXPECT_EQ(conferir("TnMobDCTPIMOVEL",
                       consulta
                           + "VerificaSelecao = 'CODIGOTPIMOVEL'\n"
                             "[Fields.CODIGOTPIMOVEL]\nDicionario = 'CODIGOTPIMOVEL'\nExpressaoEnabled = 'VAZIO(DSTPIMOVEL)'"),
              "");

    const struct {
        const char *nome;
        QString toml;
        const char *falha;
    } casos[] = {
        {"TnMobDMa", "CommandText = 'select X from TPIMOVEL'", "TnMobDMa: a consulta não abre: "},
        {"TnMobDMb", consulta + "ChavePrimaria = 'CODIGO'", "TnMobDMb: a chave \"CODIGO\" não vem da consulta."},
        {"TnMobDMc", consulta + "CadCons = 'realtymenuDCc'", "TnMobDMc: CadCons = \"realtymenuDCc\" não existe."},
        {"TnMobDMd", consulta + "[Fields.DSTPIMOVEL]\nDicionario = 'DICNADA'",
         "TnMobDMd, campo DSTPIMOVEL: Dicionario = \"DICNADA\" não existe."},
        {"TnMobDMe", consulta + "[Fields.NOME]\nRequired = true", "TnMobDMe, campo NOME: não vem da consulta e não tem um tipo."},
        {"TnMobDMf", consulta + "[Fields.DSTPIMOVEL]\nLinkLookupDataSetNome = 'nFprDCConta'",
         "TnMobDMf, campo DSTPIMOVEL: LinkLookupDataSetNome = \"nFprDCConta\" não existe."},
        {"TnMobDMg", consulta + "[Fields.CODIGOTPIMOVEL]\nDicionario = 'CODIGOTPIMOVEL'\nLinkLookupResultField = 'NOME'",
         "TnMobDMg, campo CODIGOTPIMOVEL: em TnMobDCTPIMOVEL, a coluna \"NOME\" não vem da consulta."},
        {"TnMobDMh", consulta + "[Fields.DSTPIMOVEL]\nExpressaoEnabled = 'VAZIO(TIPO)'",
         "TnMobDMh, campo DSTPIMOVEL: ExpressaoEnabled: o campo \"TIPO\" não existe."},
        {"TnMobDMi", consulta + "[Fields.DSTPIMOVEL]\nExpressaoEnabled = 'IGUAL('", "TnMobDMi, campo DSTPIMOVEL: ExpressaoEnabled: "},
        {"TnMobDPj", "[Fields.pTipo]\nLinkLookupDataSetNome = 'nFprDCConta'",
         "TnMobDPj, campo pTipo: LinkLookupDataSetNome = \"nFprDCConta\" não existe."},
    };
    for (const auto &caso : casos) {
        const QString falhas = conferir(caso.nome, caso.toml);
        // The beginning is enough, since the cases of the unopened query and of the broken
        // expression go on with a text of their own. A line break would mean a second complaint.
        EXPECT_TRUE(falhas.startsWith(caso.falha) && !falhas.contains(u'\n')) << falhas.toStdString();
        nUnRegisterClass(caso.nome);
    }

    const auto doDicionario = ConferirDicionario();
    ASSERT_EQ(doDicionario.size(), 1u);
    EXPECT_EQ(doDicionario[0].Texto, "Dicionário, campo CODIGONADA: LinkLookupCadastro = \"realtymenuDMNada\" não existe.");
    EXPECT_EQ(doDicionario[0].Classe, "realtymenuDMNada");
    // The class leaves only after the dictionary was checked. The entry CODIGOTPIMOVEL links to it
    // and would otherwise be reported beside CODIGONADA.
    nUnRegisterClass("TnMobDCTPIMOVEL");
    Dicionario().Retirar("teste");
}
