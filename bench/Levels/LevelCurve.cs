namespace Bench.Levels;

static class LevelCurve
{
    public static void Paint(IReadOnlyList<LevelRow> rows, string path) { }
}
