#include "realtymenuEntidadePessoaEndereco.h"
#include "nUtilDB.h"

using namespace zIriTipos;

namespace realtymenuEntidadePessoaEndereco {

namespace {

constexpr int TamanhoComplemento = 30;
const QString Tabela = "PESSOAENDERECO";

}

void TnPessoaEndereco::AtualizarOuInserirEndereco()
{
    Endereco.CdsTipoLogradouroCache = CdsTipoLogradouroCache;
    Endereco.CdsLogradouroCache = CdsLogradouroCache;
    Endereco.CdsBairroCache = CdsBairroCache;
    if (!Endereco.AtualizarOuInserirEndereco() || Endereco.CodigoEndereco <= 0)
        return;

    if (seqPessoaEnder > 0 && Alterar())
        return;
    const Variant seq = AtualizarEnderecoPadrao
        ? PegarValorCampo(Tabela, "min(SEQ)", "CODIGOPESSOAFIN = :PESSOA and PADRAO = '1'", {codigoPessoaFin})
        : PegarValorCampo(Tabela, "min(SEQ)", "CODIGOPESSOAFIN = :PESSOA and CODIGOENDERECO = :ENDERECO",
                          {codigoPessoaFin, Endereco.CodigoEndereco});
    seqPessoaEnder = int(seq.AsInteger());
    if (seqPessoaEnder <= 0)
        Incluir();
    else
        Alterar();
}

bool TnPessoaEndereco::Alterar() const
{
    const QString complemento = Endereco.Complemento.left(TamanhoComplemento);
    if (AtualizarEnderecoPadrao)
        return ExecutarSQLDireto("update PESSOAENDERECO set NRENDERECO = :NUMERO, COMPLEMENTO = :COMPLEMENTO, CODIGOENDERECO = :ENDERECO "
                                 "where CODIGOPESSOAFIN = :PESSOA and PADRAO = '1'",
                                 {Endereco.Numero, complemento, Endereco.CodigoEndereco, codigoPessoaFin})
            > 0;
    return ExecutarSQLDireto("update PESSOAENDERECO set NRENDERECO = :NUMERO, COMPLEMENTO = :COMPLEMENTO "
                             "where CODIGOPESSOAFIN = :PESSOA and SEQ = :SEQ and CODIGOENDERECO = :ENDERECO",
                             {Endereco.Numero, complemento, codigoPessoaFin, seqPessoaEnder, Endereco.CodigoEndereco})
        > 0;
}

void TnPessoaEndereco::Incluir() const
{
    const auto primeiro = [this](const char *coluna) {
        const bool tem =
            PegarTemRegistro(Tabela, QString("CODIGOPESSOAFIN = :PESSOA and %1 = '1'").arg(QString(coluna)), {codigoPessoaFin});
        return THelperEnumStr(tem ? dcNao : dcSim);
    };
    const QString padrao = primeiro("PADRAO"), correspondencia = primeiro("CORRESPODENCIA");
    IncluirComProximoCodigo(Tabela, "SEQ", "CODIGOPESSOAFIN = :PESSOA", {codigoPessoaFin}, [&](int64_t seq) {
        ExecutarSQLDireto(
            "insert into PESSOAENDERECO (CODIGOPESSOAFIN, TIPOENDERECO, CODIGOENDERECO, SEQ, NRENDERECO, COMPLEMENTO, CORRESPODENCIA, PADRAO, DTCADASTRO) "
            "values (:PESSOA, :TIPO, :ENDERECO, :SEQ, :NUMERO, :COMPLEMENTO, :CORRESPONDENCIA, :PADRAO, CURRENT_DATE)",
            {codigoPessoaFin, tipoEndereco, Endereco.CodigoEndereco, seq, Endereco.Numero, Endereco.Complemento.left(TamanhoComplemento),
             correspondencia, padrao});
    });
}

}
