// <<entity>> +Customer

Start
  = stereotype:Stereotype? _ visibility:Visibility? _ name:Name _
    { return { stereotype, visibility, name } }

NameCharacter = Character / [[\]']
