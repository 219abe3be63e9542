using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Online.Cloud.Embedded;

/// <summary>The game's only access to the database. It simulates the network conditions and acts for the signed-in user.</summary>
internal sealed class CloudLink(CloudDatabase database, CloudConditions conditions)
{
    public CloudDatabase Database => database;

    /// <summary>The signed-in user, if any.</summary>
    public CloudUser? User { get; set; }

    /// <summary>
    /// Signs in the user. Null until they have tried to. The cloud may have been unavailable at that time, and callers don't try again, so the next
    /// request completes it.
    /// </summary>
    public Func<CancellationToken, Task>? RequestedSignIn { private get; set; }

    public bool IsOpen => conditions.IsOpen;

    /// <summary>Runs work that doesn't require signing in.</summary>
    public async Task<T> RunWithoutUser<T>(Func<CloudSession, T> work, CancellationToken cancellation, IReadOnlyCollection<string>? locks = null)
    {
        await conditions.SimulateRequest(cancellation);
        return await database.Run(work, locks).WaitAsync(cancellation);
    }

    /// <param name="locks">See <see cref="ICloudDatabase.Run"/>.</param>
    public async Task<T> Run<T>(Func<CloudSession, Access, T> work, CancellationToken cancellation, IReadOnlyCollection<string>? locks = null)
    {
        if (User == null && RequestedSignIn != null) await RequestedSignIn(cancellation);
        var user = User;
        try
        {
            return await RunWithoutUser(session => work(session, new(session, user?.Id)), cancellation, locks);
        }
        catch (CloudException exception) when (exception.Code == CloudError.Unauthenticated && user != null)
        {
            user.IsValid = false;
            throw;
        }
    }

    /// <summary>Runs a query for code that is already on the database's thread.</summary>
    public T QueryNow<T>(Func<Access, T> query) => database.RunNow(session => query(new(session, User?.Id)), isReadOnly: true);
}
