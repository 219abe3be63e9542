namespace Varnolo.Economy.Payments;

internal static class PaymentQueries
{
    /// <summary>Connects to the store. If the player is offline, returns false and tells them, unless they have left the screen.</summary>
    public static Task<bool> IsOnline(this PaymentManager payments) => payments.TryConnect();
}
