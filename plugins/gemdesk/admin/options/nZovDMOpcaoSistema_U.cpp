/*
 * Holds the modules behind the options forms, which show different columns of a single row. The
 * shared base class fixes the key and removes insertion and deletion; the derived ones add
 * required fields, validation and the effects of saving. In the main one, ValidarDado checks and
 * asks before the row is stored, nDataSetProviderAfterUpdateRecord reacts to a changed eSocial
 * layout, and nClientDataSetAfterPost applies the new settings to the running program. The module
 * for file names takes its placeholders from the consultations of nZovDCDicNomeArquivo_U.
 */
#include "nDMClientDataSet.h"
#include "nDialogos.h"
#include "nFpaOOrvaloESocial_U.h"
#include "nFpaSFuncoes_U.h"
#include "nPrograma.h"
#include "nServicoESocial.h"
#include "nUtilArquivo.h"
#include "nUtilAviso.h"
#include "nUtilDB.h"
#include "nZovDCDicNomeArquivo_U.h"
#include "neSocialUtil.h"

using namespace nZovDCDicNomeArquivo_U;

namespace nZovDMOpcaoSistema_U {

/// Some columns of the one row of options.
class TnZovDMLinhaDeOpcoes : public TnDMClientDataSet {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        // With a single row there is nothing to add or remove, so both actions are off in the
        // derived forms too.
        ConfigurarActionForm({nActFInserir, nActFExcluir}, false);
    }

    void ConfigurarAutoValor(TField *campo) override
    {
        TnDMClientDataSet::ConfigurarAutoValor(campo);
        // Whatever key the row has while it is edited becomes "1", so a newly inserted row gets
        // the same key as the one it stands for.
        if (nClientDataSet.Editando() && Campo("CHAVE").AsString() != "1")
            Campo("CHAVE") = "1";
    }
};

class TnZovDMOpcaoSistema : public TnZovDMLinhaDeOpcoes {
public:
    void AntesConfigurar(TnFormulario &form) override
    {
        TnZovDMLinhaDeOpcoes::AntesConfigurar(form);
        // The token's field is shown in internal use only.
        EdVisibleField("TOKENAPIKARDO", EhUsoInterno());
    }

    void DepoisConfigurar(TnFormulario &form) override
    {
        TnZovDMLinhaDeOpcoes::DepoisConfigurar(form);
        // A mask stays as it is once something has been classified by it.
        for (const auto &[mascara, tabela] : {std::pair{"MASCCLASSIFEMPCLI", "CATEGORIAEMPRESACLIENTE"},
                                              {"MASCCLASSIFTAREFA", "TAREFA"},
                                              {"MASCCLASSIFCUSTOESCRIT", "CUSTOESCRIT"}})
            EdEnabledField(mascara, !PegarTemRegistro(tabela));
        form.CriarToolButton(
            "Atualizar Orvalo", "Atualizar dados com o Orvalo Mirvane", "Ctrl+G", [this] { AtualizarOrvalo(); }, "atualizar");
    }

    void ConfigurarAutoRequerido(TField *campo) override
    {
        TnZovDMLinhaDeOpcoes::ConfigurarAutoRequerido(campo);
        // The requirement flips with Importacao(): an import must bring the idle time but may lack
        // the time control option and these two masks, while ordinary editing is the reverse.
        EdRequiredField("TEMPOOCIOSIDADE", Importacao());
        for (const char *nome : {"OPCAOCONTROLETEMPO", "MASCCLASSIFTAREFA", "MASCCLASSIFCUSTOESCRIT"})
            EdRequiredField(nome, !Importacao());
    }

    void ConfigurarCampo(TField *campo) override
    {
        TnZovDMLinhaDeOpcoes::ConfigurarCampo(campo);
        if (!Trata(campo, Leiaute))
            return;
        const int64_t leiaute = Campo(Leiaute).AsInteger();
        TField &facultativos = Campo("GERARCAMPOFACULTATIVOESOCIAL");
        // Only layouts 6 and 7 leave the choice to the user. With any other, such as 5, the field
        // is locked and, if the row is being edited, set to "1"; outside an edit the stored value
        // is left alone.
        if (!EdEnabledField(facultativos.FieldName, leiaute == NotaTecnica || leiaute == Simplificado) && nClientDataSet.Editando()
            && !facultativos.AsBoolean())
            facultativos = "1";
    }

    void ValidarDado() override
    {
        TnZovDMLinhaDeOpcoes::ValidarDado();
        if (PodeConfigurarVisual() && Alterou("TEMPOOCIOSIDADE"))
            nMessageDlg("O novo tempo de ociosidade vale a partir da próxima entrada no sistema.", mtWarning);
        for (const auto &[nome, oQue] : {std::pair{"TEMPOATUALIZAAGENDA", "a agenda"}, {"TEMPOATUALIZAAVISO", "os avisos"}})
            if (Campo(nome).AsInteger() < 5)
                throw EnField(nome, QString("O tempo para atualizar %1 deve ser de no mínimo 5 minutos.").arg(oQue));
        // Spaces around the destination are trimmed before the test, so only those inside it are
        // refused.
        if (Campo("DESTINOBACKUP").AsString().trimmed().contains(u' '))
            throw EnField("DESTINOBACKUP", "O destino não pode conter espaços.");
        // Guards the single row when the dataset is in insertion and the table already has a
        // record.
        if (nClientDataSet.State() == dsInsert && PegarTemRegistro("OPCAOSISTEMA"))
            throw Exception("Não é permitido mais de um registro nesta tabela!");
        ConfirmarBaseINSS();
        if (Alterou("OPCAOCONTROLETEMPO"))
            nMessageDlg("A Opção de Controle de Tempo foi alterada! Para que esta funcionalidade tenha efeito, deverá ser efetuado Logoff "
                        "nos Módulos do Mirvane que estiverem abertos...");
        ValidarLeiaute();
    }

protected:
    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override
    {
        if (linha.Mudou(Leiaute))
            nFpaSFuncoes_U::AtualizarINCIDESOCIALIRRF();
        // Only a modification has an old layout to compare with the new one, so an insertion never
        // generates the event here.
        if (linha.Kind == ukModify
            && eSocialUtil().TeveAlteracaoLeiaute(linha.OldValue(Leiaute).AsInteger(), linha.NewValue(Leiaute).AsInteger()))
            eSocialUtil().GerarEventoEMPAntecipFerias(0);
    }

    void nClientDataSetAfterPost() override
    {
        // The saved value takes effect at once in the running program, without a new login.
        UtilAviso().SetLigado(Campo("USAAVISOS").AsBoolean());
        for (const int tipo : {1, 2})
            eSocial().Recarregar(tipo, 0, 9999);
    }

private:
    static constexpr const char *Leiaute = "VERSAOLEIAUTEESOCIAL";
    static constexpr int NotaTecnica = 6, Simplificado = 7;

    // An insertion has no earlier value to differ from, so it never counts as a change and brings
    // up none of the change notices.
    bool Alterou(const char *nome) const { return nClientDataSet.State() != dsInsert && Campo(nome).OldValue() != Campo(nome).AsVariant(); }

    void ConfirmarBaseINSS()
    {
        const char *forma = "FORMAGERARBASEINSSSEFIP";
        // Form 0 passes without a question. For another one the answer is the index of the button:
        // 0 is "Sim", and anything else puts the focus on the field and aborts the save.
        if (Campo(forma).AsInteger() != 0
            && nMessageDlg(
                   "Opção para Forma de Gerar Base INSS Sefip não está de acordo com a orientação da SRFB nr. 925. Confirma cadastro?",
                   mtConfirmation, {"Sim", "Não"})
                != 0) {
            EdFocusedField(forma);
            Abort();
        }
        // Reached with form 0 or after a confirmation; the text of the instruction is then shown
        // on each save.
        nMessageDlg(LerArquivo(":/gemdesk/in_rfb_925.txt").trimmed());
    }

    void ValidarLeiaute() const
    {
        const TField &leiaute = Campo(Leiaute);
        // Layout 6 is refused before 11/11/2019 by the machine's date, except in internal use.
        if (leiaute.AsInteger() == NotaTecnica && Date() < EncodeDate(2019, 11, 11) && !EhUsoInterno())
            throw EnField(leiaute, "A validade da nota técnica NT 15/2019 inicia no dia 11/11/2019, até essa data utilize o leiaute 2.5.");
        // An empty answer means that the change is accepted; otherwise the text itself becomes the
        // error on the field.
        if (const QString recusa = eSocialUtil().VerificarMudancaLeiaute(0, leiaute.OldValue().AsInteger(), leiaute.AsInteger());
            !recusa.isEmpty())
            throw EnField(leiaute, recusa);
    }

    void AtualizarOrvalo()
    {
        nFpaOOrvaloESocial_U::TnFpaOOrvaloESocial orvalo;
        orvalo.AtualizarPrecedRegra();
        orvalo.AtualizarConfig();
        // A row that is being edited is not refreshed, so the form goes on with the values that
        // are in the edit.
        if (!nClientDataSet.Editando())
            Refresh(); // the layout may be another one now
    }
};

// Offers the placeholders in two ways: in the cloud as a link to the consultation of the column,
// elsewhere through a button that opens a list and appends the chosen one.
class TnZovDMOpcaoSistemaArq : public TnZovDMLinhaDeOpcoes {
public:
    void DataModuleCreate() override
    {
        SetIgnorarLookup(true); // a name is more than one of the placeholders
        // Starts at 1, so the first field gets neither the hint nor a way to pick placeholders.
        for (int i = 1; i < nClientDataSet.FieldCount(); ++i) {
            TField &campo = nClientDataSet.Fields(i);
            TnFieldDefinicao &definicao = campo.Definicao;
            definicao.Hint = "Informe o nome do arquivo que deve ser gerado para " + campo.Caption();
            if (EhCloud()) {
                definicao.TipoControle = ntcLinkEdit;
                definicao.LinkKeyFields = campo.FieldName;
                definicao.LinkLookupKeyFields = "DICIONARIO";
                // The consultation is chosen by the field's own name, so a new column works
                // without a change here and gets the general placeholders unless Familias names
                // it.
                definicao.LinkLookupDataSetNome = ConsultaDeVariaveis(campo.FieldName);
            } else {
                definicao.OnButtonClick = [this](TField &nome) { AcrescentarVariavel(nome); };
            }
        }
    }

    void ValidarDado() override
    {
        TnZovDMLinhaDeOpcoes::ValidarDado();
        for (const char *nome : {"NOMEARQDIME", "NOMEARQSINTEGRA"})
            if (Campo(nome).AsString().right(4).contains(u'.')) {
                EdFocusedField(nome);
                nMessageDlg("Não é necessário informar a extensão do arquivo.");
                break;
            }
    }

private:
    void AcrescentarVariavel(TField &nome)
    {
        if (nClientDataSet.IsEmpty())
            return;
        const QStringList variaveis = Oferecidas(nome.FieldName);
        // A negative index means that nothing was chosen, and then the row isn't even put into
        // edit.
        if (const int escolhida = nInputQueryListBox("Configuração Nome Arquivo", variaveis); escolhida >= 0) {
            nClientDataSet.Edit();
            // The placeholder goes to the end of what is there: "Folha_" with "[Compet]" becomes
            // "Folha_[Compet]".
            nome = nome.AsString() + variaveis[escolhida];
        }
    }

    /// The registration number first, the employee and the period last.
    static QStringList Oferecidas(const QString &coluna)
    {
        QStringList variaveis = Variaveis(ConsultaDeVariaveis(coluna));
        // The ranks are 0, 1 and 2, and the stable sort keeps the table's order within each. The
        // general list thus starts with [InscrFederal], goes on from [CodigoEmpresa] to
        // [InscrMunicipal] and ends with [Compet].
        std::ranges::stable_sort(variaveis, {}, [](const QString &nome) {
            return nome == "[InscrFederal]" ? 0 : nome.contains("Func") || nome == "[Compet]" ? 2 : 1;
        });
        return variaveis;
    }
};

class TnZovDMOpcaoSistemaICMSRS : public TnZovDMLinhaDeOpcoes {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnZovDMLinhaDeOpcoes::DepoisConfigurar(form);
        for (const char *nome : {"ICMSRSVALORMINREC", "ICMSRSCODIGOMOEDA"})
            EdRequiredField(nome, true);
    }

    void ValidarDado() override
    {
        TnZovDMLinhaDeOpcoes::ValidarDado();
        // Zero stands for the real here, so being filled in isn't enough for this field: it must
        // name another currency or index.
        if (Campo("ICMSRSCODIGOMOEDA").AsInteger() == 0)
            throw EnField("ICMSRSCODIGOMOEDA", "Moeda/Indexador para ICMS/RS deve ser diferente de 0 (Real)");
    }
};

N_CLASSE(TnZovDMOpcaoSistema);
N_CLASSE(TnZovDMOpcaoSistemaArq);
N_CLASSE(TnZovDMOpcaoSistemaICMSRS);
// Needs nothing beyond the base class: the fixed key and the lack of insertion and deletion.
N_CLASSE_COMO(TnZovDMOpcaoSistemaConvDOS, TnZovDMLinhaDeOpcoes);

}
