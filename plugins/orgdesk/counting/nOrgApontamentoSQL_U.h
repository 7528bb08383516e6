#pragma once
#include "nDateTime.h"

/// The statements that count what users have entered in the tables of each module.
namespace nOrgApontamentoSQL_U {

/// The tables that have the counted columns, as "P."; empty where there is only one.
struct TnDonos {
    QString Empresa, Estab, Usuario;
    QString Origem = Usuario;
};

/// What a count is about. Its statements take the period as :pDataInicial and :pDataFinal, and give the columns CODIGOEMPRESA,
/// CODIGOESTAB, CODIGOUSUARIO, ORIGEMDADO and QTD.
struct TnApontamentoSQL {
    TDateTime DataInicial, DataFinal;
    bool PorDigitacao = false; ///< by the moment of keying, not by the record's own date
    bool DetalharEstab = true;
    bool PorCompetencia = true; ///< of processed payrolls that don't go by keying
    // Inclusion lists.
    QString InclusionEmpresa, InclusionEstab, InclusionUsuario, CodigoTipoCalc, CodigoTipoContr;

    /// The value of :pDataFinal: moments of keying lie before the next day.
    TDateTime DataFinalProx() const { return DataFinal + int(PorDigitacao); }

    /// Each entry by itself, in the order in which runs of a day are consolidated.
    QString PegarSQLCTBLctoCtb() const;
    QString PegarSQLCTBLctoGer() const;
    QString PegarSQLINV() const;

    QString PegarSQLFPAAtivos() const;
    QString PegarSQLFPAProcessados() const;
    QString PegarSQLFPAAdmissao() const;
    QString PegarSQLFPARescisao() const { return Rescisoes("R.DATARESC = F.DATADEM and R.TIPORESCISAO = 1", "R.DATARESC"); }
    QString PegarSQLFPARescCompl() const { return Rescisoes("R.TIPORESCISAO > 1", "R.DATAPGTORESC"); }
    QString PegarSQLFPAFerias() const;

    QString PegarSQLCTRDebito() const { return Tributos("DEBITO", "DATALCTOCTR"); }
    QString PegarSQLCTRCredito() const { return Tributos("CREDITO", "DATAPAGAMENTO"); }

    QString PegarSQLPATItem() const;
    QString PegarSQLPATBaixa() const;
    /// The calculated periods, and the charges of one: of :pDataInicial and :pCodigoEmpresa.
    QString PegarSQLPATPeriodoApurado() const;
    QString PegarSQLPATEncargo() const;

    QString PegarSQLPROProtocolo() const;
    QString PegarSQLPROProtocoloItem() const;
    QString PegarSQLPROProtocoloMovimento() const;

    QString PegarSQLFISEntradaSaida() const { return DoisLados(Fiscal("LCTOFIS@")); }
    QString PegarSQLFISEntradaRet() const { return Fiscal("LCTOFISENTRETIDO"); }
    QString PegarSQLFISSaidaRet() const { return DoDocumento("RETIDO", "LR").replace('@', "SAI"); }
    QString PegarSQLFISDuplEntradaSaida() const { return DoisLados(Fiscal("DUPLICATA@")); }
    QString PegarSQLFISBaixaDuplEntradaSaida() const { return DoisLados(Fiscal("DUPLICATA@PGTO", "DATAPGTO")); }
    QString PegarSQLFISDetalharProdutoNF() const { return PegarSQLFISEntradaSaida(); }
    QString PegarSQLFISDetalharProdutoItem() const { return DoisLados(DoDocumento("PRODUTO", "LR")); }
    QString PegarSQLFisDetalharCFOP() const { return DoisLados(DoDocumento("CFOP", "L")); }
    QString PegarSQLFisFrete() const { return DoDocumento("CONFRETE", "L").replace('@', "SAI"); }

private:
    QString Periodo(const QString &digitacao, const QString &data) const;
    QString Listas(const TnDonos &donos) const;
    QString Contar(const QString &fonte, const QString &condicao, const TnDonos &donos = {}) const;

    /// "@" stands for the side, ENT or SAI.
    static QString DoisLados(const QString &sql);
    QString Fiscal(const QString &tabela, const char *data = "DATALCTOFIS") const;
    QString DoDocumento(const QString &filha, const QString &datada) const;
    QString Tributos(const QString &tipo, const char *data) const;
    QString Folha(const QString &fonte, const QString &condicao, const TnDonos &donos) const;
    QString Rescisoes(const char *tipo, const char *data) const;
};

}
