#include "nUtilGetters_U.h"

namespace nUtilGetters_U {

size_t TnGetters::Incluir(const char *nome, TnColuna coluna, TnFieldType tipo)
{
    if (!coluna.Coluna)
        coluna.Coluna = nome;
    coluna.Tipo = tipo;
    colunas.push_back(std::move(coluna));
    return colunas.size() - 1;
}

void TnGetters::Ligar(const TnClientDataSet &dados)
{
    campos.clear();
    for (const TnColuna &coluna : colunas)
        campos.push_back(&dados.FieldByName(coluna.Coluna));
}

void TnGettersEstab::SetCodigoEmpresa(int64_t codigo)
{
    codigoEmpresa = codigo;
    VerificarCarregarDados();
}

void TnGettersEstab::SetCodigoEstab(int64_t codigo)
{
    codigoEstab = codigo;
    VerificarCarregarDados();
}

void TnGettersEstab::VerificarCarregarDados()
{
    if (codigoEmpresa && codigoEstab)
        Carregar(cdsDados, false, codigoEmpresa, codigoEstab);
    else
        LimparChave();
}

}
