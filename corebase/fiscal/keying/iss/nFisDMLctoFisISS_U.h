#pragma once
#include "nDMClientDataSet.h"
#include "nFisSistemasISS.h"

namespace nFisDMLctoFisISS_U {

struct TRecProgramaISS {
    QString SiglaEstado;
    int64_t CodigoMunic = 0;
    QString DescrMunic, DescrPrograma, VersaoPrograma;
    int DadosAdicionais = 0;
};

/// An invoice, and the municipality that reads its values.
struct TRecOrigemISS {
    int64_t CodigoEmpresa = 0, CodigoEstab = 0;
    QString SiglaEstado;
    int64_t CodigoMunic = 0;
    QString Origem; ///< "A" entry, "B" exit, "C" withheld entry, "D" withheld exit
    int64_t ChaveLctoFis = 0;
};

/// The list of the municipalities that have an ISS system, and the forms that ask for the fields which come with the program.
/// Their values are one text that the caller keeps, each followed by "|"; a field that the version doesn't ask for stays empty.
class TnFisDMLctoFisISS : public TnDMClientDataSet {
public:
    int64_t CodigoPessoa = 0;
    /// The fields of the list's current system, as actExibirCampos shows them.
    TnClientDataSet cdsCampo;

    // They show the values and answer those that were posted; empty when there are none, or no fields to ask for.
    QString ExibirLctoFisEntISS(const TRecOrigemISS &origem, const QString &valores);
    QString ExibirLctoFisSaiISS(const TRecOrigemISS &origem, const QString &valores);
    QString ExibirLctoFisEntRetidoISS(const TRecOrigemISS &origem, const QString &valores);
    /// Of the office's own invoices.
    QString ExibirLctoFinISS(const TRecOrigemISS &origem, const QString &valores);

    /// The fields for an invoice, without rows; nothing where its system has none.
    TnClientDataSet *GetCdsSistemaISS(const TRecOrigemISS &origem);
    /// Municipalities with a layout of their own have system 3.
    static int64_t PegarSistemaISS(const QString &estado, int64_t municipio);
    static QString PegarNomeSistemaISS(int64_t sistema, bool curto) { return nFisSistemasISS::NomeDoSistema(sistema, curto); }
    /// "PR0094"
    static QString PegarChaveMun(const QString &estado, int64_t municipio);
    /// Of the chosen establishment.
    static QString GetCodigoAtivMunic();
    /// Of the municipality of CodigoPessoa.
    int64_t GetCodigoRAIS() const;

    /// Shows the fields that a version asks for; then come the exceptions of single layouts.
    static void DesabilitarCampos(TnClientDataSet &layout, int64_t versao);
    static void DesabilitarCamposCds(TnClientDataSet &layout, int64_t versao);
    static int VisibleFieldsCount(const TnClientDataSet &layout);
    /// The condition on SERVICOMUNICIPAL for a kind of service, in the municipality that was asked for last.
    QString DoDepoisCriarFiltroConta(int64_t tipo) const;

    // ---- the list
    void RegistrarProgramasISS();
    void RegistrarISS(const TRecProgramaISS &programa);
    /// Moves to the municipality.
    bool ChecarProgramaISS(const QString &estado, int64_t municipio);
    bool ChecarProgramaISSDado(const QString &estado, int64_t municipio)
    {
        return ChecarProgramaISS(estado, municipio) && Campo("DadosAdicionais").AsInteger() == 1;
    }
    void actExibirCampos();
    /// The file is written by a further module; without it nothing offers to.
    static bool TemProcesso();
    static void actAbrirProcesso();

    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void Refresh() override { RegistrarProgramasISS(); }

protected:
    void nClientDataSetAfterOpen() override;

private:
    /// The module that keys a kind of invoice; the office's has no key.
    struct TnDigitacao {
        const char *Classe, *Chave;
        QStringList Sufixos;
    };
    /// Notes the municipality and answers the stem of its layouts.
    QString Posicionar(const QString &estado, int64_t municipio);
    QString RaizDoLayout() const;
    TnClientDataSet *Layout(const QString &nome);
    TnClientDataSet *EscolherLayout(const TRecOrigemISS &origem, const QStringList &sufixos);
    void CriarCampo(TnClientDataSet &layout, const nFisSistemasISS::TnCampo &definido);
    void LigarRegra(TnFieldDefinicao &definicao, nFisSistemasISS::TnRegra regra);
    void ExibirConsultaMunicipio(TField &campo) const;
    QString Exibir(const TnDigitacao &digitacao, const TRecOrigemISS &origem, const QString &valores);
    void DesabilitarConsultaAtividade(const TnClientDataSet &layout, TnClientDataSet &dados) const;
    void ListarCampos(const QString &titulo, const TnClientDataSet *layout);

    std::map<QString, std::unique_ptr<TnClientDataSet>> layouts; ///< each has its name as its caption
    struct {
        QString Estado;
        int64_t Municipio = 0, Sistema = 0, Versao = 0;
    } atual;
};

/// The one row in which the values of an office's invoice are keyed.
class TnFinDMLctoISS : public TnDMClientDataSet {
public:
    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void ConfigurarCampo(TField *campo) override;
};

}
