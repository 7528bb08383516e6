/*
 * Keeps the consultation of currencies and indexes and, derived from it, the registry that edits
 * them. A post is checked for a repeated kind and has its bank code padded; a deletion is refused
 * while the currency is in use. A repeated bank code is left for the database to catch, and
 * DoReconcileError turns that refusal into a message on the field. Outside the real-estate
 * product, each updated record also clears the currency caches.
 */
#include "nDMClientDataSet.h"
#include "nDireitoModulo.h"
#include "nPropriedades.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nVenSFuncoes_U.h"
#include "nZovMoedas.h"

using namespace nZovMoedas;

namespace nZovDMMoeda_U {

constexpr char nZovSTipoMoedaJaExiste[] = "Já existe outra moeda deste tipo!";
constexpr char nZovSMoedaRealNaoPodeRemovida[] = "A moeda nacional (Real) não pode ser excluída!";
constexpr char nZovSTipoMoedaJaExisteCaixa[] = "A moeda não pode ser excluída: há lançamentos de caixa em contas que a utilizam!";

/// Who would go on without the quotations, by product: the database keeps no reference of them.
constexpr struct {
    bool Imobiliario;
    // Usos completes the sentence "há %1!" in the refusal, so it is a plural in lower case.
    const char *Tabela, *Coluna, *Usos;
} SemReferencia[] = {{true, "VENDAPARCELARECEBERCABGERAR", "CODIGOMOEDAREAJUSTE", "parcelas de vendas reajustadas por ele"},
                     {true, "OBRAORCAMENTO", "CODIGOMOEDA", "orçamentos de obras que o usam"},
                     {false, "OPCAOISSQN", "CODIGOMOEDA", "opções de ISS que o usam"}};

/// The consultation of currencies. The real-estate product has kinds of its own.
class TnZovDCMoeda : public TnDMClientDataSet {
public:
    void ConfigurarTabela() override
    {
        TnDMClientDataSet::ConfigurarTabela();
        if (!EhImobiliario())
            return;
        // Skipping empty parts keeps a line break at the end of the text from becoming a nameless
        // kind.
        const QStringList tipos = nVenSFuncoes_U::NomesValoresTipoMoedaImobiliario().split("\r\n", Qt::SkipEmptyParts);
        AplicarPropriedade(Campo("TIPOMOEDA"), {"NomesValores", VariantList(tipos.begin(), tipos.end())});
        Campo("TIPOMOEDA").MaxValue = CUB;
    }
};

/// The registry of currencies and indexes. Code 0 is the national currency; only the general kind may repeat.
class TnZovDMMoeda : public TnZovDCMoeda {
public:
    QStringList PegarRelatorios() const override { return EhImobiliario() ? QStringList() : QStringList{"nZovRRMoeda"}; }

    void DepoisConfigurar(TnFormulario &form) override
    {
        TnZovDCMoeda::DepoisConfigurar(form);
        if (!EhImobiliario())
            form.CriarToolButton("Importar Moedas Site BCB", "Importar Moedas Site Banco Central do Brasil", "Ctrl+I",
                                 [this] {
                                     ExigirDireitoEm(*this, ndIncluir);
                                     ShowForm(ExigirDM("TnZovDPImportarMoedasSiteBCB"));
                                 })
                .Name = "nActAbrirImportacaoMoedas";
    }

    void ValidarDado() override
    {
        TnZovDCMoeda::ValidarDado();
        const TField &tipo = Campo("TIPOMOEDA");
        // From 2 (Selic) upwards a kind belongs to one currency, which lets PegarIndiceMensal find
        // an index by its kind. The row's own code is left out, or saving an existing index again
        // would find itself.
        if (tipo.AsInteger() >= Selic
            && PegarTemRegistro(tipo.Tabela, "TIPOMOEDA = :TIPO and CODIGOMOEDA <> :MOEDA", {tipo.Value(), Campo("CODIGOMOEDA").Value()}))
            throw EnField(tipo, nZovSTipoMoedaJaExiste);
    }

    TnReconcileAction DoReconcileError(TnDelta &linha, const std::exception &erro) override
    {
        const auto *recusa = dynamic_cast<const EDatabaseError *>(&erro);
        // Only a violation of a key whose name starts with UNQMOEDA is reworded; other errors pass
        // on with their own message.
        if (!recusa || !recusa->Objeto.startsWith("UNQMOEDA"))
            return TnZovDCMoeda::DoReconcileError(linha, erro);
        try { // the inherited handler keeps the exception that is being handled
            throw EnField("CODIGOBCB",
                          "Registro com esta chave já foi cadastrado! \nVerifique os lançamentos observando o campo chave: \n"
                          "Código Banco Central");
        } catch (const EnField &repetido) {
            return TnZovDCMoeda::DoReconcileError(linha, repetido);
        }
    }

protected:
    void nClientDataSetBeforePost() override
    {
        TnZovDCMoeda::nClientDataSetBeforePost();
        // The database compares the codes as texts, so the padding has to happen before the row is
        // written. An empty code stays empty instead of turning into "000", which a second
        // currency without a code would repeat.
        if (TField &codigo = Campo("CODIGOBCB"); !Trim(codigo.AsString()).isEmpty()) // "61" and "061" are one currency
            codigo = PreencherEsquerda(Trim(codigo.AsString()), 3);
    }
    void nClientDataSetBeforeDelete() override
    {
        TnZovDCMoeda::nClientDataSetBeforeDelete();
        const TField &moeda = Campo("CODIGOMOEDA");
        if (moeda.AsInteger() == 0)
            throw EnField(moeda, nZovSMoedaRealNaoPodeRemovida);
        // No day is given, so a movement on any date prevents the deletion.
        if (EhImobiliario() && TemCaixa(moeda.AsInteger()))
            throw EnField(moeda, nZovSTipoMoedaJaExisteCaixa);
        // Entries of the other product are skipped before their table is queried.
        for (const auto &[imobiliario, tabela, coluna, usos] : SemReferencia)
            if (imobiliario == EhImobiliario() && PegarTemRegistro(tabela, QString(coluna) + " = :MOEDA", {moeda.AsInteger()}))
                throw EnField(moeda, QString("O índice não pode ser excluído: há %1!").arg(usos));
    }

    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override
    {
        TnZovDCMoeda::nDataSetProviderAfterUpdateRecord(linha);
        if (!EhImobiliario())
            LimparCachesMoeda();
    }
};

N_CLASSE(TnZovDCMoeda);
N_CLASSE(TnZovDMMoeda);

}
