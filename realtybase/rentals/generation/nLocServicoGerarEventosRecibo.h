#pragma once
#include "nLocEntidadeRecibo.h"

/// The generators of a receipt's lines, each for one source. They work in memory, on a loaded property; nLocServicoRecibo runs them
/// in their order.
namespace nLocServicoGerarEventosRecibo {

using nLocEntidadeContrato::TAditamento;
using nLocObjValor::TEvento;
using nLocObjValorImovel::TLctoFixo;
using nLocObjValorImovel::TLctoProgramado;

class TServicoGerarEventosReciboBase {
public:
    TServicoGerarEventosReciboBase(nLocEntidadeRecibo::TRecibo &recibo, const nLocObjValor::ICalcularValorDia &calculo);
    virtual ~TServicoGerarEventosReciboBase() = default;

    /// For the first day of the month or, on a termination receipt, for the day on which the contract ends.
    void Gerar(TDateTime dataBase);

protected:
    virtual void DoGerar() = 0;

    /// One part alone; TnRateioValor shares out a whole.
    static double DivideValor(double percentual, double valor);
    QString GerarComentario(TDateTime inicio, TDateTime fim) const { return calculo.GerarComentario(base, inicio, fim); }
    /// Of a period that goes on.
    QString ComentarioDesde(TDateTime inicio) const { return GerarComentario(inicio, DataFinalAberta()); }
    /// Whether a period touches the month. One that begins on its 31st doesn't.
    bool ValidaPeriodoLcto(TDateTime inicio, TDateTime fim) const;
    const TAditamento *AditamentoVigente() const;
    /// Whether the tenant is in by that month; one who comes on its 31st isn't.
    bool ContratoIniciado() const;
    /// The office's fee on an entry that is credited to the owners; not rounded.
    double TaxaAdmin(zIriTipos::TnCobrancaTaxaAdm cobranca, const TEvento &evento, double valor) const;

    void CriarReciboEvento(int64_t pessoa, const TEvento &evento, zIriTipos::TTipoGrupoPessoa grupo, const QString &texto,
                           int64_t sequencia, double valor);
    /// Nothing for an event that neither charges nor credits tenants.
    void GravaInquilino(const TEvento &evento, const QString &texto, int64_t sequencia, double valor);
    /// Splits an amount among the owners. The first one comes last and takes what rounding has left.
    void GravaProprietario(const TEvento &evento, const QString &texto, int64_t sequencia, double valor);

    nLocEntidadeRecibo::TRecibo &recibo;
    const nLocObjValor::ICalcularValorDia &calculo;
    nLocEntidadeImovel::TImovel &imovel;
    const nLocEntidadeContrato::TContrato &contrato;
    const nLocObjValorImovel::TEmpresaConfiguracao &configuracao;
    TDateTime base, mes;

    void Avisar(const QString &aviso);
};

/// What comes every month: to the tenant while there is one, else to the owners.
class TServicoGerarEventosProgramado : public TServicoGerarEventosReciboBase {
public:
    using TServicoGerarEventosReciboBase::TServicoGerarEventosReciboBase;

private:
    void DoGerar() override;
    void GerarInquilino(const TLctoProgramado &lcto);
    void CobrarInquilino(const TLctoProgramado &lcto);
    void GerarVagoEntreContratos(const TLctoProgramado &lcto);
    void GerarVagoAposBaixa(const TLctoProgramado &lcto);
    void GerarProprietario(TLctoProgramado &lcto);

    TDateTime InicioContrato() const;
    bool ContratoValido() const { return AditamentoVigente() != nullptr; }
    bool EhInicioContrato() const;
    bool EhFimContrato() const { return recibo.Recisao == zIriTipos::dcSim; }
    /// The day in that month on which a contract was written off; on a termination receipt, none.
    TDateTime BaixaDoMes() const;
    bool HouveRecisao() const { return BaixaDoMes() != TDateTime(); }
};

/// The fixed entries of the month. Those that ask for a receipt of their own come only on a termination receipt.
class TServicoGerarEventosFixo : public TServicoGerarEventosReciboBase {
public:
    using TServicoGerarEventosReciboBase::TServicoGerarEventosReciboBase;

private:
    void DoGerar() override;
    virtual bool EhReciboValidoParaGerarLcto(const TLctoFixo &lcto) const { return !lcto.GerarReciboIsolado || recibo.Recisao; }
};

class TServicoGerarEventosFixoIsolado : public TServicoGerarEventosFixo {
public:
    using TServicoGerarEventosFixo::TServicoGerarEventosFixo;

private:
    bool EhReciboValidoParaGerarLcto(const TLctoFixo &lcto) const override { return lcto.GerarReciboIsolado && !recibo.Recisao; }
};

/// The contract's formulas, once over the tenant's lines so far and once over those of the owners.
class TServicoGerarEventosCalculado : public TServicoGerarEventosReciboBase {
public:
    using TServicoGerarEventosReciboBase::TServicoGerarEventosReciboBase;

private:
    void DoGerar() override;
};

/// Rent, bonus and termination fine; their transfer to the owners; and the office's fee, with that on the entries.
class TServicoGerarEventosContrato : public TServicoGerarEventosReciboBase {
public:
    using TServicoGerarEventosReciboBase::TServicoGerarEventosReciboBase;

private:
    void DoGerar() override;
    void GerarInquilino(const TAditamento &aditamento, const QString &comentario);
    void GerarProprietario(const TAditamento &aditamento, const QString &comentario);
    double GetValor(const TAditamento &aditamento, double valor) const;
};

}
