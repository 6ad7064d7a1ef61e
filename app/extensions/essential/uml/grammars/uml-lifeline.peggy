// <<active>> worker [3] : Worker

Start
  = stereotype:Stereotype? _ visibility:Visibility? _ name:Name
    selector:(_ "[" _ @Name _ "]")? type:(_ ":" _ @Type)? _
    { return { stereotype, visibility, name, selector, type } }

NameCharacter = Character / "'"

Type = $(NameCharacter / [[\]<>])+
