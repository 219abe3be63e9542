namespace Varnolo.Online.Cloud;

/// <summary>
/// How deep anything may lie in the cloud: names in a path or a field as well as maps in maps. Whoever reads it goes down
/// level by level, and has no room for thousands of them.
/// </summary>
internal static class Levels
{
    /// <summary>The game needs a third of them.</summary>
    public const int Most = 30;

    public static string[] Split(string names, char separator)
    {
        // What comes after one name too many is not even looked at.
        var found = names.Split(separator, Most + 1);
        Check(found.Length);
        return found;
    }

    public static void Check(int level)
    {
        if (level > Most) throw new CloudException(CloudError.InvalidArgument, $"Nothing lies deeper than {Most} levels in the cloud");
    }
}
