#pragma once
#include "nDMClientDataSet.h"

namespace nGerenciadorDM_U {

/// Writes rows of a registry from code, through the rules that hold for a person too and for a certain office:
///     TnGerenciadorDM contatos("TnMobDMPessoaContato", escrit);
///     contatos.Inserir();
///     contatos.SetValorCadastro("CONTATO", "Ana");
///     contatos.Salvar();
/// What is refused is raised; the row stays as it is until it is saved or Cancelar.
class TnGerenciadorDM {
public:
    TnGerenciadorDM(QString nomeDM, int64_t codigoEscrit) : nomeDM(std::move(nomeDM)), codigoEscrit(codigoEscrit) {}

    /// The registry, made and opened at the first use.
    TnDMClientDataSet &DM();
    TnDMClientDataSet &GetDM() { return DM(); }

    void Inserir();
    void SetValorCadastro(const QString &campo, const Variant &valor) { DM().Campo(campo) = valor; }
    void SetValorCadastroAsNull(const QString &campo) { DM().Campo(campo).Clear(); }
    void Salvar();
    void Cancelar();
    void Deletar();

private:
    void Gravar(const std::function<void(TnClientDataSet &)> &mudanca);
    QString nomeDM;
    int64_t codigoEscrit;
    TnDMPtr<TnDMClientDataSet> dm;
};

}
