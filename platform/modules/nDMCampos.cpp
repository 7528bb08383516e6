#include "nDMCampos.h"
#include "nDicionario.h"
#include "nExcecoes.h"
#include "nDMConexao.h"
#include "nLeitorSQL.h"
#include "nSelecao.h"

namespace {

std::map<QString, std::function<Variant(const QString &)>> &Buscas()
{
    static std::map<QString, std::function<Variant(const QString &)>> buscas;
    return buscas;
}

}

TnDMCampos::~TnDMCampos() = default;

TField &TnDMCampos::CriarCampo(TnClientDataSet &dados, const TnDeclaracao::TnCampoDeclarado &declarado, TnFieldType padrao) const
{
    const auto ler = [](const TnPropriedades &lista, const char *nome) {
        const auto achada = std::ranges::find_if(lista, [&](const auto &p) { return p.Nome == QLatin1String(nome); });
        return achada == lista.end() ? Variant() : achada->Valor;
    };
    TField *campo = dados.FindField(declarado.Nome);
    if (!campo) {
        const TnPropriedades *entrada = Dicionario().Entrada(ler(declarado.Propriedades, "Dicionario").AsString());
        const auto propriedade = [&](const char *nome) {
            const Variant propria = ler(declarado.Propriedades, nome);
            return propria.IsNull() && entrada ? ler(*entrada, nome) : propria;
        };
        // Where several codes can be chosen they are one text, "1;5..9", whatever a single code is.
        const bool varios = propriedade("LinkLookupMultiSelecao").AsBoolean() || propriedade("TipoControle").AsString() == u"ntcCheckListBox";
        const Variant tipoProprio = ler(declarado.Propriedades, "Tipo"), tipoDado = propriedade("Tipo");
        const TnFieldType tipo = varios && tipoProprio.IsNull() ? ftString : tipoDado.IsNull() ? padrao : TipoDaColuna(tipoDado.AsString());
        if (tipo == ftUnknown)
            throw Exception(QStringLiteral("%1: o campo \"%2\" não vem da consulta e não tem um tipo.").arg(ClassName(), declarado.Nome));
        campo = &dados.AddField(declarado.Nome, tipo, varios ? 0 : int(propriedade("Size").AsInteger()), int(propriedade("Precision").AsInteger()));
        campo->Calculado = propriedade("Calculado").AsBoolean();
    }
    // What the field says itself stands; the dictionary gives the rest.
    for (const TnPropriedade &p : declarado.Propriedades) {
        if (PropriedadeDaColuna(p.Nome))
            continue;
        AplicarPropriedade(*campo, p);
        campo->Definicao.DicListaProperty << p.Nome;
    }
    Dicionario().Configurar(*campo);
    return *campo;
}

void TnDMCampos::IniciarCampos()
{
    for (const auto &declarado : Declaracao().Fields)
        CriarCampo(Dados(), declarado);
    ConfigurarTabela();
    Dados().Observar(this);
}

// ---- state of the controls

template <class Mudanca> bool TnDMCampos::Mudar(const QString &nome, Mudanca mudanca)
{
    TField *campo = Dados().FindField(nome);
    if (!campo)
        return false;
    mudanca(*campo);
    Dados().AvisarConfiguracao(*campo);
    return true;
}

bool TnDMCampos::EdEnabledField(const QString &campo, bool sim)
{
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

bool TnDMCampos::PodeAlterarEnabled(const TField &campo) const
{
    return campo.Definicao.Enabled && !campo.Definicao.ReadOnly && !campo.ReadOnly && !campo.Calculado;
}

// ---- rules

bool TnDMCampos::Trata(const TField *campo, const char *nome)
{
    return !campo || !campo->FieldName.compare(QLatin1String(nome), Qt::CaseInsensitive);
}

void TnDMCampos::ConfigurarCampo(TField *campo) { AplicarExpressoes(campo); }
void TnDMCampos::ConfigurarAutoValor(TField *) {}

void TnDMCampos::ChecarConfigurarCampo(const QString &campo) { ConfigurarCampo(Dados().FindField(campo)); }
void TnDMCampos::ChecarConfigurarAutoValor(const QString &campo) { ConfigurarAutoValor(Dados().FindField(campo)); }

const TnExpressaoCampo &TnDMCampos::Expressao(const QString &texto)
{
    return expressoes.try_emplace(texto, texto).first->second;
}

void TnDMCampos::AplicarExpressoes(TField *mudou)
{
    TnClientDataSet &dados = Dados();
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
        if (!dados.Editando())
            continue;
        if (devida(definicao.ExpressaoLimpar) && Expressao(definicao.ExpressaoLimpar).Verdadeira(ler))
            EdClearField(campo.FieldName);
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
        if (valor.IsNull() || (campo.DataType >= ftString && valor.AsString().trimmed().isEmpty())) {
            if (campo.Required)
                throw EnField(campo, QStringLiteral("O campo \"%1\" deve ser informado!").arg(campo.Caption()));
            continue;
        }
        if (campo.DataType >= ftString && (campo.Definicao.LinkLookupMultiSelecao || campo.Definicao.TipoControle == ntcCheckListBox))
            continue; // a list of codes: whoever reads it checks its form
        const auto recusar = [&](const QString &motivo) {
            throw EnField(campo, campo.ConstraintErrorMessage.isEmpty() ? motivo : campo.ConstraintErrorMessage);
        };
        if (!campo.MinValue.IsNull() && CompareVariant(valor, campo.MinValue) < 0)
            recusar(QStringLiteral("O campo \"%1\" não aceita menos que %2.").arg(campo.Caption(), campo.MinValue.AsString()));
        if (!campo.MaxValue.IsNull() && CompareVariant(valor, campo.MaxValue) > 0)
            recusar(QStringLiteral("O campo \"%1\" não aceita mais que %2.").arg(campo.Caption(), campo.MaxValue.AsString()));
        if (!campo.CustomConstraint.isEmpty() && !Expressao(campo.CustomConstraint).Permite(valor))
            recusar(QStringLiteral("O valor do campo \"%1\" não é permitido.").arg(campo.Caption()));
        // Only a code that was changed is looked up again: a linked row that went later must not lock its users out.
        const TnFieldDefinicao &definicao = campo.Definicao;
        if (!ignorarLookup && !definicao.LinkLookupDataSetNome.isEmpty() && !(valor == campo.OldValue()) && ProcurarClasse(definicao.LinkLookupDataSetNome)
            && LerLink(campo, {}).IsNull())
            throw EnField(campo, QStringLiteral("O código %1 do campo \"%2\" não está cadastrado.").arg(valor.AsString(), campo.Caption()));
    }
}

// ---- following the dataset

void TnDMCampos::CampoMudou(TnClientDataSet &, TField &campo)
{
    if (importacao)
        return;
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
    if (!importacao) {
        ConfigurarAutoFormato(nullptr);
        ConfigurarCampo(nullptr);
    }
}

void TnDMCampos::ConfigurarControles(TnFormulario &)
{
    if (Dados().Active())
        ConfigurarCampo(nullptr);
}

// ---- links

void TnDMCampos::RegistrarBusca(const QString &entrada, std::function<Variant(const QString &)> busca)
{
    if (busca)
        Buscas()[entrada.toUpper()] = std::move(busca);
    else
        Buscas().erase(entrada.toUpper());
}

Variant TnDMCampos::BuscarCodigo(const TField &campo, const QString &texto) const
{
    const auto busca = Buscas().find(campo.Definicao.Dicionario.toUpper());
    return busca == Buscas().end() ? Variant(texto) : busca->second(texto);
}

Variant TnDMCampos::EdFindValueDataSetLookup(const QString &campo, const QString &colunas)
{
    return LerLink(Campo(campo), colunas);
}

Variant TnDMCampos::LerLink(const TField &campo, const QString &colunas)
{
    const TnFieldDefinicao &definicao = campo.Definicao;
    const TnClasse *classe = ProcurarClasse(definicao.LinkLookupDataSetNome);
    if (!classe)
        return {};
    const QStringList proprias = (definicao.LinkKeyFields.isEmpty() ? campo.FieldName : definicao.LinkKeyFields).split(u';', Qt::SkipEmptyParts);
    const QStringList chaves = definicao.LinkLookupKeyFields.isEmpty() ? proprias : definicao.LinkLookupKeyFields.split(u';', Qt::SkipEmptyParts);
    // One part of the key is the field itself: under its own name, that of its entry or, last of all, a third one.
    const auto posicao = [&](const QString &nome) {
        return std::ranges::find(proprias, TnSelecao::Chave(nome), TnSelecao::Chave) - proprias.begin();
    };
    qsizetype propria = posicao(campo.FieldName);
    if (propria == proprias.size())
        propria = std::min(posicao(definicao.Dicionario), proprias.size() - 1);
    VariantList valores;
    for (qsizetype i = 0; i < proprias.size(); ++i) {
        const QString nome = proprias[i].trimmed();
        const TField *origem = i == propria ? &campo : campo.DataSet().FindField(nome);
        if (!origem)
            origem = campo.DataSet().FindField(u'p' + nome);
        valores.push_back(origem ? origem->AsVariant() : Selecao().Param(nome));
        if (valores.back().IsNull())
            return {};
    }
    QStringList condicoes;
    for (qsizetype i = 0; i < chaves.size(); ++i)
        condicoes << QStringLiteral("t_t.%1 = :LINK%2").arg(chaves[i].trimmed()).arg(i);
    TnSQLPreparado consulta = nDMConexao.Preparar(AcrescentarCondicao(classe->Declaracao.CommandText, condicoes.join(QStringLiteral(" and "))));
    consulta.Params(valores).Abrir();
    if (!consulta.Buscar())
        return {};
    VariantList lidos;
    const auto &descricao = consulta.Comando().Colunas();
    for (const QString &nome : colunas.split(u';', Qt::SkipEmptyParts)) {
        const auto coluna = std::ranges::find_if(descricao, [&](const TnColunaBanco &c) { return !c.Nome.compare(nome.trimmed(), Qt::CaseInsensitive); });
        if (coluna == descricao.end())
            throw Exception(QStringLiteral("%1 não tem a coluna \"%2\", que o campo \"%3\" mostra.").arg(classe->Nome, nome, campo.FieldName));
        lidos.push_back(consulta.Valor(size_t(coluna - descricao.begin())));
    }
    return lidos.empty() ? Variant(true) : lidos.size() == 1 ? lidos.front() : Variant(lidos);
}

void AddFieldLookup(TnClientDataSet &dados)
{
    std::vector<std::pair<TField *, TField *>> descricoes;
    for (int i = 0, campos = dados.FieldCount(); i < campos; ++i) {
        TField &codigo = dados.Fields(i);
        const QString coluna = codigo.Definicao.LinkLookupResultField.section(u';', 0, 0).trimmed();
        if (coluna.isEmpty() || dados.FindField(coluna) || !ProcurarClasse(codigo.Definicao.LinkLookupDataSetNome))
            continue;
        TField &texto = dados.AddField(coluna, ftString);
        texto.Calculado = true;
        texto.Visible = codigo.Visible;
        descricoes.emplace_back(&codigo, &texto);
    }
    if (descricoes.empty())
        return;
    dados.OnCalcFields = [descricoes, antes = dados.OnCalcFields](TnClientDataSet &cds) {
        if (antes)
            antes(cds);
        for (const auto &[codigo, texto] : descricoes)
            *texto = TnDMCampos::LerLink(*codigo, texto->FieldName).AsString();
    };
}
