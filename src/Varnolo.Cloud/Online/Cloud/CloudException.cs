namespace Varnolo.Online.Cloud;

/// <summary>Why the cloud did not do what it was asked. The numbers are those that servers use.</summary>
public enum CloudError
{
    InvalidArgument = 3,
    DeadlineExceeded = 4,
    NotFound = 5,
    AlreadyExists = 6,
    PermissionDenied = 7,
    FailedPrecondition = 9,

    /// <summary>Others changed what a transaction had read, again and again.</summary>
    Aborted = 10,
    Internal = 13,

    /// <summary>The cloud cannot be reached now. Nothing waits there for its return.</summary>
    Unavailable = 14,

    /// <summary>Nobody is signed in, or the sign-in is no longer valid.</summary>
    Unauthenticated = 16,
}

public sealed class CloudException(CloudError code, string message, Exception? cause = null) : Exception(message, cause)
{
    public CloudError Code { get; } = code;
}
