using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Online.Cloud.Embedded;

/// <summary>The one way from the game to the database: through the weather, and in the name of who is signed in.</summary>
internal sealed class CloudLink(CloudDatabase database, CloudConditions conditions)
{
    public CloudDatabase Database => database;

    /// <summary>Who is signed in, if anybody is.</summary>
    public CloudUser? User { get; set; }

    public bool IsOpen => conditions.IsOpen;

    /// <summary>Does what needs no sign-in.</summary>
    public async Task<T> AskAsAnybody<T>(Func<CloudSession, T> work, CancellationToken cancellation, IReadOnlyCollection<string>? locks = null)
    {
        await conditions.Travel(cancellation);
        return await database.Run(work, locks).WaitAsync(cancellation);
    }

    /// <param name="locks">See <see cref="ICloudDatabase.Run"/>.</param>
    public async Task<T> Ask<T>(Func<CloudSession, Access, T> work, CancellationToken cancellation, IReadOnlyCollection<string>? locks = null)
    {
        var user = User;
        try
        {
            return await AskAsAnybody(session => work(session, new(session, user?.Id)), cancellation, locks);
        }
        catch (CloudException exception) when (exception.Code == CloudError.Unauthenticated && user != null)
        {
            user.IsValid = false;
            throw;
        }
    }

    /// <summary>A question of who is on the database's thread already.</summary>
    public T AskNow<T>(Func<Access, T> question) => database.RunNow(session => question(new(session, User?.Id)), isReading: true);
}
