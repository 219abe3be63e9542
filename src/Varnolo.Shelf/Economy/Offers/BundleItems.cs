namespace Varnolo.Economy.Offers;

/// <summary>Draws the random items of bundles, and grants items.</summary>
internal static class BundleItems
{
    extension(BundleController bundles)
    {
        /// <summary>Chooses a bundle's random items.</summary>
        public List<StoreBundleItem> GenerateItems(StoreBundleOffering offering, IReadOnlyList<string> customizationIds, IReadOnlyList<string> boosterIds) =>
            [.. offering.Items.Select(item => bundles.ConvertStoreBundleItem(item.Type, item.Subtype, item.Amount, customizationIds, boosterIds))];

        /// <summary>Creates an item for a bundle. "Random" boosts and all cosmetics are drawn from the lists.</summary>
        public StoreBundleItem ConvertStoreBundleItem(
            StoreBundleItemType type, string subtype, int amount, IReadOnlyList<string> customizationIds, IReadOnlyList<string> boosterIds)
        {
            var id = type switch
            {
                StoreBundleItemType.PowerUp when subtype == "random" => Draw(boosterIds),
                StoreBundleItemType.Customization => Draw(customizationIds),
                _ => subtype,
            };
            return new StoreBundleItem(type, id, amount);
        }

        /// <summary>Draws a cosmetic that the player doesn't own, if there is one.</summary>
        /// <param name="subtype">Ignored, because any cosmetic can be drawn.</param>
        public StoreBundleItem GetRandomLookItem(StoreBundleItemType type, string subtype, int amount) => bundles.DrawCosmetic(amount) with { Type = type };

        /// <summary>Returns a random element, or an empty string if the list is empty.</summary>
        public string GetRandomElementOfArray(IReadOnlyList<string> elements) => Draw(elements);

        /// <summary>Grants the item immediately and for free.</summary>
        public void AwardItem(StoreBundleItem item)
        {
            if (item.ToRewardItem() is { } reward) bundles.AwardItem(reward);
        }
    }

    private static string Draw(IReadOnlyList<string> ids) => ids.Count == 0 ? "" : ids[Random.Range(0, ids.Count)];
}
