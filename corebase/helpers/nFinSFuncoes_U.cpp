#include "nFinSFuncoes_U.h"
#include "nCripto.h"
#include "nPrograma.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include "nUtilDB.h"

namespace nFinSFuncoes_U {

QString DarBaixaServicosFixos(int64_t codigoPessoaFin, TDateTime dataBaixa)
{
    if (dataBaixa == TDateTime())
        return {};
    UpDateValorCampo("SERVICOCONTRATO", "DATABAIXA", dataBaixa, "CODIGOCLIENTE = :CLIENTE and DATABAIXA is null and DATAINICIO <= :DATA",
                     {codigoPessoaFin, dataBaixa});
    const auto restantes = ExecutarSQL(
        "select S.DESCRSERVICOESCRIT, C.DATAINICIO from SERVICOCONTRATO C join SERVICOESCRIT S on S.CODIGOSERVICOESCRIT = C.CODIGOSERVICOESCRIT "
        "where C.CODIGOCLIENTE = :CLIENTE and C.DATABAIXA is null order by C.DATAINICIO, S.DESCRSERVICOESCRIT",
        {codigoPessoaFin});
    QStringList servicos;
    restantes->ForEach([&] { servicos << QString("%1 (%2)").arg(restantes->Fields(0).AsString(), restantes->Fields(1).Text()); });
    return servicos.join("\r\n");
}

bool SelecaoCategoriaEmpresaClienteEhValida(int64_t codigoCategoria)
{
    return PegarTemRegistro("CATEGORIAEMPRESACLIENTE", "CODIGOCATEGEMPRESACLIENTE = :CATEGORIA and TIPOCATEGORIA = 2", {codigoCategoria});
}

QString ArquivoIntegracaoFinFpr() { return PegarDirInis() + "ConversaoFinanceiro" + NomeArquivoSeguro(nDMConexao.Database()) + ".txt"; }

bool PessoaFinTemEnderecoPadrao(int64_t codigoPessoaFin)
{
    return PegarTemRegistro("PESSOAENDERECO", "CODIGOPESSOAFIN = :PESSOA and PADRAO = '1'", {codigoPessoaFin});
}

bool PessoaFinNaoTemCliFor(int64_t codigoPessoaFin)
{
    return PegarTemRegistro("PESSOAFINANCEIRO", "CODIGOPESSOAFIN = :PESSOA and CODIGOPESSOA is null", {codigoPessoaFin});
}

int64_t InserirCliForByPessoaFinanceiro(int64_t codigoPessoaFin)
{
    const auto dados = ExecutarSQL(
        "select P.NOME, P.TIPOINSCFEDERAL, P.INSCFEDERAL, V.DSTIPOLOGRADORO, V.NOMELOGRADORO, A.NRENDERECO, A.COMPLEMENTO, V.NOMEBAIRRO, "
        "M.SIGLAESTADO, M.CODIGOMUNIC, V.CEP from PESSOAFINANCEIRO P "
        "join PESSOAENDERECO A on A.CODIGOPESSOAFIN = P.CODIGOPESSOAFIN and A.PADRAO = '1' "
        "left join VENDERECO V on V.CODIGOENDERECO = A.CODIGOENDERECO join MUNICIPIO M on M.CODIGOMUNICIPIO = V.CODIGOMUNICIPIO "
        "where P.CODIGOPESSOAFIN = :PESSOA",
        {codigoPessoaFin});
    if (dados->IsEmpty())
        return 0;
    const TnClientDataSet &pessoa = *dados;
    const auto texto = [&](const char *campo, int tamanho) { return pessoa[campo].AsString().left(tamanho); };
    const Variant sequencia = PegarProximoCodigo("PESSOA", "SEQUENCIA", "INSCRFEDERAL = :NUMERO and SIGLAESTADO = :ESTADO",
                                                 {pessoa["INSCFEDERAL"].AsVariant(), texto("SIGLAESTADO", 2)});
    return IncluirComProximoCodigo("PESSOA", "CODIGOPESSOA", {}, {}, [&](int64_t codigo) {
        InsertRegistro(
            "PESSOA",
            "CODIGOPESSOA, NOMEPESSOA, TIPOINSCR, INSCRFEDERAL, SEQUENCIA, LOGRADPESSOA, ENDERECOPESSOA, NUMENDERPESSOA, COMPLENDERPESSOA, "
            "BAIRROENDERPESSOA, SIGLAESTADO, CODIGOMUNIC, CEPENDERPESSOA, TIPOFORNECEDOR, ALIQSIMPLESNACIONAL, PRODUTRURAL, CODIGOUSUARIO, DATAHORALCTO",
            {codigo, DeCripto(pessoa["NOME"].AsString()).left(50), pessoa["TIPOINSCFEDERAL"].AsVariant(), pessoa["INSCFEDERAL"].AsVariant(),
             sequencia, texto("DSTIPOLOGRADORO", 15), texto("NOMELOGRADORO", 40), VarToIntDef(pessoa["NRENDERECO"].AsVariant(), 0),
             texto("COMPLEMENTO", 20), texto("NOMEBAIRRO", 30), pessoa["SIGLAESTADO"].AsVariant(), pessoa["CODIGOMUNIC"].AsVariant(),
             pessoa["CEP"].AsVariant(), 0, 0, "0", nDMConexao.CodigoUsuario, PegarDataServidor(false)});
    });
}

}
