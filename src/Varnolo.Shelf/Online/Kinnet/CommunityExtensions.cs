namespace Varnolo.Online.Kinnet;

/// <summary>Members of <see cref="Community"/> that the game doesn't use.</summary>
internal static partial class CommunityExtensions
{
    extension(Community)
    {
        public static bool IsContext(string? context) => Community.Context == context;
    }
}
