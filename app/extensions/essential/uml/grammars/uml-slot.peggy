// <<id>> size : Integer = 3

Start
  = stereotype:Stereotype? _ visibility:Visibility? _ name:Name
    type:(_ ":" _ @Type)? value:(_ "=" _ @Name)? _
    { return { stereotype, visibility, name, type, value } }

NameCharacter = Character / [[\]']

Type = $(NameCharacter / [<>])+
