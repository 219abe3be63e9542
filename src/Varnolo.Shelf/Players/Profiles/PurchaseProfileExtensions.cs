namespace Varnolo.Players.Profiles;

/// <summary>Members of <see cref="PurchaseProfile"/> that the game doesn't use.</summary>
internal static class PurchaseProfileExtensions
{
    extension(PurchaseProfile profile)
    {
        public double TotalUSDSpent => profile.PurchaseHistory.Sum(static purchase => purchase.USDPrice);
        public bool HasPurchasedAnythingWithDate => profile.PurchaseHistory.Exists(static purchase => purchase.DateOfPurchase != null);

        /// <summary>The date of the latest purchase, or the minimum time if no purchase has a date.</summary>
        public DateTime LastPurchaseDate => profile.PurchaseHistory.Max(static purchase => purchase.DateOfPurchase) ?? DateTime.MinValue;

        public int DaysSinceLastPurchase => (GameClock.UtcNow - profile.LastPurchaseDate).Days;

        public int GetPurchaseTypeCount(string productType, string id) =>
            profile.PurchaseHistory.Count(purchase => purchase.ProductType == productType && purchase.PurchaseId == id);
    }
}
