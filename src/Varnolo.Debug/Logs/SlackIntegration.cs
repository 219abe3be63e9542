/*
 * Sends JSON messages to Slack over HTTP and turns the outcome into a SlackResponse. SendMessage
 * and ReplyToThread share one path: ReplyToThread builds the body, Post sends it and ReplyToThread
 * logs the result. Network, timeout and parsing failures become responses with Ok set to false, so
 * callers check Ok and read Error rather than catch those exceptions.
 */
using System.Net.Http.Headers;
using System.Text;
using Newtonsoft.Json;

namespace Varnolo.Debug.Logs;

/// <summary>The chat service's response.</summary>
/// <param name="Ts">The ID of the posted message, which is needed to reply to it.</param>
internal sealed record SlackResponse(
    [property: JsonProperty("ok")] bool Ok, [property: JsonProperty("ts")] string? Ts, [property: JsonProperty("error")] string? Error);

/// <summary>Posts messages to a channel of the chat service.</summary>
/// <param name="handler">Replaces the HTTP handler in tests.</param>
internal sealed class SlackIntegration(string botToken, string channelId, HttpMessageHandler? handler = null)
{
    public const string SlackApiUrl = "https://slack.com/api/chat.postMessage";

    /// <summary>
    /// A request that exceeds the timeout ends in a TaskCanceledException, which Post turns into a
    /// failure response.
    /// </summary>
    private readonly HttpClient _client = new(handler ?? new HttpClientHandler()) { Timeout = TimeSpan.FromSeconds(30) };

    public static bool SuppressErrorLogs { get; set; }

    public Task<SlackResponse> SendMessage(string message) => ReplyToThread(message, "");

    /// <summary>Replies to a posted message. Never throws: the response contains the error.</summary>
    public async Task<SlackResponse> ReplyToThread(string message, string threadTs)
    {
        var body = new { channel = channelId, text = message, thread_ts = threadTs };
        var response = await Post(JsonConvert.SerializeObject(body));
        // This skips the success message as well as the warning. The caller still gets the
        // response.
        if (SuppressErrorLogs) return response;
        if (response.Ok) Log.Info($"[SlackIntegration] Message sent successfully, ts: {response.Ts}");
        else Log.Warning($"[SlackIntegration] Could not send the message: {response.Error}");
        return response;
    }

    private async Task<SlackResponse> Post(string body)
    {
        try
        {
            using var request = new HttpRequestMessage(HttpMethod.Post, SlackApiUrl) { Content = new StringContent(body, Encoding.UTF8, "application/json") };
            request.Headers.Authorization = new AuthenticationHeaderValue("Bearer", botToken);
            using var response = await _client.SendAsync(request);
            // For example, status 503 gives "Network error: Service Unavailable (Code: 503)". A
            // success status isn't enough, because Slack also reports refused messages with status
            // 200 and "ok": false in the body.
            if (!response.IsSuccessStatusCode) return Failure($"Network error: {response.ReasonPhrase} (Code: {(int)response.StatusCode})");
            var text = await response.Content.ReadAsStringAsync();
            if (text.Length == 0) return Failure("Empty response from server");
            // The deserializer returns null for the JSON text "null", which becomes a failure
            // here. Malformed JSON throws and is handled below.
            return JsonConvert.DeserializeObject<SlackResponse>(text) ?? Failure("Failed to parse response");
        }
        catch (Exception failure) when (failure is HttpRequestException or TaskCanceledException or JsonException)
        {
            return Failure($"Network error: {failure.Message}");
        }
    }

    private static SlackResponse Failure(string error) => new(Ok: false, Ts: null, error);
}
