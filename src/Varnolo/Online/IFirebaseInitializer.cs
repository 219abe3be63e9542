using Varnolo.Core.Services;
using Varnolo.Online.Cloud;

namespace Varnolo.Online;

/// <summary>Starts the cloud platform. Its properties are null until the platform has connected.</summary>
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
    /// <summary>The user's id in the cloud. Null before the first sign-in. This isn't the player's id.</summary>
    string? FirebaseUserId { get; }
}

/// <summary>Provides the cloud platform to callers that can do without it.</summary>
internal interface IFirebaseAppProvider : IService
{
    Task<Result<ICloud>> TryGetFirebaseApp();
}
