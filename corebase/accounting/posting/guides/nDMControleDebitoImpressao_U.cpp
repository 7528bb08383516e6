/*
 * Collects printed federal debits in memory and writes user and time to DEBITOFEDERAL in one go.
 * DataModuleCreate must have run before lines are added, as it creates the data set.
 */
#include "nDMControleDebitoImpressao_U.h"
#include "nUtilDB.h"

namespace nDMControleDebitoImpressao_U {

void TnDMControleDebitoImpressao::DataModuleCreate()
{
    TnDM::DataModuleCreate();
    cdsImpressao.FieldDefs = {{"CodigoEmpresa", ftInteger},
                              {"ChaveDebitoFed", ftInteger},
                              {"DataHoraImpressao", ftTimeStamp},
                              {"CodigoUsuarioImpressao", ftInteger}};
    cdsImpressao.nLogChanges = false;
    cdsImpressao.CreateDataSet();
}

void TnDMControleDebitoImpressao::InserirImpressaoNoBanco()
{
    const auto valor = [this](const char *campo) { return cdsImpressao[campo].AsVariant(); };
    // Each line becomes one update, found by company and debit key. The lines stay in memory
    // afterwards, so without LimparCdsImpressao a second call would write them again.
    cdsImpressao.ForEach([&] {
        ExecutarSQLDireto("update DEBITOFEDERAL set CODIGOUSUARIOIMPRESSAO = :USUARIO, DATAHORAIMPRESSAO = :MOMENTO "
                          "where CODIGOEMPRESA = :EMPRESA and CHAVEDEBITOFED = :CHAVE",
                          {valor("CodigoUsuarioImpressao"), valor("DataHoraImpressao"), valor("CodigoEmpresa"), valor("ChaveDebitoFed")});
    });
    // Comes after the loop, so the debit module is refreshed once and not for each line.
    AtualizarDM("TnCtrDMDebitoFederal");
}

void TnDMControleDebitoImpressao::LimparCdsImpressao() { LimparCDS(cdsImpressao); }

void TnDMControleDebitoImpressao::GerarPrincAction(const TnClasse &classe, TnActionList &acoes, const TnAcaoHandler &handler,
                                                   const TnPerModulos &)
{
    acoes.Add({.Category = "Processos",
               .Caption = "Controle Débito Impressão",
               .Name = "act" + classe.Nome,
               .Classe = classe.Nome,
               .OnExecute = handler,
               .CriarMenu = false, // it has no form
               .ControlaDireito = false});
}

TnDMControleDebitoImpressao &CriarControleDebitoImpressao()
{
    const QString nome = "TnDMControleDebitoImpressao";
    // Only the first call registers the class; ExigirDM then asks for it by name. The cast to a
    // reference throws std::bad_cast if another type holds that name.
    if (!ProcurarClasse(nome))
        nRegisterClass({nome, {}, FabricarDM<TnDMControleDebitoImpressao>, TnDMControleDebitoImpressao::GerarPrincAction});
    return dynamic_cast<TnDMControleDebitoImpressao &>(ExigirDM(nome));
}

}
