using Varnolo.Players.Prizes;

namespace Varnolo.Economy.Chests;

internal static class ChestQueries
{
    extension(ChestUnpacker unpacker)
    {
        /// <summary>Draws the contents of a chest that was won, as prizes.</summary>
        public List<RarePrize> DrawPrizes(Chest chest) => [.. unpacker.ToPrizes(chest, unpacker.DrawWonRewards(chest))];
    }

    extension(GachaManager chests)
    {
        /// <summary>Always true: every player has a star chest.</summary>
        public bool IsGachaBoxUnlocked => true;
    }
}
