using Varnolo.Core.Services;

namespace Varnolo.Save;

/// <summary>
/// The base class of save-data providers, each of which stores one record in the player's save. It registers the
/// provider, keeps its dirty flag and reads its field of the cloud document. Derived classes define the record and its
/// two stored formats. After a change, call <see cref="MarkAsDirty"/> and request a save from the game-state service.
/// </summary>
public abstract partial class BaseCloudSaveDataProvider<TData>(bool autoInitialize) : BaseService(autoInitialize), ICloudSave, ILocalFileSave
    where TData : class, ISaveData
{
    /// <summary>The record, or null before the provider has initialised.</summary>
    protected TData? _data;

    [Injected] protected partial IGameStateService Saves { get; }

    public abstract string DataFieldName { get; }

    public bool IsDirty => _data?.IsDirty() ?? false;

    partial void OnResolved(ServiceDependencyResolver dependencyResolver) => Saves?.ExpectProvider(this);

    protected sealed override async Task OnInitialize()
    {
        await Saves.Initialize();
        await OnInitializeInternal();
        Saves.RegisterProvider(this);
        Log.Info($"[CloudFirestore] {GetType().Name} initialized");
    }

    /// <summary>Creates an empty record. Loading fills it later.</summary>
    protected virtual Task OnInitializeInternal()
    {
        _data ??= CreateEmptyData();
        return Task.CompletedTask;
    }

    /// <summary>Returns the provider's field of the cloud document, or null if the document has none.</summary>
    protected abstract object? ExtractFieldData(Data.GameState gameState);

    /// <summary>Loads the record from the provider's field of the cloud document. If that fails, keeps the current record and returns the reason.</summary>
    protected abstract ConversionResult ConvertDataInternal(object fieldData);

    protected abstract TData CreateEmptyData();

    public abstract object? ConvertToCloudFirestore();

    public abstract string SerializeToString();

    public abstract void DeserializeFromString(string serializedData);

    public void MarkAsDirty() => _data?.MarkAsDirty();

    public void ClearDirtyData() => _data?.ClearDirty();

    public void SavingFailed()
    {
        Log.Info($"[CloudFirestore] {GetType().Name} save failed");
        MarkAsDirty();
    }

    /// <summary>
    /// Loads the record from the cloud document, a <see cref="Data.GameState"/>. Missing and invalid records are normal results. Only an unexpected error is a
    /// failure.
    /// </summary>
    public Result<ConversionResult> ConvertFromCloudFirestore(object? data)
    {
        var name = GetType().Name;
        switch (data)
        {
            case null:
                Log.Warning($"[{name}] Received null data from Firestore");
                return Result<ConversionResult>.Success(ConversionResult.DataNotFound(DataFieldName));
            case Data.GameState document:
                try
                {
                    return Result<ConversionResult>.Success(LoadFrom(document));
                }
                catch (Exception exception)
                {
                    Log.Error($"[{name}] Unexpected error: {exception.Message}");
                    return FailUnexpectedly($"Conversion failed: {exception.Message}");
                }
            default:
                Log.Error($"[{name}] Invalid data type: {data.GetType()}");
                return FailUnexpectedly("Invalid GameState type");
        }
    }

    private static Result<ConversionResult> FailUnexpectedly(string reason) =>
        Result<ConversionResult>.Failure(ConversionResult.InvalidData(reason), message: reason);

    private ConversionResult LoadFrom(Data.GameState document)
    {
        var name = GetType().Name;
        if (ExtractFieldData(document) is not { } field)
        {
            Log.Info($"[{name}] No {DataFieldName} found - checking if migration needed");
            return ConversionResult.MigrationRequired(DataFieldName);
        }
        var conversion = ConvertDataInternal(field);
        // The record may only exist in the cloud so far, so save it on this machine, too.
        if (conversion.Status == ConversionStatus.Success) ScheduleSave();
        return conversion;
    }

    private void ScheduleSave()
    {
        MarkAsDirty();
        // The service is missing until dependencies have been injected.
        if (Saves == null)
        {
            Log.Warning($"[{GetType().Name}] GameStateService not available - save not scheduled");
            return;
        }
        Log.Info($"[{GetType().Name}] Data converted successfully, scheduling save");
        Saves.ScheduleSave();
    }
}
