/*
 * Fills a master data set with a company's service invoices of a period and a detail data set with
 * the service items and taxes of those invoices. Preencher calls Ler three times, and Ler puts the
 * same selection of invoices under each call, so the details cover the same company and period as
 * the master. The invoice key named in the constructor is selected every time and is present in
 * both data sets.
 */
#include "nOrgConsultaGeralBase_U.h"
#include "nUtilDB.h"

using namespace nOrgConsultaGeralBase_U;

namespace nOrgDPConsultaGeralFaturamento_U {

/// The office's service invoices to a company, each with its items and taxes.
class TnOrgDPConsultaGeralFaturamento : public TnOrgDPMestreDetalhe {
public:
    // An invoice is identified by office, series and number together; CriarCampos has to create
    // these three columns in both data sets.
    TnOrgDPConsultaGeralFaturamento() : TnOrgDPMestreDetalhe({"CODIGOESCRIT", "SERIENS", "NUMERONS"}) {}

protected:
    void CriarCampos() override
    {
        CriarColunas(nClientDataSet,
                     {{"CODIGOESCRIT", "Escritório", ftInteger},
                      {"CODIGOCLIENTE", "Cliente", ftInteger},
                      {"RAZAOSOCIALCLIENTE", "Nome"},
                      {"NUMERONS", "Nº NF", ftInteger},
                      {"SERIENS", "Série"},
                      {"DATAEMISSAONS", "Data Emissão", ftDate},
                      {"VALORLIQUIDO", "Valor Líquido", ftFloat}});
        // Items and taxes share these columns, and TIPO tells them apart. The last three have no
        // caption and are there to carry the invoice's key.
        CriarColunas(nClientDataSetDet,
                     {{"TIPO", "Tipo"},
                      {"CODIGOSERVICOESCRIT", "Serviço", ftInteger},
                      {"DESCRSERVICOESCRIT", "Descrição"},
                      {"OBSSERVNOTAITEM", "Observação"},
                      {"QTDADESERVNOTAITEM", "Quantidade", ftFloat},
                      {"VALORUNITSERVNOTAITEM", "Valor Unitário", ftFloat},
                      {"VALORTOTALSERVNOTAITEM", "Total", ftFloat},
                      {"CODIGOESCRIT", "", ftInteger},
                      {"NUMERONS", "", ftInteger},
                      {"SERIENS", ""}});
    }

    void Preencher() override
    {
        // Both detail tables take the alias D, so one join condition serves for the two
        // statements.
        const QString daNota = " on D.CODIGOESCRIT = SN.CODIGOESCRIT and D.SERIENS = SN.SERIENS and D.NUMERONS = SN.NUMERONS ";
        Ler(nClientDataSet, "SN.CODIGOCLIENTE, CL.RAZAOSOCIALCLIENTE, SN.DATAEMISSAONS, SN.VALORLIQUIDO", "",
            "SN.CODIGOESCRIT, SN.SERIENS, SN.DATAEMISSAONS");
        Ler(nClientDataSetDet,
            "'SRV' TIPO, D.CODIGOSERVICOESCRIT, S.DESCRSERVICOESCRIT, D.OBSSERVNOTAITEM, D.QTDADESERVNOTAITEM, D.VALORUNITSERVNOTAITEM, "
            "D.VALORTOTALSERVNOTAITEM",
            "join SERVICONOTAITEM D" + daNota + "join SERVICOESCRIT S on S.CODIGOSERVICOESCRIT = D.CODIGOSERVICOESCRIT",
            "D.CODIGOSERVICOESCRIT");
        // A tax is renamed to the columns of an item, its code becoming CODIGOSERVICOESCRIT and
        // its value VALORTOTALSERVNOTAITEM. It has no quantity, unit price or observation to
        // select. The tax's name is looked up by code and variation together.
        Ler(nClientDataSetDet,
            "'IMP' TIPO, D.CODIGOIMPOSTO CODIGOSERVICOESCRIT, I.DESCRIMPOSTO DESCRSERVICOESCRIT, D.VALORIMPOSTO VALORTOTALSERVNOTAITEM",
            "join SERVICONOTAIMPOSTO D" + daNota
                + "join IMPOSTO I on I.CODIGOIMPOSTO = D.CODIGOIMPOSTO and I.VARIACAOIMPOSTO = D.VARIACAOIMPOSTO",
            "D.CODIGOIMPOSTO");
    }

private:
    // Invoices reach the company through PESSOAFINANCEIRO, so if two clients belong to it, those
    // of both are read. Both dates are included in the period. The three values are given in the
    // order of the statement's parameters, and the order clause must not be empty.
    void Ler(TnClientDataSet &destino, const QString &colunas, const QString &detalhes, const QString &ordem) const
    {
        CopyDataCDS(
            *ExecutarSQL(QString("select SN.CODIGOESCRIT, SN.SERIENS, SN.NUMERONS, %1 from SERVICONOTA SN "
                                 "join CLIENTE CL on CL.CODIGOCLIENTE = SN.CODIGOCLIENTE "
                                 "join PESSOAFINANCEIRO PF on PF.CODIGOPESSOAFIN = CL.CODIGOCLIENTE %2 "
                                 "where PF.CODIGOEMPRESA = :pCodigoEmpresa and SN.DATAEMISSAONS between :pDataInicial and :pDataFinal "
                                 "order by %3")
                             .arg(colunas, detalhes, ordem),
                         {Empresa(), Param("pDataInicial").AsDate(), Param("pDataFinal").AsDate()}),
            destino);
    }
};

N_CLASSE(TnOrgDPConsultaGeralFaturamento);

}
