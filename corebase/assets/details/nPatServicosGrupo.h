#pragma once
#include "nPatDMPatBemDetalhe_U.h"
#include <QPointer>

class QWidget;
class TnFrmCadastro;

namespace nPatServicosGrupo {

using nPatDMPatBemDetalhe_U::TnPatDMPatBemDetalhe;

/// A detail of a group, with one asset's value.
struct TMapperGrupodet : TnMapa {
    N_CAMPO(CodigoDetalhe);
    N_CAMPO(Descricao);
    N_CAMPO(TipoDetalhe);
    N_CAMPO(Valores);
    N_CAMPO(Valor);

    QString NomeDoCampo() const { return "Field" + CodigoDetalhe.AsString(); }
    bool EhLista() const { return TipoDetalhe.AsString() == "LISTA"; }
};

/// The further details that a group asks of its assets, as a registry in memory with one field for each.
class TnPatServicosGrupo {
public:
    static TnPatServicosGrupo &ServicosGrupo();
    ~TnPatServicosGrupo();

    /// Shows the asset's values in a parent, which may be none, and takes away the form that was shown before. Each post writes
    /// them. Nothing for a group without details. The form lasts as long as its parent, or as the service.
    TnFrmCadastro *CriarCadastroGrupo(int64_t codigoBem, int64_t codigoGrupo, QWidget *pai);
    void DestruirObjetos();
    void nClientDataSetAfterPost(TnClientDataSet &cadastro);

    // The steps; "detalhes" are rows with the columns of TMapperGrupodet.
    static TnDMPtr<TnPatDMPatBemDetalhe> CriarDMFake(int64_t codigoGrupo, const QString &caption);
    static void CriarCamposDetalhe(TnClientDataSet &detalhes, TnClientDataSet &cadastro);
    static TField &CriarField(const QString &tipo, const QString &nome, TnClientDataSet &cadastro);
    static void InserirDadosBem(TnClientDataSet &detalhes, TnClientDataSet &cadastro);
    /// Writes what differs from the rows, all or nothing, and then brings the rows up to date.
    static void GravarValores(int64_t codigoBem, TnClientDataSet &detalhes, const TnClientDataSet &cadastro);
    /// "A;B" gives "A=A" and "B=B".
    static QStringList PegarNomesValoresFromValor(const QString &valores);

private:
    struct TnCadastro {
        VariantList Definicoes; ///< from which its fields were made
        TnDMPtr<TnPatDMPatBemDetalhe> Modulo;
        QPointer<QWidget> Form;
    };
    TnCadastro &CadastroDoGrupo(int64_t codigoGrupo);

    std::unique_ptr<TnClientDataSet> detalhes;
    std::map<int64_t, TnCadastro> cadastros;
    QPointer<QWidget> mostrado;
    int64_t bem = 0;
    bool carregando = false;
};

/// Makes a field a choice among the values of a list, "A;B".
void OferecerValores(TField &campo, const QString &valores);
/// What a detail that is no list holds.
TnFieldType TipoDoDetalhe(const QString &tipo);

}
