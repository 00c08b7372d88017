// Skills, by what they are made of.
effect cast_spell room .3
  fm 294>880 ratio 1.5 index 4>1 len .8 in .12 | glass 1175 +0,5,7,12,17 every .06 at .1 len .6 vol -14
  noise 700>4000 len .5 in .25 vol -8
effect cast_heal room .35
  fm 587 ratio 2 index .8 +0,4,7,9,12 every .1 len 1.1 in .03
effect cast_fire room .2
  noise 300>1100 q .8 len 1 in .25 flutter 17 | noise 2300 times 12 over .8 at .15 spread 7 len .02 vol -7
effect cast_ice room .35
  glass 1760 +7,5,0,-2,-5 every .055 len .8 | noise 3000>1500 q 4 len .6 in .12 vol -9
effect cast_thunder room .25 level 2
  noise 3400>1200 times 3 over .14 len .12 drive 6 | rumble 900>260 at .1 len 1.9 flutter 9 drive 2
effect cast_leaf room .25
  noise 1500>2600 q 2 len .7 in .2 flutter 23 vol -3 | wood 660 +0,2,5,7,12 every .07 at .05 len .2 vol -4
effect cast_ghost room .35
  fm 330>466 ratio 1.01 index 1 len 1.3 in .35 flutter 6 | sine 700>490 len 1.2 in .4 vol -5
  noise 800>450 q 7 len 1 in .3 vol -5
effect cast_shield room .25
  sine 220>440 len .3 in .1 vol -6 | blade 660 at .1 len 1 flutter 8 vol -3
effect cast_summon room .3
  fm 147>294 ratio 1 index 2>5 len .6 in .4 | skin 147 at .42 len .6 vol -3 | bell 294 at .42 len 1.2 vol -6
