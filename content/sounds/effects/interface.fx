// Buttons, cards and rewards. What is heard a thousand times is short, soft and round.
effect yisell level -5
  wood 620 len .07 | sine 340>220 len .05 vol -6

effect CardSelection room .05 level -4
  noise 1300>3200 len .11 in .02 | sine 520>780 len .07 vol -14

effect CardPlace room .05 level -2
  noise 1500>600 len .09 vol -3 | wood 330 len .12 | sine 170>95 len .1 vol -8

effect Reward_09 room .25
  pluck 587 +0,4,7,12 every .07 len 1.1 | bell 1175 at .28 len 1.4 vol -12

// A bond closes: two tones draw together and ring as a fifth.
effect jibanVfx room .35
  fm 220>294 ratio 2 index 2>.5 len .9 in .22 vol -4 | fm 587>440 ratio 2 index 1>.3 len .9 in .22 vol -6
  bell 587 +0,7,12 at .24 len 2.2 vol -3 | glass 1760 times 5 over .5 spread 5 at .3 len .5 vol -17

// Pages fly, and one of them shines.
effect ChouSkill room .25
  noise 1200>3600 times 4 over .36 len .09 in .015
  glass 1175 +0,7,12 every .06 at .4 len .9 vol -5

// A drum roll and a gong for the recruits.
effect ChouGuYongBing room .2
  skin 190 times 6 over .42 len .2 vol -5 | noise 900 times 6 over .42 len .05 vol -6
  blade 294 at .48 len 1.9 | skin 110 at .48 len .4 vol -3

effect troopUpSfx room .2
  bar 587 +0,0,7 every .16 len .5 | fm 440>1175 ratio 2 index 1 at .3 len .7 in .1 vol -11

effect levelup room .3 duck 1
  pluck 440 +0,2,4,7,9,12 every .06 len .8
  bell 880 at .36 len 1.8 vol -10 | skin 75 at .36 len .5 vol -3

// A star of the result lands.
effect StarLands room .3 level -3
  bell 1175 +0,7,12 every .04 len 1.1 | glass 2349 len .4 vol -12

// The level is lost: steps down to a low drum.
effect Lose room .3 duck 1
  pluck 494 +0,-2,-5,-7,-12 every .2 len 1.2 | bell 247 at .8 len 2 vol -9
  skin 75 len .5 vol -4 | skin 75 at .8 len .7 vol -1 | noise 700 at .8 len .08 vol -6

effect coins room .1 level -3
  bar 1500 times 7 over .45 spread 4 len .25

effect chest room .25 duck 1
  fm 95>150 ratio .51 index 6 len .6 in .15 flutter 31 vol -6 | wood 160 at .4 len .2
  bell 784 +0,4,7,12 every .06 at .5 len 1.3 vol -10

// The four hints of the board: one soft knock more each time, and each in another material.
effect tishi1 room .2 level -5
  glass 880 len .6
effect tishi2 room .2 level -5
  bar 587 +0,7,7 every .11 len .4
effect tishi3 room .2 level -5
  sine 440 +0,5,9 every .11 len .5 in .01
effect tishi4 room .2 level -5
  fm 1175 ratio 1 index .5 +0,4,2,7 every .1 len .4 in .005
