namespace Varnolo.Online.Cloud;

/// <summary>Why a request to the cloud failed. The numbers are the codes that servers use.</summary>
public enum CloudError
{
    InvalidArgument = 3,
    DeadlineExceeded = 4,
    NotFound = 5,
    AlreadyExists = 6,
    PermissionDenied = 7,
    FailedPrecondition = 9,

    /// <summary>Other clients kept changing the documents that a transaction had read.</summary>
    Aborted = 10,
    Internal = 13,

    /// <summary>The cloud can't be reached. Failed requests aren't queued.</summary>
    Unavailable = 14,

    /// <summary>Nobody is signed in, or the sign-in is no longer valid.</summary>
    Unauthenticated = 16,
}

public sealed class CloudException(CloudError code, string message, Exception? cause = null) : Exception(message, cause)
{
    public CloudError Code { get; } = code;
}
