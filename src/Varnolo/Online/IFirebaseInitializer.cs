using Varnolo.Core.Services;
using Varnolo.Online.Cloud;

namespace Varnolo.Online;

/// <summary>Connects to the cloud.</summary>
public interface IFirebaseInitializer : IService
{
    /// <summary>Identifies this connection in crash reports and in emails to customer support. Null until the cloud has connected once.</summary>
    string? SessionId { get; }

    /// <summary>The cloud, or null if it was unavailable when the game last tried to connect.</summary>
    ICloud? AvailableCloud { get; }
}

/// <summary>Signs the player in to the cloud without asking them anything.</summary>
public interface IFirebaseAuthInitializer : IService
{
    /// <summary>The id of the cloud account, which differs from the player's id. Null before the first sign-in.</summary>
    string? FirebaseUserId { get; }
}
