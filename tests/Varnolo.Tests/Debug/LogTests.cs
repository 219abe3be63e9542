/*
 * Follows log messages to a file, to the debug overlay and into a chat report, and also checks the
 * parser for environment files. The file test runs a headless game in a temporary data folder,
 * which Dispose deletes after the test. The chat test replaces the network with ChatServer, which
 * answers with a fixed status and body and records the requests. The remaining tests only compare
 * text.
 */
using System.Net;
using Stagix;
using Varnolo.Debug.Essentials;
using Varnolo.Debug.Logs;
using Varnolo.Debug.Overlay;
using Varnolo.Debug.Tools;

namespace Varnolo.Tests.Debug;

public sealed class LogTests : IDisposable
{
    private sealed class ChatServer(HttpStatusCode status, string body) : HttpMessageHandler
    {
        public List<string> Bodies { get; } = [];

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            Assert.Equal("Bearer secret", $"{request.Headers.Authorization}");
            // The body is read while the request is handled, because the sender may dispose of it
            // as soon as the answer arrives.
            Bodies.Add(await request.Content!.ReadAsStringAsync(cancellationToken));
            return new(status) { Content = new StringContent(body) };
        }
    }

    private readonly string _folder = Directory.CreateTempSubdirectory("varnolo").FullName;

    public void Dispose() => TestFolder.Delete(_folder);

    [Fact]
    public void Log_lines_are_written_immediately_and_the_first_error_opens_the_log_screen()
    {
        var logs = Directory.CreateDirectory(Path.Combine(_folder, "logs")).FullName;
        foreach (var name in new[] { "log-2020-01-01.txt", "letter.txt" })
        {
            File.WriteAllText(Path.Combine(logs, name), "old");
            // Both files are made equally old. Only the one named like a log may be deleted at the
            // start, so age alone must not be the criterion.
            File.SetLastWriteTimeUtc(Path.Combine(logs, name), new(2020, 1, 1));
        }
        using var host = new HeadlessHost(dataFolder: _folder);
        var logger = new Logger();
        var manager = new DebugScreenManager();
        var screen = new DebugScreenLogger();
        host.Stage.Scenes.Persistent.Add(new Stagenode("Overlay")
        {
            logger,
            new GuiHost(),
            manager,
            new DebugScreenManagerActivator { Manager = manager },
            screen,
        });
        host.Step();
        // Compared as a set, since Directory.GetFiles promises no order.
        Assert.Equal([Path.Combine(logs, "letter.txt"), logger.Filename], Directory.GetFiles(logs).ToHashSet());

        // The screen keeps no more than MaxMessagesPerType warnings, whereas the logger's counter
        // goes on to 70.
        for (var i = 0; i < 70; i++) Log.Warning($"warning {i}");
        Log.Info("two\nlines");
        Log.Error("broken");
        // Read before the next step and while the logger is still running, so the text must
        // already be in the file and the file must be opened for sharing.
        Assert.Contains("broken", DebugScreenPlayerLogViewer.ReadAllTextShared(logger.Filename).Replace("\0", ""));
        host.Step();
        Assert.True(manager.IsVisible);
        Assert.Equal(screen, manager.ActiveScreen);
        Assert.Equal(DebugScreenLogger.MaxMessagesPerType, screen.Items.Count(static item => item.Type == LogType.Warning));
        Assert.Equal(70, logger.NumWarnings);
        Assert.Equal(1, logger.NumErrors);

        // Only the first error opens the overlay. Once a tester has closed it, another error must
        // leave it closed.
        manager.Enabled = false;
        Log.Error("broken");
        host.Step();
        Assert.False(manager.IsVisible);
    }

    [Fact]
    public void A_log_report_contains_the_newest_messages_and_the_total_count()
    {
        LogItem[] items = [.. Enumerable.Range(0, 60).Select(static i => new LogItem(i, $"line {i}\nmore", i % 2 == 0 ? LogType.Log : LogType.Warning))];
        var text = LogReport.BuildLogMessage(items, static _ => true);
        Assert.StartsWith(
            "_Showing last 50 of 60 total messages_\n\n:small_blue_diamond: [Log]\n```line 10\nmore```\n:warning: [Warning]\n```line 11```", text);
        Assert.EndsWith("*Log Summary:* 30 logs, 30 warnings, 0 errors\n---\n", text);
        // Two messages of 30,000 characters are too long together, so the length limit applies
        // before the limit of 50 messages and the newest one is kept.
        Assert.StartsWith(
            "_Showing last 1 of 2",
            LogReport.BuildLogMessage([new(0, new('x', 30_000), LogType.Log), new(1, new('y', 30_000), LogType.Log)], static _ => true));
    }

    /// <summary>
    /// An empty body is reported differently depending on the status: as an empty response for 200,
    /// as a network error with its code for 503. Text that isn't JSON also becomes a network error,
    /// of which only the beginning is compared.
    /// </summary>
    [Theory]
    [InlineData(200, """{"ok":true,"ts":"17"}""", "17", null)]
    [InlineData(200, """{"ok":false,"error":"no_channel"}""", null, "no_channel")]
    [InlineData(200, "", null, "Empty response from server")]
    [InlineData(503, "", null, "Network error: Service Unavailable (Code: 503)")]
    [InlineData(200, "<html>", null, "Network error")]
    public async Task Posting_a_chat_reply_returns_its_message_id_or_an_error(int status, string body, string? messageId, string? error)
    {
        var chat = new ChatServer((HttpStatusCode)status, body);
        var response = await new SlackIntegration("secret", "C1", chat).ReplyToThread("hello", "16");
        // Assert.Single also proves that one reply sends exactly one request, even when the server
        // fails.
        Assert.Equal("""{"channel":"C1","text":"hello","thread_ts":"16"}""", Assert.Single(chat.Bodies));
        Assert.Equal(messageId != null, response.Ok);
        Assert.Equal(messageId, response.Ts);
        if (error != null) Assert.StartsWith(error, response.Error);
    }

    [Fact]
    public void Environment_files_contain_one_variable_per_line()
    {
        // The name ends at an equals sign, a colon or a space, and the rest belongs to the value:
        // "NAME: a=b" keeps its equals sign and "A B C" becomes "B C". "KEY=" gives an empty
        // value, while "alone" has no separator and is skipped.
        Assert.Equal(
            new Dictionary<string, string> { ["HOST"] = "alpha", ["NAME"] = "a=b", ["A"] = "B C", ["KEY"] = "" },
            DotEnvFile.LoadENV("HOST = alpha\r\nNAME: a=b\n\nA B C\nKEY=\nalone\n", throwOnInvalidValues: false));
        // The empty line after the final line break is enough to count as invalid here.
        Assert.Throws<FormatException>(static () => DotEnvFile.LoadENV("A=1\n", throwOnInvalidValues: true));
        // A repeated name throws even when invalid lines are tolerated.
        Assert.Throws<ArgumentException>(static () => DotEnvFile.LoadENV("A=1\nA=2", throwOnInvalidValues: false));
    }
}
