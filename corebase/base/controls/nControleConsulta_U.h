#pragma once
#include "nConsultar.h"

// What the controls with a grouped list share.
namespace nControleConsulta_U {

/// The rows of a consultation, through a cursor of their own. They are read when first asked for, and follow what registries
/// of this program write. Without the consultation, or the right to see it, there are none.
class TnRegistro {
public:
    explicit TnRegistro(const QString &classe, bool reler = false);

    explicit operator bool() const { return consulta != nullptr; }
    const TField &operator[](const QString &coluna) const { return linhas[coluna]; }
    void ForEach(const std::function<void()> &acao);
    /// By its primary key. A row that another station has added meanwhile is found too.
    bool Achar(const VariantList &chave);

private:
    TnDMClientDataSet *consulta;
    TnClientDataSet linhas;
};

/// A list in which headings stand between the rows that can be chosen.
class TnFrmListaAgrupada : public TnFrmConGridRapida {
public:
    /// Headings are the rows without a code: they are bold, and choosing one raises the refusal.
    TnFrmListaAgrupada(const QString &caption, const QString &campoCodigo, const QString &recusa);
    /// The description.
    QString CamposPesquisaChave() const override;

    /// Without a label it is hidden.
    TField &Coluna(const QString &nome, TnFieldType tipo, int tamanho = 0, const QString &rotulo = {}, int largura = 0);
    /// Replaces the rows, and goes to the one with these values, else to the first.
    void Preencher(const std::vector<VariantList> &linhas, const QString &campos = {}, const Variant &valores = {});
};

/// The field stands on a registry's form, beside the others of its row. In a grid the person passes from cell to cell with
/// nothing in focus.
bool EstaNumaFicha(const TField &campo);
/// Whether a person may change the field now.
bool PodeAlterar(const TField &campo);
/// Writes what a person has chosen, as if it were typed.
void Digitar(TField &campo, const QString &texto);

}
