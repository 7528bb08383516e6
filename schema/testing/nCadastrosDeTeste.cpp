/*
 * Writes the master rows that other test data hangs on. The functions build on each other:
 * CriarImovel leads through office and address down to the city. Most rows go in with "update or
 * insert", which without a matching clause goes by the primary key, so a second call overwrites
 * the columns it names. Shared parents are looked up first and stay as they are when found.
 */
#include "nCadastrosDeTeste.h"
#include "nUtilDB.h"

namespace {

void Executar(const QString &sql, const VariantList &valores = {}) { nDMConexao.ExecutarSQLDireto(sql, valores); }
bool Falta(const QString &tabela, const QString &coluna, int64_t codigo)
{
    return !PegarTemRegistro(tabela, coluna + " = :CODIGO", {codigo});
}

}

void CriarMunicipio(int64_t codigo, const QString &nome, const QString &uf, int64_t codigoNoEstado)
{
    // A state code of 0 means none was given: CriarMunicipio(5) stores 5 in both code columns.
    Executar("update or insert into MUNICIPIO (SIGLAESTADO, CODIGOMUNIC, CODIGOMUNICIPIO, NOMEMUNIC) values (?, ?, ?, ?)",
             {uf, codigoNoEstado ? codigoNoEstado : codigo, codigo, nome});
}

void CriarEndereco(int64_t codigo, int64_t municipio)
{
    if (Falta("MUNICIPIO", "CODIGOMUNICIPIO", municipio))
        CriarMunicipio(municipio);
    // Each key is CODIGO plus the table's name. The insert names no columns, so it works only
    // while these tables consist of a code and a name, in that order.
    for (const auto &[tabela, nome] : {std::pair{"TIPOLOGRADORO", "Rua"}, {"LOGRADORO", "XV de Novembro"}, {"BAIRRO", "Centro"}})
        if (Falta(tabela, QString("CODIGO") + tabela, 1))
            Executar(QString("insert into %1 values (1, ?)").arg(tabela), {nome});
    Executar("update or insert into ENDERECO (CODIGOENDERECO, CODIGOMUNICIPIO, CODIGOBAIRRO, CODIGOTIPOLOGRADORO, CODIGOLOGRADORO) "
             "values (?, ?, 1, 1, 1)",
             {codigo, municipio});
}

void CriarPessoa(int64_t codigo, const QString &nome, int tipoInscricao, const Variant &inscricao)
{
    Executar("update or insert into PESSOAFINANCEIRO (CODIGOPESSOAFIN, NOME, TIPOINSCFEDERAL, INSCFEDERAL) values (?, ?, ?, ?)",
             {codigo, nome, tipoInscricao, inscricao});
}

void CriarEscritorio(int64_t codigo, const QString &nome)
{
    // Without a name the person isn't touched, so CriarImovel can ask for the office again without
    // renaming anyone.
    if (!nome.isEmpty())
        CriarPessoa(codigo, nome, 2);
    Executar("update or insert into ESCRITORIO (CODIGOESCRIT) values (?)", {codigo});
}

void CriarImovel(int64_t escritorio, int64_t codigo, int negociacao, int64_t endereco)
{
    CriarEscritorio(escritorio);
    // CriarEndereco would overwrite the city of an address that exists, so it is called for a
    // missing one only.
    if (Falta("ENDERECO", "CODIGOENDERECO", endereco))
        CriarEndereco(endereco);
    if (Falta("TPIMOVEL", "CODIGOTPIMOVEL", 1))
        Executar("insert into TPIMOVEL (CODIGOTPIMOVEL, DSTPIMOVEL, TIPOIMOVEL) values (1, 'Casa', 0)");
    Executar("update or insert into IMOVEL (CODIGOESCRIT, CODIGOIMOVEL, CODIGOTPIMOVEL, CODIGOENDERECO, NRENDERECO, NEGOCIACAO, OPCAO, "
             "BAIXADO) values (?, ?, 1, ?, '10', ?, '0', '0')",
             {escritorio, codigo, endereco, negociacao});
}

void CriarEstabelecimento(int64_t empresa, int64_t estab, const QString &uf)
{
    // The branch refers to city 1 of its state, so that city has to be there first.
    if (!PegarTemRegistro("MUNICIPIO", "SIGLAESTADO = :UF and CODIGOMUNIC = 1", {uf}))
        Executar("insert into MUNICIPIO (SIGLAESTADO, CODIGOMUNIC, NOMEMUNIC) values (?, 1, 'Capital')", {uf});
    Executar(
        "update or insert into ESTAB (CODIGOEMPRESA, CODIGOESTAB, NOMEESTAB, NOMEESTABCOMPLETO, APELIDOESTAB, TIPOINSCR, INSCRFEDERAL, "
        "SIGLAESTADO, CODIGOMUNIC, CODIGOTIPOLOGRAD, ENDERECOESTAB, DATAINICIAL, DATAINICIOATIV, DATAREGIST) "
        "values (?, ?, 'Aurora', 'Aurora Ltda', 'Filial', 2, '11.222.333/0002-62', ?, 1, 1, 'Sete de Setembro', "
        "'2020-01-01', '2020-01-01', '2020-01-01')",
        {empresa, estab, uf});
}
