#include "nFisDMLctoFisDigCFOP_U.h"
#include "nFisServicosRetidoDuplicata_U.h"
#include "nServicoArquivoMorto.h"
#include "nUtil.h"
#include "nUtilDB.h"

using nFisServicosRetidoDuplicata_U::TnFisServicosRetidoDuplicata;

namespace nFisDMLctoFisSaiRetido_U {

/// More about an exit, guarded like the exit itself.
class TnDadosDaSaida : public nFisDMLctoFisDigCFOP_U::TnFisDMLctoFisDigCFOP {
public:
    TnDadosDaSaida() { VerificarApuracao = true; }

    QString GetOrigemLctoFis() const override { return "B"; }
    QString GetFieldNameChaveLctoFis() const override { return "CHAVELCTOFISSAI"; }
    QString GetFieldNameChaveNFe() const override { return {}; }
    QString GetTableNameDuplicata() const override { return {}; }
    QString GetFieldNameChaveDuplicata() const override { return {}; }
    QString GetFieldNameDuplicata() const override { return {}; }
    QString GetFieldNameSerieDuplicata() const override { return {}; }
    QString GetOrigemDuplicata() const override { return {}; }
    void ConfigurarActAuditarNF() override {}

    void ValidarDado() override
    {
        ChecarArquivoMorto();
        TnFisDMLctoFisDigCFOP::ValidarDado();
    }

protected:
    void nClientDataSetBeforeDelete() override
    {
        ChecarArquivoMorto();
        TnFisDMLctoFisDigCFOP::nClientDataSetBeforeDelete();
    }

private:
    void ChecarArquivoMorto() const
    {
        ServicoArquivoMorto().VerificaPeriodo(Campo("CODIGOEMPRESA").AsInteger(), Campo("DATALCTOFIS").AsDateTime());
    }
};

/// What its customer withholds.
class TnFisDMLctoFisSaiRetido : public TnDadosDaSaida {
public:
    /// They are keyed after the lines, which have posted the exit already: the customer owes that much less.
    TnFisDMLctoFisSaiRetido() { RefazerContabAlter = ContabilizarInclusao = ValidarRefazerContab = true; }

    void DataModuleCreate() override
    {
        TnDadosDaSaida::DataModuleCreate();
        EmCadaImposto([this](TField &campo, const QString &) {
            campo.Definicao.OnEnter = [this](TField &entrado) {
                if (IsSugerir() && IsCalcular(&entrado))
                    Sugerir({entrado.FieldName});
            };
        });
    }
    void ValidarDado() override
    {
        TnDadosDaSaida::ValidarDado();
        const auto dinheiro = [](double valor) { return Dinheiro(valor); };
        double soma = 0;
        for (const char *imposto : Impostos) {
            const TField &valor = Campo(QString("VALOR") + imposto);
            const TField *base = nClientDataSet.FindField(QString("BASECALCULO") + imposto);
            if (base && base->AsFloat() > 0 && valor.AsFloat() > base->AsFloat())
                throw EnField(valor,
                              QString("O imposto retido, de %1, é maior que a sua base, de %2.")
                                  .arg(dinheiro(valor.AsFloat()), dinheiro(base->AsFloat())));
            soma += valor.AsFloat();
        }
        const double total = PegarValorCampo("LCTOFISSAI", "VALORCONTABIL", "CODIGOEMPRESA = :EMPRESA and CHAVELCTOFISSAI = :CHAVE",
                                             {Campo("CODIGOEMPRESA").AsVariant(), Campo("CHAVELCTOFISSAI").AsVariant()})
                                 .AsFloat();
        if (RoundValor(soma) > total)
            throw Exception(QString("Os impostos retidos somam %1, e a saída é de %2.").arg(dinheiro(soma), dinheiro(total)));
    }

protected:
    void nClientDataSetNewRecord() override
    {
        TnDadosDaSaida::nClientDataSetNewRecord();
        if (PodeConfigurarVisual())
            Sugerir();
    }
    /// A corrected tax is compared with what was paid of it.
    void nDataSetProviderBeforeUpdateRecord(TnDelta &linha, bool &aplicado) override
    {
        TnDadosDaSaida::nDataSetProviderBeforeUpdateRecord(linha, aplicado);
        if (linha.Kind != ukModify)
            return;
        const int64_t empresa = linha.NewValue("CODIGOEMPRESA").AsInteger();
        for (const int64_t codigo : TnFisServicosRetidoDuplicata::MontarImpostosProcessar(empresa, true)) {
            const QString imposto = TnFisServicosRetidoDuplicata::GetDescrImposto(codigo);
            if (!linha.Mudou("VALOR" + imposto))
                continue;
            const double pago = PegarValorCampo("LCTOFISSAIRETIDOPAGAMENTO", "sum(VALOR)",
                                                "CODIGOEMPRESA = :EMPRESA and CHAVELCTOFISSAI = :CHAVE and TIPOIMPOSTO = :IMPOSTO",
                                                {empresa, linha.NewValue("CHAVELCTOFISSAI"), codigo})
                                    .AsFloat();
            linha.SetNewValue("SITUACAO" + imposto, pago <= 0 ? "1" : pago >= linha.NewValue("VALOR" + imposto).AsFloat() ? "3" : "2");
        }
    }
    /// It may be keyed or corrected after the instalments were received.
    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override
    {
        TnDadosDaSaida::nDataSetProviderAfterUpdateRecord(linha);
        const int64_t empresa = linha.OldValue("CODIGOEMPRESA").AsInteger(), saida = linha.OldValue("CHAVELCTOFISSAI").AsInteger();
        if (linha.Kind != ukInsert)
            for (const int64_t codigo : TnFisServicosRetidoDuplicata::MontarImpostosProcessar(empresa, false))
                if (linha.Kind == ukDelete || linha.Mudou("VALOR" + TnFisServicosRetidoDuplicata::GetDescrImposto(codigo)))
                    TnFisServicosRetidoDuplicata::DesfazerDosRecebimentos(empresa, saida, codigo);
        if (linha.Kind != ukDelete
            && TnFisServicosRetidoDuplicata::PagarPelosRecebimentos(linha.NewValue("CODIGOEMPRESA").AsInteger(),
                                                                    linha.NewValue("CHAVELCTOFISSAI").AsInteger()))
            DepoisDeGravar([this] { Refresh(); });
    }

private:
    static constexpr const char *Impostos[] = {"IRRF", "IRPJ", "PIS", "COFINS", "CSLL", "ISSQN", "INSS"};

    void EmCadaImposto(const std::function<void(TField &campo, const QString &imposto)> &fazer)
    {
        for (const QString imposto : Impostos)
            for (const char *coluna : {"BASECALCULO", "VALOR"})
                if (TField *campo = nClientDataSet.FindField(coluna + imposto))
                    fazer(*campo, imposto);
    }
    /// By the rates that the CFOPs of the exit's lines have; all fields, or these.
    void Sugerir(const QStringList &campos = {})
    {
        std::map<QString, double> somas;
        ParaCadaLinha(
            "select CODIGOCFOP, VALORCONTABILIMPOSTO from LCTOFISSAICFOP where CODIGOEMPRESA = :EMPRESA and CHAVELCTOFISSAI = :CHAVE",
            {Campo("CODIGOEMPRESA").AsVariant(), Campo("CHAVELCTOFISSAI").AsVariant()}, [&](TnSQLPreparado &linha) {
                EmCadaImposto([&](TField &campo, const QString &imposto) {
                    const int64_t cfop = linha.Valor(0).AsInteger();
                    const bool dosTres = InStrArray(imposto, {"PIS", "COFINS", "CSLL"});
                    const double aliquota = PegarConfigCFOPDouble(cfop, "ALIQ" + imposto + "RET");
                    if (aliquota > 0 && PegarConfigCFOPBoolean(cfop, "APURA" + (dosTres ? "PISCOFINSCSLL" : imposto) + "RET"))
                        somas[campo.FieldName] += linha.Valor(1).AsFloat() * (campo.FieldName.startsWith("VALOR") ? aliquota / 100 : 1);
                });
            });
        for (const auto &[nome, soma] : somas)
            if (campos.isEmpty() || campos.contains(nome))
                Campo(nome) = RoundValor(soma);
    }
};

N_CLASSE(TnFisDMLctoFisSaiRetido);

/// The work that it is for. Its contribution would count once for each.
class TnFisDMLctoFisSaiObra : public TnDadosDaSaida {
public:
    void ValidarDado() override
    {
        TnDadosDaSaida::ValidarDado();
        if (nClientDataSet.State() == dsInsert
            && PegarTemRegistro("LCTOFISSAIOBRA", "CODIGOEMPRESA = :EMPRESA and CHAVELCTOFISSAI = :CHAVE",
                                {Campo("CODIGOEMPRESA").AsVariant(), Campo("CHAVELCTOFISSAI").AsVariant()}))
            throw EnField("CODIGOOBRA", "Esta saída já tem a sua obra.");
    }
};
N_CLASSE(TnFisDMLctoFisSaiObra);

}
