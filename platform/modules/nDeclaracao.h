#pragma once
#include "nPropriedades.h"
#include "nTipos.h"
#include <QStringList>

/// The form that shows a module.
enum TnTipoForm {
    ntfCadScrollBox, ///< the standard registry form
    ntfCadGrid,      ///< a registry edited in its grid
    ntfConGrid,      ///< a consultation
    ntfCadPersonalizado,
    ntfConPersonalizado,
    ntfCadPage,
    ntfCadCxGrid,
    ntfParametros, ///< a process
};

/// An entry that a class puts into the menu of some programs.
struct TnMenuItem {
    QString Caption, Category;
    int Index = 0;
    QString ShortCutStr;
    TnPerModulos Modulo;
    int ImageIndex = 0;
    bool Separador = false, CriarMenu = true, ControlaDireito = true;
    int Produto = -1; ///< the only one that has it
};

/// What a module is made of, as its file says: a registry or consultation with its statement and fields, or a process with
/// its parameters. The names in the file are those of the members.
///
/// Two products share tables. A field or menu entry with "Produto = 2" is there in that one only; in the others the column
/// also leaves the statement.
struct TnDeclaracao {
    QString Classe;
    QString Caption;
    QString CadCons;
    QString ChavePrimaria;
    QString CommandText;
    QString Ordem, OrdemCaption, Atributos, Pacote;
    QString VerificaSelecao, MasterVerificaSelecao;
    QString FieldAtivo;
    QString CamposPesquisa; ///< what a person looks for in a consultation; empty: the code and the first name
    QString FormClass;
    int TipoObjeto = 0; ///< 1 registry, 2 consultation, 3 process
    TnTipoForm TipoForm = ntfCadScrollBox;
    bool nLogChanges = true, PodeAlterarChave = false, PodeCriarIndexs = true, AutoInsert = true;
    bool NaoCriarTrans = false, NaoGravarIniParams = false; ///< of processes
    int PacketRecords = 0;

    std::vector<TnMenuItem> Menus;
    struct TnIndice {
        QString Name, Fields;
    };
    std::vector<TnIndice> Indexs;
    struct TnCampoDeclarado {
        QString Nome;
        TnPropriedades Propriedades; ///< with "Tipo" for fields that no statement brings
    };
    std::vector<TnCampoDeclarado> Fields; ///< or the parameters of a process
    std::vector<TnCampoDeclarado> Grid;   ///< columns of a process's result

    /// Reads a declaration file. A mistake raises Exception with the class, the line and what is wrong.
    static TnDeclaracao Ler(const QString &classe, const QString &toml);
};
