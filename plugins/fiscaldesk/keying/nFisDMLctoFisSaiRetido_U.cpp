/*
 * Keys two kinds of record below an exit: the taxes that the customer withholds, and the work that
 * the exit is for. Both share a base that checks the archive before a row is validated or deleted.
 * For the taxes, LerLinhas fetches what the exit's lines give whenever a row is begun or edited,
 * and that map feeds the suggestions. When a corrected row is written, its paid state is worked
 * out from the payments, and after the write the receipts are settled anew.
 */
#include "nFisDMLctoFisDigCFOP_U.h"
#include "nFisRetidosDaSaida.h"
#include "nFisServicosRetidoDuplicata_U.h"
#include "nServicoArquivoMorto.h"
#include "nSugestoes.h"
#include "nUtil.h"
#include "nUtilDB.h"

using nFisRetidosDaSaida::Impostos;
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
        // The result isn't used, so a refusal can come only as an exception; it then stops the
        // validation or the deletion before the base has done anything.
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
        for (const QString imposto : Impostos) {
            const QString base = "BASECALCULO" + imposto, valor = "VALOR" + imposto;
            sugestoes.Seguir(base, {}, [this, base] { return PelasLinhas(base); });
            // A typed base takes its share of the tax: where the lines give 15 on 1000, a base of
            // 400 gets 15 * 400 / 1000 = 6. The full base takes the lines' own value, without a
            // division.
            sugestoes.Seguir(valor, {base}, [this, base, valor] {
                const double total = PelasLinhas(base).AsFloat(), desta = Campo(base).AsFloat();
                return desta == total ? PelasLinhas(valor) : RoundValor(Dividir(PelasLinhas(valor).AsFloat() * desta, total));
            });
            for (const QString &nome : {base, valor})
                Campo(nome).Definicao.OnEnter = [this](TField &campo) { Sugerir(campo.FieldName); };
        }
    }
    /// Its amounts are shown, and so they are stored.
    void IniciouNova() override
    {
        // The field gets its own value: nothing changes on screen, but the new row counts as
        // edited, and so is stored even if the person types nothing more.
        if (!dasLinhas.empty())
            Campo("CODIGOESTAB") = Campo("CODIGOESTAB").AsVariant();
    }
    void ValidarDado() override
    {
        TnDadosDaSaida::ValidarDado();
        const auto dinheiro = [](double valor) { return Dinheiro(valor); };
        double soma = 0;
        for (const char *imposto : Impostos) {
            const TField &valor = Campo(QString("VALOR") + imposto);
            // A tax without a base field, or with a base of zero, skips the comparison and still
            // counts in the sum.
            const TField *base = nClientDataSet.FindField(QString("BASECALCULO") + imposto);
            if (base && base->AsFloat() > 0 && valor.AsFloat() > base->AsFloat())
                throw EnField(valor,
                              QString("O imposto retido, de %1, é maior que a sua base, de %2.")
                                  .arg(dinheiro(valor.AsFloat()), dinheiro(base->AsFloat())));
            soma += valor.AsFloat();
        }
        // The exit's amount is read from its stored header. Taxes that add up to exactly that
        // amount pass.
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
        // The lines are read after the base has begun the row, because the search needs its
        // company, establishment and exit.
        LerLinhas();
        if (!nClientDataSet.IsEmpty()) // the exit has its row: this one can't stay
            dasLinhas.clear();
        // The map is sorted, so the BASECALCULO columns come before the VALOR ones, and a tax
        // finds its base filled.
        if (PodeConfigurarVisual())
            for (const auto &[coluna, valor] : dasLinhas)
                Sugerir(coluna);
    }
    void nClientDataSetBeforeEdit() override
    {
        TnDadosDaSaida::nClientDataSetBeforeEdit();
        // Read again here, as the lines may have changed since. This doesn't fill a stored row:
        // its fields are suggested when they are entered.
        LerLinhas();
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
            // 1 is nothing paid, 2 a part, 3 the whole: of 100, payments of 0, 40 and 100 give 1,
            // 2 and 3. A tax lowered to 40 with 40 paid becomes 3. Set before the update, it is
            // written along with the amount.
            linha.SetNewValue("SITUACAO" + imposto, pago <= 0 ? "1" : pago >= linha.NewValue("VALOR" + imposto).AsFloat() ? "3" : "2");
        }
    }
    /// It may be keyed or corrected after the instalments were received.
    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override
    {
        TnDadosDaSaida::nDataSetProviderAfterUpdateRecord(linha);
        // The old values, because a deleted row has no new ones; they are used for changes and
        // deletions alone.
        const int64_t empresa = linha.OldValue("CODIGOEMPRESA").AsInteger(), saida = linha.OldValue("CHAVELCTOFISSAI").AsInteger();
        // What the receipts had settled is undone first, and just for taxes whose amount changed
        // or whose row goes. PagarPelosRecebimentos then starts from the new amounts; when it
        // returns true, the window is read again, as the stored row may differ from what it shows.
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
    void LerLinhas()
    {
        dasLinhas = nFisRetidosDaSaida::PelasLinhas(Campo("CODIGOEMPRESA").AsInteger(), Campo("CODIGOESTAB").AsInteger(),
                                                    Campo("CHAVELCTOFISSAI").AsInteger());
    }
    // Null means that the lines give nothing for the column, which isn't the same as an amount of
    // 0.
    Variant PelasLinhas(const QString &coluna) const
    {
        const auto achada = dasLinhas.find(coluna);
        return achada == dasLinhas.end() ? Variant() : Variant(achada->second);
    }
    /// In a stored row an empty one says that nothing was withheld.
    void Sugerir(const QString &coluna)
    {
        if (dasLinhas.contains(coluna))
            sugestoes.Sugerir(coluna);
    }

    std::map<QString, double> dasLinhas; ///< what the rates of the exit's CFOPs give for the row that is being keyed
    TnSugestoes sugestoes{*this};
};

N_CLASSE(TnFisDMLctoFisSaiRetido);

/// The work that it is for. Its contribution would count once for each.
class TnFisDMLctoFisSaiObra : public TnDadosDaSaida {
public:
    void ValidarDado() override
    {
        TnDadosDaSaida::ValidarDado();
        // Asked for a new row alone: a stored one would find itself.
        if (nClientDataSet.State() == dsInsert
            && PegarTemRegistro("LCTOFISSAIOBRA", "CODIGOEMPRESA = :EMPRESA and CHAVELCTOFISSAI = :CHAVE",
                                {Campo("CODIGOEMPRESA").AsVariant(), Campo("CHAVELCTOFISSAI").AsVariant()}))
            throw EnField("CODIGOOBRA", "Esta saída já tem a sua obra.");
    }
};
N_CLASSE(TnFisDMLctoFisSaiObra);

}
