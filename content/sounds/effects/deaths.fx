// A figure's "dies" word names one of these: a falling tone in the creature's own register, then what hits the ground.
effect die_man room .1 level -2
  sine 520>140 len .4 | noise 1600>400 len .4
  skin 95 at .2 len .25 vol -5 | noise 700 at .2 len .08 vol -2
effect die_girl room .15 level -2
  fm 990>520 ratio 1 index .4 len .5 in .02 | noise 2000>900 len .3 vol -9 | skin 170 at .24 len .16 vol -10
effect die_old room .12 level -2
  fm 350>220 ratio 1 index 1.2>.4 len .6 in .04 flutter 9
  wood 560 +0,-1,-1 every .09 at .38 len .08 vol -8
effect die_wolf room .2 level -2
  fm 470>720 ratio 1 index .5 len .16 in .06 | fm 720>420 ratio 1 index .6>.2 at .08 len 1 in .05
effect die_boar room .1 level -2
  fm 820>380 ratio .5 index 3>2 len .35 in .02 flutter 43 | rumble 600>250 at .2 len .2 vol -2
effect die_beast room .12 level -1
  fm 190>105 ratio 1 index 5>2 len .75 in .06 flutter 27 | skin 80 at .35 len .3 vol -7
effect die_bird room .12 level -3
  fm 2300>1400 ratio 1 index .3 +0,-3 every .1 len .18 in .01 | noise 900 times 4 over .28 at .15 len .05 in .01 vol -9
effect die_bones room .1 level -2
  wood 880 times 10 over .45 spread 7 len .06
effect die_brass room .15 level -2
  blade 370 +0,-4,-9 every .12 len .4 | noise 3200>2400 len .6 in .1 vol -11
effect die_demon room .25 level -1
  fm 420>150 ratio 1.41 index 2.5>1 len 1.3 in .04 flutter 15 | noise 1300>500 q 4 len .9 in .1 vol -8
effect die_ghost room .35 level -3
  sine 620>1480 +0,1 len 1.1 in .15 flutter 7 | noise 900>2400 q 6 len .9 in .2 vol -6
effect die_ice room .2 level -2
  noise 1800 len .1 drive 3 vol -2 | glass 1500 times 11 over .4 spread 9 len .22 vol -3 | wood 300 len .1 vol -4
effect die_leaf room .12 level -2
  fm 130>85 ratio 3.1 index 2 len .35 in .04 flutter 24 vol -5 | noise 2600>1100 q 1 at .15 len .7 in .08 flutter 33
