using Newtonsoft.Json;
using Newtonsoft.Json.Converters;
using Varnolo.Config;
using Varnolo.Players.Wallets;

namespace Varnolo.Economy.Offers;

public sealed class EndGameOfferData : IDiffableRemoteConfigData
{
    [JsonProperty("eventId")] public string? EventId { get; init; }
    [JsonProperty("endGameOffers")] public List<OfferData>? EndGameOffers { get; init; }
    [JsonProperty("baseline")] public string? Baseline { get; init; }
}

/// <summary>An offer to a player who is about to lose a level. If this happens again in the same round, they get the next offer in the table.</summary>
public sealed class OfferData : IDiffableRemoteConfigDataItem
{
    [JsonProperty("id")] public object? Id { get; init; }
    [JsonProperty("title")] public string? Title { get; init; }
    [JsonProperty("subTitle")] public string? SubTitle { get; init; }
    [JsonProperty("powerUpOffer")] public PowerUpOffer? PowerUpOffer { get; init; }

    /// <summary>The new target score, for levels without an increment.</summary>
    [JsonProperty("newVictoryAmount")] public int? NewVictoryAmount { get; init; }
    [JsonProperty("stonesToAdd")] public int? StonesToAdd { get; init; }

    /// <summary>How many free offers a player gets in total before this one costs something.</summary>
    [JsonProperty("freeOfCostAmount")] public int? FreeOfCostAmount { get; init; }
    [JsonProperty("paymentMethod"), JsonConverter(typeof(StringEnumConverter))] public InGameSpendMethod? PaymentMethod { get; init; }
    [JsonProperty("price")] public OfferPrice? Price { get; init; }
}

public sealed record PowerUpOffer([property: JsonProperty("id")] string? Id, [property: JsonProperty("amount")] int Amount);

/// <param name="CurrencyId">The currency's id in the wallet.</param>
public sealed record OfferPrice([property: JsonProperty("amount")] int Amount, [property: JsonProperty("currencyId")] string? CurrencyId);

/// <summary>An offer with defaults for everything that its row omits.</summary>
public sealed record PopulatedOfferData(
    string Title, string SubTitle, PowerUpOffer PowerUpOffer, int NewVictoryAmount, int StonesToAdd, int FreeOfCostAmount, InGameSpendMethod PaymentMethod,
    OfferPrice Price)
{
    internal static PopulatedOfferData Of(OfferData data) => new(
        Title: data.Title ?? "",
        SubTitle: data.SubTitle ?? "",
        PowerUpOffer: data.PowerUpOffer ?? new PowerUpOffer(Id: null, Amount: 0),
        NewVictoryAmount: data.NewVictoryAmount ?? 35,
        StonesToAdd: data.StonesToAdd ?? 20,
        FreeOfCostAmount: data.FreeOfCostAmount ?? 1,
        PaymentMethod: data.PaymentMethod ?? InGameSpendMethod.Ad,
        Price: data.Price ?? new OfferPrice(Amount: 0, CurrencyId: null));
}

public interface ISagaEndGameOfferConfigProvider : IRemoteConfigDataProvider<EndGameOfferData>
{
    IReadOnlyList<PopulatedOfferData> EndGameOfferItems { get; }

    bool HasEndGameOfferItem(int index) => GetEndGameOffer(index) != null;

    /// <summary>Returns the offer at an index in the table, or null if the index is past the end.</summary>
    PopulatedOfferData? GetEndGameOffer(int index);
}

internal sealed class SagaEndGameOfferConfig : RemoteConfig<SagaEndGameOfferConfig, EndGameOfferData>, ISagaEndGameOfferConfigProvider
{
    private SagaEndGameOfferConfig() { }

    public IReadOnlyList<PopulatedOfferData> EndGameOfferItems { get; internal set; } = [];

    protected override string DataPath => "Data/SagaEndGameOffers";
    protected override string RemoteConfigPath => "sagaEndGameOffers";

    public PopulatedOfferData? GetEndGameOffer(int index) => EndGameOfferItems.ElementAtOrDefault(index);

    protected override void OnLoadedData() => EndGameOfferItems = [.. (Data.EndGameOffers ?? []).Select(PopulatedOfferData.Of)];
}
