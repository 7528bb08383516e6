/*
 * Reads the installation's identity from the product's settings at each call, so the constexpr
 * object needs no state.
 */
#include "nDMPersonalizacao.h"
#include "nPrograma.h"

namespace {

// Text that is empty or no whole number gives 0.
int64_t Ler(const QString &chave) { return CriarINIProduto().Ler("Personalizacao", chave).toLongLong(); }

}

int64_t TnDMPersonalizacao::GetPersoCodigo() const { return Ler("Codigo"); }
int64_t TnDMPersonalizacao::GetPersoCodigoRevenda() const { return Ler("CodigoRevenda"); }
QString TnDMPersonalizacao::GetPersoCnpj() const { return CriarINIProduto().Ler("Personalizacao", "CNPJ"); }
QString TnDMPersonalizacao::GetPersoRazaoSocial() const { return CriarINIProduto().Ler("Personalizacao", "RazaoSocial"); }
bool TnDMPersonalizacao::EstacaoAtendente() const { return Ler("EstacaoAtendente") == 1; }
