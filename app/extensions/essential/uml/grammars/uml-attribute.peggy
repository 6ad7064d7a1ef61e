// <<id>> -size : Integer [0..1] = 0

Start
  = stereotype:Stereotype? _ visibility:Visibility? _ name:Name
    type:(_ ":" _ @Type)? multiplicity:Multiplicity? defaultValue:(_ "=" _ @Name)? _
    { return { stereotype, visibility, name, type, multiplicity, defaultValue } }

NameCharacter = Character / [[\]]

Type = $(Character / [<>])+
