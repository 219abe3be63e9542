using Varnolo.Core.Services;
using Varnolo.Online;
using Varnolo.Online.Cloud;

namespace Varnolo.Tests.Save;

/// <summary>The cloud of one player, for any number of machines. It can be away, slow, or refuse a field.</summary>
sealed class TestCloud
{
    public Dictionary<string, object?>? Document { get; set; }
    public bool IsAway { get; set; }
    public TimeSpan Delay { get; set; }
    public string? RefusedField { get; set; }
    public int Writes { get; set; }

    /// <summary>The line breaks after the next save has arrived, and before anybody hears of it.</summary>
    public bool LosesAnswer { get; set; }
}

abstract class TestService : IService
{
    public bool AutoInitialize => false;
    public Task Initialize() => Task.CompletedTask;
    public void ResolveDependencies(ServiceDependencyResolver dependencyResolver) { }
}

/// <summary>One machine's way to the cloud.</summary>
sealed class TestConnection(TestCloud cloud) : TestService, IGatewayService, IFirestoreProvider, IPlayerIdProvider
{
    public bool IsCheckingConnectivity => false;

    Task<string> IPlayerIdProvider.Initialize() => Task.FromResult("mira");
    Task<string> IValueInitializationService<string>.Initialize() => Task.FromResult("mira");

    public bool IsOnline() => !cloud.IsAway;
    public Task<bool> IsOnlineAsync() => Task.FromResult(IsOnline());
    public Task<bool> CanMeetOthersAsync() => IsOnlineAsync();
    public Task<bool> ServiceIsAvailable(string serviceId) => IsOnlineAsync();
    public Task RegisterServiceInitializer(string serviceId, IOnlineService onlineService) => throw new NotSupportedException();
    public Task<T> ExecuteOnlineTask<T>(string serviceId, Func<Task<T>> onlineTask, Func<Task<T>> offlineTask) => throw new NotSupportedException();
    public Task ExecuteOnlineTask(string serviceId, Func<Task> onlineTask, Func<Task> offlineTask) => throw new NotSupportedException();

    public async Task<Result<T>> ReadDocument<T>(string collection, string documentId)
    {
        await Task.Delay(cloud.Delay);
        if (cloud.IsAway) return Result<T>.Failure(FirestoreProvider.Unavailable);
        return cloud.Document == null ? Result<T>.Failure(FirestoreProvider.NotFound) : Result<T>.Success(CloudValue.To<T>(cloud.Document));
    }

    public async Task<Result<bool>> TrySaveDataBatch(
        string collection, string documentId, IReadOnlyDictionary<string, object?> data, Func<IReadOnlyDictionary<string, object?>?, bool> mayReplace)
    {
        await Task.Delay(cloud.Delay);
        if (cloud.IsAway) return Result<bool>.Failure(FirestoreProvider.Unavailable);
        if (!mayReplace(cloud.Document)) return Result<bool>.Failure(FirestoreProvider.NotReplaced);
        if (cloud.RefusedField is { } refused && data.ContainsKey(refused)) return Result<bool>.Failure(FirestoreProvider.Unavailable);
        cloud.Writes++;
        cloud.Document = (cloud.Document ?? []).Where(pair => !data.ContainsKey(pair.Key)).Concat(data).ToDictionary();
        cloud.IsAway = cloud.LosesAnswer;
        return cloud.LosesAnswer ? Result<bool>.Failure(FirestoreProvider.Unavailable) : Result<bool>.Success(true);
    }

    public Task<bool> SaveDataBatchAsync(string collection, string documentId, IReadOnlyDictionary<string, object?> data) => throw new NotSupportedException();
    public Task<bool> SaveDataIndividualAsync(string collection, string documentId, string fieldName, object? data) => throw new NotSupportedException();
    public Task<Result<IDocumentStore>> TryGetFirebaseFirestore() => throw new NotSupportedException();
    public Task<bool> DeleteDocument<T>(string collection, string documentId, Func<T, bool> isOver) => throw new NotSupportedException();
}
