/*
 * Checks that player data reaches the event log and the crash reports only while the shared
 * consent object allows it. Each test keeps one log or reporter open and changes the consent
 * between calls, so the setting has to take effect on a live instance. Output goes to a temporary
 * folder that is deleted after the test.
 */
using Stagix;
using Varnolo.Tracking;

namespace Varnolo.Tests.Tracking;

public sealed class ConsentTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("varnolo").FullName;
    private readonly UserConsent _consent = new(new());

    public void Dispose() => TestFolder.Delete(_folder);

    [Fact]
    public void Reports_identify_the_player_only_with_consent()
    {
        var path = Path.Combine(_folder, "events.jsonl");
        // The block closes the log before the file is read back below.
        using (var log = new EventLog(path, _consent))
        {
            Report();
            _consent.IsGiven = true;
            Report();
            _consent.IsGiven = false;
            Report();

            void Report()
            {
                log.Report("analytics", "user_id", ("player_id", "Ada"));
                log.Report("analytics", "event", ("player_id", "Ada"), ("count", 1));
            }
        }
        // Six reports leave four lines: without consent user_id is dropped entirely, while event
        // loses only player_id and keeps count. Adding 8, the length of the matched key text,
        // makes each slice begin at the event name.
        Assert.Equal(
            [
                """event","parameters":{"count":1}}""",
                """user_id","parameters":{"player_id":"Ada"}}""",
                """event","parameters":{"player_id":"Ada","count":1}}""",
                """event","parameters":{"count":1}}""",
            ],
            File.ReadLines(path).Select(static line => line[(line.IndexOf("\"name\":\"", StringComparison.Ordinal) + 8)..]));
    }

    [Fact]
    public void Crash_reports_contain_player_data_only_with_consent()
    {
        using var crashes = new CrashReporter(_folder, _consent);
        // Set before consent is given, so the value must be discarded at once: it is missing even
        // from the first report, which is written with consent.
        crashes.SetCustomKey("Board", "early");
        _consent.IsGiven = true;
        crashes.RegisterMultiWareInventory([("Swap", 2), ("Burn", 1)]);
        crashes.RegisterActivePage(new('x', 2000));
        Log.Warning("[Board] A stone is missing");
        crashes.LogException(new InvalidOperationException("no stone"));
        var first = File.ReadAllText(Path.Combine(_folder, CrashReporter.FileName));
        Assert.Contains("no stone", first);
        Assert.Contains("A stone is missing", first);
        Assert.Contains("Multiware Inventory: (Swap X2\nBurn X1\n)", first);
        // The value is cut to 1024 characters: 13 for the "ActivePage - " prefix and one for the
        // line feed leave 1010 of the 2000 x characters.
        Assert.Contains($"ActivePage: (ActivePage - {new string('x', 1024 - 14)}\n", first);
        Assert.DoesNotContain("early", first);

        _consent.IsGiven = false;
        Log.Crash(new InvalidOperationException("fallen"), "[Program] It is over");
        // Reports are appended to one file, so skipping the length of the first leaves only the
        // second.
        var second = File.ReadAllText(Path.Combine(_folder, CrashReporter.FileName))[first.Length..];
        Assert.Contains("fallen", second);
        Assert.DoesNotContain("Swap", second);
    }
}
