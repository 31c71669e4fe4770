-- What cards and enemies are called, and the sign that stands for each card.
return {
  [101] = {name = 'Spearman', sign = '枪'},
  [102] = {name = 'Swordswoman', sign = '剑'},
  [103] = {name = 'Halberdier', sign = '戟'},
  [201] = {name = 'Soldier'},
  [202] = {name = 'Archer'},
  [203] = {name = 'Warlord'},
}
