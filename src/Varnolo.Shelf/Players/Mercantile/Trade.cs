using Stagix;

namespace Varnolo.Players.Mercantile;

/// <summary>
/// Something that can be given or received in a trade, such as a currency. To give 50 coins, set <see cref="Value"/> to 50 and call <see cref="OnGive"/>, which
/// reports the result to its callback. <see cref="OnGiveRollback"/> then returns the coins.
/// </summary>
public abstract class TradeItem : Stageasset
{
    public enum TradeItemType { Buyable = 0, Sellable = 1, BuyableAndSellable = 2 }

    public enum TradeOperationResult { Failure = 0, Success = 1 }

    /// <summary>The amount for the next operation and its rollback.</summary>
    public object? Value { get; set; }

    public abstract TradeItemType Type { get; }

    /// <summary>The type of the <see cref="Value"/>, such as int. There is only one, despite the name.</summary>
    public abstract Type TradeValues { get; }

    public abstract void OnReceive(Action<TradeOperationResult> onCompleted);
    public abstract void OnReceiveRollback(Action<TradeOperationResult> onCompleted);
    public abstract void OnGive(Action<TradeOperationResult> onCompleted);
    public abstract void OnGiveRollback(Action<TradeOperationResult> onCompleted);

    /// <summary>Returns the <see cref="Value"/> in its actual type.</summary>
    public T? GetTradeValues<T>() => (T?)Value;
}

/// <summary>Pays for products. The caller then delivers them.</summary>
internal sealed class Trade
{
    public enum TradeResult { BuyFailure = 0, SellFailure = 1, Success = 2 }

    public sealed record TradeValue(object? Value, TradeItem Item);

    public List<TradeValue> Products { get; init; } = [];
    public List<TradeValue> Prices { get; init; } = [];

    // The progress of the payment. After a failure, it shows which prices have been paid and which one has failed.
    public List<TradeValue> PricesToGive { get; private set; } = [];
    public List<TradeValue> PricesGiven { get; private set; } = [];
    public TradeValue? CurrentPrice { get; private set; }

    // The progress of the delivery. The caller delivers the products, so it also updates these.
    public List<TradeValue> ProductsToReceive { get; private set; } = [];
    public List<TradeValue> ProductsReceived { get; } = [];
    public TradeValue? CurrentProduct { get; set; }

    /// <summary>
    /// Pays one price after the other, beginning with the last. If a payment fails, stops without calling back. The earlier payments, which are in
    /// <see cref="PricesGiven"/>, aren't refunded.
    /// </summary>
    /// <param name="onCompleted">Called when all prices have been paid, to deliver the products.</param>
    public void MakeTrade(Action? onCompleted = null)
    {
        ProductsToReceive = Products;
        PricesToGive = [.. Prices];
        PricesGiven = [];
        PayNextPrice(onCompleted);
    }

    private void PayNextPrice(Action? onCompleted)
    {
        if (PricesToGive.Count == 0)
        {
            onCompleted?.Invoke();
            return;
        }
        var price = PricesToGive[^1];
        CurrentPrice = price;
        // OnGive takes the amount from the item.
        price.Item.Value = price.Value;
        price.Item.OnGive(result =>
        {
            if (result != TradeItem.TradeOperationResult.Success)
            {
                Log.Error($"Failed Trade: TradeItem {price.Item} returned a failure on OnGive.");
                return;
            }
            CurrentPrice = null;
            PricesToGive.Remove(price);
            PricesGiven.Add(price);
            PayNextPrice(onCompleted);
        });
    }
}
