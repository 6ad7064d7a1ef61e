// price : DECIMAL(10,2)
// A word takes all that it can, blanks included.

Start
  = _ name:Word _ type:Type? { return { name: name.trim(), ...type } }

Type
  = ":" _ type:Word _ length:Length? { return { type: type.trim(), length: length ?? '' } }

Length
  = "(" _ @$[0-9,./:~]+ _ ")"

Word = $[ 0-9A-Za-z!@$%^&*_|{};.?[\]`"\u00A0-\uFFF0]+

_ = [ \t\r\n]*
