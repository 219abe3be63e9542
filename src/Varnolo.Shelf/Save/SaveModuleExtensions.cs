namespace Varnolo.Save;

internal static class SaveModuleExtensions
{
    /// <summary>Returns when the stored state was saved, or the minimum time if there is none.</summary>
    public static async Task<DateTime> GetLastUpdateTime<T>(this ISaveModule<T> module) where T : ISaveDataProvider => (await module.Read()).Time;
}
