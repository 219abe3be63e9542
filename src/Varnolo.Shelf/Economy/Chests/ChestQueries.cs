using Varnolo.Players.Prizes;
using Varnolo.Players.Wallets;

namespace Varnolo.Economy.Chests;

/// <summary>More queries about chests.</summary>
internal static class ChestQueries
{
    extension(ChestUnpacker unpacker)
    {
        /// <summary>Draws the contents of a chest that was bought.</summary>
        public List<RewardItem> GetChestRewards(Chest chest) => unpacker.DrawBoughtRewards(chest);

        /// <summary>Packs rewards into a chest. The list always contains one chest.</summary>
        public List<ChestDrawResult> GetChestDrawResultFromRewardData(Chest chest, RewardData? rewardData) => [unpacker.Pack(chest, rewardData)];

        /// <summary>Draws the contents of a chest that was won, as prizes.</summary>
        public List<RarePrize> DrawPrizes(Chest chest) => [.. unpacker.ToPrizes(chest, unpacker.DrawWonRewards(chest))];
    }

    extension(GachaManager chests)
    {
        /// <summary>Whether the player has the star chest. Always true, because it doesn't have to be unlocked.</summary>
        public bool IsGachaBoxUnlocked => true;

        // Former names:
        public bool IsStarBoxFull => chests.IsStarChestFull;
        public Chest GetCurrentStarBox() => chests.GetStarChest();
        public bool OpenStarBox(GachaBoxOpener? opener = null) => chests.OpenStarChest(opener);
        public void OpenBox(Chest chest, GachaBoxOpener? opener = null) => chests.OpenChest(chest, opener);
        public void OpenBoxes(IEnumerable<Chest> opened, GachaBoxOpener? opener = null) => chests.OpenChests(opened, opener);
        public void CompleteOpenBox() => chests.CompleteChest();
    }
}
