/*
 * Wraps one cloud document, works out which save it holds, and hands its records to the providers.
 * The constructor derives the save's ID and history from the document's bookkeeping fields.
 * LoadInto then gives each cloud provider either the raw document or a GameState, which is
 * converted on first use and leaves out invalid fields. Damaged or incomplete records set
 * NeedsCopy, while an invalid wallet stops the load with an exception. The reporting methods at
 * the end add such problems to the crash reports, and do nothing if the reporter is null.
 */
using Newtonsoft.Json;
using Varnolo.Core.Services;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Remote;
using Varnolo.Save.Data;
using Varnolo.Tracking;
using Constants = Varnolo.Save.Data.Constants;

namespace Varnolo.Save;

/// <summary>The player's cloud document.</summary>
internal sealed class CloudState : SavedState
{
    /// <summary>
    /// Only document fields with exactly these names reach the GameState. The comparison is
    /// case-sensitive, and other fields are skipped without a warning.
    /// </summary>
    private static readonly HashSet<string> Fields = [.. typeof(GameState).GetProperties().Select(static property => property.Name)];

    private readonly IReadOnlyDictionary<string, object?> _document;
    private readonly ICrashReporter _crashReporter;
    private GameState? _gameState;

    public CloudState(IReadOnlyDictionary<string, object?> document, ICrashReporter crashReporter)
        : base(SaveSource.Cloud, SourceCondition.Readable, CloudValue.To<Timestamp>(document.GetValueOrDefault(Constants.LastUpdated)).ToDateTime())
    {
        _document = document;
        _crashReporter = crashReporter;
        var hasOlderSave = document.GetValueOrDefault(FirestoreConstants.PersistenceDocumentName) is string { Length: > 0 };
        var hasSave = document.ContainsKey(Constants.LastUpdated) || hasOlderSave;
        // Without a time or an older save, Id stays unset, so the check before a cloud write finds
        // no save here that it has to protect.
        if (!hasSave) return;

        var recordedId = document.GetValueOrDefault(Constants.SaveId) is string id ? SaveId.Parse(id) : default;
        // If the recorded ID isn't accepted as this document's own, the document's time without an
        // origin identifies the save instead.
        var ownId = IsOwnId(recordedId) ? recordedId : new SaveId(Time, Origin: null);
        var recordedHistory = document.GetValueOrDefault(Constants.IncludedSaves) is IReadOnlyList<object?> saves
            ? SaveHistory.Parse(saves.OfType<string>())
            : new();
        Id = ownId;
        // Earlier versions don't add their own saves to the recorded history, so all that is known is that the document includes this save.
        IsOfEarlierVersion = recordedHistory.LastSave != ownId;
        // For example, if the recorded history ends with save A but the document holds save B,
        // only B goes into the history.
        History = IsOfEarlierVersion ? new(ownId) : recordedHistory;
    }

    /// <summary>
    /// The first read converts the document, which can set NeedsCopy. The result is null if the
    /// wallet is missing or was left out as invalid.
    /// </summary>
    public override string? WalletText => GameState.WalletData is { } wallet ? JsonConvert.SerializeObject(wallet) : null;

    /// <summary>
    /// Skips providers that aren't stored in the cloud. An invalid wallet throws out of this
    /// method, when the providers before it in the list have already been loaded.
    /// </summary>
    public override Result<ISaveResult> LoadInto(IReadOnlyList<ISaveDataProvider> providers)
    {
        ISaveResult result = new SaveResult(FileSaveType.CloudSave);
        var statuses = new List<ConversionStatus>();
        foreach (var provider in providers.OfType<ICloudSave>())
        {
            var status = Load(provider);
            statuses.Add(status);
            // If the record is invalid or missing, another save may have it.
            if (status is ConversionStatus.InvalidData or ConversionStatus.MigrationRequired) result.AddMissingRecord(provider.DataFieldName);
        }
        // Only invalid data makes the load fail. With one invalid record and two that need
        // migration, three are listed as missing and the result is a failure; without the invalid
        // one, two are listed and the result is a success.
        var failed = statuses.Count(static status => status == ConversionStatus.InvalidData);
        var needMigration = statuses.Count(static status => status == ConversionStatus.MigrationRequired);
        if (failed > 0) NeedsCopy = true;
        Log.Info($"[CloudFirestore] Load summary: {statuses.Count} providers, {failed} failed, {needMigration} need migration");
        return failed == 0 ? Result<ISaveResult>.Success(result) : Result<ISaveResult>.Failure(result, SaveResultType.FieldNotFound);
    }

    /// <summary>Returns the document as text that can be converted back without loss.</summary>
    public string ToWire() => CloudWire.Write(_document);

    public override string ToText() => JsonConvert.SerializeObject(_document, Formatting.Indented);

    private GameState GameState => _gameState ??= ReadGameState();

    /// <summary>Converts the document. Checks each field separately, so that an invalid record doesn't affect the others.</summary>
    private GameState ReadGameState()
    {
        var validFields = new Dictionary<string, object?>();
        foreach (var field in _document.Where(static field => Fields.Contains(field.Key)))
        {
            try
            {
                // The converted value is discarded, as this only tests whether the field converts
                // on its own. The fields that pass are converted together at the end.
                CloudValue.To<GameState>(new Dictionary<string, object?>([field]));
                validFields.Add(field.Key, field.Value);
            }
            catch (Exception exception)
            {
                Log.Exception(exception, $"[CloudFirestore] {field.Key} is invalid");
                NeedsCopy = true;
            }
        }
        return CloudValue.To<GameState>(validFields);
    }

    private ConversionStatus Load(ICloudSave provider)
    {
        var name = provider.DataFieldName;
        // Most providers read one property of the GameState. The others read several fields, which only the document has.
        object source = provider is ICloudFields ? _document : GameState;
        var result = provider.ConvertFromCloudFirestore(source);
        // An unexpected error counts as invalid data, but is reported immediately.
        var hasFailedUnexpectedly = !result.IsSuccess;
        // A result without data becomes InvalidData with the error as its message, so the wallet
        // check below covers it too.
        var conversion = result.Data ?? ConversionResult.InvalidData(result.Error);
        switch (conversion.Status)
        {
            // Part of the record was loaded, so LoadInto counts it neither as failed nor as
            // missing. Only NeedsCopy records the damage.
            case ConversionStatus.Incomplete:
                Log.Error($"[CloudFirestore] {name}: {conversion.Message}");
                NeedsCopy = true;
                break;
            case ConversionStatus.Success:
                Log.Info($"[CloudFirestore] Successfully loaded {name}");
                break;
            case ConversionStatus.InvalidData:
                Log.Error($"[CloudFirestore] {name}: {conversion.Message}");
                if (hasFailedUnexpectedly) _crashReporter.ReportFailedConversion(name, conversion.Message);
                else _crashReporter.ReportSave(name, "Invalid data", conversion.Message);
                if (name == Constants.WalletData)
                    throw new InvalidWalletException($"[CloudFirestore] CRITICAL: WalletData is corrupted - {conversion.Message}");
                break;
            // Missing records and those that need migration end up here. They are logged as
            // information and leave NeedsCopy unchanged.
            default:
                Log.Info($"[CloudFirestore] {name}: {conversion.Message}");
                break;
        }
        return conversion.Status;
    }
}

internal static class SaveReports
{
    /// <summary>Adds a problem with a record to later crash reports.</summary>
    public static void ReportSave(this ICrashReporter? crashReporter, string dataFieldName, string errorType, string details)
    {
        if (crashReporter == null) return;
        crashReporter.SetCustomKey("save_data_field", dataFieldName);
        crashReporter.SetCustomKey("error_type", errorType);
        crashReporter.Log($"Save data error: {dataFieldName} - {errorType}: {details}");
    }

    /// <summary>Reports immediately that a record couldn't be converted, and adds this to later crash reports.</summary>
    public static void ReportFailedConversion(this ICrashReporter? crashReporter, string dataFieldName, string details)
    {
        crashReporter.ReportSave(dataFieldName, "Critical conversion failure", details);
        // The exception is only created for the report and isn't thrown, so the caller continues.
        crashReporter?.LogException(new InvalidOperationException($"{dataFieldName}: {details}"));
    }
}
