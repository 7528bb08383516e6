// The federal and state registrations of suppliers and customers are checked, and corrected where that can be done.
#include "nComandosDoGrid.h"
#include "nDMClientDataSet.h"
#include "nDMPowerParamGrid.h"
#include "nDialogos.h"
#include "nSQLTexto.h"
#include "nSemControles.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInscr.h"
#include "nUtilMascara.h"
#include "nUtilPessoa_U.h"
#include "nZovManutencao.h"
#include "nZovSMensagens.h"

namespace nZovDPVerificarPessoa_U {

using namespace nZovManutencao;

/// Writes its corrections at the end, all or none.
class TnZovDPVerificarPessoa : public TnDMPowerParamGrid, public IComandosDoGrid {
public:
    void DataModuleCreate() override
    {
        // The rows of the grid are messages made by the run and are never written back, so no log
        // of changes is needed.
        nDBGrid.Pesquisa = nClientDataSet.nLogChanges = false;
        nDBGrid.OnDblClick = [this] { AbrirPessoa(); };
        // Sorts by the index of the analysis: state problems 1, their summary 3, federal problems
        // 5, their summary 7. The state part thus stands on top although it is checked last.
        nClientDataSet.SetIndexFieldNames("Indice;CodigoPessoa");
    }
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMPowerParamGrid::DepoisConfigurar(form);
        // Lets the notice in AbrirPessoa appear once more for the newly configured form.
        avisou = false;
        form.CriarToolButton("Pessoa", "Cadastro de Pessoas", "Ctrl+Enter", [this] { AbrirPessoa(); });
    }
    std::vector<TnItemPopup> PopupMenu() override
    {
        return {{"Abrir Cadastro do Lançamento", "Ctrl+Enter", [this] { AbrirPessoa(); }}};
    }
    bool nDBGridKeyDown(const TnTeclaGrid &) override { return false; }
    bool nDBGridKeyUp(const TnTeclaGrid &) override { return false; }

    void Executar() override
    {
        const bool federal = Param("pInscrFederal").AsBoolean(), estadual = Param("pInscrEstad").AsBoolean();
        if (!federal && !estadual)
            throw EnParam("pInscrFederal", "Selecione alguma das opções de verificação.");
        const QString estado = Trim(Param("pSiglaEstado").AsString());
        // One data set serves both checks, so the second sees what the first has corrected, stored
        // or not.
        pessoas = ExecutarSQL(
            "select CODIGOPESSOA, NOMEPESSOA, TIPOINSCR, INSCRFEDERAL, SIGLAESTADO, PRODUTRURAL, INSCRPROD, INSCRESTAD, SEQUENCIA from PESSOA"
            + (estado.isEmpty() ? "" : " where SIGLAESTADO = " + ValorParaSQL(estado)) + " order by CODIGOPESSOA");
        // Numbers remembered from an earlier run may no longer match the table.
        sequencias.clear();
        const TnSemControles semControles(nClientDataSet);
        nClientDataSet.EmptyDataSet();
        // Has to come before the state check: it may change TIPOINSCR, and that decides which
        // column holds the state registration. A CNPJ typed as CPF becomes type 2 here and is then
        // checked by INSCRESTAD.
        if (federal)
            Verificar(Federal, &TnZovDPVerificarPessoa::VerificarFederal);
        if (estadual)
            Verificar(Estadual, &TnZovDPVerificarPessoa::VerificarEstadual);
        // Sends the corrections collected in memory. In the immediate variant Alterar has already
        // sent them or taken them back, so nothing is left to write here.
        if (pessoas->ApplyUpdates() > 0) {
            nClientDataSet.EmptyDataSet(); // it counts corrections that weren't stored
            throw Exception(pessoas->UltimoErro);
        }
        pessoas.reset();
        if (Corrige())
            PessoasMudaram();
        nClientDataSet.First();
    }

protected:
    // Set by the derived class. It makes Alterar write each change at once and Verificar move on
    // its transactions from person to person.
    bool imediato = false;

private:
    struct TnAnalise {
        const char *Nome, *Plural;
        int Indice; ///< of its problems; its summary comes behind them
    };
    static constexpr TnAnalise Estadual{"Inscrição Estadual", "Inscrições Estaduais", 1},
        Federal{"Inscrição Federal", "Inscrições Federais", 5};
    // Neither member set means that nothing had to be done; a corrected registration has no
    // problem text, and one with a text isn't counted as corrected.
    struct TnResultado {
        QString Problema; ///< empty for a registration that is valid now
        bool Corrigida = false;
    };

    // Each call of Alterar depends on this, so a run that just checks leaves the persons as they
    // are.
    bool Corrige() const { return Param("pTipo").AsInteger() == 2; }
    TField &Pessoa(const char *coluna) const { return (*pessoas)[coluna]; }

    // Runs one check over the persons, lists the problems and closes with the summary rows. The
    // check itself is passed as a pointer to a method, which reads the current record of pessoas.
    void Verificar(const TnAnalise &analise, TnResultado (TnZovDPVerificarPessoa::*verificar)())
    {
        int invalidas = 0, corrigidas = 0;
        Progresso().ConfigurarProgressoTotal(*pessoas, "Processando os Fornecedores e Clientes");
        TnTransacoesJuntas juntas;
        pessoas->ForEach([&] {
            // Without immediate writing nothing goes to the database inside this loop.
            if (imediato)
                juntas.Proxima();
            Progresso().IncProgressoTotal();
            const TnResultado resultado = (this->*verificar)();
            corrigidas += resultado.Corrigida;
            // A corrected person shows up in the count alone and gets no row.
            if (resultado.Problema.isEmpty())
                return;
            ++invalidas;
            nClientDataSet.AppendRecord({analise.Nome, Pessoa("CODIGOPESSOA").AsVariant(),
                                         Pessoa("NOMEPESSOA").AsString() + ": " + resultado.Problema, analise.Indice});
        });
        juntas.Concluir();
        // Summary rows carry no person code, by which AbrirPessoa knows that there is nothing to
        // open.
        const auto resumir = [&](const QString &texto) { nClientDataSet.AppendRecord({analise.Nome, {}, texto, analise.Indice + 2}); };
        if (invalidas > 0)
            resumir(QString("%1 Inválidas: %2").arg(analise.Plural).arg(invalidas));
        if (corrigidas > 0)
            resumir(QString("%1 Corrigidas: %2").arg(analise.Plural).arg(corrigidas));
        // With 3 invalid and 2 corrected there are two summary rows above and none here; with 0
        // and 0 there is just this one.
        if (invalidas + corrigidas == 0)
            resumir(QString("Não foram encontradas %1 com problema").arg(analise.Plural));
    }

    /// False when it was written at once and refused.
    bool Alterar(std::initializer_list<std::pair<const char *, Variant>> valores)
    {
        pessoas->Edit();
        for (const auto &[coluna, valor] : valores)
            Pessoa(coluna) = valor;
        pessoas->Post();
        // When writing is left to the end, the change counts as made; a refusal then shows up in
        // Executar.
        if (!imediato || pessoas->ApplyUpdates() == 0)
            return true;
        // Takes the refused change out of the pending ones, so that it isn't sent again with the
        // next person's.
        pessoas->RevertRecord();
        return false;
    }

    // A valid number is at most brought into its punctuated form. An invalid one is tried under
    // the other kinds, and changes kind if it is valid there.
    TnResultado VerificarFederal()
    {
        // What a number may be that was typed under the wrong kind.
        static const struct {
            // The place in the table is the kind itself, from 0 for CPF to 2 for CEI. The
            // alternatives are tried in the order given, so an invalid CEI is tested as CNPJ
            // before CPF.
            const char *Invalida;
            std::vector<TnTipoInscrFederal> Outros;
        } Tipos[] = {{nZovSCPFInvalido, {nifCNPJ}}, {nZovSCNPJInvalido, {nifCPF}}, {nZovSCEIInvalido, {nifCNPJ, nifCPF}}};
        // TIPOINSCR starts at 1, the kinds at 0. Values outside the table are left unchecked and
        // aren't reported.
        const int64_t tipo = Pessoa("TIPOINSCR").AsInteger() - 1;
        const QString inscricao = Pessoa("INSCRFEDERAL").AsString();
        if (tipo < 0 || tipo >= std::ssize(Tipos))
            return {};
        if (ValidarInscrFederal(TnTipoInscrFederal(tipo), inscricao)) {
            // Typed without its punctuation, it is missed by whoever looks for it.
            const QString formatada = FormatarInscrFederal(TnTipoInscrFederal(tipo), inscricao);
            if (formatada == inscricao)
                return {};
            if (!Corrige())
                return {"Inscrição sem pontuação"};
            // The sequence changes along with the text, because others in the state may already
            // have the number in its punctuated form.
            return Alterar({{"INSCRFEDERAL", formatada}, {"SEQUENCIA", NovaSequencia(formatada)}})
                ? TnResultado{.Corrigida = true}
                : TnResultado{"na gravação da pontuação"};
        }
        for (const TnTipoInscrFederal outro : Tipos[tipo].Outros)
            if (const QString nova = FormatarInscrFederal(outro, inscricao); Corrige() && ValidarInscrFederal(outro, nova)) {
                // Number, kind and sequence go in one change, so that a refusal leaves none of
                // them behind. The + 1 leads back to the stored form of the kind.
                if (!Alterar({{"INSCRFEDERAL", nova}, {"TIPOINSCR", outro + 1}, {"SEQUENCIA", NovaSequencia(nova)}}))
                    return {"na gravação AcertarInscrFederal"};
                return {.Corrigida = true};
            }
        return {Tipos[tipo].Invalida};
    }

    /// Behind those who have the registration in the person's state, or get it in this run.
    Variant NovaSequencia(const QString &inscricao)
    {
        const QString estado = Pessoa("SIGLAESTADO").AsString();
        // The first person with this state and number asks the table. Later ones count on from
        // memory, since corrections made before them may not be stored yet.
        const auto [maior, nova] = sequencias.try_emplace(estado + inscricao);
        if (nova)
            maior->second =
                PegarValorCampo("PESSOA", "max(SEQUENCIA)", "INSCRFEDERAL = :INSCRICAO and SIGLAESTADO = :ESTADO", {inscricao, estado});
        // With 3 as the highest stored, the persons get 4, 5 and so on. If nobody has the number,
        // the first keeps the own sequence, say 1, and the next gets 2.
        return maior->second = maior->second.IsNull() ? Pessoa("SEQUENCIA").AsVariant() : Variant(maior->second.AsInteger() + 1);
    }

    TnResultado VerificarEstadual()
    {
        // Companies are checked by INSCRESTAD, and natural persons just as rural producers, by
        // INSCRPROD. Others pass unchecked.
        const int64_t tipo = Pessoa("TIPOINSCR").AsInteger();
        if (tipo != 2 && !(tipo == 1 && Pessoa("PRODUTRURAL").AsString() == "1"))
            return {};
        const char *coluna = tipo == 2 ? "INSCRESTAD" : "INSCRPROD", *outra = tipo == 2 ? "INSCRPROD" : "INSCRESTAD";
        // The only number that there is goes to its place, and isn't lost.
        const bool unica = TemInscricao(Pessoa(outra).AsString()) && !TemInscricao(Pessoa(coluna).AsString());
        // Empties the column that doesn't belong to the type. Its number moves over if the right
        // column has none; if both have one, the right column keeps its own. A move alone isn't
        // counted as a correction.
        if (Corrige() && !Pessoa(outra).AsString().isEmpty()
            && !Alterar({{coluna, Pessoa(unica ? outra : coluna).AsVariant()}, {outra, {}}}))
            return {"na gravação curTemp.InscrProd <> null"};
        // Read after the exchange above, so that a number moved over is checked too.
        const QString inscricao = Pessoa(coluna).AsString(), estado = Pessoa("SIGLAESTADO").AsString();
        if (!TemInscricao(inscricao) || ValidarInscrEstSINTEGRA(inscricao, estado))
            return {};
        // The mask stays empty in a run that just checks, which switches off the attempts below
        // and leads straight to the message.
        const QString mascara = Corrige() ? nUtilPessoa_U::ControlePessoa().GetMascInscrEstadual(estado) : QString(),
                      digitos = LimparStrToInteger(inscricao);
        // Tries the digits as they are, then without the last one: 1234567890, then 123456789. The
        // first that is valid under the state's mask is taken.
        for (const QString &tentativa : {digitos, digitos.chopped(1)})
            if (const QString nova = FormatarConteudoMascara(tentativa, mascara);
                !mascara.isEmpty() && TemInscricao(nova) && ValidarInscrEstSINTEGRA(nova, estado))
                return Alterar({{coluna, nova}}) ? TnResultado{.Corrigida = true} : TnResultado{"na gravação AcertarInscrEstadual"};
        return {nZovSInscrEstadualInvalidaSintegra};
    }

    void AbrirPessoa()
    {
        if (nClientDataSet["CodigoPessoa"].IsNull())
            return;
        const auto cadastro = ExigirDMNovo<TnDMClientDataSet>("TnZovDMPessoa");
        cadastro->Filtrar = QString("t_t.CODIGOPESSOA = %1").arg(nClientDataSet["CodigoPessoa"].AsInteger());
        cadastro->nClientDataSetOpen();
        cadastro->BuscarRegistro({nClientDataSet["CodigoPessoa"].AsVariant()});
        ShowModal(*cadastro);
        // exchange returns the old value, so the notice comes after the first visit and not after
        // later ones.
        if (!std::exchange(avisou, true))
            nShowMessage(
                "As alterações feitas na pessoa somente serão visualizadas na consulta quando o processo for executado novamente.");
    }

    // Filled by Executar and released once the corrections are stored; the checks may run just in
    // between.
    std::unique_ptr<TnClientDataSet> pessoas;
    // The highest sequence given so far, by state and federal registration joined into one key.
    std::map<QString, Variant> sequencias;
    bool avisou = false;
};
N_CLASSE(TnZovDPVerificarPessoa);

/// Writes each correction at once; one that is refused counts as invalid, and the run goes on.
class TnZovDPVerificarPessoaImediato : public TnZovDPVerificarPessoa {
public:
    // Nothing else differs: the checks and their order are inherited.
    TnZovDPVerificarPessoaImediato() { imediato = true; }
};
N_CLASSE(TnZovDPVerificarPessoaImediato);

}
