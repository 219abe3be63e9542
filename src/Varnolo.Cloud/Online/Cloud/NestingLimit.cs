namespace Varnolo.Online.Cloud;

/// <summary>
/// Limits nesting in the cloud, both of names in paths and fields and of maps in maps. Values are read recursively, and
/// thousands of levels would overflow the stack.
/// </summary>
internal static class NestingLimit
{
    /// <summary>The game needs a third of this.</summary>
    public const int Max = 30;

    public static string[] Split(string names, char separator)
    {
        // Stops splitting after one name too many.
        var found = names.Split(separator, Max + 1);
        Check(found.Length);
        return found;
    }

    public static void Check(int level)
    {
        if (level > Max) throw new CloudException(CloudError.InvalidArgument, $"The cloud cannot store more than {Max} nested levels");
    }
}
