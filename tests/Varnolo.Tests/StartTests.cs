/*
 * Starts all registered services of the game at once, online and offline, and requires each to
 * finish within a minute. Configuration and the calls to Initialize run inside the host, which is
 * then stepped until the tasks are done. A failure lists the services that didn't start.
 */
using Stagix;
using Varnolo.App;
using Varnolo.Core.Services;
using Varnolo.Online.Cloud;

namespace Varnolo.Tests;

public class StartTests
{
    /// <summary>Services wait for each other. A circular dependency would silently keep the game from starting.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Every_service_starts_in_time_with_and_without_the_cloud(bool isOffline)
    {
        var folder = Directory.CreateTempSubdirectory("varnolo").FullName;
        var configuration = new GlobalApplicationServices();
        using (var host = new HeadlessHost(dataFolder: folder))
        {
            Dictionary<string, Task> starts = [];
            host.Run(() =>
            {
                ServicesConfigurationProvider.Instance.RegisterServicesConfiguration(configuration);
                configuration.ConfigureServicesAndDependencies(null);
                configuration.Registry.GetService<CloudConditions>()!.IsOffline = isOffline;
                // Distinct matters because a service registered under several types would
                // otherwise give the dictionary the same key twice and make it throw.
                starts = configuration.Registry.AllServices.Distinct().ToDictionary(
                    static service => service.GetType().FullName!, static service => service.Initialize());
                return Task.CompletedTask;
            });
            // The host keeps stepping during the wait, so that starts which depend on its loop can
            // go on. Past the deadline the loop ends, and stuck services are listed as not
            // finished.
            for (var end = Environment.TickCount64 + 60_000; starts.Values.Any(static start => !start.IsCompleted)
                && Environment.TickCount64 < end; host.Step())
                Thread.Sleep(1);

            Assert.Empty(starts.Where(static start => !start.Value.IsCompletedSuccessfully)
                .Select(static start => $"{start.Key}: {start.Value.Exception?.InnerException?.ToString() ?? "not finished"}"));
        }
        // Clear the services only now, because the host needed them for its last save.
        configuration.Clear();
        ServicesConfigurationProvider.Reset();
        Directory.Delete(folder, recursive: true);
    }
}
