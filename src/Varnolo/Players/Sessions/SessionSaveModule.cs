/*
 * Keeps play sessions in a local file and in Firestore, converting them through the provider that
 * the caller passes in. Saving writes the provider's text to the file, then its last session to
 * the cloud. Loading tries the cloud first and reads the file only if that is unavailable or
 * throws. OnInitialize must have run before either, because it supplies the player ID that the
 * cloud path is built from.
 */
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Save;
using Varnolo.Save.Data;

namespace Varnolo.Players.Sessions;

internal interface ISessionSaveModule : IService
{
    /// <summary>Saves today's sessions on this machine, and the last one in the cloud.</summary>
    Task<Result<ISaveResult>> TrySave(ISessionDataProvider provider);

    /// <summary>Loads today's sessions, from the cloud if it is available.</summary>
    Task<Result<ISaveResult>> TryLoad(ISessionDataProvider provider);
}

/// <summary>Stores today's play sessions in "sessions.json", and each session in its own cloud document.</summary>
internal sealed partial class SessionSaveModule(string folder, Disk? disk = null) : BaseService(autoInitialize: false), ISessionSaveModule
{
    private readonly GuardedFile _file = new(Path.Combine(folder, "sessions.json"), disk: disk);

    [Injected] private partial IPlayerIdProvider PlayerIds { get; }
    [Injected] private partial IFirestoreProvider Firestore { get; }
    [Injected] private partial IGatewayService GatewayService { get; }

    private string _playerId = "";

    /// <summary>
    /// Built anew on each use, so it follows the ID that OnInitialize sets.
    /// </summary>
    private CloudPath Collection => CloudPath.Of(FirestoreConstants.UserSessionsCollectionName, _playerId, FirestoreConstants.SessionsCollectionName);

    public async Task<Result<ISaveResult>> TrySave(ISessionDataProvider provider)
    {
        // Convert the data for both places first, because it may change while the file is written.
        var text = provider.SerializeToString();
        var session = provider.GetLastForCloud();
        var isInFile = await TrySaveToFile(text);
        // The cloud is tried even if the file failed, and one success is enough. Without a session
        // for the cloud, the file alone decides the result.
        var isInCloud = session != null && await TrySaveToCloud(session);
        return isInFile || isInCloud ? Succeed() : Fail(SaveResultType.FileSaveFailure);
    }

    public async Task<Result<ISaveResult>> TryLoad(ISessionDataProvider provider)
    {
        try
        {
            if (await GatewayService.ServiceIsAvailable("FirebaseAuth"))
            {
                // A query that finds nothing still counts as loaded: the provider gets an empty
                // sequence and the file isn't read.
                provider.LoadFromCloud(await QuerySessionsByDay());
                return Succeed();
            }
        }
        catch (Exception exception)
        {
            Log.Warning($"[SessionSaveModule] Failed to read session data from cloud: {exception.Message}");
        }
        // Reached when the service is unavailable, and also when the query or the provider has
        // thrown.
        return LoadFromFile(provider);
    }

    protected override async Task OnInitialize()
    {
        _playerId = await PlayerIds.Initialize();
        await Firestore.Initialize();
    }

    // The results always name both places, whichever of them was used.

    private static Result<ISaveResult> Succeed() => Result<ISaveResult>.Success(new SaveResult(FileSaveType.All));

    private static Result<ISaveResult> Fail(string reason) => Result<ISaveResult>.Failure(new SaveResult(FileSaveType.All), reason);

    private async Task<bool> TrySaveToFile(string text)
    {
        try
        {
            await _file.WriteAsync(text);
            return true;
        }
        catch (Exception exception)
        {
            Log.Exception(exception, "[SessionSaveModule] Saving sessions to local file failed");
            return false;
        }
    }

    private async Task<bool> TrySaveToCloud(FirestoreSession session)
    {
        try
        {
            if (!await GatewayService.ServiceIsAvailable("FirebaseAuth")) return false;
            var firestore = await Firestore.TryGetFirebaseFirestore();
            if (firestore.Data == null) return false;
            // The session's ID names the document, so saving a session again goes to the same
            // document instead of adding another.
            await firestore.Data.Set(Collection.Child(session.Id!), session);
            return true;
        }
        catch (Exception exception)
        {
            Log.Warning($"[SessionSaveModule] Failed to save session data to cloud: {exception.Message}");
            return false;
        }
    }

    private Result<ISaveResult> LoadFromFile(ISessionDataProvider provider)
    {
        var text = _file.Read().Text;
        // No text from an existing file is a load failure, while a missing file, as before the
        // first save, is reported as not found.
        if (text == null) return Fail(_file.Exists ? SaveResultType.FileLoadFailure : SaveResultType.FileNotFound);
        try
        {
            provider.DeserializeFromString(text);
            return Succeed();
        }
        catch (Exception exception)
        {
            Log.Exception(exception, "[SessionSaveModule] Loading from local file failed");
            // The text was read but the provider couldn't parse it, so the file is told to reject
            // it. This call still fails and doesn't read again.
            _file.RejectNewest();
            return Fail(SaveResultType.FileLoadFailure);
        }
    }

    private async Task<IEnumerable<FirestoreSession>> QuerySessionsByDay()
    {
        // The range is one UTC day, with its start included and its end excluded. A session
        // created at 23:59 is no longer found a minute later, even if it is still running.
        var today = GameClock.UtcNow.Date;
        // TryLoad catches this exception and turns to the file.
        var store = (await Firestore.TryGetFirebaseFirestore()).Data ?? throw new IOException("Firestore is not initialized");
        var found = await store.Find(new DocumentQuery(Collection)
            .Where(nameof(FirestoreSession.CreatedAt), Comparison.GreaterOrEqual, Timestamp.From(today))
            .Where(nameof(FirestoreSession.CreatedAt), Comparison.Less, Timestamp.From(today.AddDays(1)))
            .OrderBy(nameof(FirestoreSession.CreatedAt)));
        return found.Select(static document => document.ConvertTo<FirestoreSession>());
    }
}
