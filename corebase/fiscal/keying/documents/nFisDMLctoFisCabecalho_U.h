#pragma once
#include "nDMPowerParam.h"
#include "nFisDMLctoFisDigCFOP_U.h"

namespace nFisDMLctoFisCabecalho_U {

/// A company's options, kept by whoever asks for them.
struct TnConfigEmpresa {
    QString ChaveConfigEmp; ///< the company; empty until they are read
    bool UsaReferencia = false, Industria = false;
};

using TOnZerarCamposFloatNull = std::function<void(TnClientDataSet &)>;
/// Empty amounts become 0, but for codes, fields of the order and those that the caller spares.
void ZerarCamposFloatNull(TnClientDataSet &dados, const std::function<bool(const TField &)> &poupar = {});

/// Keys the lines of a stored document, whose header stands above them. From the menu the person names the document by its key;
/// a caller that opens it for one document turns AcessoMenu off, sets ChaveLctoFis and calls FiltrarDados.
class TnFisDMLctoFisCabecalho : public nFisDMLctoFisDigCFOP_U::TnFisDMLctoFisDigCFOP {
public:
    TnFisDMLctoFisCabecalho();

    // ---- the document; none has key 0 and person -1
    int64_t ChaveLctoFis = 0, CodigoPessoa = -1, CodigoEmpresa = 0, CodigoEstab = 0;
    QString NumeroNF, EspecieNF, SerieNF, SubSerieNF, ChaveNFE;
    TDateTime DataLctoFis;
    double ValorContabil = 0;
    /// Its CFOPs: CodigoEstab, CodigoCFOP.
    TnClientDataSet cdsCFOP;
    /// What the header shows.
    TnpqPowerParam PowerParam;

    // ---- for the caller and for descendants
    bool AcessoMenu = true, AcessoMenuLcto = false;
    int Tag = 0; ///< 1: it is opened from its document, whatever AcessoMenu says
    bool CriarCabecalhoNota = true;
    bool ControleF12 = false; ///< a new row repeats the last one where fields are marked CopiarValor
    bool ZeraValor = false;   ///< imported rows of a cancelled document go through ZerarValorDocCancelado
    int64_t CodigoProduto = 0;
    QString CodigoModelo;
    TOnZerarCamposFloatNull OnZerarCamposFloatNull = [](TnClientDataSet &dados) { ZerarCamposFloatNull(dados); };

    // ---- what a descendant says of itself
    virtual QString GetTableNameMain() const { return {}; }
    QString GetFieldNameChaveNFe() const override { return {}; }
    // Captions: of the person, of the kind of entry and of its date.
    virtual QString GetFieldNameCodigoPessoa() const { return {}; }
    virtual QString GetTextoLcto() const { return {}; }
    virtual QString GetTextoDataLctoFis() const { return {}; }
    virtual QString GetTableProdutoSPEDC176() const { return {}; }
    /// The fields whose sum over all lines completes the document, and the form that closes then.
    virtual QString GetFieldNameCalculoClose() const { return {}; }
    virtual TnFormulario *GetFFormClose() const { return nullptr; }

    /// Reads a document of the chosen company and shows it; 0 is the present one. One that isn't there empties the header only
    /// with AcessoMenu.
    virtual void CarregarNF(int64_t chave);
    virtual void CarregarProdutoSPED(int64_t /*chave*/) {}
    void ExibirNF();
    void SetarValorPadraoNF();
    void LimparNF();
    void CarregarCFOP(const std::vector<int64_t> &cfops);
    /// Those of the current row's document.
    void CarregarCFOP() { LerCFOPs(Campo("CODIGOEMPRESA").AsInteger(), Chave().AsInteger()); }
    /// The sum of a column over that document's lines by CFOP.
    double SugerirBaseCalcValorICMSprop(const QString &coluna) const;

    void FiltrarDados();
    void GetConfigEmpresa(TnConfigEmpresa &config) const;
    void OcultarCaptionSeparador(const QString &caption);
    /// Raises for a date outside the chosen period.
    void ValidarPeriodoLctoFis(TDateTime data) const;
    /// Registers a product, which the row then has.
    void actCadastrarProduto();
    virtual void VerificarClose();

    // ---- a changed line stamps its document as keyed by this user, now
    bool PodeAtualizarStatusLcto() const;
    QString GetSQLAtualizarStatusLcto() const;
    void AtualizarStatusLcto();

    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void DoFormDestroy() override;
    void ConfigurarCampo(TField *campo) override;
    void ConfigurarAutoValor(TField *campo) override;
    void ValidarDado() override;

protected:
    TField &Chave() const { return Campo(GetFieldNameChaveLctoFis()); }
    virtual void CriarPowerParam();
    void CarregarDadosPessoa();
    void ArmazenarOldValues();
    void DoChaveLctoFisChange();
    virtual void DoChaveLctoFisExit(TField &chave);
    virtual void ChecarChaveChange() {}
    /// What it puts into a new row doesn't count as typed.
    virtual void InserirValoresAuto() {}
    virtual void ZerarValorDocCancelado() {}

    void nClientDataSetAfterOpen() override;
    void nClientDataSetAfterInsert() override;
    void nClientDataSetBeforeEdit() override;
    void nClientDataSetAfterPost() override;
    void nClientDataSetBeforeDelete() override;

private:
    QString DoDocumento() const { return "CODIGOEMPRESA = :EMPRESA and " + GetFieldNameChaveLctoFis() + " = :CHAVE"; }
    bool EhRetido() const { return !GetTableNameMain().compare("LctoFisEntRetido", Qt::CaseInsensitive); }
    void LerCFOPs(int64_t empresa, int64_t chave);
    void MontarCabecalho(TnFormulario &form);
    void SeguirDocumento();
    void CompletarDoDocumento();
    void ReceberDocumento();
    void ChecarArquivoMorto() const;

    VariantList oldValues;
    std::optional<std::function<void(TField &)>> saidaDaChave; ///< the field's own handler, while the form has ours
};

/// The header of an exit or of an entry.
template <bool Saida> class TnFisDMLctoFisLado : public TnFisDMLctoFisCabecalho {
public:
    TnFisDMLctoFisLado() { VerificarApuracao = true; }

    QString GetTableNameMain() const override { return Saida ? "LCTOFISSAI" : "LCTOFISENT"; }
    QString GetFieldNameChaveLctoFis() const override { return "CHAVE" + GetTableNameMain(); }
    QString GetFieldNameCodigoPessoa() const override { return Saida ? "Cliente" : "Fornecedor"; }
    QString GetTextoLcto() const override { return Saida ? "Saída" : "Entrada"; }
    QString GetTextoDataLctoFis() const override { return Saida ? "Escrituração/Serviço" : "Escrituração"; }

    // Lines have no duplicates.
    QString GetTableNameDuplicata() const override { return {}; }
    QString GetFieldNameChaveDuplicata() const override { return {}; }
    QString GetFieldNameDuplicata() const override { return {}; }
    QString GetFieldNameSerieDuplicata() const override { return {}; }
    QString GetOrigemDuplicata() const override { return {}; }
};
using TnFisDMLctoFisEntCabecalho = TnFisDMLctoFisLado<false>;
using TnFisDMLctoFisSaiCabecalho = TnFisDMLctoFisLado<true>;

}
