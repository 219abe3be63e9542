using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Server;

/// <summary>
/// Opens the database before the server accepts connections, and waits for it during an outage or until the operator has replaced a damaged file. This is a
/// hosted service so that the operator can stop a server that is still waiting.
/// </summary>
sealed class DatabaseOpener(IServiceProvider services) : IHostedService
{
    private static readonly TimeSpan RetryDelay = TimeSpan.FromSeconds(1);

    public async Task StartAsync(CancellationToken cancellationToken)
    {
        string? lastError = null;
        while (true)
        {
            try
            {
                // Connecting may block for seconds.
                var database = await Task.Run(services.GetRequiredService<ICloudDatabase>, cancellationToken).WaitAsync(cancellationToken);
                // A file is only opened when it's first used.
                await database.Run(static _ => true).WaitAsync(cancellationToken);
                return;
            }
            catch (CloudException exception)
            {
                if (lastError != exception.Message) Log.Warning($"[DatabaseOpener] Waiting for the database before starting. {exception.Message}");
                lastError = exception.Message;
            }
            await Task.Delay(RetryDelay, cancellationToken);
        }
    }

    public Task StopAsync(CancellationToken cancellationToken) => Task.CompletedTask;
}
