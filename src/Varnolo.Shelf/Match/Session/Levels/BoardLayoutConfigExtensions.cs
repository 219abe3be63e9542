/*
 * Builds a layout's ID from its stone total: 48 gives "distributed_48stones".
 */
namespace Varnolo.Match.Session.Levels;

internal static class BoardLayoutConfigExtensions
{
    extension(BoardLayoutConfig)
    {
        public static string CreateDistributedLayoutId(int totalStones) => $"distributed_{totalStones}stones";
    }
}
