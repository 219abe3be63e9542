/*
 * Implements a small wallet on the base class for cloud saves, with its amounts kept in a list of
 * currency items. Gems and Coins go through Get and Set, and Set also marks the data dirty and
 * schedules a save. The methods that load text or cloud data assign _data directly, without Set.
 */
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Varnolo.Save;
using Varnolo.Save.Data;

namespace Varnolo.Tests.Save;

sealed class WalletRecord : SaveData
{
    public List<FirestoreCurrencyWalletItem> CurrencyItems { get; set; } = [];
}

/// <summary>A wallet with gems and coins. The number of gems also stands for the player's level.</summary>
sealed class TestWallet() : BaseCloudSaveDataProvider<WalletRecord>(autoInitialize: true), ISaveConverter, INewUserWallet, IPossessions
{
    public IEnumerable<Possession> Possessions => [new(PossessionKind.Level, "", Gems), new(PossessionKind.Coins, "coin", Coins)];

    public override string DataFieldName => Constants.WalletData;

    /// <summary>
    /// -1 means that there's no gem item, which tells an unfilled wallet from one with 0 gems.
    /// InitializeNewUserWallet turns -1 into 0.
    /// </summary>
    public int Gems { get => Get("gem") ?? -1; set => Set("gem", value); }

    public int Coins { get => Get("coin") ?? 0; set => Set("coin", value); }

    public void InitializeNewUserWallet() => Gems = 0;

    /// <summary>
    /// Reads {"jewels":12} as 12 gems, and throws if the field is missing.
    /// </summary>
    public void ConvertFromSaveGameGameState(string oldSerializedGamesState) => Gems = (int)JObject.Parse(oldSerializedGamesState)["jewels"]!;

    public override object ConvertToCloudFirestore() => new FirestoreWalletData { CurrencyItems = _data!.CurrencyItems };

    public override string SerializeToString() => JsonConvert.SerializeObject(_data);

    public override void DeserializeFromString(string serializedData) => _data = JsonConvert.DeserializeObject<WalletRecord>(serializedData)!;

    protected override Task OnInitializeInternal()
    {
        // Get and Set throw while _data is null, so an empty wallet has to exist before they're
        // used.
        _data = CreateEmptyData();
        return Task.CompletedTask;
    }

    protected override object? ExtractFieldData(GameState gameState) => gameState.WalletData;

    protected override ConversionResult ConvertDataInternal(object fieldData)
    {
        _data = new() { CurrencyItems = ((FirestoreWalletData)fieldData).CurrencyItems };
        return ConversionResult.Success();
    }

    protected override WalletRecord CreateEmptyData() => new();

    private int? Get(string id) => _data!.CurrencyItems.Find(item => item.Id == id)?.Amount;

    private void Set(string id, int amount)
    {
        // Builds a new list, so one that ConvertToCloudFirestore has handed out stays as it was.
        // The changed item moves to the end: gem 5, coin 2, then gem 7 leaves coin 2, gem 7.
        _data!.CurrencyItems = [.. _data.CurrencyItems.Where(item => item.Id != id), new() { Id = id, Amount = amount, Type = "currency" }];
        MarkAsDirty();
        Saves.ScheduleSave();
    }
}
