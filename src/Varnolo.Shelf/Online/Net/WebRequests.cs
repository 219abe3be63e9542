using System.Text;
using Varnolo.Online.Promises;

namespace Varnolo.Online.Net;

/// <summary>Sends small requests and returns the response as a string. Any error makes the promise fail, without a message.</summary>
internal static class WebRequests
{
    private const int MaxDownloadBytes = 8 * 1024 * 1024;

    private static readonly HttpClient Client = new();
    private static readonly HttpClient DownloadClient = new() { Timeout = TimeSpan.FromSeconds(20), MaxResponseContentBufferSize = MaxDownloadBytes };

    /// <summary>Downloads a small file. Only HTTPS is allowed.</summary>
    public static Task<byte[]> Download(string url)
    {
        var isHttps = Uri.TryCreate(url, UriKind.Absolute, out var address) && address.Scheme == Uri.UriSchemeHttps;
        if (!isHttps) return Task.FromException<byte[]>(new ArgumentException("Files can only be downloaded over https", nameof(url)));
        return DownloadClient.GetByteArrayAsync(address);
    }

    /// <param name="token">Only sent with HTTPS or to this machine, so that nobody can intercept it.</param>
    public static Promise<string> Send(HttpMethod method, string url, string? json, string? token)
    {
        var promise = new Promise<string>();
        _ = Task.Run(async () =>
        {
            try
            {
                using var request = new HttpRequestMessage(method, url);
                var canSendToken = request.RequestUri is { } address && (address.Scheme == Uri.UriSchemeHttps || address.IsLoopback);
                if (canSendToken) request.Headers.TryAddWithoutValidation("Authorization", $"Bearer {token}");
                if (json != null) request.Content = new StringContent(json, Encoding.UTF8, "application/json");
                using var response = await Client.SendAsync(request);
                response.EnsureSuccessStatusCode();
                promise.Call(await response.Content.ReadAsStringAsync());
            }
            catch (Exception exception)
            {
                Log.Warning($"[WebRequests] {method} failed: {exception.Message}");
                promise.CallException("");
            }
        });
        return promise;
    }
}
