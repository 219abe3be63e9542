namespace Varnolo.Online.Cloud;

/// <summary>Why the cloud couldn't do something. The numbers are the codes that servers use.</summary>
public enum CloudError
{
    InvalidArgument = 3,
    DeadlineExceeded = 4,
    NotFound = 5,
    AlreadyExists = 6,
    PermissionDenied = 7,
    FailedPrecondition = 9,

    /// <summary>Other clients have repeatedly changed what a transaction had read.</summary>
    Aborted = 10,
    Internal = 13,

    /// <summary>The cloud can't be reached now. Requests aren't kept until it's back.</summary>
    Unavailable = 14,

    /// <summary>Nobody is signed in, or the sign-in is no longer valid.</summary>
    Unauthenticated = 16,
}

public sealed class CloudException(CloudError code, string message, Exception? cause = null) : Exception(message, cause)
{
    public CloudError Code { get; } = code;
}
