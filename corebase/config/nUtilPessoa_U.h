#pragma once
#include "nProximoCodigo.h"
#include "nUtilCache_U.h"

namespace nUtilPessoa_U {

#define N_PESSOA(COLUNA) \
    COLUNA(QString, NOMEPESSOA) \
    COLUNA(QString, INSCRFEDERAL) \
    COLUNA(TDateTime, DATANASC) \
    COLUNA(QString, SUFRAMA) \
    COLUNA(QString, LOGRADPESSOA) \
    COLUNA(QString, ENDERECOPESSOA) \
    COLUNA(QString, COMPLENDERPESSOA) \
    COLUNA(QString, BAIRROENDERPESSOA) \
    COLUNA(QString, SIGLAESTADO) \
    COLUNA(QString, CEPENDERPESSOA) \
    COLUNA(QString, PRODUTRURAL, "0") \
    COLUNA(QString, INSCRPROD) \
    COLUNA(QString, INSCRESTAD, "000.000.000") \
    COLUNA(QString, INSCRMUNIC) \
    COLUNA(QString, CODIGOATIVFEDERAL) \
    COLUNA(QString, EMAIL) \
    COLUNA(QString, PAGINAINTERNET) \
    COLUNA(int, SEQUENCIA) \
    COLUNA(int, TIPOINSCR) \
    COLUNA(int, NUMENDERPESSOA) \
    COLUNA(int, CODIGOMUNIC) \
    COLUNA(int, DDDFONE) \
    COLUNA(int, NUMEROFONE) \
    COLUNA(int16_t, TIPOFORNECEDOR) \
    COLUNA(double, ALIQSIMPLESNACIONAL) \
    COLUNA(int, FORMADUPLICATAPARCELA, 1) \
    COLUNA(int, ORIGEMDADO, 3)

/// A person for the writer. PESSOA has no column for the date of birth.
struct TPessoaRecord {
    N_RECORD(N_PESSOA)
};
#undef N_PESSOA

/// The persons that the documents of all companies refer to: finds them, adds and changes them.
///
///     auto &pessoas = ControlePessoa();
///     const int64_t codigo = pessoas.EncontrarPessoaPorInscrFed(cnpj) ? pessoas.GetValorCampo("CODIGOPESSOA").AsInteger() :
///     pessoas.InserirPessoa(pessoa);
///
/// A finder moves to the person that it found. What the database didn't have is not asked for again until LimparControle(),
/// unless the open consultation of persons shows it meanwhile.
class TnUtilPessoa {
public:
    TnUtilPessoa();

    bool EncontrarPessoaPorCodigo(int64_t codigo) { return Encontrar("CODIGOPESSOA", {codigo}); }
    // As tables hold them: with punctuation and in the same letter case. An empty text is nobody's.
    bool EncontrarPessoaPorInscrFed(const QString &inscricao) { return EncontrarTexto("INSCRFEDERAL", inscricao); }
    bool EncontrarPessoaPorInscrEstad(const QString &inscricao) { return EncontrarTexto("INSCRESTAD", inscricao); }
    bool EncontrarPessoaPorInscrMunic(const QString &inscricao) { return EncontrarTexto("INSCRMUNIC", inscricao); }
    bool EncontrarPessoaPorInscrProd(const QString &inscricao) { return EncontrarTexto("INSCRPROD", inscricao); }
    bool EncontrarPessoaPorNome(const QString &nome) { return EncontrarTexto("NOMEPESSOA", nome); }
    /// By any columns, joined by ";".
    bool EncontrarPessoaCustom(const QString &campos, const VariantList &valores) { return Encontrar(campos, valores); }

    /// A column of the person found last; missing when there is none.
    Variant GetValorCampo(const QString &campo) const { return pessoas.Valor(campo); }
    /// Whether that person is in the database.
    bool PessoaEhBanco() const { return pessoas.Achou && pessoas.UpdateKind() != ukInsert; }
    /// Back to the first values, but for the date of birth.
    static void SetarValoresPadroesRecord(TPessoaRecord &pessoa) { pessoa = {.DATANASC = pessoa.DATANASC}; }
    /// Fills a record with that person and answers the code.
    int64_t PegarPessoar(TPessoaRecord &pessoa) const;
    /// The rows, on that person; those with the same federal registration stand together. Whoever moves has to come back.
    TnClientDataSet &CdsEncontrado() { return pessoas; }

    /// Adds a person and answers the code. A record that lacks what every person needs is refused; when the database refuses
    /// the person, the reason goes to ListaErrosPessoa and the answer is -1.
    int64_t InserirPessoa(const TPessoaRecord &pessoa);
    /// Changes columns of the person found last and answers the code; -1 when there is none. What they held before goes to
    /// register 0175 of SPED Fiscal. After a refusal, which is raised, everything is as it was.
    int64_t AlterarPessoa(const TPessoaRecord &pessoa, const QStringList &campos);
    /// Those of the columns that a record says something of. An imported file leaves the others as they are.
    static QStringList Informados(const TPessoaRecord &pessoa, const QStringList &campos);

    // Since the last LimparControle: persons and, for register 0175, columns.
    int TotalRegistrosGravar = 0, TotalRegistrosGravados = 0, TotalRegistrosGravar0175 = 0, TotalRegistrosGravados0175 = 0;
    QStringList ListaErrosPessoa;

    /// How the state writes its registrations.
    QString GetMascInscrEstadual(const QString &siglaEstado) const;

    // For the registry, after it wrote a person.
    bool InserirRegisro(const QString &inscrFederal);
    bool AtualizarRegistro(int64_t codigo) { return pessoas.AtualizarRegistro("CODIGOPESSOA", {codigo}); }
    bool ExcluirRegistro(int64_t codigo) { return pessoas.ExcluirRegistro("CODIGOPESSOA", {codigo}); }

    /// Before a batch: counts anew, and reads again what is asked for.
    void LimparControle();
    /// Only the counts and errors.
    void LimparControleVisual();
    /// Only the rows, and the states.
    void LimparCDS();

protected:
    /// Whether a registration has a number other than 0: "ISENTO" and "000.000.000" have none.
    static bool TemNumero(const QString &inscricao);

private:
    bool Encontrar(const QString &campos, const VariantList &valores);
    bool EncontrarTexto(const char *campo, const QString &texto);
    bool EncontrarNaConsulta(const QString &campos, const VariantList &valores);
    static void Validar(const TPessoaRecord &pessoa);
    void Preencher(const TPessoaRecord &pessoa, int64_t codigo, const QStringList *campos = nullptr);

    nUtilCache_U::TnRegistros pessoas{"PESSOA"};
    TnProximoCodigoPessoa proximoCodigo;
    int gravados0175 = 0;
};

TnUtilPessoa &ControlePessoa();

}
