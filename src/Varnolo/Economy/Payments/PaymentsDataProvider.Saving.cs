/*
 * Moves the purchase log between memory and its saved forms, with TransactionForms doing the
 * conversion in both directions. Every load, whether from text, a cloud record or an older save,
 * ends in ReplaceData, as does a reset. The new log replaces the current one entirely; nothing is
 * merged.
 */
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Save;
using Varnolo.Save.Data;

namespace Varnolo.Economy.Payments;

// Saving and loading the log.
internal sealed partial class PaymentsDataProvider : ISaveConverter, IPossessions
{
    [Injected] private partial IFeaturesConfigProvider Features { get; }

    public override string DataFieldName => Constants.PaymentsData;

    /// <summary>
    /// Covers only purchases still in the log. Those already culled count towards
    /// TotalIAPTransactions through Data.Counts, but don't appear here.
    /// </summary>
    public IEnumerable<Possession> Possessions =>
    [
        .. Data.Transactions.Where(static purchase => IsComplete(purchase) && purchase.IsPaidInStore)
            .Select(static purchase => new Possession(PossessionKind.Purchase, purchase.Uid, 1)),
    ];

    public void Reset() => ReplaceData(CreateEmptyData());

    public override string SerializeToString() => TransactionForms.ToText(Data);

    public override void DeserializeFromString(string serializedData) => ReplaceData(TransactionForms.FromText(serializedData));

    public override object ConvertToCloudFirestore() => TransactionForms.ToRecord(Data.ShortenForCloud());

    /// <summary>Loads the purchases from the game state of an older version of the game.</summary>
    public void ConvertFromSaveGameGameState(string oldSerializedGamesState)
    {
        // Empty input keeps the current log instead of clearing it.
        if (string.IsNullOrEmpty(oldSerializedGamesState)) Log.Warning("[PaymentsDataProvider] Empty save game state");
        else ReplaceData(TransactionForms.FromOlderSave(oldSerializedGamesState));
    }

    protected override async Task OnInitializeInternal()
    {
        await Features.Initialize(force: false);
        // The provider also works without this feature, but the game then counts the purchases in the profile instead.
        if (!Features.GetFeatureState("paymentsSaveRework"))
            Log.Warning("[PaymentsDataProvider] Legacy payment system detected - provider may not be registered");
        // Runs whether or not the feature is on, and discards anything loaded earlier, so loads
        // must come after initialization.
        Reset();
    }

    protected override object? ExtractFieldData(GameState gameState) => gameState.TransactionsData;

    protected override ConversionResult ConvertDataInternal(object fieldData)
    {
        // A null field fails this check too, and the current log then stays as it is.
        if (fieldData is not FirestoreTransactionsData record) return ConversionResult.InvalidData("TransactionsData is not of expected type");
        ReplaceData(TransactionForms.FromRecord(record));
        return ConversionResult.Success();
    }

    protected override TransactionsData CreateEmptyData() => new();

    private void ReplaceData(TransactionsData data)
    {
        _data = data;
        // Culls at any log size, whereas AddOrUpdateTransaction waits until CullThreshold is
        // exceeded.
        data.CullOldTransactions(GameClock.UtcNow, aggressive: true);
        // Only marks the change; unlike Claim, this doesn't schedule a save.
        MarkAsDirty();
    }
}
