using Varnolo.Core.Services;
using Varnolo.Online.Cloud;

namespace Varnolo.Online;

/// <summary>Starts the cloud platform. What it hands out is null until the platform has connected.</summary>
public interface IFirebaseInitializer : IService
{
    /// <summary>Names this connection in crash reports and in mails to the support.</summary>
    string? SessionId { get; }
    ICloud? FirebaseApp { get; }
    IDocumentStore? FirebaseFirestore { get; }
}

/// <summary>Signs the player in to the cloud without asking him anything.</summary>
public interface IFirebaseAuthInitializer : IService
{
    /// <summary>The user's id in the cloud, null before the first sign-in. It is not the player id.</summary>
    string? FirebaseUserId { get; }
}

/// <summary>Hands out the cloud platform to whoever can do without it.</summary>
internal interface IFirebaseAppProvider : IService
{
    Task<Result<ICloud>> TryGetFirebaseApp();
}
