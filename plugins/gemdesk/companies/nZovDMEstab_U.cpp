// The establishment's fields while they are typed, and its checks.
#include "nZovDMEstab_U.h"
#include "nCampoNaTela.h"
#include "nConsultar.h"
#include "nDialogos.h"
#include "nFinSFuncoes_U.h"
#include "nInscrFederalCampo.h"
#include "nPontuarCampo.h"
#include "nPrograma.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilMascara.h"

namespace nZovDMEstab_U {
namespace {

constexpr int Matriz = 1, RegistroEmBranco = 5, Vermelho = 255;
// Shared by the warning on leaving the field and the question before saving.
constexpr char EmUso[] = "Inscrição Federal já está em uso por outra filial!";

/// Whether the key is another one than the remembered one, which it replaces.
bool Trocou(QString &lembrada, const QString &chave) { return std::exchange(lembrada, chave + u';') != lembrada; }

}

void TnZovDMEstab::DataModuleCreate()
{
    TnZovDMDaEmpresa::DataModuleCreate();
    // Keeps this date out of the update of the row; the history is written through historico.
    Campo("DATAHISTORICO").InUpdate = false;
    // An import brings the code itself and has nobody to choose from a list, so the text is taken
    // as it comes.
    Campo("CODIGOMUNIC").OnSetText = [this](TField &campo, const QString &texto) {
        if (Importacao())
            campo = texto;
        else
            ConsultaAvancada(campo, texto, {"TnZovDMMunicipio", "TnZovDCMunicipio", "NOMEMUNIC", "CODIGOMUNIC"});
    };
    // The mask has digits only, and newer CNPJs have letters: the checks decide.
    Campo("INSCRFEDERAL").OnSetText = [](TField &campo, const QString &texto) {
        // Blanks become null, so that "no number" has one form only.
        campo = texto.trimmed().isEmpty() ? Variant() : Variant(texto.trimmed());
    };
    for (const char *inscricao : {"INSCRESTAD", "INSCRMUNIC"})
        AceitarIsento(Campo(inscricao));
    // A town's code holds only within its state, and a municipal activity only within its town, as
    // the keys of the lookups show. What depends on another field is therefore tied to it here.
    porEstado.Ligar("SIGLAESTADO", {"CODIGOMUNIC", "CODIGOATIVESTAD", "CODIGOATIVMUNIC"});
    porMunicipio.Ligar("CODIGOMUNIC", {"CODIGOATIVMUNIC"});
    ProporAoEntrar();
    ConferirAoSair();
}

QStringList TnZovDMEstab::PegarRelatorios() const
{
    if (PegarModuloAtual() == npmnFpa || PegarModuloAtual() == npmnCtr)
        return {};
    return {"nZovRREmpresa", "nZovRREstabObserv", "nZovRREstabFicha"};
}

// One column comes back as a single value; several, separated by commas, are read by position, as
// ConfigurarAutoFormato does with its two masks.
Variant TnZovDMEstab::DoEstado(const char *colunas) const
{
    return PegarValorCampo("ESTADO", colunas, "SIGLAESTADO = :ESTADO", {Campo("SIGLAESTADO").AsString()});
}

bool TnZovDMEstab::TemMatriz() const
{
    return PegarTemRegistro("ESTAB", "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :MATRIZ", {Empresa(), Matriz});
}

/// Without a head office the next one is that, whatever the company had before.
int64_t TnZovDMEstab::PegarAutoIncMaximo(const TField &campo) const
{
    // A company that has only branches 2 and 3 gets 1 for its next establishment, not 4.
    return Incluindo() && campo.FieldName == "CODIGOESTAB" && !TemMatriz() ? Matriz : TnZovDMDaEmpresa::PegarAutoIncMaximo(campo);
}

// ---- states and masks of the fields

void TnZovDMEstab::LimparChaveConfig()
{
    TnZovDMDaEmpresa::LimparChaveConfig();
    // Forgetting the keys makes the next pass set everything again. It works for an empty state
    // too: Trocou stores it as ";", which differs from the cleared text.
    for (QString *chave : {&ChaveConfig, &chaveConfigInsFed, &chaveConfigEstado, &chaveConfigMunic})
        chave->clear();
}

void TnZovDMEstab::ConfigurarCampo(TField *campo)
{
    TnZovDMDaEmpresa::ConfigurarCampo(campo);
    // Without a field the call concerns the row as a whole.
    if (!campo) {
        if (Form())
            Form()->Anotar("CODIGOESTAB", TextoLabelBaixado(), Vermelho);
        // A new row can't be closed yet; ConfigurarAutoValor gives it the open end date.
        EdEnabledField("DATAENCERATIV", !Incluindo());
    }
    // The state is queried only when it differs from the one last handled, not on every pass.
    if (Trata(campo, "SIGLAESTADO") && Trocou(ChaveConfig, Campo("SIGLAESTADO").AsString())) {
        // Only an explicit "0" switches the activities off.
        const bool temAtividades = DoEstado("UTILIZAATIVEST").AsString() != "0";
        EdEnabledField("CODIGOATIVESTAD", temAtividades);
        EdEnabledField("DESCRATIVESTESTAB", temAtividades);
    }
    // An optional without a value differs from both kinds, so a row of no known kind takes this
    // branch just like TIPOINSCR 2. TIPOINSCR 1 and 3 don't.
    if (const auto tipo = TipoDaInscricao(Campo("TIPOINSCR"));
        (Trata(campo, "TIPOINSCR") || Trata(campo, "INSCRFEDERAL")) && tipo != nifCPF && tipo != nifCEI)
        EdClearField("CAEPF");
}

void TnZovDMEstab::ConfigurarAutoFormato(TField *campo)
{
    TnZovDMDaEmpresa::ConfigurarAutoFormato(campo);
    const auto mascarar = [this](const char *nome, const Variant &mascara) {
        // The mask belongs to the field's definition, so the dataset has to be told afterwards
        // that it changed.
        PegarDefinicao(nome).EditMask = PrepararMascara(mascara.AsString());
        nClientDataSet.AvisarConfiguracao(Campo(nome));
    };
    if (Trata(campo, "TIPOINSCR") && Trocou(chaveConfigInsFed, Campo("TIPOINSCR").AsString())) {
        const auto tipo = TipoDaInscricao(Campo("TIPOINSCR"));
        // A kind outside 1 to 3 gets an empty mask, so that the number can still be typed.
        mascarar("INSCRFEDERAL", tipo ? MascaraEspeciais(*tipo) : QString());
    }
    const QString estado = Campo("SIGLAESTADO").AsString();
    // Has a key of its own, apart from ChaveConfig in ConfigurarCampo. With a shared one,
    // whichever method ran first would use up the change and the other would miss it.
    if (Trata(campo, "SIGLAESTADO") && Trocou(chaveConfigEstado, estado)) {
        // The case gives null where the state keeps no activities of its own, so the mask for them
        // is emptied with the same query.
        const Variant mascaras = DoEstado("MASCINSCRESTAD, case when UTILIZAATIVEST = '1' then MASCATIVESTAD end");
        mascarar("INSCRESTAD", mascaras[0]);
        mascarar("CODIGOATIVESTAD", mascaras[1]);
    }
    const TField &municipio = Campo("CODIGOMUNIC");
    // State and town make up the key together: town 10 of one state and town 10 of another have
    // different masks.
    if ((Trata(campo, "SIGLAESTADO") || Trata(campo, "CODIGOMUNIC")) && Trocou(chaveConfigMunic, estado + municipio.AsString())) {
        const Variant mascaras = PegarValorCampo("MUNICIPIO", "MASCINSCRMUNIC, MASCATIVMUNIC",
                                                 "SIGLAESTADO = :ESTADO and CODIGOMUNIC = :MUNICIPIO", {estado, municipio.AsVariant()});
        mascarar("INSCRMUNIC", mascaras[0]);
        mascarar("CODIGOATIVMUNIC", mascaras[1]);
    }
}

// ---- values that follow from others

void TnZovDMEstab::nClientDataSetNewRecord()
{
    TnZovDMDaEmpresa::nClientDataSetNewRecord();
    // Inside a company's form the company may already be set and must not be replaced by the one
    // chosen in the program.
    if (Campo("CODIGOEMPRESA").IsNull() && EmpresaEscolhida() != 0)
        Campo("CODIGOEMPRESA") = EmpresaEscolhida();
    Campo("DATAINICIAL") = Date();
    nomeEstab.clear();
}

void TnZovDMEstab::nClientDataSetBeforeEdit()
{
    TnZovDMDaEmpresa::nClientDataSetBeforeEdit();
    // The name as it was before typing; on entering NOMEESTABCOMPLETO it is compared with the
    // current one.
    nomeEstab = Campo("NOMEESTAB").AsString();
}

void TnZovDMEstab::ConfigurarAutoValor(TField *campo)
{
    TnZovDMDaEmpresa::ConfigurarAutoValor(campo);
    if (!nClientDataSet.Editando())
        return;
    // Without a known kind the number is formatted as a CNPJ. Reescrever writes only a differing
    // text, otherwise this change would call for the next one without end.
    if (TField &numero = Campo("INSCRFEDERAL"); Trata(campo, "TIPOINSCR") || Trata(campo, "INSCRFEDERAL"))
        Reescrever(numero, FormatarInscrFederal(TipoDaInscricao(Campo("TIPOINSCR")).value_or(nifCNPJ), numero.AsString()));
    // Uses the mask that the field has at this moment; for INSCRESTAD it is the one that
    // ConfigurarAutoFormato took from the state.
    for (const char *nome : {"CPFRESPCNO", "INSCRESTAD"})
        if (TField &numero = Campo(nome); Trata(campo, nome))
            Reescrever(numero, FormatarConteudoMascara(numero.AsString(), numero.Definicao.EditMask));
    // The same test as in ConfigurarCampo: what is disabled there is emptied here, so no value
    // stays behind in a field that can't be reached.
    if ((Trata(campo, "SIGLAESTADO") || Trata(campo, "CODIGOATIVESTAD") || Trata(campo, "DESCRATIVESTESTAB"))
        && DoEstado("UTILIZAATIVEST").AsString() == "0") {
        EdClearField("CODIGOATIVESTAD");
        EdClearField("DESCRATIVESTESTAB");
    }
    // Comes after the clearing above, because it reads the activity codes.
    DescreverAtividades(campo);
    if (Incluindo() && Campo("DATAENCERATIV").IsNull())
        Campo("DATAENCERATIV") = DataFinalAberta();
    // This type of registration has no number, so the old one goes and none is demanded.
    if (Trata(campo, "TIPOREGIST") && Campo("TIPOREGIST").AsInteger() == RegistroEmBranco) {
        EdClearField("NUMEROREGIST");
        EdRequiredField("NUMEROREGIST", false);
    }
    // Unknown codes are replaced in the pass over the whole imported row, not field by field, when
    // others may still be missing.
    if (campo)
        AlteracaoEndereco(*campo);
    else if (Importacao())
        TrocarCodigosDesconhecidos();
}

/// What is longer than the list's column can't be from there.
static bool EhDaLista(const QString &tabela, const QString &coluna, const QString &texto)
{
    // The statement is only prepared, to learn the column's size.
    const auto cabem = nDMConexao.Preparar("select " + coluna + " from " + tabela).Comando().Colunas().at(0).Tamanho;
    // The length is tested first: with a column of 100, a text of 120 never reaches the query.
    return texto.size() <= cabem && PegarTemRegistro(tabela, coluna + " = :TEXTO", {texto});
}

void TnZovDMEstab::DescreverAtividades(const TField *campo)
{
    // The last name in Chave is the activity's code, whose change renews the description; the
    // names before it only narrow the search.
    static constexpr struct {
        const char *Descricao, *Tabela, *Coluna, *Chave;
    } atividades[] = {{"DESCRATIVFEDESTAB", "ATIVFEDERAL", "DESCRATIVFEDERAL", "CODIGOATIVFEDERAL"},
                      {"DESCRATIVESTESTAB", "ATIVESTADUAL", "DESCRATIVESTAD", "SIGLAESTADO;CODIGOATIVESTAD"},
                      {"DESCRATIVMUNESTAB", "ATIVMUNIC", "DESCRATIVMUNIC", "SIGLAESTADO;CODIGOMUNIC;CODIGOATIVMUNIC"}};
    for (const auto &atividade : atividades) {
        TField &descricao = Campo(atividade.Descricao);
        // What the office has written itself stays. The words of an activity go with its code.
        const bool outroCodigo = campo && campo->FieldName == QString(atividade.Chave).section(u';', -1);
        // After a change of code, a text that is in the list is replaced by the new code's, while
        // one in the office's own words stays. In all other cases a description is filled only if
        // it is itself the field being handled and is empty, which happens when somebody enters
        // it.
        if (outroCodigo ? !EhDaLista(atividade.Tabela, atividade.Coluna, descricao.AsString())
                        : !Trata(campo, atividade.Descricao) || !descricao.AsString().isEmpty())
            continue;
        TFieldsWhere onde;
        // A municipal activity is looked up by state, town and code together; by code alone
        // another town's activity could be found.
        for (const QString &parte : SepararNomes(atividade.Chave))
            onde.Add(parte, Campo(parte).AsVariant());
        Reescrever(descricao, PegarValorCampo(atividade.Tabela, atividade.Coluna, onde.Condicao, onde.Valores).AsString());
    }
}

void TnZovDMEstab::AlteracaoEndereco(const TField &campo)
{
    TField &data = Campo("DATAALTERENDER");
    // Only kind of street, street and number count as a move. Changing number 10 to 12 sets today;
    // changing it back to 10 leaves the date that was set, as the value equals the stored one and
    // the date isn't empty.
    if (InStrArray(campo.FieldName, {"CODIGOTIPOLOGRAD", "ENDERECOESTAB", "NUMENDERESTAB"})
        && (data.IsNull() || campo.NewValue() != campo.OldValue()))
        data = Date();
}

void TnZovDMEstab::TrocarCodigosDesconhecidos()
{
    const auto trocar = [this](std::unique_ptr<TnClientDataSet> &codigos, const char *tabela, const char *coluna, const Variant &outro) {
        // The list is read for the first imported row and kept for the following ones, which
        // spares two queries per row.
        if (!codigos)
            codigos = ExecutarSQL(QString("select %1 from %2 order by %1").arg(coluna, tabela));
        if (!codigos->Locate(coluna, Campo(coluna).AsVariant()))
            Campo(coluna) = outro;
    };
    trocar(impAtivFederal, "ATIVFEDERAL", "CODIGOATIVFEDERAL", "9999-9/99");
    trocar(impNaturJuridica, "NATURJURIDICA", "CODIGONATURJURID", 9999);
}

void TnZovDMEstab::ProporAoEntrar()
{
    const auto propor = [this](const char *nome, const char *fonte, std::function<Variant()> valor) {
        sugestoes.Seguir(nome, {fonte}, std::move(valor));
        PegarDefinicao(nome).OnEnter = [this](TField &campo) {
            // Only an empty field gets a proposal. If one was found it is selected, so that typing
            // replaces it; if not, there is nothing to select.
            if (campo.IsNull() && (sugestoes.Sugerir(campo.FieldName), !campo.IsNull()))
                SelecionarConteudo(campo.FieldName);
        };
    };
    propor("NOMEESTAB", "CODIGOEMPRESA",
           [this] { return PegarValorCampo("EMPRESA", "NOMEEMPRESA", "CODIGOEMPRESA = :EMPRESA", {Empresa()}); });
    // Wraps the handler that propor has just set, so propor must run first. The name is remembered
    // after the proposal has been entered, otherwise the proposal itself would look like a change.
    PegarDefinicao("NOMEESTAB").OnEnter = [this, entrar = PegarDefinicao("NOMEESTAB").OnEnter](TField &nome) {
        entrar(nome);
        nomeEstab = nome.AsString();
    };
    PegarDefinicao("NOMEESTABCOMPLETO").OnEnter = [this](TField &completo) {
        const QString nome = Campo("NOMEESTAB").AsString();
        // If the name went from "Loja A" to "Loja B", the full name becomes "Loja B" too. An empty
        // one stays empty, and once the new name is remembered, a full name typed afterwards is
        // kept until the name changes again.
        if (nClientDataSet.Editando() && std::exchange(nomeEstab, nome) != nome && !completo.IsNull())
            completo = nome;
    };
    // Establishment 1 is proposed as "Matriz", number 3 as "Filial 3".
    propor("APELIDOESTAB", "CODIGOESTAB", [this] { return Estab() == Matriz ? QString("Matriz") : QString("Filial %1").arg(Estab()); });
    propor("DATAREGIST", "DATAINICIOATIV", [this] { return Campo("DATAINICIOATIV").AsVariant(); });
    // Entering a description runs the rules with that field, and so DescreverAtividades fills it
    // if it is empty.
    for (const char *descricao : {"DESCRATIVFEDESTAB", "DESCRATIVESTESTAB", "DESCRATIVMUNESTAB"})
        PegarDefinicao(descricao).OnEnter = [this](TField &campo) { ConfigurarAutoValor(&campo); };
}

// ---- checks

void TnZovDMEstab::ConferirAoSair()
{
    // Who only passes through the fields of a stored row is not held up.
    const auto aoSair = [this](const char *nome, std::function<void(TField &)> conferir) {
        PegarDefinicao(nome).OnExit = [this, conferir](TField &campo) {
            if (nClientDataSet.Editando() && !Importacao())
                conferir(campo);
        };
    };
    aoSair("INSCRFEDERAL", [this](TField &numero) {
        ValidarInscricao(numero, TipoDaInscricao(Campo("TIPOINSCR")));
        if (CampoComFoco() != &numero && InscrFederalRepetida()) // who stores from within it is asked about that anyway
            nMessageDlg(EmUso, mtWarning);
    });
    aoSair("INSCRESTAD", [this](TField &) { ValidarInscrEstad(); });
    // The check throws first, so a wrong number stays as typed and only a valid one is formatted.
    aoSair("INSCRFEDERALAUDITOR", [this](TField &numero) {
        ValidarAuditor();
        if (const auto tipo = TipoInscrFederalDoTexto(numero.AsString()))
            Reescrever(numero, FormatarInscrFederal(*tipo, numero.AsString()));
    });
}

// Goes by the check digits after removing punctuation, so a number gives the same answer formatted
// or not. CNPJ is tried before CPF; a text that is neither gives nothing.
std::optional<TnTipoInscrFederal> TnZovDMEstab::TipoInscrFederalDoTexto(const QString &texto)
{
    for (const TnTipoInscrFederal tipo : {nifCNPJ, nifCPF})
        if (ValidarInscrFederal(tipo, LimparStrToAlphaNumeric(texto)))
            return tipo;
    return {};
}

bool TnZovDMEstab::ExisteInscrFederalCadastrada(const QString &numero) const
{
    // A number made of zeros only, such as 00.000.000/0000-00, counts as none and is never a
    // repeated one.
    if (!nClientDataSet.Editando() || LimparStrToAlphaNumeric(Campo("INSCRFEDERAL").AsString()).remove(u'0').isEmpty())
        return false;
    // A stored row must not find itself. A new one excludes nothing, hence -1: its code is only
    // proposed, and another station may already have stored an establishment under it.
    return PegarTemRegistro("ESTAB", "INSCRFEDERAL = :NUMERO and not (CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB)",
                            {numero, Empresa(), Incluindo() ? -1 : Estab()});
}

bool TnZovDMEstab::InscrFederalRepetida() const
{
    // A silent partnership goes by the number of its open partner.
    return !Campo("SOCIEDADECONTAPARTICIPACAO").AsBoolean() && ExisteInscrFederalCadastrada(Campo("INSCRFEDERAL").AsString());
}

void TnZovDMEstab::ValidarAuditor() const
{
    if (const QString numero = Campo("INSCRFEDERALAUDITOR").AsString(); !numero.trimmed().isEmpty() && !TipoInscrFederalDoTexto(numero))
        throw EnField("INSCRFEDERALAUDITOR", "CPF/CNPJ Auditor inválido!");
}

void TnZovDMEstab::ValidarInscrEstad() const
{
    if (!ValidarInscrEstSINTEGRA(Campo("INSCRESTAD").AsString(), Campo("SIGLAESTADO").AsString()))
        throw EnField("INSCRESTAD", nZovSInscrEstadualInvalidaSintegra);
}

void TnZovDMEstab::ValidarInscricoesFederais() const
{
    ValidarInscricao(Campo("INSCRFEDERAL"), TipoDaInscricao(Campo("TIPOINSCR")));
    // Checked without punctuation; a field with nothing but punctuation counts as empty.
    if (const QString rural = LimparStrToAlphaNumeric(Campo("INSCRFEDERALPRODRURAL").AsString()); !rural.isEmpty() && !ValidarCNPJ(rural))
        throw EnField("INSCRFEDERALPRODRURAL", "Número do CNPJ do produtor rural incorreto!");
    ValidarAuditor();
    // These two have a fixed kind, whatever TIPOINSCR says.
    ValidarInscricao(Campo("CPFRESPCNO"), nifCPF);
    ValidarInscricao(Campo("INSCRCAEPF"), nifCAEPF);
}

void TnZovDMEstab::ConfirmarCNPJDaMatriz()
{
    if (Estab() != Matriz || TipoDaInscricao(Campo("TIPOINSCR")) != nifCNPJ || !PodeConfigurarVisual())
        return;
    // In a CNPJ formatted as 12.345.678/0001-95 the four characters from position 11 are the
    // establishment's order, here 0001, which gives 1 and passes. 0002 brings up the question.
    // What isn't a number, as letters may be, counts as 1. The positions hold only for the
    // formatted text that ConfigurarAutoValor writes.
    if (VarToIntDef(Campo("INSCRFEDERAL").AsString().mid(11, 4), 1) == 1
        || nMessageDlg(nZovSAvisoCnpjIncorretoMatriz, mtWarning, {"Gravar", "Corrigir"}) == 0)
        return;
    // "Corrigir" leads back to the number, and Abort ends the save without a further message.
    EdFocusedField("INSCRFEDERAL");
    Abort();
}

void TnZovDMEstab::ValidarCategoria() const
{
    const TField &categoria = Campo("CODIGOCATEGEMPRESACLIENTE");
    // Only a changed category is checked, so an older row whose category is no longer accepted can
    // still be stored for other reasons.
    if (!categoria.IsNull() && categoria.OldValue() != categoria.NewValue()
        && !nFinSFuncoes_U::SelecaoCategoriaEmpresaClienteEhValida(categoria.AsInteger()))
        throw EnField(categoria, "Categoria selecionada é inválida!");
}

void TnZovDMEstab::ValidarDado()
{
    TnZovDMDaEmpresa::ValidarDado();
    // Answers from an earlier attempt must not be carried out with this save.
    combinado = {};
    // An import skips these checks and questions, as nobody is there to answer, but still prepares
    // its history below.
    if (!Importacao()) {
        // Wrong numbers are refused before anything is asked about them.
        ValidarInscricoesFederais();
        if (InscrFederalRepetida() && nMessageDlg(QString(EmUso) + "\r\nConfirma?", mtWarning, {"Sim", "Não"}) != 0)
            Abort();
        if (Campo("SOCIEDADECONTAPARTICIPACAO").AsBoolean() && Campo("INSCRICAOSCP").AsString().size() != 14)
            throw EnField("INSCRICAOSCP", "Inscrição SCP inválida, a mesma deve conter 14 caracteres!");
        ConfirmarCNPJDaMatriz();
        ValidarInscrEstad();
        // The word ISENTO stands for an exemption and fits no mask; anything else must match the
        // one that the town has set.
        if (const TField &municipal = Campo("INSCRMUNIC");
            municipal.AsString() != "ISENTO" && !ValidarConteudoMascara(municipal.AsString(), municipal.Definicao.EditMask))
            throw EnField(municipal, nZovSInscrMunicInvalidaMascara);
        // Branches need a stored head office; number 1 itself is let through, or no company could
        // ever get its first one.
        if (Estab() != Matriz && !TemMatriz())
            throw EnField("CODIGOESTAB", nZovSEmpresaSemMatriz);
        // A new row can't have contacts yet.
        if (!Incluindo())
            PerguntarPeloContato();
        // TIPOINSCR 3 without a CAEPF only warns; the save goes on.
        if (TipoDaInscricao(Campo("TIPOINSCR")) == nifCEI && Campo("INSCRCAEPF").AsString().isEmpty())
            nMessageDlg("Para a transmissão do eSocial de Pessoas Físicas será necessário possuir Inscrição CAEPF.", mtWarning, {"OK"});
        ValidarCategoria();
    }
    // Comes last, as it may ask for a date and should do so only for a row that has passed all the
    // checks.
    PrepararHistoricoEstab();
}

N_CLASSE(TnZovDMEstab);

}
