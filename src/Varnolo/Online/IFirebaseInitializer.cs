using Varnolo.Core.Services;
using Varnolo.Online.Cloud;

namespace Varnolo.Online;

/// <summary>Connects to the cloud. The properties are null until the connection is established.</summary>
public interface IFirebaseInitializer : IService
{
    /// <summary>Identifies this connection in crash reports and in emails to customer support.</summary>
    string? SessionId { get; }
    ICloud? FirebaseApp { get; }
    IDocumentStore? FirebaseFirestore { get; }
}

/// <summary>Signs the player in to the cloud without asking them anything.</summary>
public interface IFirebaseAuthInitializer : IService
{
    /// <summary>The id of the cloud account, which differs from the player's id. Null before the first sign-in.</summary>
    string? FirebaseUserId { get; }
}

/// <summary>Provides the cloud to callers that also work without it.</summary>
internal interface IFirebaseAppProvider : IService
{
    Task<Result<ICloud>> TryGetFirebaseApp();
}
