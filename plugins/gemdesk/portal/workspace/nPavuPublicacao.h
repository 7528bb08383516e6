#pragma once
#include "nDMConexao.h"
#include "nPavu.h"

/// The files that the workspace has received, each with its attributes and the occurrences of its processing.
namespace nPavuPublicacao {

struct TnPavuArquivo {
    QString Nome;
    QByteArray Conteudo; ///< empty when it was not kept
};

struct TnEmpresaFilial {
    int64_t CodigoEmpresa = 0, CodigoEstab = 0; ///< 0: unknown
    QString InscrFederal;
};

struct TnPavuPublicacao {
    TnPavuArquivo Arquivo;
    TnEmpresaFilial Filial;
    QString InscrEstadual, SiglaEstado, Action;
    TDateTime DataVencimento, DataCompetencia;
    double Valor = 0;
    int64_t CodigoPesquisa = 0;
};

struct TnPavuPublicacaoOcorrenciaUpdate {
    int64_t Publicacao, Ocorrencia;
};

class TnPavuPublicacaoNegocio {
public:
    explicit TnPavuPublicacaoNegocio(TnDMConexao &conexao = nDMConexao) : conexao(conexao) {}

    std::optional<TnPavuPublicacao> GetPublicacaoReenvio(int64_t publicacao, int64_t ocorrencia) const;
    TnPavuArquivo GetPublicacaoArquivo(int64_t publicacao) const;
    /// Raises when it is gone already.
    void DeletarOcorrencia(const TnPavuPublicacaoOcorrenciaUpdate &qual) const;
    /// By the federal registration, or without one by that of the state; punctuation doesn't count.
    TnEmpresaFilial BuscarEmpresaEstab(const QString &federal, const QString &estadual, const QString &estado) const;

private:
    TnDMConexao &conexao;
};

/// Hands a stored file to the processing again.
class TnAcaoReenvioPavu {
public:
    explicit TnAcaoReenvioPavu(TnDMConexao &conexao) : negocio(conexao) {}
    void Reenviar(int64_t publicacao, int64_t ocorrencia, int64_t usuario) const;

private:
    TnPavuPublicacaoNegocio negocio;
};

}
