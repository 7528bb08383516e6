#pragma once
#include "nDMClientDataSet.h"
#include "nDadosPessoaRFB.h"

namespace realtymenuDMPESSOA_U {

/// The registry of persons: owners, tenants, suppliers, the persons behind the offices. What belongs to a person, such as
/// addresses and contacts, stands in details of its form.
class TnMobDMPESSOA : public TnDMClientDataSet {
public:
    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void ConfigurarCampo(TField *campo) override;
    void ConfigurarAutoFormato(TField *campo) override;
    void ValidarDado() override;

protected:
    void nClientDataSetNewRecord() override;
    void nClientDataSetAfterPost() override;

    /// The form's details, in the order of their tabs.
    virtual QStringList Detalhes() const = 0;
    /// Another person has the same number: refuses it, or asks.
    virtual void InscricaoRepetida() = 0;
    /// A person with such addresses becomes a foreigner, or the other way round; "internacional" says what they are.
    virtual void ValidarEnderecos(bool internacional) = 0;

private:
    void MostrarSituacao();
    void FormatarInscricaoImportada();
    /// Takes over a company's names and address from the data service.
    void BuscarDadosRFB();
    /// … or what the revenue's own page says of a person or company.
    void BuscarDadosSiteRFB();
    void AtualizarDadosPessoaRFB(const TnDadosPessoaRFB &dados);
    void AtualizarEnderecoRFB(const TnDadosPessoaRFB &dados);
};

/// Of the real-estate product: a person stands for itself, once, and is written off by a process.
class TnMobDMPESSOAImobiliaria : public TnMobDMPESSOA {
public:
    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void ConfigurarCampo(TField *campo) override;
    QString PegarFieldAtivo() const override { return "BAIXADO"; }

protected:
    void DoFormDestroy() override;
    void nClientDataSetNewRecord() override;
    void nClientDataSetBeforeDelete() override;
    QStringList Detalhes() const override;
    void InscricaoRepetida() override;
    void ValidarEnderecos(bool internacional) override;

private:
    bool Baixada() const { return Campo("BAIXADO").AsString() == "1"; }
    void BaixarOuReativar();
    /// Asks the credit bureau about the person.
    void ConsultarSPC();
    TnAcaoForm *botaoBaixa = nullptr, *botaoSPC = nullptr; ///< while there is a form
};

/// Of the enterprise product: a person may stand for an establishment, and several may share a number.
class TnMobDMPESSOAFinanceira : public TnMobDMPESSOA {
public:
    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void ConfigurarCampo(TField *campo) override;
    QString NomeArquivoImportador() const override { return "PessoaFinanceiro"; }

protected:
    void DoFormDestroy() override;
    void nClientDataSetBeforePost() override;
    void nClientDataSetAfterPost() override;
    void nClientDataSetAfterCancel() override;
    void nClientDataSetBeforeDelete() override;
    void nClientDataSetAfterDelete() override;
    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override;
    QStringList Detalhes() const override;
    void InscricaoRepetida() override;
    void ValidarEnderecos(bool internacional) override;

private:
    /// Counts the persons with one number.
    void CalcularSequencia();
    /// Takes over names and number of the establishment that was chosen.
    void CopiarEstabelecimento();
    /// Takes the client of the fiscal books that has the same number.
    void LigarCliente();
    void CopiarCategoria(int64_t pessoa);
    /// A new person that was copied gets its address and contacts too.
    void CopiarEndereco(int64_t pessoa);
    static void CopiarContatos(const TnClientDataSet &estab, int64_t pessoa);
    /// Tells it when the person is stored.
    void AvisarDepois(const QString &aviso);
    /// The client's service contracts learn that it was written off, and end.
    void BaixarServicos(const TnDelta &linha, int64_t pessoa);
    /// Sends the client to the maker's client central.
    void AtualizarNaHulmo();

    bool copiado = false;             ///< the person is taken over from an establishment
    TnAcaoForm *botaoHulmo = nullptr; ///< while there is a form
    int64_t chaveHulmo = 0;           ///< of the client that is being deleted
};

}
