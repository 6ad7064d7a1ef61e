// <<root>> ann : Customer

Start
  = stereotype:Stereotype? _ visibility:Visibility? _ name:Name? type:(_ ":" _ @Type)? _
    { return { stereotype, visibility, name, type } }

NameCharacter = Character / [[\]']

Type = $(NameCharacter / [<>])+
