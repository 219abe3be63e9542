namespace Varnolo.Economy.Offers;

/// <summary>Draws the random items of bundles, to show them.</summary>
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
                StoreBundleItemType.PowerUp when subtype == "random" => bundles.GetRandomElementOfArray(boosterIds),
                StoreBundleItemType.Customization => bundles.GetRandomElementOfArray(customizationIds),
                _ => subtype,
            };
            return new StoreBundleItem(type, id, amount);
        }

        /// <summary>Draws a cosmetic that the player doesn't own, if there is one.</summary>
        /// <param name="subtype">Ignored, because any cosmetic can be drawn.</param>
        public StoreBundleItem GetRandomLookItem(StoreBundleItemType type, string subtype, int amount) => bundles.DrawCosmetic(amount) with { Type = type };

        /// <summary>Returns a random element, or an empty string if the list is empty.</summary>
        public string GetRandomElementOfArray(IReadOnlyList<string> elements) => elements.Count == 0 ? "" : elements[Random.Range(0, elements.Count)];

        /// <summary>Grants the item immediately and for free.</summary>
        public void AwardItem(StoreBundleItem item)
        {
            if (item.ToRewardItem() is { } reward) bundles.AwardItem(reward);
        }
    }
}
