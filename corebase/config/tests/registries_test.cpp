/*
 * Checks the lookups of municipalities, states and companies, above all what each controller keeps
 * in memory. Rows are changed with plain SQL, and the tests then tell apart answers that come from
 * memory and those that come from the table. A change shows after a refresh or after the call that
 * announces it, while a missing company configuration is looked for again.
 */
#include "nEmpresaDeTeste.h"
#include "nUtilEmpresa_U.h"
#include "nUtilEstado_U.h"
#include "nUtilMunicipio_U.h"

using namespace nUtilEmpresa_U;
using namespace nUtilEstado_U;
using namespace nUtilMunicipio_U;

namespace {

class Cadastros : public EmpresaDeTeste {
protected:
    static void IncluirMunicipio(const char *uf, int codigo, const char *nome, const Variant &rais = {})
    {
        Executar("insert into MUNICIPIO (SIGLAESTADO, CODIGOMUNIC, NOMEMUNIC, CODIGORAIS) values (?, ?, ?, ?)", {uf, codigo, nome, rais});
    }
};

}

TEST_F(Cadastros, AMunicipalityIsFoundByItsNameHoweverItIsWritten)
{
    IncluirMunicipio("MG", 1, "São João del-Rei", 3162500);
    IncluirMunicipio("MG", 2, "São João", 3162501);
    IncluirMunicipio("SP", 1, "São Paulo (Capital)", 3550308);
    IncluirMunicipio("SP", 2, "Mogi Mirim", 3530805);
    auto &municipios = ControleMunicipio();
    // Case, accents, hyphens and repeated spaces don't count, so " SÃO  JOÃO DEL-REI " is found.
    // The name must match whole: "São João" gives its own row and not the longer one. Characters
    // special in a pattern are plain text, so "d.*" finds nothing and "(capital)" works.
    const struct {
        const char *uf, *nome;
        int rais;
    } casos[] = {
        {"MG", "Sao Joao del Rei", 3162500},
        {"MG", " SÃO  JOÃO DEL-REI ", 3162500},
        {"MG", "São João", 3162501},
        {"SP", "Mogi-Mirim", 3530805},
        {"MG", "São João d.*", 0},
        {"MG", "São Paulo (Capital)", 0},
        {"SP", "sao paulo (capital)", 3550308},
        {"MG", "", 0},
        {"RJ", "Niterói", 0},
    };
    for (const auto &caso : casos) {
        EXPECT_EQ(municipios.EncontrarMunicipioSiglaEstadoNomeMunic(caso.uf, caso.nome), caso.rais != 0) << caso.nome;
        // A miss reads 0 here, whatever the case before had found.
        EXPECT_EQ(municipios.GetValorCampo("CODIGORAIS").AsInteger(), caso.rais) << caso.nome;
    }
}

TEST_F(Cadastros, AMunicipalityIsReadOnce)
{
    IncluirMunicipio("SC", 1, "Joinville", 4209102);
    IncluirMunicipio("SC", 2, "Blumenau", 4202404);
    auto &municipios = ControleMunicipio();
    EXPECT_TRUE(municipios.EncontrarMunicipioCodigoRais(4209102));
    EXPECT_FALSE(municipios.EncontrarMunicipioCodigoRais(1));
    EXPECT_TRUE(municipios.EncontrarMunicipioSiglaEstadoNomeMunic("SC", "Blumenau")) << "though another one of the state came first";

    // With the connection cut, the answers below can only come from memory, including the
    // remembered miss for code 1.
    nDMConexao.Interromper();
    EXPECT_TRUE(municipios.EncontrarMunicipioSiglaEstadoCodMunic("SC", 2));
    EXPECT_EQ(municipios.GetValorCampo("NOMEMUNIC").AsString(), "Blumenau");
    EXPECT_FALSE(municipios.EncontrarMunicipioCodigoRais(1));

    nDMConexao.Reconectar();
    IncluirMunicipio("SC", 3, "Novo", 1);
    // The row exists by now, but the earlier miss still stands until Refresh.
    EXPECT_FALSE(municipios.EncontrarMunicipioCodigoRais(1));
    municipios.Refresh();
    EXPECT_TRUE(municipios.EncontrarMunicipioCodigoRais(1));
}

TEST_F(Cadastros, WhereAnEstablishmentIs)
{
    IncluirMunicipio("SC", 1, "Joinville", 4209102);
    IncluirMunicipio("SC", 2, "Sem código");
    IncluirEstab(1, 1, "SC", 1);
    IncluirEstab(1, 2, "SC", 2);
    auto &municipios = ControleMunicipio();
    EXPECT_EQ(municipios.EncontrarMunicipioCodigoRaisEstab(1, 1), 4209102);
    // A municipality without a code and an establishment that doesn't exist both give -1, so
    // callers can't tell them apart.
    EXPECT_EQ(municipios.EncontrarMunicipioCodigoRaisEstab(1, 2), -1);
    EXPECT_EQ(municipios.EncontrarMunicipioCodigoRaisEstab(1, 3), -1);
    EXPECT_EQ(municipios.EncontrarCodigoMunicipioEmpresaEstab(1, 2), 2);
    EXPECT_EQ(municipios.EncontrarSiglaEstadoMunicipio(1, 2), "SC");
    EXPECT_EQ(municipios.EncontrarSiglaEstadoMunicipio(2, 1), "");
}

TEST_F(Cadastros, StatesFollowTheirRegistry)
{
    auto &estados = ControleEstado();
    EXPECT_TRUE(estados.EncontrarEstadoSiglaEstado("SC"));
    EXPECT_EQ(estados.GetValorCampo("NOMEESTADO").AsString(), "Santa Catarina");
    EXPECT_TRUE(estados.EncontrarEstadoCustom("NOMEESTADO", {"SANTA CATARINA"}));
    EXPECT_TRUE(estados.EncontrarEstadoCodigoPais(1058));

    Executar("insert into ESTADO (SIGLAESTADO, NOMEESTADO) values ('XX', 'Novo')");
    // The states are already in memory, so the new row must be announced first.
    EXPECT_FALSE(estados.EncontrarEstadoSiglaEstado("XX"));
    EXPECT_TRUE(estados.InserirRegisro("XX"));
    EXPECT_FALSE(estados.InserirRegisro("XX"));
    Executar("update ESTADO set NOMEESTADO = 'Outro' where SIGLAESTADO = 'XX'");
    EXPECT_TRUE(estados.AtualizarRegistro("XX"));
    EXPECT_TRUE(estados.EncontrarEstadoSiglaEstado("XX"));
    EXPECT_EQ(estados.GetValorCampo("NOMEESTADO").AsString(), "Outro");
    EXPECT_TRUE(estados.ExcluirRegistro("XX"));
    EXPECT_FALSE(estados.EncontrarEstadoSiglaEstado("XX"));
    EXPECT_FALSE(estados.ExcluirRegistro("XX"));
    estados.Refresh();
    // ExcluirRegistro took XX out of memory alone; its row was never deleted, so Refresh brings it
    // back.
    EXPECT_TRUE(estados.EncontrarEstadoSiglaEstado("XX"));
}

TEST_F(Cadastros, CompaniesWithAndWithoutConfiguration)
{
    Executar("insert into CFGEMPRESAGEM (CODIGOEMPRESA, USAREFERENCIAPROD) values (1, '1')");
    auto &empresas = ControleEmpresa();
    EXPECT_EQ(empresas.NomeEmpresa(1), "Primeira");
    // Ultima stands for the company asked for last, here company 1 from the call above.
    EXPECT_TRUE(empresas.CfgZov(TnUtilEmpresa::Ultima).UsaReferenciaProd);
    Executar("update CFGEMPRESAGEM set USAREFERENCIAPROD = '0'");
    EXPECT_TRUE(empresas.CfgZov(1).UsaReferenciaProd) << "each is read once";
    // Announcing the written table drops the configuration kept for it, and the next call reads
    // '0'.
    AvisarTabelaGravada("CFGEMPRESAGEM");
    EXPECT_FALSE(empresas.CfgZov(1).UsaReferenciaProd);
    EXPECT_FALSE(empresas.CfgZov(2).PossuiCFG);
    EXPECT_FALSE(empresas.CfgZov(2).UsaReferenciaProd);
    // Asking for a configuration also moves Ultima, even when there is none, as for company 2.
    EXPECT_EQ(empresas.NomeEmpresa(TnUtilEmpresa::Ultima), "Segunda");
    empresas.CarregarEmpresa(1);
    EXPECT_EQ(empresas.NomeEmpresa(TnUtilEmpresa::Ultima), "Primeira");
    EXPECT_EQ(empresas.NomeEmpresa(3), "") << "not the name of company 2";
    // Ultima now refers to the unknown company 3, so the configuration of company 1 must not
    // answer.
    EXPECT_FALSE(empresas.CfgZov(TnUtilEmpresa::Ultima).PossuiCFG);

    Executar("insert into CFGEMPRESAGEM (CODIGOEMPRESA, USAREFERENCIAPROD) values (2, '0')");
    // A missing configuration isn't remembered, so the new row counts without any announcement.
    EXPECT_TRUE(empresas.CfgZov(2).PossuiCFG) << "registered after the refusal";

    Executar("update EMPRESA set NOMEEMPRESA = 'Outra' where CODIGOEMPRESA = 1");
    // Names, once read, stay until Refresh.
    EXPECT_EQ(empresas.NomeEmpresa(1), "Primeira");
    empresas.Refresh();
    EXPECT_EQ(empresas.NomeEmpresa(1), "Outra");
}
