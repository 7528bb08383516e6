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
