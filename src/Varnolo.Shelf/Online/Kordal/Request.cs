using Varnolo.Online.Net;
using Varnolo.Online.Promises;

namespace Varnolo.Online.Kordal;

/// <summary>Web requests with their own access token, which <see cref="Net.Request"/> doesn't use.</summary>
internal static class Request
{
    private static string? _token;

    public static void SetToken(string token) => _token = token;

    public static Promise<string> Get(string url) => WebRequests.Send(HttpMethod.Get, url, null, _token);

    public static Promise<string> Post(string url, string json) => WebRequests.Send(HttpMethod.Post, url, json, _token);

    public static Promise<string> Put(string url, string json) => WebRequests.Send(HttpMethod.Put, url, json, _token);
}
