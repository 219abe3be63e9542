using Varnolo.Players.Powerups;
using Varnolo.Players.Profiles;
using Varnolo.Tracking;

namespace Varnolo.Players.Prizes;

/// <summary>Converts prizes and rewards to the parameters of analytics events.</summary>
internal static class PrizeReports
{
    extension(ITrackingManager tracking)
    {
        /// <summary>Reports the prizes from a chest. Must be called before they are granted, because afterwards it's unknown which ones were new.</summary>
        public void LogChestRewardCollect(string? chestId, string? chestType, IReadOnlyList<Prize> prizes, PlayerProfile player)
        {
            var boosters = new OrderedDictionary<string, int>();
            var perkShards = 0;
            var stoneShards = 0;
            foreach (var prize in prizes)
            {
                if (prize.PrizeType != Prize.Type.MultiWare) continue;
                var (_, ware, amount) = prize.MultiWare;
                if (ware?.GetContent<Powerup>() is { IsBoost: true } boost) boosters[boost.ID] = amount;
                if (ware?.HasContent<PerkShard>() == true) perkShards += amount;
                if (ware?.HasContent<StoneShard>() == true) stoneShards += amount;
            }
            var skins = prizes.Count(prize => prize.PrizeType == Prize.Type.Ware && prize.IsNewPrize(player));
            tracking.LogChestRewardCollect(chestId, chestType, skins, boosters, perkShards, stoneShards);
        }
    }
}
