using Varnolo.Players.Powerups;
using Varnolo.Players.Profiles;
using Varnolo.Tracking;

namespace Varnolo.Players.Prizes;

/// <summary>Puts prizes and rewards into the words and numbers of reports.</summary>
internal static class PrizeReports
{
    extension(ITrackingManager tracking)
    {
        /// <summary>Call it before the prizes are granted, while what is new can still be told.</summary>
        public void LogChestRewardCollect(string? chestId, string? chestType, IReadOnlyList<Prize> prizes, PlayerProfile player)
        {
            var boosters = new OrderedDictionary<string, int>();
            var perkShards = 0;
            var stoneShards = 0;
            foreach (var (_, ware, amount) in prizes.Where(static prize => prize.PrizeType == Prize.Type.MultiWare).Select(static prize => prize.MultiWare))
            {
                if (ware?.GetContent<Powerup>() is { IsBoost: true } boost) boosters[boost.ID] = amount;
                if (ware?.HasContent<PerkShard>() == true) perkShards += amount;
                if (ware?.HasContent<StoneShard>() == true) stoneShards += amount;
            }
            var skins = prizes.Count(prize => prize.PrizeType == Prize.Type.Ware && prize.IsNewPrize(player));
            tracking.LogChestRewardCollect(chestId, chestType, skins, boosters, perkShards, stoneShards);
        }
    }
}
