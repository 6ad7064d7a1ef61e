/** The colours that dialogs offer, light ones first: 16 columns (15 hues and a grey), 10 rows. */
export const DEFAULT_COLOR_PALETTE = `
  #d8f2ff #d8e5ff #d8d8ff #ebd8ff #ffd8ff #ffd8eb #ffd8d8 #ffe2d8 #ffebd8 #fff5d8 #ffffd8 #ebffd8 #d8ffd8 #d8ffeb #d8fff8 #ffffff
  #a3e0ff #adc8ff #adadff #d6adff #ffa3ff #ffadd6 #ffadad #ffc1ad #ffd6ad #ffeaad #ffff91 #d1ffa3 #a3ffa3 #a3ffd1 #91ffec #e2e2e2
  #6dceff #82abff #8282ff #c082ff #ff6dff #ff82c0 #ff8282 #ffa182 #ffc082 #ffdf82 #ffff49 #b6ff6d #6dff6d #6dffb6 #49ffe0 #c6c6c6
  #38bcff #568eff #5656ff #aa56ff #ff38ff #ff56aa #ff5656 #ff8056 #ffaa56 #ffd456 #ffff00 #9bff38 #38ff38 #38ff9b #00ffd4 #aaaaaa
  #00a9ff #2b71ff #2b2bff #952bff #ff00ff #ff2b95 #ff2b2b #ff602b #ff952b #ffca2b #d8d800 #7fff00 #00ff00 #00ff7f #00d8b4 #8e8e8e
  #008ed6 #0055ff #0000ff #7f00ff #d600d6 #ff007f #ff0000 #ff3f00 #ff7f00 #ffbf00 #b7b700 #6cd800 #00d600 #00d369 #00b799 #707070
  #0073ad #0044cc #0000d1 #6600cc #ad00ad #cc0066 #d10000 #d63500 #d16800 #cc9900 #969600 #59b200 #00ad00 #00a854 #00967d #545454
  #005884 #003399 #0000a0 #4c0099 #840084 #99004c #a00000 #a82a00 #a05000 #997200 #757500 #468c00 #008400 #007c3e #007561 #383838
  #003d5b #002266 #000070 #330066 #5b005b #660033 #700000 #7a1e00 #703800 #664c00 #545400 #336600 #005b00 #005128 #005446 #1c1c1c
  #002133 #001133 #00003f #190033 #330033 #330019 #3f0000 #4c1300 #3f1f00 #332600 #333300 #1f3f00 #003300 #002613 #00332a #000000
`
  .trim()
  .split(/\s+/)
