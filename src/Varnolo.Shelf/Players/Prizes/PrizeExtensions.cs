using Varnolo.Core.Utilities;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Profiles;

namespace Varnolo.Players.Prizes;

/// <summary>Members of <see cref="Prize"/> that the game doesn't use.</summary>
internal static class PrizeExtensions
{
    extension(Prize prize)
    {
        public string SourceType => "Prize";
        public string SourceId => $"{prize.PrizeSource} Prize";

        public void AddPrizeContextProvider<T>(Prize.ContextProvider<T> provider) => prize.ContextProviders.Add(provider);

        /// <summary>Returns the value from the first provider that has the key, or else from the prize's content.</summary>
        /// <param name="defaultValue">Returned if the content doesn't provide the value. Not used for lives, which have no content.</param>
        public T? GetPrizeContext<T>(T defaultValue, string key)
        {
            foreach (var provider in prize.ContextProviders.OfType<Prize.ContextProvider<T>>())
                if (provider.HasContext(key)) return provider.GetContext(key);
            return prize.PrizeType switch
            {
                Prize.Type.Currency => GetFromCurrency(),
                Prize.Type.Powerup => GetFrom(prize.Powerup as Prize.ContextProvider<T>),
                Prize.Type.Ware => GetFrom(prize.Ware!.GetContent<Prize.ContextProvider<T>>()),
                Prize.Type.MultiWare => GetFrom(prize.MultiWare.Ware!.GetContent<Prize.ContextProvider<T>>()),
                // Lives have no content. They don't use the default value either.
                _ => default,
            };

            T? GetFromCurrency()
            {
                var currency = prize.CurrencyAmount.Currency;
                return currency != null && currency.HasInfo<T>(key) ? currency.GetInfo<T>(key) : defaultValue;
            }

            T GetFrom(Prize.ContextProvider<T>? provider) => provider == null ? defaultValue : provider.GetContext(key);
        }

        /// <summary>Whether the prize is an item that the player doesn't own yet.</summary>
        public bool IsNewPrize(PlayerProfile player) => prize.GetNovelty(player) == Novelty.New;

        /// <summary>Whether the player owns the prize, and can't own it twice.</summary>
        public bool IsOwnedPrize(PlayerProfile player) => prize.GetNovelty(player) == Novelty.Duplicate;

        /// <summary>Whether the prize may still be offered to the player.</summary>
        public bool IsAvailableForPlayer(PlayerProfile player) => prize.PrizeType switch
        {
            Prize.Type.Powerup => !player.IsBoosterUnlocked(prize.Powerup!.ID),
            Prize.Type.Ware => !player.Inventory.HasWare(prize.Ware),
            Prize.Type.MultiWare => prize.MultiWare.Ware?.GetContent<Prize.MultiWareProviderAvailability>()?.IsAvailable(player, prize.MultiWare) ?? true,
            _ => true,
        };
    }
}
