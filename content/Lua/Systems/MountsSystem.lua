-- The player's mounts: every hero rides the one horse.

function MountsSystem.GetFightMountDataForCS()
  return {mountID = 301, excelID = 301, speciesID = 301, geneList = {301}, suitGene = 301}
end

-- In ten-thousandths of what its species runs.
function MountsSystem.GetMountSpeedByID() return 10000 end
