// A figure's "hits" word names one of these, and its "shot" word one of the shots below. All end within 0.3 s,
// but for what explodes or rings: hundreds are heard in one fight.
effect hit_blade room .1
  noise 1000>4200 len .08 in .03 vol -8
  blade 930 at .045 len .3 vol -6 | noise 2200 at .045 len .05 | sine 210>95 at .045 len .11 vol -4
effect hit_spear room .08
  noise 2600>1500 q 3 len .05 in .02 vol -2 | bar 1250 at .025 len .1 vol -3 | wood 420 at .025 len .06 vol -6
effect hit_axe room .1
  noise 500>1400 len .08 in .06 vol -8
  blade 480 at .07 len .22 vol -3 | noise 1100 at .07 len .08 drive 3 vol -3 | sine 170>70 at .07 len .14 vol -4
effect hit_club room .1
  wood 270 len .2 drive 2 | rumble 900>300 len .14 | sine 140>60 len .16 vol -7
effect hit_wood room .08
  wood 480 +0,-3 every .045 len .13 | noise 900 q 3 len .04 vol -8
effect hit_fist room .05
  rumble 2200>400 len .09 drive 3 | sine 330>110 len .09 vol -3
// Archers shoot more than all others strike: softer and shorter than the rest.
effect hit_bow room .08 level -3
  pluck 165 len .12 vol -3 | noise 2500>900 q 2.5 len .18 in .04
effect hit_bite room .05
  wood 800 +0,-5 every .055 len .08 drive 2 | noise 1700 times 4 over .09 spread 5 len .03 vol -6
effect hit_claw room .08
  noise 2900>1600 q 4 times 3 over .13 spread 2 len .11 in .012
effect hit_saw room .08
  fm 620>470 ratio 1.41 index 3>2 len .36 in .02 flutter 62 | noise 2400 len .28 flutter 62 vol -6
effect hit_bell room .15
  bell 392 len .8 | wood 700 len .03 vol -6
effect hit_harp room .15
  pluck 587 +0,7,12 every .025 len .45
effect hit_drum room .15
  skin 225 len .42 | noise 800 len .05 vol -2
effect hit_ice room .12
  glass 1900 times 4 over .07 spread 4 len .24 | noise 2800 len .04 vol -6
effect hit_leaf room .08
  noise 1900>1300 q 2 len .2 in .03 flutter 47 | sine 740>990 len .12 in .02 vol -6
effect hit_ghost room .25
  fm 760>430 ratio 1.01 index .6 len .36 in .07 flutter 13 | noise 900>500 q 6 len .3 in .08 vol -4
effect hit_fire room .1
  rumble 500>1500 len .32 in .05 flutter 29 | noise 2200 times 5 over .2 spread 6 len .015 vol -8
effect hit_thunder room .12
  fm 190>120 ratio 7.3 index 3>1 len .2 flutter 90 vol -4 | noise 2800>1400 len .08 drive 3 vol -3
effect hit_magic room .18
  fm 1400>700 ratio 2 index 1>0 len .22 | glass 1050 at .03 len .2 vol -9
effect hit_bomb room .15 level 1
  rumble 3200>400 len .5 drive 3 | sine 190>70 len .2 vol -6
effect hit_cannon room .2 level 2
  rumble 1300>220 len .85 drive 5 | sine 110>48 len .45 vol -6 | blade 310 len .3 vol -12
effect explosion room .2 level 3
  rumble 5000>250 len 1.2 drive 4 | sine 130>45 len .6 vol -5 | noise 1500 times 14 over .6 spread 10 len .05 vol -8

effect shot_slash room .05 level -4
  noise 650>2000 q 2 len .2 in .08
effect shot_arrow room .05 level -4
  pluck 247 len .1 | noise 2400>1700 q 7 len .12 in .02 vol -4
effect shot_bolt room .15 level -4
  fm 520>1250 ratio 1 index 1>.2 len .24 in .025
effect shot_stone room .1 level -3
  wood 210 len .1 vol -4 | noise 380>700 q 2.5 len .42 in .12 flutter 11
effect shot_beam room .15 level -4
  fm 880>830 ratio .5 index 3>1 len .6 in .05 flutter 38
