#pragma once
#include "nClientDataSet.h"
#include "nFpaRecords_U.h"

namespace nAviso {
class TnAviso;
}

namespace nFpaCalcAutoPelvo_U {

inline constexpr const char *NaoSincronizado = "Não Sincronizado", *Sincronizado = "Sincronizado";

/// The guides and payslips that a configuration of the automated payroll has made, on their way to the document portal.
/// inserirArquivo and enviarRelatorioPelvo change the list in memory: Gravar stores a month of it. What a file is, its GUIA
/// tells: it contains "GPS", "IRRF", "PIS" or "Holerite".
class TnFpaCalcAutoPelvo {
public:
    int64_t CodigoConfig = 0;
    std::unique_ptr<TnClientDataSet> CursorArquivos, CursorFuncionarios;

    /// The stored list, read anew.
    TnClientDataSet &BuscarResultados();
    /// It replaces the file of the same company, establishment, month, step and employee (an e-mail address).
    void inserirArquivo(const QString &status, int etapa, int enviaAut, int64_t empresa, int64_t codigoEstab, const QString &nomeEmpresa,
                        const QString &guia, const QString &arquivo, const QString &tipo, const QString &cnpj, bool ehDorvik,
                        const QString &funcionario, int64_t codigoPerCalculo, TDateTime competencia, const QString &nomeRelatorio);
    void Gravar(TDateTime competencia);
    void DeletarArquivos(TDateTime competencia);
    /// Sends the stored files that wait, or those of them that go by themselves. False when one failed; it goes on waiting.
    bool enviarRelatorioPelvo(bool envioAutomatico, nAviso::TnAviso *aviso = nullptr);

    void CarregarFuncionarios(int64_t codigoPerCalculo, int64_t codigoEmpresa);
    // Of those that were loaded.
    TnClientDataSet &BuscarFuncionarios(const QString &empresa);
    /// Empty when nobody has the address; raises when several have.
    QString BuscarValorFuncionario(const QString &email, const QString &campo);
    /// Those that are active at some time between the dates.
    static std::vector<nFpaRecords_U::TnDadosEstab> BuscarEstab(int64_t codigoEmpresa, TDateTime competIni, TDateTime competFim);

    // ---- of the current file
    QString GetEmpresa() const { return Texto("CODIGOEMPRESA"); }
    QString GetNomeGuia() const { return Texto("GUIA"); }
    QString GetEmailFunc() const { return Texto("EMAILFUNC"); }
    QString GetNomeRelatorio() const { return Texto("NOMERELATORIO"); }
    QString GetNomeFuncionario() { return DoFuncionario("NOMEFUNC"); }
    TDateTime GetCompet() const { return (*CursorArquivos)["COMPETENCIA"].AsDateTime(); }
    TDateTime GetDataInicialCompet() const { return GetCompet(); }
    TDateTime GetDataFinalCompet() const;
    // From the month's debit; empty without one.
    QString GetCodigoImposto() const { return DoDebito("CODIGOIMPOSTO").AsString(); }
    QString GetVariacaoImposto() const { return DoDebito("VARIACAOIMPOSTO").AsString(); }
    QString GetNomeImposto() const;
    /// Of a payslip, the day of payment.
    TDateTime GetVencimentoGuia() const;
    QString GetTituloPelvo();
    /// A JSON object.
    QString GetAtributosPelvo();
    /// "name;e-mail" for the employees' portal, which takes no payslip without them.
    QString GetFuncsHolerite();

private:
    QString Texto(const char *coluna) const { return (*CursorArquivos)[coluna].AsString(); }
    bool Eh(const char *guia) const { return GetNomeGuia().contains(guia); }
    bool ParaDorvik() const;
    Variant DoDebito(const char *coluna) const;
    QString DoFuncionario(const char *coluna) { return BuscarValorFuncionario(GetEmailFunc(), coluna); }
    TnClientDataSet &FiltrarFuncionarios(const QString &filtro);
    QString Atributo(const QString &nome);
    void EnviarAtual();

    std::optional<int64_t> carregada;
};

TnFpaCalcAutoPelvo &ControleArquivosCalcAutoPelvo();
void ControleArquivosCalcAutoPelvoDestroy();

}
