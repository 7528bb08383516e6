// Registries whose only code says what stands below them.
#include "nDMClientDataSet.h"
#include "nDMControleUsuario_U.h"
#include "nConfirma.h"
#include "nFisServicosRetidoDuplicata_U.h"
#include "nFisSfuncoesChaves_U.h"
#include "nFisSfuncoesContabilizacao_U.h"
#include "nFisSfuncoesDuplicatas_U.h"
#include "nServicoArquivoMorto.h"
#include "nUtil.h"
#include "nUtilDB.h"

using nDMControleUsuario_U::ControleUsuario;
using nFisServicosRetidoDuplicata_U::TnFisServicosRetidoDuplicata;

namespace nFisDMComDetalhes_U {

template <const auto &Detalhes> class TnComDetalhes : public TnDMClientDataSet {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        for (const char *detalhe : Detalhes)
            CriarDetalhe(detalhe, ChavePrimaria());
    }
};

constexpr const char *DoCFOP[] = {"TnFisDMCfgCFOP", "TnFisDMCFOPCompl", "TnFisDMCFOPRegra"},
                     *DaDuplicata[] = {"TnFisDMDuplicataSaiParcela"};

/// Who may not receive the duplicates of a day may not change them either. What is deleted takes its receipts and its accounting
/// entries along; the person is asked first.
template <class Base> class TnDeDuplicata : public Base {
public:
    void ValidarDado() override
    {
        Conferir();
        Base::ValidarDado();
    }

protected:
    using Base::Campo;

    void nClientDataSetBeforeEdit() override
    {
        Base::nClientDataSetBeforeEdit();
        Conferir();
    }
    void nClientDataSetBeforeDelete() override
    {
        Base::nClientDataSetBeforeDelete();
        Conferir();
        ConfirmarExclusao();
    }
    void nClientDataSetAfterPost() override
    {
        Base::nClientDataSetAfterPost();
        if (EhParcela() && this->PodeConfigurarVisual())
            ConferirSoma();
    }
    void nDataSetProviderBeforeUpdateRecord(TnDelta &linha, bool &aplicado) override
    {
        Base::nDataSetProviderBeforeUpdateRecord(linha, aplicado);
        if (linha.Kind != ukDelete)
            return;
        const Variant empresa = linha.OldValue("CODIGOEMPRESA"), estab = linha.OldValue("CODIGOESTAB"),
                      duplicata = linha.OldValue("CHAVEDUPLICATASAI");
        const QString parcela = EhParcela() ? linha.OldValue("NUMEROPARCELA").AsString() : QString();
        for (const bool definitivo : {true, false})
            nFisSfuncoes_U::ExcluirLctosContabilizados(
                empresa.AsInteger(), InicioChaveOrigem(estab.AsInteger(), duplicata.AsInteger(), parcela) + '%', definitivo, true);
        TnFisServicosRetidoDuplicata::DesfazerPagamentos({.CODIGOEMPRESA = empresa.AsInteger(),
                                                          .CODIGOESTAB = estab.AsInteger(),
                                                          .CHAVELCTOFISSAI = Duplicata({empresa, estab, duplicata})[0].AsInteger(),
                                                          .CHAVEDUPLICATASAI = duplicata.AsInteger(),
                                                          .NUMEROPARCELA = parcela});
    }

private:
    bool EhParcela() const { return this->nClientDataSet.FindField("NUMEROPARCELA"); }
    /// They may bear interest, or there is one too many.
    void ConferirSoma() const
    {
        const Variant saida =
            Duplicata({Campo("CODIGOEMPRESA").AsVariant(), Campo("CODIGOESTAB").AsVariant(), Campo("CHAVEDUPLICATASAI").AsVariant()})[0];
        const Variant valores = PegarValorCampo(
            "LCTOFISSAI S join DUPLICATASAI D on D.CODIGOEMPRESA = S.CODIGOEMPRESA and D.CHAVELCTOFISSAI = S.CHAVELCTOFISSAI "
            "join DUPLICATASAIPARCELA P on P.CODIGOEMPRESA = D.CODIGOEMPRESA and P.CODIGOESTAB = D.CODIGOESTAB "
            "and P.CHAVEDUPLICATASAI = D.CHAVEDUPLICATASAI",
            "sum(P.VALORPARCELA), max(S.VALORCONTABIL)", "S.CODIGOEMPRESA = :EMPRESA and S.CHAVELCTOFISSAI = :SAIDA",
            {Campo("CODIGOEMPRESA").AsVariant(), saida});
        if (const double soma = valores[0].AsFloat(), total = valores[1].AsFloat(); RoundValor(soma - total) > 0)
            nShowMessage(QString("As parcelas somam %1, e a saída é de %2.").arg(Dinheiro(soma), Dinheiro(total)));
    }
    /// Of its accounting entries; those of an instalment, where one is given.
    static QString InicioChaveOrigem(int64_t estab, int64_t duplicata, const QString &parcela)
    {
        const QString inicio = nFisSfuncoes_U::InicioChaveOrigemDup("F", duplicata, estab, -1);
        return parcela.isEmpty() ? inicio : inicio + nFisSfuncoes_U::FormatarParcela(parcela);
    }
    void ConfirmarExclusao() const
    {
        const int64_t empresa = Campo("CODIGOEMPRESA").AsInteger(), estab = Campo("CODIGOESTAB").AsInteger();
        const Variant duplicata = Campo("CHAVEDUPLICATASAI").AsVariant();
        const QString parcela = EhParcela() ? Campo("NUMEROPARCELA").AsString() : QString();
        TFieldsWhere onde;
        onde.Add("CODIGOEMPRESA", empresa);
        onde.Add("CODIGOESTAB", estab);
        onde.Add("CHAVEDUPLICATASAI", duplicata);
        if (!parcela.isEmpty())
            onde.Add("NUMEROPARCELA", parcela);
        const Variant pagos = PegarValorCampo("DUPLICATASAIPGTO", "count(*), min(DATAPGTO), max(DATAPGTO)", onde.Condicao, onde.Valores);
        if (pagos[0].AsInteger() > 0) {
            ControleUsuario().ChecarLimiteUsuarioLctoFis(empresa, estab, pagos[1].AsDateTime(), pagos[2].AsDateTime(), true);
            if (!ConfirmaSemVolta(QString("Esta %1 já foi paga. Deseja excluir também os %2 pagamento(s)?")
                                      .arg(EhParcela() ? "parcela" : "duplicata", pagos[0].AsString())))
                Abort();
        }
        const TDateTime data = Duplicata({empresa, estab, duplicata})[1].AsDateTime();
        if (!nFisSfuncoes_U::ValidarExclusaoDuplicParcPgto(empresa, estab, data, InicioChaveOrigem(estab, duplicata.AsInteger(), parcela),
                                                           true))
            Abort();
    }
    /// The exit's key and the duplicate's date.
    static Variant Duplicata(const VariantList &chave)
    {
        return PegarValorCampo("DUPLICATASAI", "CHAVELCTOFISSAI, DATALCTOFIS",
                               "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and CHAVEDUPLICATASAI = :CHAVE", chave);
    }
    void Conferir() const
    {
        const TField *propria = this->nClientDataSet.FindField("DATALCTOFIS");
        const TDateTime gravada =
            Duplicata({Campo("CODIGOEMPRESA").AsVariant(), Campo("CODIGOESTAB").AsVariant(), Campo("CHAVEDUPLICATASAI").AsVariant()})[1]
                .AsDateTime();
        for (const TDateTime data : {gravada, propria ? propria->AsDateTime() : gravada}) {
            if (!data)
                continue;
            const int64_t empresa = Campo("CODIGOEMPRESA").AsInteger();
            ServicoArquivoMorto().VerificaPeriodo(empresa, data);
            ControleUsuario().ChecarLimiteUsuarioLctoFis(empresa, Campo("CODIGOESTAB").AsInteger(), data, data, true);
        }
    }
};

N_CLASSE_COMO(TnFisDMCFOP, TnComDetalhes<DoCFOP>);
N_CLASSE_COMO(TnFisDMDuplicataSai, TnDeDuplicata<TnComDetalhes<DaDuplicata>>);
N_CLASSE_COMO(TnFisDMDuplicataSaiParcela, TnDeDuplicata<TnDMClientDataSet>);

}
