using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Players.Powerups;
using Varnolo.Players.Wallets;
using Varnolo.Save;
using Varnolo.Save.Data;

namespace Varnolo.Economy.Wallets;

// Saving and loading the wallet. With "walletSaveRework" off, the older saved game contains a copy of the amounts, because earlier versions of the game only
// read and write that copy.
internal sealed partial class WalletDataProvider : ISaveConverter, IPossessions
{
    [Injected] private partial IFeaturesConfigProvider Features { get; }

    public override string DataFieldName => Constants.WalletData;

    public IEnumerable<Possession> Possessions =>
    [
        .. from item in Record.CurrencyItems
           let kind = FindPossessionKind(item.Id)
           where kind != null
           select new Possession(kind.Value, item.Id, item.Amount),
        .. from wallet in Record.CosmeticItems
           from cosmetic in wallet.CollectiblesInWallet
           where cosmetic.IsUnlocked
           select new Possession(PossessionKind.Look, $"{wallet.Id}/{cosmetic.Id}", 1),
    ];

    public void Reset() => _data = CreateEmptyData();

    /// <summary>Returns the wallet to save, which callers must not change. Use this provider's other methods for that.</summary>
    public IWalletData GetWallet() => Features.GetFeatureState("walletSaveRework") ? Record : CopyForEarlierVersions();

    public void LoadOlderWallet(string text)
    {
        var olderWallet = new Players.Wallets.Data.Wallet();
        olderWallet.Deserialize(text);
        foreach (var item in olderWallet.Items)
        {
            if (item is not { Id.Length: > 0, Amount: >= 0 }) continue;
            // Also add items with an amount of 0, because the profile's older amount is used for missing ones.
            if (HasWalletItem(item.Id)) SetAmount(item.Id, item.Amount);
            else AddAmountDeferred(item.Id, item.Amount);
        }
    }

    public override string SerializeToString() => WalletForms.ToText(Record);

    public override void DeserializeFromString(string serializedData) => SetWallet(WalletForms.FromText(serializedData));

    public override object ConvertToCloudFirestore() => WalletForms.ToRecord(Record);

    /// <summary>Loads the wallet from an older saved game. If the text is invalid, throws and keeps the current wallet.</summary>
    public void ConvertFromSaveGameGameState(string oldSerializedGamesState)
    {
        if (string.IsNullOrEmpty(oldSerializedGamesState)) Log.Warning("[WalletDataProvider] Empty save game state");
        else SetWallet(WalletForms.FromOlderSave(oldSerializedGamesState));
    }

    protected override async Task OnInitializeInternal()
    {
        await Features.Initialize();
        Reset();
    }

    protected override object? ExtractFieldData(GameState gameState) => gameState.WalletData;

    protected override ConversionResult ConvertDataInternal(object fieldData)
    {
        if (fieldData is not FirestoreWalletData record)
        {
            const string Reason = "[WalletDataProvider] CRITICAL: Firestore wallet data is not of expected type";
            Log.Error(Reason);
            return ConversionResult.InvalidData(Reason);
        }
        if (!WalletForms.TryReadRecord(record, out var wallet, out var reason)) return ConversionResult.InvalidData(reason);
        SetWallet(wallet);
        return ConversionResult.Success();
    }

    protected override WalletData CreateEmptyData() => new();

    private static PossessionKind? FindPossessionKind(string currencyId) => currencyId switch
    {
        WalletConst.GemID => PossessionKind.Gems,
        WalletConst.CoinID => PossessionKind.Coins,
        _ when BoostKind.Find(currencyId) != null => PossessionKind.Boost,
        _ => null,
    };

    /// <summary>Returns a copy in the format of earlier versions of the game, which has no cosmetics.</summary>
    private Players.Wallets.Data.Wallet CopyForEarlierVersions()
    {
        var olderWallet = new Players.Wallets.Data.Wallet();
        olderWallet.Items.AddRange([.. Record.CurrencyItems, .. Record.GenericItems]);
        return olderWallet;
    }

    /// <summary>Replaces the wallet, and notifies the subscribers of all its items.</summary>
    private void SetWallet(WalletData wallet)
    {
        _data = wallet;
        foreach (var item in wallet.GetAllWalletItems()) NotifyChanged(item.Id);
    }
}
