// paid, sent [complete] / close

Start
  = triggers:Name|.., _ "," _| guard:(_ "[" _ @Name _ "]")? effect:(_ "/" _ @Name)? _
    { return { triggers, guard, effect } }

NameCharacter = Character
