# Effects of the comics: written like battle.fx. They last long and stay where they are.

effect candlelight 1 loop        # the light of one flame, for as long as it burns
 light 0 1  at 0 0 0 reach 2.6 power 9  FFB45A

effect breath 3                  # somebody blows: thin streaks along `turn`, downwards
 spark 0 .7  n 60 at 0 0 0 around .03 stagger .05 size .004 .009 speed 1.2 1.6 rise -36 -20 fan 30 stretch 7 out .6 alpha .5  BFD0FF core E6EEFF

effect smoke 9                   # of a wick that has just gone out
 glow 0 3.2  n 90 at 0 0 0 around .004 stagger .07 size .02 .13 speed .26 .30 rise 86 94 fan 360 drag .12 out .9 alpha .17  A9B4E0 6A78B8

effect names 9                   # violet letters that whirl up from a page
 splinter 0 2.4  n 26 at 0 0 0 around 0.3 stagger .07 size .014 .028 speed .25 .5 rise 80 100 spin 60 out .6  C59BFF A77BFF core F0E2FF
 splinter 0.9 2.4  n 26 at 0 0 0 around 0.16 stagger .07 size .014 .028 speed .25 .5 rise 80 100 spin 60 out .6  C59BFF A77BFF core F0E2FF
 splinter 1.8 2.4  n 26 at 0 0 0 around 0.3 stagger .07 size .014 .028 speed .25 .5 rise 80 100 spin 60 out .6  C59BFF A77BFF core F0E2FF
 splinter 2.7 2.4  n 26 at 0 0 0 around 0.2 stagger .07 size .014 .028 speed .25 .5 rise 80 100 spin 60 out .6  C59BFF A77BFF core F0E2FF
 splinter 3.6 2.4  n 26 at 0 0 0 around 0.3 stagger .07 size .014 .028 speed .25 .5 rise 80 100 spin 60 out .6  C59BFF A77BFF core F0E2FF
 splinter 4.5 2.4  n 26 at 0 0 0 around 0.16 stagger .07 size .014 .028 speed .25 .5 rise 80 100 spin 60 out .6  C59BFF A77BFF core F0E2FF
 glint 0 1.6  n 24 at 0 0 0 around .34 stagger .26 size .05 .01 speed .2 .4 rise 85 95  DCC6FF core FFFFFF

# Mist over the parts of a map that nobody has seen: it never ends and drifts in a circle.
effect mist 20 loop
 glow 0 20  n 5 at 0 0 0 around .8 size 2.1 2.1 tall .42 orbit .01 .2 out .01 alpha 0.15  7C98D8 7C98D8
 glow 0 20  n 3 at -.5 .1 .3 around 1 size 1.3 1.3 tall .26 orbit .016 .31 out .01 alpha 0.15  A8BEEC A8BEEC
 glow 0 20  n 3 at .5 -.1 -.3 around 1.2 size 1 1 tall .24 orbit -.013 .37 out .01 alpha 0.15  A8BEEC A8BEEC
effect dustmist 20 loop
 glow 0 20  n 5 at 0 0 0 around .8 size 2.1 2.1 tall .42 orbit .01 .2 out .01 alpha 0.13  A8627E A8627E
 glow 0 20  n 3 at -.5 .1 .3 around 1 size 1.3 1.3 tall .26 orbit .016 .31 out .01 alpha 0.13  C890A0 C890A0
 glow 0 20  n 3 at .5 -.1 -.3 around 1.2 size 1 1 tall .24 orbit -.013 .37 out .01 alpha 0.13  C890A0 C890A0
effect darkmist 20 loop
 glow 0 20  n 5 at 0 0 0 around .8 size 2.1 2.1 tall .42 orbit .01 .2 out .01 alpha 0.14  6A52B0 6A52B0
 glow 0 20  n 3 at -.5 .1 .3 around 1 size 1.3 1.3 tall .26 orbit .016 .31 out .01 alpha 0.14  8C78D0 8C78D0
 glow 0 20  n 3 at .5 -.1 -.3 around 1.2 size 1 1 tall .24 orbit -.013 .37 out .01 alpha 0.14  8C78D0 8C78D0
