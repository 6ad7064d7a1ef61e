// <<query>> +find(in key : String [1..*] = none, out count) : Customer [*]

Start
  = stereotype:Stereotype? _ visibility:Visibility? _ name:Name
    parameters:(_ "(" _ @Parameter|.., _ "," _| _ ")")?
    returnType:(_ ":" _ @Type)? returnMultiplicity:(Multiplicity / _ { return null })
    { return { stereotype, visibility, name, parameters, returnType, returnMultiplicity } }

Parameter
  = direction:(@("inout" / "in" / "out") [ \t\r\n]+)? name:Name
    type:(_ ":" _ @Type)? multiplicity:Multiplicity? defaultValue:(_ "=" _ @Name)?
    { return { direction, name, type, multiplicity, defaultValue } }

NameCharacter = Character / [[\]]

Type = $(Character / [<>])+
