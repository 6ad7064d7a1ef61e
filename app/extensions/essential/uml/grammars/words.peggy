// What all notations share. Each one says which further characters its names may hold. A word takes all that it can,
// blanks included, and gives nothing back.

Stereotype = "<<" _ @Name _ ">>"

Visibility
  = "+" { return 'public' }
  / "#" { return 'protected' }
  / "-" { return 'private' }
  / "~" { return 'package' }

Multiplicity = _ "[" _ @$[0-9.*]* _ "]"

Name = $NameCharacter+

Character = [ 0-9A-Za-z`"!@$%^&*_|{};.?\-\u00A0-\uFFF0\u{10000}-\u{10FFFF}]

_ = [ \t\r\n]*
