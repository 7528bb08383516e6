/*
 * Keys the lines of an entry or exit by CFOP; one template serves both sides, and its flag picks
 * the tables and the range of CFOPs. The fields form a chain: Sugestao works out each one from the
 * CFOP's settings and the fields before it, when the field is entered or a new line is validated.
 * ValidarDado fills what is empty, refuses what can't stand, and leaves the comparison with the
 * document's total until after the save. A changed CFOP or rate is then carried into the tables
 * that name the line by them.
 */
#include "nFisDMControleRegra_U.h"
#include "nFisDMLctoFisCabecalho_U.h"
#include "nFisRetidosDaSaida.h"
#include "nFisSfuncoesCampos_U.h"
#include "nDialogos.h"
#include "nSugestoes.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include <QScopeGuard>

using namespace nFisSfuncoes_U;

namespace nFisDMLctoFisCFOP_U {

/// A document's lines by CFOP, below it or from the menu. The CFOP's settings suggest what an empty field gets.
template <bool Saida> class TnLinhas : public nFisDMLctoFisCabecalho_U::TnFisDMLctoFisLado<Saida> {
    using Base = nFisDMLctoFisCabecalho_U::TnFisDMLctoFisLado<Saida>;
    using Base::Campo;

public:
    QString GetOrigemLctoFis() const override { return Saida ? "B" : "A"; }
    void ConfigurarActAuditarNF() override {}

    void DataModuleCreate() override
    {
        Base::DataModuleCreate();
        this->RefazerContabAlter = this->ContabilizarInclusao = this->ValidarRefazerContab = true;
        TField &cfop = Campo("CODIGOCFOP");
        cfop.OnSetText = [](TField &campo, const QString &texto) { CODIGOCFOPSetText(campo, texto, Saida ? tcSaida : tcEntrada); };
        // The comparison is one of text, so the first character decides: 1102 comes before '5' and
        // is offered for entries, 5102 comes after it and is offered for exits. ValidarDado splits
        // typed codes in the same way.
        cfop.Definicao.OnFiltrarLink = [](const TField &, QString &condicao) {
            Add(condicao, QString("cast(t_t.CODIGOCFOP as varchar(10)) %1 '5'").arg(Saida ? ">=" : "<"), " and ");
        };
        sugestoes.Adiar = true;
        const auto seguir = [this](const char *nome, const QStringList &fontes,
                                   TnSugestoes::TnSeGravada seGravada = TnSugestoes::Perguntar) {
            sugestoes.Seguir(nome, fontes, [this, nome] { return Sugestao(nome); }, seGravada);
        };
        // Each field names as sources just the CFOP, the document's key and fields registered
        // above it, so the chain has no circle: amount and type give the base, base and rate give
        // the tax, and what the base leaves goes to the last two amounts. A new source has to keep
        // to that order.
        seguir("TIPOIMPOSTO", {"CODIGOCFOP"});
        seguir("VALORCONTABILIMPOSTO", {this->GetFieldNameChaveLctoFis()});
        seguir("BASECALCULOIMPOSTO", {"CODIGOCFOP", "TIPOIMPOSTO", "VALORCONTABILIMPOSTO"});
        seguir("ALIQIMPOSTO", {"CODIGOCFOP", "TIPOIMPOSTO"});
        seguir("VALORIMPOSTO", {"BASECALCULOIMPOSTO", "ALIQIMPOSTO"});
        seguir("ISENTASIMPOSTO", {"CODIGOCFOP", "TIPOIMPOSTO", "VALORCONTABILIMPOSTO", "BASECALCULOIMPOSTO"});
        seguir("OUTRASIMPOSTO", {"CODIGOCFOP", "VALORCONTABILIMPOSTO", "BASECALCULOIMPOSTO", "ISENTASIMPOSTO"});
        seguir("CODIGOTABCTBFIS", {"CODIGOCFOP"}, TnSugestoes::SemPerguntar);
        for (const char *nome : Sugeridos)
            Campo(nome).Definicao.OnEnter = [this](TField &campo) {
                if (this->IsSugerir())
                    Sugerir(campo);
            };
    }
    void AntesConfigurar(TnFormulario &form) override
    {
        Base::AntesConfigurar(form);
        // With no master above it, the window came from the menu, and has to see to the document's
        // header itself.
        this->AcessoMenu = this->CriarCabecalhoNota = !this->DmMaster();
    }

    /// The document's values, with this line's amount.
    void PrepararValorRegra() override
    {
        // The rule object is shared, so the document is loaded afresh and then overlaid: for a
        // line of 300 in a document of 1000, a formula that reads vlrContabil gets 300. Calcular
        // clears it again.
        auto &regra = nFisDMControleRegra_U::ControleRegra();
        regra.CarregarLcto(Campo("CODIGOEMPRESA").AsInteger(), GetOrigemLctoFis(), this->Chave().AsInteger());
        regra.cdsLcto.Edit();
        for (const QString &variavel : {QString("vlrContabil"), "vlrCont" + Imposto()})
            regra.cdsLcto[variavel] = Campo("VALORCONTABILIMPOSTO");
        regra.cdsLcto.Post();
    }
    void ValidarDado() override
    {
        if (const QString cfop = Campo("CODIGOCFOP").AsString(); !cfop.isEmpty() && (cfop >= "5") != Saida)
            throw EnField("CODIGOCFOP", QString("Esta natureza não é de %1.").arg(this->GetTextoLcto().toLower()));
        // One pass is enough, because Sugeridos has the sources before what is worked out from
        // them. What is still empty after its suggestion becomes 0, but the accounting table stays
        // null, as Sugestao leaves it when the CFOP has none.
        if (this->nClientDataSet.State() == dsInsert && !Campo("CODIGOCFOP").IsNull())
            for (const char *nome : Sugeridos)
                if (TField &campo = Campo(nome); Sugerir(campo), campo.IsNull() && nome != QString("CODIGOTABCTBFIS"))
                    campo = 0; // emptied on purpose
        if (!this->Importacao()) {
            ExigirNaoCancelada();
            ExigirOutraLinha();
        }
        Base::ValidarDado();
        sugestoes.Oferecer(); // a closed period needs no question
        if (!this->Importacao())
            ConferirImposto();
        const TField &valor = Campo("VALORCONTABILIMPOSTO");
        // The flag is worked out now and carried along, as it needs the state and the old value of
        // the edit; the sum can be compared only when the row is stored.
        if (this->PodeConfigurarVisual())
            this->DepoisDeGravar([this, corrigida = this->nClientDataSet.State() != dsInsert && valor.AsVariant() != valor.OldValue()] {
                ConferirSoma(corrigida);
            });
        // Who has just had the line's own tax worked out again wants that of the whole exit.
        AcompanharRetidos(this->nClientDataSet.State() == dsEdit
                          && std::ranges::any_of(Calculados, [&](auto nome) { return Valor(nome) != Campo(nome).OldValue().AsFloat(); }));
    }

protected:
    void nClientDataSetBeforeDelete() override
    {
        Base::nClientDataSetBeforeDelete();
        AcompanharRetidos(false);
    }
    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override
    {
        Base::nDataSetProviderAfterUpdateRecord(linha);
        if (linha.Kind == ukModify && (linha.Mudou("CODIGOCFOP") || linha.Mudou("ALIQIMPOSTO")))
            LevarImportados(linha);
    }

private:
    static constexpr const char *Sugeridos[] = {"TIPOIMPOSTO",  "VALORCONTABILIMPOSTO", "BASECALCULOIMPOSTO", "ALIQIMPOSTO",
                                                "VALORIMPOSTO", "ISENTASIMPOSTO",       "OUTRASIMPOSTO",      "CODIGOTABCTBFIS"};
    /// What an import has stored for a line names it by its CFOP and rate, or by its CFOP alone, which other lines may have too.
    static void LevarImportados(const TnDelta &linha)
    {
        const QString lado = Saida ? "SAI" : "ENT", chave = "CHAVELCTOFIS" + lado,
                      doCFOP = "CODIGOEMPRESA = :EMPRESA and " + chave + " = :CHAVE and CODIGOCFOP = :ANTES";
        const VariantList antiga{linha.OldValue("CODIGOEMPRESA"), linha.OldValue(chave), linha.OldValue("CODIGOCFOP")};
        const Variant cfop = linha.NewValue("CODIGOCFOP");
        for (const auto &[filha, aliquota] : {std::pair{"SUBTRIBUT", "ALIQIMPOSTOCFOP"},
                                              {"FUNRURAL", "ALIQIMPOSTOCFOP"},
                                              {"COMPL", "ALIQIMPOSTO"},
                                              {"SPEDC191", "ALIQIMPOSTO"}}) {
            const QString tabela = "LCTOFIS" + lado + filha;
            if (!TabelaCampoExiste(tabela, aliquota))
                continue;
            // The values go in the order of the markers: new CFOP and rate, then company, key and
            // old CFOP, and the old rate last. A line of 5102 at 18 corrected to 5405 at 0 takes
            // along the rows of 5102 at 18; those of 5102 at 12 stay.
            VariantList valores{cfop, linha.NewValue("ALIQIMPOSTO")};
            valores.insert(valores.end(), antiga.begin(), antiga.end());
            valores.push_back(linha.OldValue("ALIQIMPOSTO"));
            ExecutarSQLDireto(
                QString("update %1 set CODIGOCFOP = :CFOP, %2 = :NOVA where %3 and %2 = :ALIQUOTA").arg(tabela, aliquota, doCFOP), valores);
        }
        // These tables are matched without a rate. The line itself is stored with its new CFOP by
        // now, so a hit is another line: with 5102 at 18 and at 12, correcting the first leaves
        // the rows to the second. When the last 5102 goes, they move with it.
        if (linha.Mudou("CODIGOCFOP") && !PegarTemRegistro("LCTOFIS" + lado + "CFOP", doCFOP, antiga))
            for (const char *filha : {"PISCOFINS", "PRODUTO"})
                UpDateValorCampo("LCTOFIS" + lado + filha, "CODIGOCFOP", cfop, doCFOP, antiga);
    }
    TnSugestoes sugestoes{*this};
    static constexpr const char *Calculados[] = {"BASECALCULOIMPOSTO", "VALORIMPOSTO", "ISENTASIMPOSTO", "OUTRASIMPOSTO"};
    double Valor(const char *nome) const { return Campo(nome).AsFloat(); }
    // The helper is built at once, while the change is still pending, and executed after the save.
    // Entries, imports and calls without a window go without it.
    void AcompanharRetidos(bool semPerguntar)
    {
        if (Saida && this->PodeConfigurarVisual() && !this->Importacao())
            this->DepoisDeGravar(
                [semPerguntar, retidos = nFisRetidosDaSaida::TnAcompanharLinhas(*this)] { retidos.Executar(semPerguntar); });
    }
    /// A colleague may have cancelled it while its window was open here.
    void ExigirNaoCancelada() const
    {
        const QString lado = Saida ? "SAI" : "ENT";
        // Asked just for a line that has some amount, so lines that a cancellation has emptied can
        // still be saved. It reads the stored header, not the copy in this window.
        if ((Valor("VALORCONTABILIMPOSTO") != 0 || std::ranges::any_of(Calculados, [&](auto nome) { return Valor(nome) != 0; }))
            && PegarTemRegistro("LCTOFIS" + lado, "CODIGOEMPRESA = :EMPRESA and CHAVELCTOFIS" + lado + " = :CHAVE and CANCELADA = '1'",
                                {Campo("CODIGOEMPRESA").AsVariant(), Campo("CHAVELCTOFIS" + lado).AsVariant()}))
            throw EnField("VALORCONTABILIMPOSTO", "Uma nota cancelada não tem valor.");
    }
    /// A document has one line for each CFOP and rate.
    void ExigirOutraLinha() const
    {
        // The type of tax belongs to the key too. A stored line with these columns unchanged would
        // find itself, so it returns early; once one of them differs, its stored row no longer
        // matches. With the same tax, 5102 at 12 may stand beside 5102 at 18, but not a second one
        // at 18.
        const auto colunas = {"CODIGOCFOP", "TIPOIMPOSTO", "ALIQIMPOSTO"};
        if (this->nClientDataSet.State() != dsInsert
            && std::ranges::all_of(colunas, [&](auto nome) { return Campo(nome).AsVariant() == Campo(nome).OldValue(); }))
            return;
        const QString lado = Saida ? "SAI" : "ENT";
        VariantList chave{Campo("CODIGOEMPRESA").AsVariant(), Campo("CHAVELCTOFIS" + lado).AsVariant()};
        for (const char *nome : colunas)
            chave.push_back(Campo(nome).AsVariant());
        if (PegarTemRegistro("LCTOFIS" + lado + "CFOP",
                             "CODIGOEMPRESA = :EMPRESA and CHAVELCTOFIS" + lado
                                 + " = :CHAVE and CODIGOCFOP = :CFOP and TIPOIMPOSTO = :TIPO and ALIQIMPOSTO = :ALIQUOTA",
                             chave))
            throw EnField(
                "CODIGOCFOP",
                QString("A natureza %1 com a alíquota de %2 % já tem uma linha neste documento. Cancele esta, e some o valor àquela.")
                    .arg(Campo("CODIGOCFOP").AsString(), Dinheiro(Valor("ALIQIMPOSTO"))));
    }
    /// A tax is never more than its base. Documents round each item, so it may be some cents off its rate. A credit of the month, as for
    /// fixed assets, has neither.
    void ConferirImposto() const
    {
        // Within ten cents nothing is said: a base of 1000 at 18 gives 180, so 180.05 passes and
        // 180.20 brings the message.
        constexpr double Centavos = 0.1;
        const TField &imposto = Campo("VALORIMPOSTO");
        const double base = Valor("BASECALCULOIMPOSTO"), calculado = RoundValor(base * Valor("ALIQIMPOSTO") / 100);
        const auto dinheiro = [](double valor) { return Dinheiro(valor); };
        const bool mudou = std::ranges::any_of(std::array{"VALORIMPOSTO", "BASECALCULOIMPOSTO", "ALIQIMPOSTO"},
                                               [&](const char *nome) { return Campo(nome).AsVariant() != Campo(nome).OldValue(); });
        if (!mudou || (base == 0 && Valor("ALIQIMPOSTO") == 0))
            return;
        if (base > 0 && imposto.AsFloat() > base)
            throw EnField(imposto,
                          QString("O imposto, de %1, é maior que a sua base, de %2.").arg(dinheiro(imposto.AsFloat()), dinheiro(base)));
        if (this->PodeConfigurarVisual() && std::abs(calculado - imposto.AsFloat()) > Centavos)
            nShowMessage(QString("O imposto é de %1, e a base de %2 com a alíquota de %3 % daria %4.")
                             .arg(dinheiro(imposto.AsFloat()), dinheiro(base), dinheiro(Valor("ALIQIMPOSTO")), dinheiro(calculado)));
    }
    /// Further lines may come as long as there is a rest; a corrected one should fit the others.
    void ConferirSoma(bool corrigida) const
    {
        const QString lado = Saida ? "SAI" : "ENT", doDocumento = "CODIGOEMPRESA = :EMPRESA and CHAVELCTOFIS" + lado + " = :CHAVE";
        const VariantList chave{Campo("CODIGOEMPRESA").AsVariant(), Campo("CHAVELCTOFIS" + lado).AsVariant()};
        // The sum has this line in it by now. In a document of 1000, a new line of 600 leaves -400
        // and stays silent, the same as a correction brings the message, and a sum of 1100 brings
        // it in both cases. Rounding keeps tiny binary remainders from counting.
        const double total = PegarValorCampo("LCTOFIS" + lado, "VALORCONTABIL", doDocumento, chave).AsFloat(),
                     soma = PegarValorCampo("LCTOFIS" + lado + "CFOP", "sum(VALORCONTABILIMPOSTO)", doDocumento, chave).AsFloat(),
                     sobra = RoundValor(soma - total);
        if (sobra > 0 || (corrigida && sobra != 0))
            nShowMessage(QString("As naturezas somam %1, e o documento é de %2.").arg(Dinheiro(soma), Dinheiro(total)));
    }
    // Type 1 gives ICMS, 2 and 3 give ISS, and an empty type reads as 0 and gives ICMS. The result
    // completes names of settings and variables, such as CfgAliqICMS.
    QString Imposto() const { return Valor("TIPOIMPOSTO") > 1 ? "ISS" : "ICMS"; }

    double Calcular(const QString &formula)
    {
        // Others who ask for the document must not find this line's amount.
        const auto fim = qScopeGuard([] { nFisDMControleRegra_U::ControleRegra().LimparLcto(); });
        return this->ExecutarFormula(formula);
    }
    void Sugerir(TField &campo)
    {
        if (!Campo("CODIGOCFOP").IsNull())
            sugestoes.Sugerir(campo.FieldName);
    }
    Variant Sugestao(const QString &nome)
    {
        if (nome == "VALORCONTABILIMPOSTO") {
            // The line's stored amount is added back, so that it doesn't count against itself:
            // with 1000 in the document, 700 from the call and 200 stored here, 1000 - 700 + 200
            // suggests 500.
            this->CarregarNF(this->Chave().AsInteger());
            return RoundValor(this->ValorContabil - this->SugerirBaseCalcValorICMSprop(nome) + Campo(nome).OldValue().AsFloat());
        }
        const TField &cfop = Campo("CODIGOCFOP"), &tipo = Campo("TIPOIMPOSTO");
        if (cfop.IsNull())
            return {};
        const double semBase = RoundValor(Valor("VALORCONTABILIMPOSTO") - Valor("BASECALCULOIMPOSTO"));
        // 1 stands for ICMS, 2 for ISS alone and 3 for both; a CFOP with neither gets 1.
        if (nome == "TIPOIMPOSTO")
            return !this->PegarConfigCFOPBoolean("ApuraISS") ? 1 : this->PegarConfigCFOPBoolean("ApuraICMS") ? 3 : 2;
        if (nome == "BASECALCULOIMPOSTO") {
            const QString regra = Trim(this->PegarConfigCFOPString("CfgRegraBase" + Imposto()));
            // No tax, no base. Without a rule the base is the line's whole amount, and a rule is
            // run as a formula.
            return !this->PegarConfigCFOPBoolean("Apura" + Imposto()) ? 0
                : regra.isEmpty()                                     ? Valor("VALORCONTABILIMPOSTO")
                                                                      : Calcular(regra);
        }
        if (nome == "ALIQIMPOSTO") {
            const double dele = this->PegarConfigCFOPDouble("CfgAliq" + Imposto());
            // In a stored line, a corrected CFOP that has the same tax, but names no rate, leaves the one that is there.
            const bool fica = dele == 0 && this->nClientDataSet.State() == dsEdit && cfop.AsVariant() != cfop.OldValue()
                && tipo.AsVariant() == tipo.OldValue() && this->PegarConfigCFOPBoolean("Apura" + Imposto());
            // A stored 18 stays when 5102 becomes a CFOP with the same tax and a rate of 0; one
            // that names 12 gives 12.
            return fica ? Campo(nome).OldValue() : dele;
        }
        if (nome == "VALORIMPOSTO")
            return RoundValor(Valor("BASECALCULOIMPOSTO") * Valor("ALIQIMPOSTO") / 100);
        // What a typed base leaves of a corrected amount is known to the person alone.
        if (this->nClientDataSet.State() == dsEdit && Campo(nome).OldValue().AsFloat() == 0
            && Campo("BASECALCULOIMPOSTO").AsVariant() == Campo("BASECALCULOIMPOSTO").OldValue() && nome != "CODIGOTABCTBFIS")
            return 0;
        // What the base leaves goes to one of two fields. With an amount of 1000 and a base of
        // 600, setting 1 puts 400 here and leaves 0 for OUTRASIMPOSTO; another setting does the
        // reverse. A base above the amount gives 0, not a negative.
        if (nome == "ISENTASIMPOSTO")
            return this->PegarConfigCFOPInteger("CfgDestinoDif" + Imposto()) == 1 ? std::max(semBase, 0.0) : 0;
        if (nome == "OUTRASIMPOSTO")
            return std::max(RoundValor(semBase - Valor("ISENTASIMPOSTO")), 0.0);
        // The posting adds the tables that the CFOP has for its taxes.
        const int64_t tabela = this->PegarConfigCFOPInteger("CODIGOTABCTBFISVLRCONTABIL");
        return tabela ? Variant(tabela) : Variant();
    }
};

N_CLASSE_COMO(TnFisDMLctoFisEntCFOP, TnLinhas<false>);
N_CLASSE_COMO(TnFisDMLctoFisSaiCFOP, TnLinhas<true>);

}
