// The registries of assets, places and groups: where their keys come from, and what stands below them.
#include "nDMClientDataSet.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nPatFrmDetalhesDoGrupo.h"
#include "nPatServicos.h"
#include "nPatServicosDACON.h"
#include "nPatServicosDocumentoFiscal.h"
#include "nPatVarianteCliente.h"
#include "nSelecao.h"
#include "nUtilDB.h"
#include "nutilCFGPat_U.h"

namespace nPatDMPatBem_U {

/// The engine writes these tables too, with keys from their sequences.
class TnPatDMComSequence : public TnDMClientDataSet {
protected:
    void nClientDataSetNewRecord() override
    {
        TnDMClientDataSet::nClientDataSetNewRecord();
        Campo(ChavePrimaria()) = PegarProximaSequence("GEN_" + ChavePrimaria());
    }
};

class TnPatDMPatBem : public TnPatDMComSequence {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnPatDMComSequence::DepoisConfigurar(form);
        for (const auto &[campo, aoLadoDe] : {std::pair{"NUMEROBEM", "CODIGOBEM"},
                                              {"ADICAO", "NUMEROBEM"},
                                              {"QUANTIDADE", "DATAAQUISICAO"},
                                              {"VALOR", "QUANTIDADE"},
                                              {"TIPOPATRIMONIO", "DATAINCORPORACAO"},
                                              {"DATAGARANTIA", "NUMEROCHAPEIRA"},
                                              {"DATASITUACAO", "SITUACAO"}})
            form.AlinharFrame(campo, aoLadoDe);
        for (const char *detalhe : {"TnPatDMPatBemContaContabil", "TnPatDMPatCfgBem", "TnPatDMPatCfgDacon", "TnPatDMPatBemCentroCusto",
                                    "TnPatDMPatBemLocalFisico", "TnPatDMPatBemDOCUMENTOFISCAL"})
            CriarDetalhe(detalhe, "CODIGOBEM");
        form.CriarToolButton("Detalhes do Grupo", "Os dados que o grupo pede dos seus bens", "F7", [this] {
            if (Form()->Gravar())
                nPatFrmDetalhesDoGrupo::EditarDetalhesDoGrupo(*this);
        });
    }

protected:
    void nClientDataSetAfterInsert() override
    {
        TnPatDMComSequence::nClientDataSetAfterInsert();
        const int64_t empresa = Campo("CODIGOEMPRESA").AsInteger();
        auto &configuracao = nutilCFGPat_U::ControlePat();
        configuracao.SetCodigoEmpresa(empresa);
        if (configuracao.UtilizaNumeracaoAutomaticaDeItens)
            Campo("NUMEROBEM") = PegarProximoCodigo("PATBEM", "NUMEROBEM", "CODIGOEMPRESA = :EMPRESA", {empresa});
    }

    /// Its posted charges would stay in the books, of an asset that is nowhere.
    void nClientDataSetBeforeDelete() override
    {
        TnPatDMComSequence::nClientDataSetBeforeDelete();
        const Variant ate = PegarValorCampo("PATTABELACTBLCTOCTB", "max(PERIODO)", "CODIGOEMPRESA = :EMPRESA and CODIGOBEM = :BEM",
                                            {Campo("CODIGOEMPRESA").AsVariant(), Campo("CODIGOBEM").AsVariant()});
        if (!ate.IsNull())
            throw Exception(QString("Os encargos deste bem estão contabilizados até %1. Baixe o bem, ou limpe antes a contabilização.")
                                .arg(FormatDateTime("mm/yyyy", ate.AsDateTime())));
    }

    /// Charges come from the values of account and configurations, which began as copies of the asset's.
    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override
    {
        TnPatDMComSequence::nDataSetProviderAfterUpdateRecord(linha);
        comprado = linha.Kind != ukDelete && !linha.NewValue("CHAVELCTOFISENT").IsNull()
            && (linha.Kind == ukInsert || linha.Mudou("CHAVELCTOFISENT"));
        if (comprado)
            nPatServicosDocumentoFiscal::TnPatServicosDocumentoFiscal::CadastrarDocumentoFiscalPelaChave(
                linha.NewValue("CODIGOEMPRESA").AsInteger(), linha.NewValue("CODIGOBEM").AsInteger(),
                linha.NewValue("CHAVELCTOFISENT").AsInteger());
        if (linha.Kind != ukModify || (!linha.Mudou("VALOR") && !linha.Mudou("QUANTIDADE")))
            return;
        corrigido = true;
        const Variant bem = linha.NewValue("CODIGOBEM");
        if (PegarQtdRegistro("PATBEMCONTACONTABIL", "CODIGOBEM = :BEM", {bem}) > 1) {
            aviso = "O bem já teve baixas ou transferências, e as suas contas contábeis ficam com os valores que tinham. Os encargos só "
                    "seguem o valor corrigido depois que as movimentações forem canceladas e lançadas outra vez.";
            return;
        }
        const std::pair<const char *, const char *> copias[] = {{"PATBEMCONTACONTABIL", "VALOR"},
                                                                {"PATBEMCONTACONTABIL", "VALORSOCIETARIO"},
                                                                {"PATBEMCONTACONTABIL", "QUANTIDADE"},
                                                                {"PATCFGBEM", "VALORSOCIETARIO"}};
        for (const auto &[tabela, coluna] : copias) {
            const char *doBem = QString(coluna) == "QUANTIDADE" ? "QUANTIDADE" : "VALOR";
            if (linha.Mudou(doBem))
                UpDateValorCampo(tabela, coluna, linha.NewValue(doBem), QString("CODIGOBEM = :BEM and %1 = :ANTES").arg(coluna),
                                 {bem, linha.OldValue(doBem)});
        }
        aviso = "As contas contábeis e as configurações que tinham o valor anterior do bem têm agora o novo. Para que os encargos o sigam, "
                "use \"Regerar Encargos e Créditos\".";
    }
    void nClientDataSetAfterPost() override
    {
        TnPatDMComSequence::nClientDataSetAfterPost();
        if (std::exchange(comprado, false))
            GetDetalhes(5)->Refresh(); // the invoices
        if (!std::exchange(corrigido, false))
            return;
        for (const int detalhe : {0, 1}) // accounts and configurations
            GetDetalhes(detalhe)->Refresh();
        if (nDMConexao.Interativo)
            nMessageDlg(aviso, mtInformation);
    }

private:
    bool corrigido = false, comprado = false;
    QString aviso;
};

/// An allocation or configuration is proposed for all of the asset, since its acquisition.
class TnPatDMDoBem : public TnPatDMComSequence {
protected:
    void nClientDataSetNewRecord() override
    {
        TnPatDMComSequence::nClientDataSetNewRecord();
        if (!DmMaster())
            return;
        for (const auto &[nome, doBem] : {std::pair{"CODIGOEMPRESA", "CODIGOEMPRESA"},
                                          {"DATAINICIAL", "DATAAQUISICAO"},
                                          {"QUANTIDADE", "QUANTIDADE"},
                                          {"VALOR", "VALOR"},
                                          {"VALORSOCIETARIO", "VALOR"}})
            if (TField *campo = nClientDataSet.FindField(nome))
                *campo = DmMaster()->Campo(doBem);
        if (TField *estab = nClientDataSet.FindField("CODIGOESTAB"))
            *estab = Selecao().Param("CodigoEstab");
    }
};

/// Movements, charges and credits know one account of an asset at a time.
class TnPatDMPatBemContaContabil : public TnPatDMDoBem {
protected:
    void nDataSetProviderBeforeUpdateRecord(TnDelta &linha, bool &aplicado) override
    {
        TnPatDMDoBem::nDataSetProviderBeforeUpdateRecord(linha, aplicado);
        if (linha.Kind == ukDelete || (linha.Kind == ukModify && !linha.Mudou("DATAINICIAL") && !linha.Mudou("DATAFINAL")))
            return;
        const TDateTime fim = linha.NewValue("DATAFINAL").AsDateTime();
        const auto outra = ExecutarSQL("select CONTACTB, DATAINICIAL from PATBEMCONTACONTABIL where CODIGOBEM = :BEM "
                                       "and CODIGOBEMCONTACONTABIL <> :LINHA and DATAINICIAL <= :FIM "
                                       "and (DATAFINAL is null or DATAFINAL >= :INICIO)",
                                       {linha.NewValue("CODIGOBEM"), linha.NewValue("CODIGOBEMCONTACONTABIL"),
                                        fim ? fim : EncodeDate(9999, 12, 31), linha.NewValue("DATAINICIAL")});
        if (!outra->IsEmpty())
            throw Exception(QString("O bem já está na conta %1 desde %2, e fica em uma conta de cada vez. Para mudá-lo de conta, use "
                                    "\"Transferir Bem\"; para ter cada parte em uma conta, \"Desmembrar Bem\".")
                                .arg((*outra)["CONTACTB"].AsString(), (*outra)["DATAINICIAL"].AsString()));
    }
};

class TnPatDMPatCfgBem : public TnPatDMDoBem {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnPatDMDoBem::DepoisConfigurar(form);
        for (const auto &[campo, aoLadoDe] : {std::pair{"TIPOCONFIGURACAO", "TIPODEPRECIACAO"},
                                              {"DATAFINAL", "DATAINICIAL"},
                                              {"VIDAUTIL", "PERCENTUALENCARGO"},
                                              {"PRODUCAOMENSALUNIDADES", "PRODUCAOTOTALUNIDADES"},
                                              {"VALORRESIDUAL", "VALORSOCIETARIO"},
                                              {"ENCARGOACUMULADO", "VALORRESIDUAL"}})
            form.AlinharFrame(campo, aoLadoDe);
        CriarDetalhe(Unidades, "CODIGOCFGBEM");
        ConfigurarCampo(nullptr);
    }
    void ConfigurarCampo(TField *campo) override
    {
        TnPatDMDoBem::ConfigurarCampo(campo);
        if (Trata(campo, "TIPODEPRECIACAO"))
            EdVisibleDetalhe(Unidades, Campo("TIPODEPRECIACAO").AsInteger() == nPatInterfaces::ntdUnidadeProduzida);
    }

protected:
    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override
    {
        TnPatDMDoBem::nDataSetProviderAfterUpdateRecord(linha);
        nPatServicos::TnPatServicos::AtualizarDataFinalCFGs(linha.NewValue("CODIGOBEM").AsInteger());
    }
    // The ends of the others may have moved.
    void nClientDataSetAfterPost() override { Refresh(); }
    void nClientDataSetAfterDelete() override { Refresh(); }

private:
    static constexpr const char *Unidades = "TnPatDMPatCfgBemUnidadeProduzida";
};

/// A corrected tax situation reaches the instalments that have the old one: each month keeps its own when they are made again.
class TnPatDMPatCfgDacon : public TnDMClientDataSet {
protected:
    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override
    {
        TnDMClientDataSet::nDataSetProviderAfterUpdateRecord(linha);
        if (linha.Kind != ukModify)
            return;
        using namespace nPatServicosDACON;
        const Variant bem = linha.NewValue("CODIGOBEM");
        const int64_t empresa = PegarValorCampo("PATBEM", "CODIGOEMPRESA", "CODIGOBEM = :BEM", {bem}).AsInteger();
        for (const auto &[tipo, coluna] : {std::pair{tcstPIS, "CDSITUATRIBUTPIS"}, {tcstCOFINS, "CDSITUATRIBUTCOFINS"}})
            if (linha.Mudou(coluna))
                TnPatServicosDACON::AtualizarCSTPisCofins({tipo, empresa, EncodeDate(1900, 1, 1), EncodeDate(9999, 12, 31),
                                                           linha.OldValue(coluna).AsInteger(), linha.NewValue(coluna).AsInteger(),
                                                           bem.AsString()});
    }
};

class TnPatDMPatGrupo : public TnDMClientDataSet {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        CriarDetalhe("TnPatDMPatGrupoDetalhe", "CODIGOGRUPO");
    }
};

/// Its codes count over all groups.
class TnPatDMPatGrupoDetalhe : public TnDMClientDataSet {
protected:
    void nClientDataSetNewRecord() override
    {
        TnDMClientDataSet::nClientDataSetNewRecord();
        Campo("CODIGODETALHE") = ReservarCodigos("PATGRUPODETALHE", "CODIGODETALHE");
    }
};

/// One customer's places have accounts of their own.
class TnPatDMLocalFisico : public TnDMClientDataSet {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        if (nPatSfuncoes_U::EhCalvessa())
            CriarDetalhe("TnPatDMContasDoLocal", ChavePrimaria());
    }
};

N_CLASSE(TnPatDMPatBem);
N_CLASSE(TnPatDMPatCfgBem);
N_CLASSE(TnPatDMPatCfgDacon);
N_CLASSE(TnPatDMPatBemContaContabil);
N_CLASSE_COMO(TnPatDMPatBemCentroCusto, TnPatDMDoBem);
N_CLASSE_COMO(TnPatDMPatBemLocalFisico, TnPatDMDoBem);
N_CLASSE(TnPatDMLocalFisico);
N_CLASSE(TnPatDMPatGrupo);
N_CLASSE(TnPatDMPatGrupoDetalhe);

}
