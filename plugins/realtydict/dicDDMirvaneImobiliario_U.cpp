// What the entries of the dictionary can't say in their files.
#include "nClasses.h"
#include "nClientDataSet.h"
#include "nDMRegraBaseCalculo_U.h"
#include "nDialogos.h"
#include "nDicionario.h"
#include "nExcecoes.h"
#include "nLeitorSQL.h"
#include "nPrograma.h"
#include "nSelecao.h"
#include "nSQLTexto.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include "nUtilInscr.h"
#include <QFileInfo>

namespace {

// ---- typed in the place of a code

/// A CPF or CNPJ is looked for in the column that has them.
auto ProcurarPessoa(const char *colunaInscricao)
{
    return [colunaInscricao](QString &coluna, QString &texto) {
        const QString digitos = LimparStrToInteger(texto);
        const bool cnpj = digitos.size() == 14 || ValidarCNPJ(texto); // some have letters
        if (digitos.size() != 11 && !cnpj)
            return;
        coluna = QString::fromLatin1(colunaInscricao);
        texto = FormatarInscrFederal(cnpj ? nifCNPJ : nifCPF, texto);
    };
}

/// The kind with which the name of a street begins, "Rua " in "Rua das Flores"; empty where the street itself is called so.
QString TipoNoInicio(const QString &texto)
{
    if (!texto.contains(u' ')
        || PegarTemRegistro("LOGRADORO", F_COLLATEBR("NOMELOGRADORO") + " like " + F_COLLATEBR(ValorParaSQL(u'%' + texto + u'%'))))
        return {};
    const auto tipos = ExecutarSQL("select DSTIPOLOGRADORO from TIPOLOGRADORO order by char_length(DSTIPOLOGRADORO) desc");
    for (; !tipos->Eof(); tipos->Next())
        if (const QString tipo = tipos->Fields(0).AsString().trimmed() + u' ';
            tipo.size() > 1 && LimparAcentuacao(texto).startsWith(LimparAcentuacao(tipo), Qt::CaseInsensitive))
            return tipo;
    return {};
}

/// A street is registered without its kind, and shown with it: "Rua das Flores" is "das Flores".
void ProcurarLogradouro(QString &, QString &texto)
{
    const QString procurado = texto.simplified();
    if (const QString tipo = TipoNoInicio(procurado); !tipo.isEmpty())
        texto = procurado.mid(tipo.size());
}

/// An address has its kind too: "Avenida das Flores" is another one.
void ProcurarEndereco(QString &coluna, QString &texto)
{
    if (const QString digitos = LimparStrToInteger(texto); digitos.size() == 8) {
        coluna = "CEP";
        texto = FormatarCep(digitos);
    } else if (!TipoNoInicio(texto.simplified()).isEmpty()) {
        coluna = "TIPOELOGRADORO";
        texto = texto.simplified();
    }
}

/// Offers the districts of the municipality that stands before the field; one code, or a list of them in a process.
void FiltrarBairros(const TField &bairro, QString &condicao)
{
    const auto ehMunicipio = [](const TField &campo) {
        return TnSelecao::Chave(campo.FieldName) == "CODIGOMUNICIPIO"
            || !campo.Definicao.Dicionario.compare(u"CODIGOMUNICIPIO", Qt::CaseInsensitive);
    };
    const TField *municipio = bairro.DataSet().FindField("CODIGOMUNICIPIO");
    for (int i = 0; i < bairro.Index(); ++i)
        if (const TField &campo = bairro.DataSet().Fields(i); ehMunicipio(campo))
            municipio = &campo;
    const TnClasse *consulta = ProcurarClasse(bairro.Definicao.LinkLookupDataSetNome);
    if (!municipio || !consulta || municipio->AsString().trimmed().isEmpty())
        return;
    const QString coluna = PegarSqlCampoNomeCompl("CODIGOMUNICIPIO", consulta->Declaracao.CommandText);
    const QString deles = FilterInterval(coluna, municipio->AsString());
    // A district that no address uses yet belongs to no municipality: a new address can be the first.
    Add(condicao, bairro.Definicao.LinkLookupMultiSelecao ? deles : QString("(%1 or %2 is null)").arg(deles, coluna), " and ");
}

// ---- files and folders

bool PodeMudar(const TField &campo) { return campo.Definicao.Enabled && !campo.Definicao.ReadOnly && !campo.ReadOnly; }

void Tomar(TField &campo, const QString &nome)
{
    if (nome.isEmpty())
        return;
    campo.DataSet().Edit();
    campo = nome;
}

void EscolherArquivo(TField &campo, bool gravar)
{
    if (!PodeMudar(campo))
        return;
    const TnFieldDefinicao &definicao = campo.Definicao;
    const QString titulo = gravar ? "Gravar Arquivo: " : "Abrir Arquivo: ";
    const QString filtro = definicao.Filter.isEmpty() ? "Todos (*);;Arquivo Texto (*.txt)" : definicao.Filter;
    QString nome = SelecionarArquivo(titulo + campo.Caption(), filtro, gravar, campo.AsString());
    if (gravar && !nome.isEmpty() && QFileInfo(nome).suffix().isEmpty())
        nome += u'.' + (definicao.DefaultExt.isEmpty() ? "txt" : definicao.DefaultExt);
    Tomar(campo, nome);
}

void EscolherPasta(TField &campo)
{
    if (PodeMudar(campo))
        Tomar(campo, SelecionarDiretorio("Selecione: " + campo.Caption(), campo.AsString()));
}

/// A field that has a button of its own keeps it.
void Botao(const char *entrada, std::function<void(TField &)> acao)
{
    Dicionario().Completar(QString::fromLatin1(entrada), [acao = std::move(acao)](TField &campo) {
        if (!campo.Definicao.OnButtonClick)
            campo.Definicao.OnButtonClick = acao;
    });
}

// ---- formulas

using nDMRegraBaseCalculo_U::TnDMRegraBaseCalculo;

/// Rentals have variables of their own; everybody else writes financial formulas.
bool NaLocacao() { return PegarModuloAtual() == npmnLoc; }

void EditarFormula(TField &campo)
{
    if (!PodeMudar(campo))
        return;
    const QString atual = campo.AsString();
    TnDMRegraBaseCalculo regra;
    const QString nova = NaLocacao() ? regra.MontarFormulaLOC(atual, campo.Size) : regra.MontarFormulaFPR(atual, campo.Size);
    if (nova == atual)
        return;
    campo.DataSet().Edit();
    campo.SetText(nova); // as if it had been typed: an empty one is none
}

void SomarVariavel(TField &campo, const QString &nome)
{
    const QString atual = campo.AsString(), nova = atual.trimmed().isEmpty() ? nome : QString("%1 + %2").arg(atual, nome);
    if (campo.Size > 0 && nova.size() > campo.Size)
        throw EnField(campo, QString("Não há lugar para \"%1\" no campo \"%2\".").arg(nome, campo.Caption()));
    campo.DataSet().Edit();
    campo = nova;
}

std::vector<TnFieldDefinicao::TnItemMenu> MenuDeVariaveis()
{
    const TnDMRegraBaseCalculo regra;
    const TnClientDataSet &variaveis = NaLocacao() ? regra.cdsVarLoc : regra.cdsVarFpr;
    std::vector<TnFieldDefinicao::TnItemMenu> itens;
    for (int i = 0; i < variaveis.FieldCount(); ++i)
        itens.emplace_back(variaveis.Fields(i).Caption(),
                           [nome = variaveis.Fields(i).FieldName](TField &campo) { SomarVariavel(campo, nome); });
    return itens;
}

// ---- lists

/// Tables hold a module's number plus 1.
VariantList Modulos()
{
    VariantList modulos;
    for (int modulo = FnPerModuloLow; modulo <= FnPerModuloHigh; ++modulo)
        if (!CodigoModulo(TnPerModulo(modulo)).isEmpty())
            modulos.push_back(QString("%1=%2").arg(STR_nPerModulo(modulo)).arg(modulo + 1));
    return modulos;
}

}

N_PACOTE(realtydict)
{
    for (const char *tema :
         {"gerais", "sistema", "pessoas", "enderecos", "imoveis", "locacao", "vendas", "obras", "financeiro", "empresas"})
        pacote.Dicionario(QString::fromLatin1(tema) + ".toml");

    TnDMDicionario &dicionario = Dicionario();
    dicionario.Completar("CODIGOPESSOAFIN", [](TField &campo) { campo.Definicao.OnPesquisarLink = ProcurarPessoa("INSCFEDERAL"); });
    for (const char *entrada : {"CODIGOPESSOA", "CODIGOSOCIO", "CODIGOCONT", "CODIGOCERTIFICADOOUTORGA"})
        dicionario.Completar(QString::fromLatin1(entrada),
                             [](TField &campo) { campo.Definicao.OnPesquisarLink = ProcurarPessoa("INSCRFEDERAL"); });
    dicionario.Completar("CODIGOENDERECO", [](TField &campo) { campo.Definicao.OnPesquisarLink = ProcurarEndereco; });
    dicionario.Completar("CODIGOLOGRADORO", [](TField &campo) { campo.Definicao.OnPesquisarLink = ProcurarLogradouro; });
    dicionario.Completar("CODIGOBAIRRO", [](TField &campo) { campo.Definicao.OnFiltrarLink = FiltrarBairros; });
    for (const char *entrada : {"CODIGOMODULO", "CODIGOMODULOLIST"})
        dicionario.Completar(QString::fromLatin1(entrada), TnPropriedade{"NomesValores", Modulos()});
    Botao("DICARQUIVOABRIR", [](TField &campo) { EscolherArquivo(campo, false); });
    Botao("DICARQUIVOSALVAR", [](TField &campo) { EscolherArquivo(campo, true); });
    Botao("DICDIRETORIO", EscolherPasta); // backups, watched folders: nobody means a file by it
    Botao("DICPASTA", EscolherPasta);
    Botao("REGRAVALOR", EditarFormula);
    dicionario.Completar("REGRAVALOR", [](TField &campo) { campo.Definicao.OnMenu = MenuDeVariaveis; });
}
