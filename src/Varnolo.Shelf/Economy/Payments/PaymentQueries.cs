namespace Varnolo.Economy.Payments;

/// <summary>A second name for connecting to the store.</summary>
internal static class PaymentQueries
{
    /// <summary>Connects to the store, and returns whether that worked. If not, tells the player, unless they have left the screen.</summary>
    public static Task<bool> IsOnline(this PaymentManager payments) => payments.TryConnect();
}
