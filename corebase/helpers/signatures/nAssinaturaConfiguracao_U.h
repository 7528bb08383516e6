#pragma once
#include "nClientDataSet.h"

class TnrwReport;

/// What a report says of its signature blocks.
struct TRecParams {
    TnrwReport *_AReport = nullptr;
    int Detalhe = 0;        ///< the section of one row of blocks
    int DetalheAux = 0;     ///< … of the accounting accountant's block, in reports where he signs
    int DetalheQuebra = 0;  ///< … that is printed before a forced page break; 0: nobody looks whether a row fits
    int TipoAssinSocio = 0; ///< 1 the responsible partners, 2 those marked to sign, else none
    int64_t CodigoEmpresa = 0;
    bool ImpContador = false;
    TDateTime DataPeriodo;
    bool Redimensionar = false; ///< labels follow the row's count of columns, and long names wrap
    QString Contador;           ///< inclusion list; blank: the company's responsible accountant
    QString Socio;              ///< inclusion list; blank: all
    bool ImprimirMaiusculo = false;
    int TipoAssinaturaContador = 0, TipoAssinaturaSocio = 0; ///< 2 image, 3 digital certificate, else ruled lines
};

/// Name, role, tax number and its kind.
struct TMapDadosSocio : TnMapa {
    N_CAMPO(CAMPO1);
    N_CAMPO(CAMPO2);
    N_CAMPO(CAMPO3);
    N_CAMPO(CAMPO7);
    N_CAMPO(USALINHAASSINATURA);
};
struct TMapDadosContador : TMapDadosSocio {
    N_CAMPO(NUMEROREG);
    N_CAMPO(TIPOCONTADOR); ///< "1" signs in the rows, "2" in the accounting accountant's own section
};

/// Reads who signs for a company on a date.
class TnListarAssinaturasSociosContatadores {
public:
    int AssinaturaContador = 0;
    bool ListarContador = false, ListarContadorCTB = false;
    QString CodigoContador, CodigoSocio;
    int TipoSocio = 0;
    int64_t CodigoEmpresa = 0;
    TDateTime DataPeriodo;
    std::unique_ptr<TnClientDataSet> FDadosSocio, FDadosContador; ///< missing when they aren't wanted

    void Executar();
    void CarregarDadosSocios();
    void CarregarDadosContador();

    QString GetSqlSocio() const;
    QString GetSqlSocioResponsavel() const;
    QString GetSqlContador() const;
    QString GetSqlContadorResponsavel() const;
    QString GetSqlContadorCTB() const;
};

/// What the signature controller, its lists and their label layout share while one report prints.
class TnAssinaturaConfiguracao {
public:
    int64_t CodigoEmpresa = 0;
    TRecParams RecordParams;
    const TRecParams &GetRecordParams() const { return RecordParams; }
    void SetRecordParams(const TRecParams &params) { RecordParams = params; }

    // The layout of the rows, which partners and accountants share.
    int QuantidadeAssinaturas = 0;    ///< blocks that go into rows
    int QtdeImpressaoCompleta = 0;    ///< complete rows among them
    int QtdeImpressaoTotal = 0;       ///< blocks printed in this pass
    int QtdeColuna = 0, Registro = 0; ///< columns of the open row, and the blocks in it
    int ColunaContadorCTB = 0;        ///< columns of the row that held the last accountant
    /// Rows of three printed in this pass. Setting it to 0 begins a pass.
    int QtdeImprimiuCompleta() const { return imprimiuCompleta; }
    void SetQtdeImprimiuCompleta(int linhas);

    bool ListarAssinaturaPadrao = false; ///< with the tax number and the identity document
    bool ListarRG() const { return listarRG; }
    bool ListarMaiusculo() const { return RecordParams.ImprimirMaiusculo; }
    bool Redimensionar() const { return RecordParams.Redimensionar; }
    /// "1" when a line is ruled above the names.
    const QString &ListarLinhaHorizontal() const { return linhaHorizontal; }
    /// "1" rules it for all of this company's blocks; any other text changes nothing.
    void SetListarLinhaHorizontal(const QString &usa);
    static QString GetLinhaHorizontal() { return QString(28, u'_'); }
    /// Which signers are missing.
    const QString &Msg() const { return msg; }

    /// From CarregarConfiguracoes to DestruirCursoresDados; missing when they aren't wanted.
    TnClientDataSet *FDadosSocio = nullptr, *FDadosContador = nullptr;

    void LimparDados() { empresaCarregada = 0; }
    void LimparVariaveis();
    /// Whether the company is another one than at the last call.
    bool VerificarCarregarDados() { return std::exchange(empresaCarregada, CodigoEmpresa) != CodigoEmpresa; }
    void CarregarConfiguracoes();
    void CarregarSociosContadores();
    void VerificarImpressaoRG();
    void VerificarImpressaoTipoAssinaturaPadrao();
    void CarregarMsg();
    void DestruirCursoresDados();

    QString VerificarListarMaiusculo(const QString &texto) const;
    QString CarregarDadosRG(const TnClientDataSet &dados) const;

private:
    TnListarAssinaturasSociosContatadores leitor;
    int64_t empresaCarregada = 0;
    int imprimiuCompleta = 0;
    bool listarRG = false;
    QString linhaHorizontal, msg;
};

TnAssinaturaConfiguracao &ConfiguracaoAss();
void ConfiguracaoAssDestroy();
