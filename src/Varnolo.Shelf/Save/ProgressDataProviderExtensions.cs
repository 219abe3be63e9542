namespace Varnolo.Save.Providers;

/// <summary>Members of <see cref="IProgressDataProvider"/> that the game doesn't use.</summary>
internal static class ProgressDataProviderExtensions
{
    public static int GetCompletedBoardTutorialsCount(this IProgressDataProvider progress) => progress.GetCompletedBoardRuleTutorials().Count;
}
