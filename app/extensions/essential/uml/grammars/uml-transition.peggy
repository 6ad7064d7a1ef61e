// paid, sent [complete] / close

Start
  = triggers:Name|.., _ "," _| guard:(_ "[" _ @Condition "]")? effect:(_ "/" _ @Name)? _
    { return { triggers, guard, effect } }

// Such as x > 0 and not (full)
Condition = $[^\[\]]+

NameCharacter = Character
