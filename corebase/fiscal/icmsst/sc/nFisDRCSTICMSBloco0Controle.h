/*
 * Declares two collectors for block 0 of a DRCST, each reached through a function that hands out
 * one shared object. What they gather therefore stays from one use to the next until it is
 * cleared. The units point to records held elsewhere, while the products are plain codes kept in
 * the order they were added.
 */
#pragma once
#include "nArqRecordFabrica_U.h"
#include "nFisDRCSTICMSSCParams_U.h"
#include <QSet>
#include <map>

namespace nFisDRCSTICMSBloco0Controle0190 {

/// The units of measure that a DRCST uses, each as a ready record.
class TnDRCSTICMSSC0190 : public nFisDRCSTICMSSCParams_U::TnControleDRCST {
public:
    using TnRegistros = std::map<QString, nArqRecordFabrica_U::TnRecord *>;

    TRecords *Lista = nullptr; ///< of the file being written, which owns the records

    void CriarLista() { registros.clear(); }
    // Forgets the pointers only; the records stay in the list that owns them.
    void LimparLista() { registros.clear(); }
    void AdicionarRegistroNalista0190(const QString &unidade);
    QString GetDescricao0190(const QString &unidade) const;
    const TnRegistros &RetornaListaBloco0Registro0190() const { return registros; }
    const TnRegistros &ALstRegistros0190() const { return registros; }
    void SetALstRegistros0190(TnRegistros outros) { registros = std::move(outros); }

private:
    // The pointers are valid only while their records exist, so clear the map before those are
    // freed.
    TnRegistros registros;
};

TnDRCSTICMSSC0190 &ControleDRCSTICMSSC0190();
void ControleDRCSTICMSSC0190Destroy();

}

namespace nFisDRCSTICMSBloco0Controle0200 {

/// The products that a DRCST declares, and a message for each that lacks its CEST.
class TnDRCSTICMSSC0200 : public nFisDRCSTICMSSCParams_U::TnControleDRCST {
public:
    void CriarListas() { LimparListas(); }
    void LimparListas();
    void AdicionarRegistroNalista0200(const QString &produto);
    bool ProdutoPossuiCEST(const QString &produto) const;
    static QString GetSQLCESTProduto();

    QString RetornarProdutosLista0200() const { return produtos.join(", "); }
    const QStringList &RetornaListaBloco0Registro0200() const { return produtos; }
    const QStringList &ALstRegistros0200() const { return produtos; }
    // Takes the codes as they come, repeated ones included, without checking the CEST; earlier
    // messages remain.
    void SetALstRegistros0200(const QStringList &outros);
    const QStringList &BuscarListaProdutosSemCEST() const { return semCEST; }
    int QuantidadeListaProdutosSemCEST() const { return int(semCEST.size()); }

private:
    QStringList produtos, semCEST;
    // The same codes as in produtos, for a quick test of duplicates; both must change together.
    QSet<QString> listados;
};

TnDRCSTICMSSC0200 &ControleDRCSTICMSSC0200();
void ControleDRCSTICMSSC0200Destroy();

}
