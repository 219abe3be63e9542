/*
 * Simulates a cloud document that several machines read and write, with failures that a test
 * switches on. Connections created with the same TestCloud see each other's writes. A save passes
 * the checks in TrySaveDataBatch in order: offline, mayReplace, field limits, delayed write. It
 * then merges its fields into Document and counts itself in Writes. A delayed write waits in
 * TestCloud, so it can arrive during a save from another connection.
 */
using Varnolo.Core.Services;
using Varnolo.Online;
using Varnolo.Online.Cloud;

namespace Varnolo.Tests.Save;

/// <summary>One player's cloud, shared by any number of machines. It can be offline or slow, or reject a field.</summary>
sealed class TestCloud
{
    public Dictionary<string, object?>? Document { get; set; }
    public bool IsOffline { get; set; }
    public TimeSpan Delay { get; set; }
    public string? RefusedField { get; set; }

    /// <summary>The maximum number of fields in a write. Larger writes are rejected.</summary>
    public int MaxFields { get; set; } = int.MaxValue;

    /// <summary>
    /// Runs after a read has picked its document but before it returns, so a test can change the
    /// cloud between a machine's read and its save.
    /// </summary>
    public Action? OnRead { get; set; }
    public Action? OnWritten { get; set; }
    public int Writes { get; set; }

    /// <summary>Whether the connection breaks after the next save has arrived, but before it's confirmed.</summary>
    public bool LosesConfirmation { get; set; }

    /// <summary>Whether the next save seems to fail, but arrives after the following one has checked the document.</summary>
    public bool DelaysNextWrite { get; set; }

    public Action? DelayedWrite { get; set; }
}

abstract class TestService : IService
{
    public bool AutoInitialize => false;
    public Task Initialize() => Task.CompletedTask;
    public void ResolveDependencies(ServiceDependencyResolver dependencyResolver) { }
}

/// <summary>One machine's connection to the cloud.</summary>
sealed class TestConnection(TestCloud cloud) : TestService, IGatewayService, IFirestoreProvider, IPlayerIdProvider
{
    public bool IsCheckingConnectivity => false;

    /// <summary>
    /// Both interfaces declare an Initialize that differs from TestService's by return type alone,
    /// so they need explicit implementations.
    /// </summary>
    Task<string> IPlayerIdProvider.Initialize() => Task.FromResult("mira");
    Task<string> IValueInitializationService<string>.Initialize() => Task.FromResult("mira");

    public bool IsOnline() => !cloud.IsOffline;
    public Task<bool> IsOnlineAsync() => Task.FromResult(IsOnline());
    public Task<bool> CanPlayOnlineAsync() => IsOnlineAsync();
    public Task<bool> ServiceIsAvailable(string serviceId) => IsOnlineAsync();
    public Task RegisterServiceInitializer(string serviceId, IOnlineService onlineService) => throw new NotSupportedException();
    public Task<T> ExecuteOnlineTask<T>(string serviceId, Func<Task<T>> onlineTask, Func<Task<T>> offlineTask) => throw new NotSupportedException();
    public Task ExecuteOnlineTask(string serviceId, Func<Task> onlineTask, Func<Task> offlineTask) => throw new NotSupportedException();

    public async Task<Result<T>> ReadDocument<T>(string collection, string documentId)
    {
        await Task.Delay(cloud.Delay);
        if (cloud.IsOffline) return Result<T>.Failure(FirestoreProvider.Unavailable);
        var document = cloud.Document;
        cloud.OnRead?.Invoke();
        return document == null ? Result<T>.Failure(FirestoreProvider.NotFound) : Result<T>.Success(CloudValue.To<T>(document));
    }

    public async Task<Result<bool>> TrySaveDataBatch(
        string collection, string documentId, IReadOnlyDictionary<string, object?> data, Func<IReadOnlyDictionary<string, object?>?, bool> mayReplace)
    {
        await Task.Delay(cloud.Delay);
        if (cloud.IsOffline) return Result<bool>.Failure(FirestoreProvider.Unavailable);
        if (!mayReplace(cloud.Document)) return Result<bool>.Failure(FirestoreProvider.NotReplaced);
        if (data.Count > cloud.MaxFields || cloud.RefusedField is { } refused && data.ContainsKey(refused))
            return Result<bool>.Failure(FirestoreProvider.Unavailable);
        if (cloud.DelaysNextWrite)
        {
            // A write that is already waiting is kept, and this one is dropped.
            cloud.DelayedWrite ??= Write;
            return Result<bool>.Failure(FirestoreProvider.Unavailable);
        }
        if (cloud.DelayedWrite is { } late)
        {
            cloud.DelayedWrite = null;
            late();
            // The late write may have changed the document since the first check, so the caller
            // has to decide again. The late write isn't counted in Writes.
            if (!mayReplace(cloud.Document)) return Result<bool>.Failure(FirestoreProvider.NotReplaced);
        }
        cloud.Writes++;
        Write();
        cloud.OnWritten?.Invoke();
        // Set after OnWritten, so it overrides what that hook did to IsOffline. If the
        // confirmation is lost, the document has changed although the caller gets Unavailable.
        cloud.IsOffline = cloud.LosesConfirmation;
        return cloud.LosesConfirmation ? Result<bool>.Failure(FirestoreProvider.Unavailable) : Result<bool>.Success(true);

        // Keeps fields that the save doesn't mention: {a: 1, b: 2} with data {b: 3} gives {a: 1,
        // b: 3}. The replaced keys are removed first because ToDictionary throws on duplicates. A
        // dictionary that a read has already picked stays unchanged.
        void Write() => cloud.Document = (cloud.Document ?? []).Where(pair => !data.ContainsKey(pair.Key)).Concat(data).ToDictionary();
    }

    public Task<Result<IDocumentStore>> TryGetFirebaseFirestore() => throw new NotSupportedException();
    public Task<bool> DeleteDocument<T>(string collection, string documentId, Func<T, bool> isOver) => throw new NotSupportedException();
}
