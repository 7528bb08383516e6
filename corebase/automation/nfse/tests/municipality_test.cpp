#include "nCadastrosDeTeste.h"
#include "nCripto.h"
#include "nEscritorioSimplesNacional.h"
#include "nServidorDeTeste.h"
#include "nUtilNFSe_U.h"
#include <gmock/gmock.h>

using namespace nUtilNFSe_U;
using namespace testing;
using U = TnUtilNFSE;

namespace {

/// Office 1 is establishment 2 of company 1, in town 7; office 2 is no company.
struct NfseOffice : BancoDeTeste {
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        CriarEmpresa();
        CriarEstabelecimento(1, 2);
        CriarMunicipio(7, "Gaspar");
        CriarEscritorio(1);
        CriarEscritorio(2);
        Executar("update MUNICIPIO set SISTEMANF = 62, CODIGORAIS = 4205902 where CODIGOMUNIC = 7");
        Executar("update ESTAB set SIGLAESTADO = 'SC', CODIGOMUNIC = 7, DATAINICIOATIV = '2010-05-03' where CODIGOESTAB = 2");
        Executar("update ESCRITORIO set CODIGOEMPRESA = 1, CODIGOESTAB = 2 where CODIGOESCRIT = 1");
    }
};

}

TEST(NfseSystem, TheCodeTheTownAndTheModuleDecide)
{
    const struct {
        TnPegarSistemaNFSeReq Req;
        TnSistemaNFSe Lido, Emitido;
    } casos[] = {
        {{1, 4205407}, tnfseEspecFlorianopolisSC, tnfseEspecFlorianopolisSC},
        {{1, 4205408}, tnfseNaoUtiliza, tnfseNaoUtiliza},
        {{2, 4101804}, tnfseAbrasf, tnfseEspecFozIguacuPR},
        {{2, 4305108}, tnfseAbrasf, tnfseAbrasf},
        {{66, 4305108}, tnfseInfiSC, tnfseEspecCaxiasSulRS},
        {{10}, tnfseDUETO, tnfseDUETO},
        {{.SistemaNf = 10, .TemCfgNfse = true}, tnfseDUETO, tnfsePronim},
        {{2, 4101804, {}, false, true}, tnfseAbrasf, tnfseVHSys},
        {{72}, tnfseKerneltec, tnfseKerneltec},
        {{31}, tnfseNaoUtiliza, tnfseNaoUtiliza},
    };
    for (auto [req, lido, emitido] : casos) {
        EXPECT_EQ(U::PegarSistemaNFSe(req), lido) << req.SistemaNf;
        req.Modulo = npmnFin;
        EXPECT_EQ(U::PegarSistemaNFSe(req), emitido) << req.SistemaNf;
    }
    EXPECT_EQ(U::GetProcessoImportacaoNfse(tnfseAbase), "TnArqDPImportarLctoFisNFEMunicAbrasf");
}

TEST_F(NfseOffice, ItsEstablishmentGivesTheSystem)
{
    EXPECT_EQ(U::PegarSistemaNFSeEscritorio(1), tnfseMGM);
    EXPECT_EQ(U::PegarCodigoRaisEscritorio(1), 4205902);
    EXPECT_EQ(U::PegarSistemaNFSeEscritorio(2), tnfseNaoUtiliza);
    EXPECT_EQ(U::PegarCodigoRaisEscritorio(2), 0);
    EXPECT_EQ(U::GetSistemaNFNomeProcesso(1, 2, false), "TnArqDPImportarLctoFisNFEMunicDinamicoObj");
    EXPECT_THROW(U::GetSistemaNFNomeProcesso(1, 1, false), EnNaoUtilizaException);
    EXPECT_EQ(U::GetSistemaNFNomeProcesso(1, 1, true), "TnArqDPImportarLctoFisNFEMunicDinamicoObj");
}

TEST_F(NfseOffice, ItsTownHasNamedValuesAndSecrets)
{
    Executar("insert into CFGNFSE (CODIGOCFGNFSE, SENHA, CONFIGURACOES, FOTOGRANDE) values (3, :SENHA, :LINHAS, :PFX)",
             {Cripto("segredo"), " Envio= x=1 \r\nConsulta=\r\nDupla=\nDupla=2\r\nLonge =3", QByteArray("a")});
    EXPECT_THAT(ErroDe([] { U::PegarCfgNfsePorEscrit(1); }), HasSubstr("não possui configuração"));
    Executar("update MUNICIPIO set CODIGOCFGNFSE = 3 where CODIGOMUNIC = 7");
    const TCfgNfse cfg = U::PegarCfgNfsePorEscrit(1);
    EXPECT_EQ(cfg.Senha + '|' + cfg.CertificadoBase64 + '|' + cfg.CertificadoSenha, "segredo|YQ==|");
    EXPECT_EQ(U::PegarURLDaCfgNfseEscrit(1, "Envio"), "x=1");
    EXPECT_EQ(U::PegarURLDaCfgNfseEscrit(1, "Dupla"), "");
    EXPECT_EQ(U::VarNfse("Dupla", 1, true), "2");
    EXPECT_THAT(ErroDe([] { U::VarNfse("Consulta", 1, true); }), StartsWith("Valor do campo \"Consulta\" não está definido"));
    EXPECT_THROW(U::VarNfse("Longe", 1, false), Exception);
    EXPECT_THROW(U::VarNfse("Envio", 2, false), Exception);
}

TEST_F(NfseOffice, SimplesFiguresAreThoseOfTheLastAssessment)
{
    TnEscritorioSimplesNacionalDados dados{.Anexo = "?"};
    const auto sugerir = [&] { return TnEscritorioSimplesNacional::New().CodigoEscrit(1).GetValoresSugerirSimplesNacional(dados); };
    EXPECT_FALSE(sugerir());
    EXPECT_EQ(dados.Anexo, "?");

    Executar("update or insert into CFGESCRITORIO (CODIGOESCRIT, OPTANTESIMPLESNACIONAL) values (1, 1)");
    for (const char *linha : {"2, '2024-01-31', 1", "2, '2024-02-29', 3", "1, '2024-03-31', 5"})
        Executar(QString("insert into TOTALSSIMPLESFEDERALCALC (CODIGOEMPRESA, CODIGOESTAB, DATATOTAL, ANEXO) values (1, %1)").arg(linha));
    ASSERT_TRUE(sugerir());
    EXPECT_EQ(dados.DataInicioAtividade, EncodeDate(2010, 5, 3));
    EXPECT_EQ(dados.Anexo, "") << "the fiscal options don't have the regime";

    Executar("insert into OPCAOSSIMPLESFEDERAL (CODIGOEMPRESA, DATASSIMPLESFEDERAL, APURASSIMPLESFEDERAL) values (1, '2020-01-01', '1')");
    ASSERT_TRUE(sugerir());
    EXPECT_EQ(dados.Anexo, "III");
    EXPECT_EQ(dados.ReceitaBruta, 0);
    for (const char *linha : {"2780, '2024-01-31', 10", "2780, '2024-02-29', 20", "2781, '2024-03-31', 30"})
        Executar(QString("insert into TOTALSSIMPLESFEDERAL (CODIGOEMPRESA, CODIGOOPERACAOFIS, DATATOTAL, VALORTOTAL) values (1, %1)")
                     .arg(linha));
    ASSERT_TRUE(sugerir());
    EXPECT_EQ(dados.ReceitaBruta, 20);

    Executar("update MUNICIPIO set SISTEMANF = 2");
    EXPECT_FALSE(sugerir());
}
