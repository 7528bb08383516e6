#pragma once
#include "nEstabCnae.h"
#include "nEstabHistoricoControle_U.h"
#include "nPorEscolha.h"
#include "nSugestoes.h"
#include "nZovDMDaEmpresa_U.h"
#include "nZovRegrasStatusSincVyk_U.h"

struct TnDadosPessoaRFB;

namespace nZovDMEstab_U {

/// The head office (establishment 1) and the branches of each company.
///
/// A save also writes the dated history, the periods of the federal activity and, where the person wants it, the contact and
/// the clients that the establishment is to the office. Every question comes before the transaction or after it.
class TnZovDMEstab : public nZovDMDaEmpresa_U::TnZovDMDaEmpresa {
public:
    void DataModuleCreate() override;
    QStringList PegarRelatorios() const override;

    // ---- rules
    void ConfigurarCampo(TField *campo) override;
    void ConfigurarAutoFormato(TField *campo) override;
    void ConfigurarAutoValor(TField *campo) override;
    void LimparChaveConfig() override;
    int64_t PegarAutoIncMaximo(const TField &campo) const override;
    void ValidarDado() override;
    /// Whether another establishment has the number of the row under edition, as it is stored.
    bool ExisteInscrFederalCadastrada(const QString &numero) const;
    /// CNPJ or CPF; nothing for a text that is neither.
    static std::optional<TnTipoInscrFederal> TipoInscrFederalDoTexto(const QString &texto);

    // ---- the form
    void DepoisConfigurar(TnFormulario &form) override;
    QJsonObject PegarJsonConfigExtra() const override;
    QString TextoLabelBaixado() const;
    void BuscarDadosRFB();
    void ConferirCAEPF();
    void BuscarDadosOrvalo();
    void ImportarArquivoREGIN();
    /// Nothing is posted.
    void PreencherDadosPessoaRFB(const TnDadosPessoaRFB &dados);

protected:
    void nClientDataSetNewRecord() override;
    void nClientDataSetBeforeEdit() override;
    void nClientDataSetBeforePost() override;
    void nClientDataSetBeforeDelete() override;
    void nDataSetProviderBeforeUpdateRecord(TnDelta &linha, bool &aplicado) override;
    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override;
    void nClientDataSetAfterPost() override;

private:
    int64_t Empresa() const { return Campo("CODIGOEMPRESA").AsInteger(); }
    int64_t Estab() const { return Campo("CODIGOESTAB").AsInteger(); }
    bool TemMatriz() const;
    bool Incluindo() const { return nClientDataSet.State() == dsInsert; }
    Variant DoEstado(const char *colunas) const;

    void ProporAoEntrar();
    void ConferirAoSair();
    void DescreverAtividades(const TField *campo);
    void AlteracaoEndereco(const TField &campo);
    void TrocarCodigosDesconhecidos();

    void ValidarInscricoesFederais() const;
    void ValidarAuditor() const;
    void ValidarInscrEstad() const;
    bool InscrFederalRepetida() const;
    void ConfirmarCNPJDaMatriz();
    void ValidarCategoria() const;

    void PerguntarPeloContato();
    void PrepararHistoricoEstab();
    void AbrirCadastroCnae();

    void CriarBotoesFerramentas(TnFormulario &form);
    void BuscarCEP();
    TDateTime NascimentoDoSocio() const;

    TnSugestoes sugestoes{*this};
    TnPorEscolha porEstado{*this}, porMunicipio{*this};
    QString chaveConfigInsFed, chaveConfigEstado, chaveConfigMunic; ///< what the masks were made for
    QString nomeEstab;                                              ///< before the person typed in it
    std::unique_ptr<TnClientDataSet> impAtivFederal, impNaturJuridica;

    nEstabHistoricoControle_U::TEstabHistoricoControle historico;
    nZovRegrasStatusSincVyk_U::IRegrasStatusSincVyk regrasStatusVyk;
    TnEstabCnae cnae;
    /// What the person has agreed to for the row that is being saved.
    struct {
        Variant Contato; ///< the one that gets the e-mail
        bool Clientes = false;
    } combinado;
};

}
