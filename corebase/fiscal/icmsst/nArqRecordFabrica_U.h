#pragma once
#include "Ugeraarquivo.h"

// Records of statement files that declare their own fields, and the factories that make them by name.
namespace nArqRecordFabrica_U {

class TnRecord : public TRecord {
public:
    /// A new record of the class T with its fields. The collection owns it.
    template <class T> static TnRecord &Create(TRecords &colecao, const QString &nome)
    {
        std::unique_ptr<TnRecord> registro = std::make_unique<T>();
        registro->SetName(nome);
        registro->CriarFields();
        return colecao.Add(std::move(registro));
    }

protected:
    /// In the order of the file.
    virtual void CriarFields() = 0;
};

/// Makes a record in a file or below another record, with its events. TFabrica derives from it and has
///     static TnRecord &CriarRecord(TRecords &colecao, const QString &nome);
template <class TFabrica> class TnRecordFabrica {
public:
    using TnEventoDados = TRecord::TnEventoDados;
    using TnEvento = TRecord::TnEvento;

    static TnRecord &CriarRecordGenerator(TFilerFile &arquivo, const QString &nome, TnEventoDados processar, TnEventoDados mais = {},
                                          TnEvento antes = {}, TnEvento depois = {})
    {
        return ParaGravar(arquivo.GetRecords(), nome, processar, mais, antes, depois);
    }
    static TnRecord &CriarRecordGeneratorChild(TRecord &pai, const QString &nome, TnEventoDados processar, TnEventoDados mais = {},
                                               TnEvento antes = {}, TnEvento depois = {})
    {
        return ParaGravar(pai.GetRecords(), nome, processar, mais, antes, depois);
    }
    static TnRecord &CriarRecordImport(TFilerFile &arquivo, const QString &nome, TnEventoDados antes, TnEventoDados depois)
    {
        return ParaLer(arquivo.GetRecords(), nome, antes, depois);
    }
    static TnRecord &CriarRecordImportChild(TRecord &pai, const QString &nome, TnEventoDados antes, TnEventoDados depois)
    {
        return ParaLer(pai.GetRecords(), nome, antes, depois);
    }

private:
    static TnRecord &ParaGravar(TRecords &colecao, const QString &nome, const TnEventoDados &processar, const TnEventoDados &mais,
                                const TnEvento &antes, const TnEvento &depois)
    {
        TnRecord &registro = TFabrica::CriarRecord(colecao, nome);
        registro.OnProcessRecord = processar;
        registro.OnMoreData = mais;
        registro.OnBeforeWrite = antes;
        registro.OnAfterWrite = depois;
        return registro;
    }
    static TnRecord &ParaLer(TRecords &colecao, const QString &nome, const TnEventoDados &antes, const TnEventoDados &depois)
    {
        TnRecord &registro = TFabrica::CriarRecord(colecao, nome);
        registro.OnBeforeData = antes;
        registro.OnAfterData = depois;
        return registro;
    }
};

}
