// What the genes of a mount say about its looks.
#include "actors/equipment/MountSystem.h"
#include "core/text/TextData.h"
#include "schema/tables/mounts.h"
#include "tables/TableLoader.h"
#include "view/quality/QualitySys.h"

namespace brelm {
namespace {

constexpr int kSuitGeneType = 8;
constexpr int kNormalBristlesPrefab = 1012130, kNormalBristlesMaterial = 1012131;

// The rows in the order of the IDs. A 0 is an empty place and is left out silently, an unknown ID
// is left out with an error, so the result can be shorter than the list.
MountSystem::Genes geneRowsOf(const List<int>& ids) {
  MountSystem::Genes rows;
  for (const int id : ids) {
    if (const auto row = TableLoader::Instance()->GetEntry<ResMountGeneList>(id)) {
      rows.add(row);
    } else if (id != 0) {
      Log::error(concat("The mount's gene ", id, " has no row"));
    }
  }
  return rows;
}

// A gene of the suit type carries the ID of its suit as text in its prefab field. The suit's
// sections are in turn the IDs of the genes that make it up.
MountSystem::Genes genesOfSuit(const ResMountGene& suitGene) {
  int suitID = 0;
  const auto suit =
      parseNumber(suitGene.prefab, suitID) ? TableLoader::Instance()->GetEntry<ResMountGeneSuitList>(suitID) : nullptr;
  if (!suit) Log::error(concat("The mount's gene ", suitGene.ID, " names no suit"));
  return suit ? geneRowsOf(suit->sections) : MountSystem::Genes();
}

}  // namespace

MountLook MountSystem::GetGeneExcelData(const List<int>& geneList) {
  // Some harnesses leave room only for the plain mane.
  constexpr int equipIdx = 1, bristlesIdx = 3;
  const QualityLevel quality = QualitySys::GetQualityLevelByType(QualityType::PlayerQuality);
  MountLook look;
  const auto addPart = [&](const std::string& model, const std::string& material) {
    look.models.add(QualitySys::GetModelNameByQuality(model, quality));
    look.materials.add(QualitySys::GetMonsterMatNameByQuality(material, quality));
  };

  Genes genes = geneRowsOf(geneList);
  // A single gene is either a whole mount, with one model, one material and no pattern, or a suit
  // that is first replaced by its parts.
  if (geneList.count() == 1 && !genes.empty()) {
    if (genes[0]->geneType != kSuitGeneType) {
      addPart(genes[0]->prefab, genes[0]->material);
      return look;
    }
    genes = genesOfSuit(*genes[0]);
  }
  // The positions used below rest on this order: with one gene of each type, index 1 holds type 6,
  // index 3 type 4 and the last one type 2.
  genes = SortGeneList(genes);
  if (genes.empty()) return look;

  // Stops before the last gene, which gives the pattern and no model: six genes make five models.
  // Index 3 is reached only with five genes or more, so genes[equipIdx] exists there.
  for (int i = 0; i < genes.count() - 1; ++i) {
    if (i == bristlesIdx && genes[equipIdx]->emptyBristles == 1) {
      // The plain mane is added under its names as they are, without the change for quality that
      // addPart makes.
      look.models.add(GetNormalBristlesPrefab());
      look.materials.add(GetNormalBristlesMaterial());
    } else {
      addPart(genes[i]->prefab, genes[i]->material);
    }
  }
  const ResMountGene& pattern = *genes.back();
  look.patternName = pattern.texture;
  look.patternTiling = {pattern.tiling_x, pattern.tiling_y};
  look.patternOffset = {pattern.offset_x, pattern.offset_y};
  return look;
}

MountSystem::Genes MountSystem::SortGeneList(const Genes& genes) {
  // Types that are not listed, such as the suit type, drop out. Several genes of one type keep
  // their order.
  constexpr std::array SortGeneType{1, 6, 5, 4, 3, 2};
  Genes sorted;
  for (const int type : SortGeneType) {
    std::ranges::copy_if(genes, std::back_inserter(sorted),
                         [type](const auto& gene) { return gene && gene->geneType == type; });
  }
  return sorted;
}

// Counts the mount's genes by the suit they belong to. A suit is worn only if the count equals its
// number of sections, so five genes of a suit with six give 0.
int MountSystem::GetSuitIdByGeneList(const List<int>& geneList) {
  OrderedMap<int, int> membersBySuit;
  for (const Ptr<ResMountGene>& gene : geneRowsOf(geneList)) {
    if (gene->suitGeneId != 0) ++membersBySuit[gene->suitGeneId];
  }
  for (const auto& [suitID, members] : membersBySuit) {
    const auto suit = TableLoader::Instance()->GetEntry<ResMountGeneList>(suitID);
    if (suit && suit->suitSections.count() == members) return suitID;
  }
  return 0;
}

std::string MountSystem::GetNormalBristlesPrefab() { return TextData::GetText(kNormalBristlesPrefab); }
std::string MountSystem::GetNormalBristlesMaterial() { return TextData::GetText(kNormalBristlesMaterial); }

}  // namespace brelm
