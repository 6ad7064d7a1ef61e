// <<key>> T : Class = Object

Start
  = stereotype:Stereotype? _ name:Name parameterType:(_ ":" _ @Type)? defaultValue:(_ "=" _ @Name)? _
    { return { stereotype, name, parameterType, defaultValue } }

NameCharacter = Character / [[\]]

Type = $(NameCharacter / [<>])+
