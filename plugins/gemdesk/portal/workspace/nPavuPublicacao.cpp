#include "nPavuPublicacao.h"
#include "nDialogos.h"
#include "nPavuProcessamento.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"

namespace nPavuPublicacao {

std::optional<TnPavuPublicacao> TnPavuPublicacaoNegocio::GetPublicacaoReenvio(int64_t publicacao, int64_t ocorrencia) const
{
    const auto lida =
        ExecutarSQL("select P.CODIGOEMPRESA, P.CODIGOESTAB, A.INSCRFEDERAL, O.INSCRESTADUAL, O.SIGLAESTADO, A.ACTION, A.DATAVENCIMENTO, "
                    "A.DATACOMPETENCIA, A.VALOR, O.CODIGOPESQUISA from PAVUPUBLICACAO P "
                    "join PAVUPUBLICACAOOCORRENCIA O on O.CODIGOPAVUPUBLICACAO = P.CODIGOPAVUPUBLICACAO "
                    "left join PAVUPUBLICACAOATRIBUTO A on A.CODIGOPAVUPUBLICACAO = P.CODIGOPAVUPUBLICACAO "
                    "where P.CODIGOPAVUPUBLICACAO = :PUBLICACAO and O.CODIGOPAVUPUBLICACAOOCORRENCIA = :OCORRENCIA",
                    {publicacao, ocorrencia}, conexao);
    if (lida->IsEmpty())
        return {};
    const TnClientDataSet &p = *lida;
    return TnPavuPublicacao{GetPublicacaoArquivo(publicacao),
                            {p["CODIGOEMPRESA"].AsInteger(), p["CODIGOESTAB"].AsInteger(), p["INSCRFEDERAL"].AsString()},
                            p["INSCRESTADUAL"].AsString(),
                            p["SIGLAESTADO"].AsString(),
                            p["ACTION"].AsString(),
                            p["DATAVENCIMENTO"].AsDateTime(),
                            p["DATACOMPETENCIA"].AsDateTime(),
                            p["VALOR"].AsFloat(),
                            p["CODIGOPESQUISA"].AsInteger()};
}

TnPavuArquivo TnPavuPublicacaoNegocio::GetPublicacaoArquivo(int64_t publicacao) const
{
    const Variant lido =
        PegarValorCampo("PAVUPUBLICACAO", "NOMEARQUIVO, ARQUIVO", "CODIGOPAVUPUBLICACAO = :PUBLICACAO", {publicacao}, conexao);
    return {lido[0].AsString(), lido[1].AsBytes()};
}

void TnPavuPublicacaoNegocio::DeletarOcorrencia(const TnPavuPublicacaoOcorrenciaUpdate &qual) const
{
    TnTransacao transacao(conexao);
    if (!LimpaRegistro("PAVUPUBLICACAOOCORRENCIA", "CODIGOPAVUPUBLICACAO = :PUBLICACAO and CODIGOPAVUPUBLICACAOOCORRENCIA = :OCORRENCIA",
                       {qual.Publicacao, qual.Ocorrencia}, conexao))
        throw Exception("Publicação não localizada.");
    conexao.ExecutarSQLDireto(
        "update PAVUPUBLICACAO set CODIGOULTIMAOCORRENCIA = (select max(CODIGOPAVUPUBLICACAOOCORRENCIA) "
        "from PAVUPUBLICACAOOCORRENCIA where CODIGOPAVUPUBLICACAO = :PUBLICACAO) where CODIGOPAVUPUBLICACAO = :PUBLICACAO",
        {qual.Publicacao});
    transacao.Commit();
}

TnEmpresaFilial TnPavuPublicacaoNegocio::BuscarEmpresaEstab(const QString &federal, const QString &estadual, const QString &estado) const
{
    const bool porEstado = federal.isEmpty();
    const QString procurada = LimparStrToInteger(porEstado ? estadual : federal);
    const auto estabs = ExecutarSQL("select CODIGOEMPRESA, CODIGOESTAB, INSCRFEDERAL, INSCRESTAD, SIGLAESTADO from ESTAB "
                                    "order by DATAENCERATIV desc, CODIGOEMPRESA, CODIGOESTAB",
                                    {}, conexao);
    for (TnClientDataSet &estab = *estabs; !procurada.isEmpty() && !estab.Eof(); estab.Next())
        if (LimparStrToInteger(estab[porEstado ? "INSCRESTAD" : "INSCRFEDERAL"].AsString()) == procurada
            && (!porEstado || estado.isEmpty() || estab["SIGLAESTADO"].AsString() == estado))
            return {estab["CODIGOEMPRESA"].AsInteger(), estab["CODIGOESTAB"].AsInteger(), estab["INSCRFEDERAL"].AsString()};
    return {};
}

void TnAcaoReenvioPavu::Reenviar(int64_t publicacao, int64_t ocorrencia, int64_t usuario) const
{
    auto guia = negocio.GetPublicacaoReenvio(publicacao, ocorrencia);
    if (!guia || guia->Arquivo.Conteudo.isEmpty())
        throw Exception("Publicação não localizada para reenvio");
    const QString arquivo = TnPavuUtil::SalvarArquivoLocal(guia->Arquivo.Conteudo, guia->Arquivo.Nome);
    if (guia->Filial.CodigoEmpresa == 0)
        if (const auto achada = negocio.BuscarEmpresaEstab(guia->Filial.InscrFederal, guia->InscrEstadual, guia->SiglaEstado);
            achada.CodigoEmpresa > 0)
            guia->Filial = achada;

    TnAtributos atributos{{"InscrFederal", guia->Filial.InscrFederal},
                          {"InscrEstadual", guia->InscrEstadual},
                          {"SiglaEstado", guia->SiglaEstado},
                          {"NomeInterno", guia->Action},
                          {"DataVencimento", Variant(guia->DataVencimento).AsString()},
                          {"DataCompetencia", Variant(guia->DataCompetencia).AsString()},
                          {"CodigoUsuario", QString::number(usuario)}};
    for (const auto &[nome, codigo] : {std::pair{"CodigoEmpresa", guia->Filial.CodigoEmpresa},
                                       {"CodigoEstab", guia->Filial.CodigoEstab},
                                       {"CodigoPesquisa", guia->CodigoPesquisa}})
        if (codigo > 0)
            atributos[nome] = QString::number(codigo);
    if (guia->Valor > 0)
        atributos["Valor"] = Dinheiro(guia->Valor);
    TnPavuUtil::ProcessarPavuInterno(arquivo, {}, atributos, true, publicacao, false);
    nShowMessage("Guia Reenviada com sucesso.");
}

}
