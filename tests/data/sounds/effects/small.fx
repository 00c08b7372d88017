effect knock level -7
  wood 620 len .07 | sine 340>220 len .05 vol -6
effect chime room .2 duck 1
  bell 880 +0,4,7 every .07 len .5
