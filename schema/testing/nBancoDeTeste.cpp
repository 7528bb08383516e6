#include "nBancoDeTeste.h"
#include "nBancoNovo.h"
#include <QFile>

void BancoDeTeste::SetUp()
{
    ASSERT_TRUE(QFile::copy(QStringLiteral(SUITE_BANCO_MODELO), Arquivo()));
    TnConfigBanco config;
    config.Banco = Arquivo();
    nDMConexao.Conectar(config, AbrirBancoDoSistema(config));
}

void BancoDeTeste::TearDown()
{
    nDMConexao.Desconectar();
}

Variant BancoDeTeste::Valor(const QString &sql, const VariantList &valores)
{
    TnSQLPreparado consulta = nDMConexao.Preparar(sql);
    consulta.Params(valores).Abrir();
    return consulta.Buscar() ? consulta.Valor() : Variant();
}

void BancoDeTeste::CriarEmpresa(int empresa)
{
    Executar(QStringLiteral("update or insert into MUNICIPIO (SIGLAESTADO, CODIGOMUNIC, CODIGOMUNICIPIO, NOMEMUNIC) values ('SC', 1, 1, 'Blumenau')"));
    Executar(QStringLiteral("update or insert into TIPOLOGRADOURO (CODIGOTIPOLOGRAD, DESCRTIPOLOGRAD) values (1, 'Rua')"));
    Executar(QStringLiteral("insert into EMPRESA (CODIGOEMPRESA, NOMEEMPRESA) values (?, 'Aurora')"), {empresa});
    Executar(QStringLiteral("insert into ESTAB (CODIGOEMPRESA, CODIGOESTAB, NOMEESTAB, NOMEESTABCOMPLETO, APELIDOESTAB, TIPOINSCR, INSCRFEDERAL, "
                            "SIGLAESTADO, CODIGOMUNIC, CODIGOTIPOLOGRAD, ENDERECOESTAB, DATAINICIAL, DATAINICIOATIV, DATAREGIST) "
                            "values (?, 1, 'Aurora', 'Aurora Ltda', 'Aurora', 2, '11.222.333/0001-81', 'SC', 1, 1, 'XV de Novembro', "
                            "'2020-01-01', '2020-01-01', '2020-01-01')"),
             {empresa});
}
