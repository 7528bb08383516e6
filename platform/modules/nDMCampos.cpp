/*
 * Gives a module's fields their definitions, then keeps their state and values in step with the
 * declared expressions and checks them before a save. IniciarCampos has to run first: it makes the
 * fields and registers the module as an observer of the dataset. From then on CampoMudou,
 * RegistroMudou and EstadoMudou lead through ConfigurarCampo to AplicarExpressoes, which uses the
 * same Ed… setters that module code calls. ValidarDado runs apart from this and relies on the
 * Required and Enabled flags that the rules have left. The importacao flag silences the three
 * notifications.
 */
#include "nDMCampos.h"
#include "nDMClientDataSet.h"
#include "nDicionario.h"
#include "nExcecoes.h"
#include "nLimites.h"
#include "nLinkCampo.h"
#include "nNumeroProprio.h"
#include "nSelecao.h"
#include <QScopeGuard>

TnDMCampos::~TnDMCampos() = default;

TField &TnDMCampos::CriarCampo(TnClientDataSet &dados, const TnDeclaracao::TnCampoDeclarado &declarado, TnFieldType padrao) const
{
    // A property that isn't listed reads as a null Variant, which the fallbacks below need to tell
    // "not declared" from a declared value. Names are compared with their case.
    const auto ler = [](const TnPropriedades &lista, const char *nome) {
        const auto achada = std::ranges::find_if(lista, [&](const auto &p) { return p.Nome == QString(nome); });
        return achada == lista.end() ? Variant() : achada->Valor;
    };
    TField *campo = dados.FindField(declarado.Nome);
    if (!campo) {
        const TnPropriedades *entrada = Dicionario().Entrada(ler(declarado.Propriedades, "Dicionario").AsString());
        // The declaration wins over the dictionary entry property by property: a field that
        // declares only Size still takes its Precision from the entry.
        const auto propriedade = [&](const char *nome) {
            const Variant propria = ler(declarado.Propriedades, nome);
            return propria.IsNull() && entrada ? ler(*entrada, nome) : propria;
        };
        // Where several codes can be chosen they are one text, "1;5..9", whatever a single code is.
        const bool varios =
            propriedade("LinkLookupMultiSelecao").AsBoolean() || propriedade("TipoControle").AsString() == "ntcCheckListBox";
        // The field's own type is read apart from the dictionary's because only the own one may
        // overrule the text of a multiple choice. If the entry says integer and several codes can
        // be chosen, the field becomes ftString; an integer type in the declaration itself would
        // stay.
        const Variant tipoProprio = ler(declarado.Propriedades, "Tipo"), tipoDado = propriedade("Tipo");
        const TnFieldType tipo = varios && tipoProprio.IsNull() ? ftString : tipoDado.IsNull() ? padrao : TipoDaColuna(tipoDado.AsString());
        if (tipo == ftUnknown)
            throw Exception(QString("%1: o campo \"%2\" não vem da consulta e não tem um tipo.").arg(ClassName(), declarado.Nome));
        // A declared size describes one code, so a list of codes is given 0 instead.
        campo = &dados.AddField(declarado.Nome, tipo, varios ? 0 : int(propriedade("Size").AsInteger()),
                                int(propriedade("Precision").AsInteger()));
        campo->Calculado = propriedade("Calculado").AsBoolean();
    }
    // Fields that the query brought come through here too, so they get their declared properties
    // like the ones made above.
    Dicionario().Configurar(*campo, Declaracao(), declarado.Propriedades);
    MostrarNumeroProprio(*campo);
    return *campo;
}

void TnDMCampos::IniciarCampos()
{
    for (const auto &declarado : Declaracao().Fields)
        CriarCampo(Dados(), declarado);
    // By now the declared fields exist, so an override can name them all. The module starts to
    // observe last, which keeps the setup above from setting off the rules.
    ConfigurarTabela();
    Dados().Observar(this);
}

// ---- state of the controls

template <class Mudanca> bool TnDMCampos::Mudar(const QString &nome, Mudanca mudanca)
{
    // False means only that the name is unknown; nothing is announced then. The announcement
    // follows the change, so that whoever reacts to it reads the new state.
    TField *campo = Dados().FindField(nome);
    if (!campo)
        return false;
    mudanca(*campo);
    Dados().AvisarConfiguracao(*campo);
    return true;
}

bool TnDMCampos::EdEnabledField(const QString &campo, bool sim)
{
    // Mudar answers whether the field exists, hence the second test: disabling a known field
    // answers false, whereas EdVisibleField answers true when it hides one.
    return Mudar(campo, [&](TField &c) { c.Definicao.Enabled = sim; }) && sim;
}

bool TnDMCampos::EdEnabledField(const QString &nome) const
{
    const TField *campo = Dados().FindField(nome);
    return campo && PodeAlterarEnabled(*campo);
}

void TnDMCampos::EdEnabledFields(bool sim)
{
    for (int i = 0; i < Dados().FieldCount(); ++i)
        EdEnabledField(Dados().Fields(i).FieldName, sim);
}

bool TnDMCampos::EdVisibleField(const QString &campo, bool sim)
{
    // EdFindFieldColumn looks at the first flag and EdFindFieldControl at the second; they are set
    // together so that grid and control agree.
    return Mudar(campo, [&](TField &c) { c.Visible = c.Definicao.Visible = sim; });
}

bool TnDMCampos::EdReadOnlyField(const QString &campo, bool sim)
{
    return Mudar(campo, [&](TField &c) { c.Definicao.ReadOnly = sim; });
}

bool TnDMCampos::EdRequiredField(const QString &campo, bool sim)
{
    return Mudar(campo, [&](TField &c) { c.Required = sim; });
}

void TnDMCampos::EdTabStopField(const QString &campo, bool sim)
{
    Mudar(campo, [&](TField &c) { c.Definicao.TabStop = sim; });
}

void TnDMCampos::EdClearField(const QString &nome)
{
    // Outside an edit this does nothing, so rules may call it in any state.
    if (TField *campo = Dados().FindField(nome); campo && Dados().Editando() && !campo->IsNull())
        campo->Clear();
}

void TnDMCampos::EdFocusedField(const QString &nome)
{
    if (TField *campo = Dados().FindField(nome); campo && Form())
        Form()->Focar(*campo);
}

void TnDMCampos::SelecionarConteudo(const QString &nome)
{
    if (TField *campo = Dados().FindField(nome); campo && Form())
        Form()->SelecionarConteudo(*campo);
}

void TnDMCampos::SelecionarProximoControl()
{
    if (Form())
        Form()->SelecionarProximoControl();
}

TField *TnDMCampos::EdFindFieldControl(const QString &nome) const
{
    TField *campo = Dados().FindField(nome);
    return campo && Form() && campo->Definicao.Visible ? campo : nullptr;
}

TField *TnDMCampos::EdFindFieldColumn(const QString &nome) const
{
    TField *campo = Dados().FindField(nome);
    return campo && Form() && campo->Visible ? campo : nullptr;
}

TnDMClientDataSet *TnDMCampos::PegarLookupDataSet(const QString &campo) const
{
    auto *consulta = CriarDM<TnDMClientDataSet>(Campo(campo).Definicao.LinkLookupDataSetNome, "Lookup");
    if (consulta)
        consulta->nClientDataSetOpen();
    return consulta;
}

void TnDMCampos::AtualizarDCLookup()
{
    // Two fields linked to the same consultation put its name here twice; without duplicates it is
    // read again once.
    QStringList consultas;
    for (int i = 0; i < Dados().FieldCount(); ++i)
        consultas << Dados().Fields(i).Definicao.LinkLookupDataSetNome;
    consultas.removeDuplicates();
    for (const QString &consulta : consultas)
        AtualizarDM(consulta);
}

bool TnDMCampos::PodeAlterarEnabled(const TField &campo) const
{
    return campo.Definicao.Enabled && !campo.Definicao.ReadOnly && !campo.ReadOnly && !campo.Calculado;
}

// ---- rules

bool TnDMCampos::Trata(const TField *campo, const char *nome)
{
    // A null field stands for the whole row, so every block guarded by this test runs then.
    return !campo || !campo->FieldName.compare(QString(nome), Qt::CaseInsensitive);
}

// An override that doesn't call this one switches off the declared expressions of its module.
void TnDMCampos::ConfigurarCampo(TField *campo) { AplicarExpressoes(campo); }
void TnDMCampos::ConfigurarAutoValor(TField *) {}

void TnDMCampos::ChecarConfigurarCampo(const QString &campo) { ConfigurarCampo(Dados().FindField(campo)); }
void TnDMCampos::ChecarConfigurarAutoValor(const QString &campo) { ConfigurarAutoValor(Dados().FindField(campo)); }

// Each text is parsed once and shared by the fields that use it. Adding to a std::map leaves its
// other elements in place, so references handed out earlier stay valid during nested calls.
const TnExpressaoCampo &TnDMCampos::Expressao(const QString &texto) { return expressoes.try_emplace(texto, texto).first->second; }

void TnDMCampos::AplicarExpressoes(TField *mudou)
{
    // What follows from a field's new value doesn't compute that field again: a circle of expressions ends where it began.
    static thread_local std::vector<const TField *> calculando;
    TnClientDataSet &dados = Dados();
    // A field of the row hides a selection parameter of the same name, even while the field is
    // null.
    const auto ler = [&](const QString &nome) -> Variant {
        if (const TField *campo = dados.FindField(nome))
            return campo->AsVariant();
        return Selecao().Param(nome);
    };
    for (int i = 0; i < dados.FieldCount(); ++i) {
        TField &campo = dados.Fields(i);
        TnFieldDefinicao &definicao = campo.Definicao;
        // An expression is due with the whole row, or when a field that it names has changed.
        const auto devida = [&](const QString &texto) {
            return !texto.isEmpty() && (!mudou || Expressao(texto).Nomes().contains(mudou->FieldName, Qt::CaseInsensitive));
        };
        if (devida(definicao.ExpressaoEnabled))
            EdEnabledField(campo.FieldName, Expressao(definicao.ExpressaoEnabled).Verdadeira(ler));
        if (devida(definicao.ExpressaoRequired))
            EdRequiredField(campo.FieldName, Expressao(definicao.ExpressaoRequired).Verdadeira(ler));
        if (devida(definicao.ExpressaoVisible))
            EdVisibleField(campo.FieldName, Expressao(definicao.ExpressaoVisible).Verdadeira(ler));
        if (devida(definicao.ExpressaoMask))
            Mudar(campo.FieldName, [&](TField &c) { c.Definicao.EditMask = Expressao(definicao.ExpressaoMask).Avaliar(ler).AsString(); });
        // The states above are set whether or not the row is being edited; clearing and computing
        // change data and need an edit.
        if (!dados.Editando() || std::ranges::count(calculando, &campo))
            continue;
        // Take A and B, each computed from the other with ForcarValor. Typing in B computes A,
        // whose change computes B; if that changes B again, A is still listed here and is skipped,
        // so the chain ends.
        calculando.push_back(&campo);
        // The entry goes even when an expression or a nested rule throws. Left behind, it would
        // keep the field from being computed again on this thread.
        const auto calculado = qScopeGuard([] { calculando.pop_back(); });
        if (devida(definicao.ExpressaoLimpar) && Expressao(definicao.ExpressaoLimpar).Verdadeira(ler))
            EdClearField(campo.FieldName);
        // Clearing comes first, so a field emptied just now can be filled in the same pass.
        // Without ForcarValor only a null field is filled, and what was typed stays. An equal
        // value isn't assigned, which spares another round of rules.
        if (devida(definicao.ExpressaoValor) && (campo.IsNull() || definicao.ForcarValor))
            if (const Variant valor = Expressao(definicao.ExpressaoValor).Avaliar(ler); !(valor == campo.AsVariant()))
                campo = valor;
    }
}

void TnDMCampos::ValidarDado()
{
    TnClientDataSet &dados = Dados();
    for (int i = 0; i < dados.FieldCount(); ++i) {
        const TField &campo = dados.Fields(i);
        if (campo.Calculado)
            continue;
        const Variant valor = campo.AsVariant();
        // Text made only of blanks counts as empty. An empty optional field skips the limits, the
        // constraint and the link below.
        if (valor.IsNull() || (campo.DataType >= ftString && valor.AsString().trimmed().isEmpty())) {
            if (campo.Required)
                throw EnField(campo, QString("O campo \"%1\" deve ser informado!").arg(campo.Caption()));
            continue;
        }
        if (campo.DataType >= ftString && (campo.Definicao.LinkLookupMultiSelecao || campo.Definicao.TipoControle == ntcCheckListBox))
            continue; // a list of codes: whoever reads it checks its form
        ConferirLimites(campo);
        if (!campo.CustomConstraint.isEmpty() && !Expressao(campo.CustomConstraint).Permite(valor))
            throw EnField(campo,
                          campo.ConstraintErrorMessage.isEmpty() ? QString("O valor do campo \"%1\" não é permitido.").arg(campo.Caption())
                                                                 : campo.ConstraintErrorMessage);
        // Only a code that was changed is looked up again: a linked row that went later must not lock its users out.
        const TnFieldDefinicao &definicao = campo.Definicao;
        // The lookup comes last, after the cheap tests. A code changed from 7 to 9 is searched
        // for, an unchanged 7 isn't, and nothing is refused where the link has no consultation to
        // ask.
        if (!ignorarLookup && !definicao.LinkLookupDataSetNome.isEmpty() && !(valor == campo.OldValue()) && TnLinkCampo(campo).Consulta
            && TnLinkCampo(campo).Ler({}).IsNull()) {
            // Another choice has greyed the field since: nobody could correct the code there, and it no longer counts.
            if (!definicao.ExpressaoEnabled.isEmpty() && !definicao.Enabled && !campo.Required)
                EdClearField(campo.FieldName);
            else
                throw EnField(campo, QString("O código %1 do campo \"%2\" não está cadastrado.").arg(valor.AsString(), campo.Caption()));
        }
    }
}

// ---- following the dataset

void TnDMCampos::CampoMudou(TnClientDataSet &, TField &campo)
{
    if (importacao)
        return;
    // Automatic values come before the expressions, which can then read them.
    ConfigurarAutoValor(&campo);
    ConfigurarAutoFormato(&campo);
    ConfigurarCampo(&campo);
}

void TnDMCampos::RegistroMudou(TnClientDataSet &)
{
    // Without a form nobody sees the states of the fields before the row is edited.
    if (Form() && !importacao) {
        ConfigurarAutoFormato(nullptr);
        ConfigurarCampo(nullptr);
    }
}

void TnDMCampos::EstadoMudou(TnClientDataSet &)
{
    // Unlike a move to another row, this also runs without a form: expressions that fill values
    // need the edit that has just begun, and processes write through registries too.
    if (!importacao) {
        ConfigurarAutoFormato(nullptr);
        ConfigurarCampo(nullptr);
    }
}

void TnDMCampos::ConfigurarControles(TnFormulario &)
{
    // RegistroMudou skips the rules while there is no form, so one that joins an open dataset gets
    // them here for the current row.
    if (Dados().Active())
        ConfigurarCampo(nullptr);
}

// ---- links

Variant TnDMCampos::EdFindValueDataSetLookup(const QString &campo, const QString &colunas)
{
    return TnLinkCampo(Campo(campo)).Ler(colunas);
}
