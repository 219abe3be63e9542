namespace Varnolo.Online.Cloud;

/// <summary>
/// Limits how deeply paths, field names and maps can be nested in the cloud. Values are read recursively, and thousands of levels
/// would overflow the stack.
/// </summary>
internal static class NestingLimit
{
    /// <summary>The maximum number of levels, three times what the game needs.</summary>
    public const int Max = 30;

    public static string[] Split(string names, char separator)
    {
        // One name more than allowed is enough to fail the check.
        var found = names.Split(separator, Max + 1);
        Check(found.Length);
        return found;
    }

    public static void Check(int level)
    {
        if (level > Max) throw CreateException();
    }

    public static CloudException CreateException() => new(CloudError.InvalidArgument, $"The cloud cannot store more than {Max} nested levels");
}
