/*
 * Finds or creates the financial person for an older supplier, together with a business address. A
 * supplier is looked up once; after that the map pessoas answers. The reverse map, fornecedores,
 * keeps two suppliers from ending up with the same person. An address is reused when postal code,
 * municipality and names agree, and otherwise built from district, street type and street, whose
 * codes TnNomesDeEndereco looks up or creates.
 */
#include "nFinMigracaoPessoas.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "zIriTipos.h"

namespace nFinMigracaoPessoas {

namespace {

// The form in which names are compared, never the one stored: "Centro" and "CENTRO" count as the
// same name.
QString Normalizar(const QString &nome) { return LimparAcentuacao(LimparString(nome)).toUpper(); }

// Replaces null alone; an empty text stays empty and is judged later by serve.
QString OuCorrigir(const TField &texto) { return texto.IsNull() ? "*** Corrigir ***" : texto.AsString(); }

}

TnNomesDeEndereco::TnNomesDeEndereco(const char *tabela, const char *colunaNome) : tabela(tabela), colunaNome(colunaNome)
{
    // Of equal names the lowest code stays.
    const auto nomes = ExecutarSQL(QString("select CODIGO%1, %2 from %1 order by 1 desc").arg(tabela, colunaNome));
    nomes->ForEach([&] { codigos[Normalizar(nomes->Fields(1).AsString())] = nomes->Fields(0).AsInteger(); });
}

// Gives 0 for an unknown name and, unlike CriarSeNecessEPegarCodigo, adds nothing to the map.
int64_t TnNomesDeEndereco::PegarCodigoSemelhante(const QString &nome) const { return codigos.value(Normalizar(nome)); }

int64_t TnNomesDeEndereco::CriarSeNecessEPegarCodigo(const QString &nome)
{
    // A reference into the map: a new name starts at 0, and the assignment below stores its code
    // for the next request. Should the insert throw, the 0 stays and the name still counts as
    // unknown.
    int64_t &codigo = codigos[Normalizar(nome)];
    if (codigo == 0)
        codigo = IncluirComProximoCodigo(tabela, "CODIGO" + tabela, {}, {}, [&](int64_t novo) {
            // The name is stored as given, not in its normalised form.
            InsertRegistro(tabela, "CODIGO" + tabela + ", " + colunaNome, {novo, nome});
        });
    return codigo;
}

int64_t TnFinMigracaoPessoas::CriarPessoaFinSeNecessEPegarCodigo(int64_t codigoPessoa)
{
    if (const int64_t conhecida = pessoas.value(codigoPessoa))
        return conhecida;
    const auto fornecedor = ExecutarSQL("select P.*, M.CODIGOMUNICIPIO from PESSOA P "
                                        "left join MUNICIPIO M on M.SIGLAESTADO = P.SIGLAESTADO and M.CODIGOMUNIC = P.CODIGOMUNIC "
                                        "where P.CODIGOPESSOA = :PESSOA",
                                        {codigoPessoa});
    int64_t pessoa = ProcurarPessoa(*fornecedor);
    if (pessoa == 0)
        pessoa = CriarPessoa(*fornecedor);
    CriarPessoaEnderecoSeNecess(pessoa, *fornecedor);
    // Must follow the search, which passes over the persons registered here.
    fornecedores[pessoa] = codigoPessoa;
    return pessoas[codigoPessoa] = pessoa;
}

int64_t TnFinMigracaoPessoas::ProcurarPessoa(const TnClientDataSet &fornecedor) const
{
    // Without a number, a name alone may be a stranger's: the person was made from this supplier.
    const bool comInscricao = !Trim(fornecedor["INSCRFEDERAL"].AsString()).isEmpty();
    // A number made of blanks counts as missing. With a number, name and number must both agree.
    const auto iguais =
        ExecutarSQL(QString("select CODIGOPESSOAFIN from PESSOAFINANCEIRO where NOME = :NOME and %1 order by 1")
                        .arg(comInscricao ? "INSCFEDERAL = :INSCRICAO" : "coalesce(INSCFEDERAL, '') = '' and CODIGOPESSOA = :CODIGO"),
                    {fornecedor["NOMEPESSOA"].AsVariant(), fornecedor[comInscricao ? "INSCRFEDERAL" : "CODIGOPESSOA"].AsVariant()});
    // If suppliers 10 and 11 have the same name and number and 10 already holds person 500, 11
    // passes over 500 and, without another match, gets a person of its own.
    for (; !iguais->Eof(); iguais->Next())
        if (const int64_t pessoa = iguais->Fields(0).AsInteger(); !fornecedores.contains(pessoa))
            return pessoa;
    return 0;
}

int64_t TnFinMigracaoPessoas::CriarPessoa(const TnClientDataSet &f)
{
    // The person with the code of an office is that office.
    do
        ultimaCriada = PegarCodigoVago("PESSOAFINANCEIRO", "CODIGOPESSOAFIN", {}, {}, 0, ultimaCriada + 1);
    while (PegarTemRegistro("ESCRITORIO", "CODIGOESCRIT = :CODIGO", {ultimaCriada}));
    // CODIGOPESSOA keeps the supplier's code, by which ProcurarPessoa recognises a person without
    // a number in a later run. A TIPOINSCR other than 2 is stored as 1.
    InsertRegistro("PESSOAFINANCEIRO", "CODIGOPESSOAFIN, CODIGOPESSOA, NOME, APELIDO, TIPOINSCFEDERAL, INSCFEDERAL",
                   {ultimaCriada, f["CODIGOPESSOA"].AsVariant(), f["NOMEPESSOA"].AsVariant(), f["NOMEPESSOA"].AsVariant(),
                    f["TIPOINSCR"].AsInteger() == 2 ? 2 : 1, f["INSCRFEDERAL"].AsVariant()});
    return ultimaCriada;
}

void TnFinMigracaoPessoas::CriarPessoaEnderecoSeNecess(int64_t codigoPessoaFin, const TnClientDataSet &fornecedor)
{
    // One existing address of whatever type is enough; it is neither compared nor updated. That is
    // also why SEQ can be 1 below.
    if (PegarTemRegistro("PESSOAENDERECO", "CODIGOPESSOAFIN = :PESSOA", {codigoPessoaFin}))
        return;
    // With 0 there is no usable address, and the person stays without one.
    if (const int64_t endereco = CriarNovoEnderecoSeNecessEPegarCodigo(fornecedor))
        InsertRegistro("PESSOAENDERECO",
                       "CODIGOPESSOAFIN, TIPOENDERECO, SEQ, CODIGOENDERECO, NRENDERECO, COMPLEMENTO, CORRESPODENCIA, PADRAO, DTCADASTRO",
                       {codigoPessoaFin, zIriTipos::teComercial, 1, endereco, QString::number(fornecedor["NUMENDERPESSOA"].AsInteger()),
                        fornecedor["COMPLENDERPESSOA"].AsString().left(30), "1", "1", Date()});
}

int64_t TnFinMigracaoPessoas::CriarNovoEnderecoSeNecessEPegarCodigo(const TnClientDataSet &f)
{
    const Variant municipio = f["CODIGOMUNICIPIO"].AsVariant(), cep = f["CEPENDERPESSOA"].AsVariant();
    const QString bairro = OuCorrigir(f["BAIRROENDERPESSOA"]), tipo = OuCorrigir(f["LOGRADPESSOA"]).left(60),
                  logradouro = OuCorrigir(f["ENDERECOPESSOA"]);
    // A blank name will do if the table already has a blank one; otherwise it would have to be
    // created. This is checked for all three names before anything is inserted, so a refusal
    // leaves no new names behind.
    const auto serve = [](const TnNomesDeEndereco &nomes, const QString &nome) {
        return !Trim(nome).isEmpty() || nomes.PegarCodigoSemelhante(nome) != 0;
    };
    if (municipio.IsNull() || !serve(bairros, bairro) || !serve(tipos, tipo) || !serve(logradouros, logradouro))
        return 0;

    // A null postal code equals nothing in SQL, so such a supplier gets a new address.
    const auto doCep = ExecutarSQL("select CODIGOENDERECO, NOMEBAIRRO, DSTIPOLOGRADORO, NOMELOGRADORO from VENDERECO "
                                   "where CEP = :CEP and CODIGOMUNICIPIO = :MUNICIPIO order by 1",
                                   {cep, municipio});
    const auto igual = [&](int coluna, const QString &nome) { return Normalizar(doCep->Fields(coluna).AsString()) == Normalizar(nome); };
    for (; !doCep->Eof(); doCep->Next())
        if (igual(1, bairro) && igual(2, tipo) && igual(3, logradouro))
            return doCep->Fields(0).AsInteger();

    // The names get their codes first, since the address refers to them. Slot 0 waits for the
    // address's own code, which is known only inside the lambda.
    VariantList valores{0,
                        municipio,
                        bairros.CriarSeNecessEPegarCodigo(bairro),
                        tipos.CriarSeNecessEPegarCodigo(tipo),
                        logradouros.CriarSeNecessEPegarCodigo(logradouro),
                        cep,
                        "",
                        ""};
    return IncluirComProximoCodigo("ENDERECO", "CODIGOENDERECO", {}, {}, [&](int64_t codigo) {
        valores[0] = codigo;
        InsertRegistro("ENDERECO",
                       "CODIGOENDERECO, CODIGOMUNICIPIO, CODIGOBAIRRO, CODIGOTIPOLOGRADORO, CODIGOLOGRADORO, CEP, COMPLEMENTO, OBS",
                       valores);
    });
}

}
