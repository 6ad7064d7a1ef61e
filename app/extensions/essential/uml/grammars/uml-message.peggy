// <<signal>> result = find(key, count)

Start
  = stereotype:Stereotype? _ assignmentTarget:(@Name _ "=" _)? name:Name
    values:(_ "(" _ @Name _ ")" / _ { return null })
    { return { stereotype, assignmentTarget, name, arguments: values } }

NameCharacter = Character / [[\],]
