/*
 * Checks how the program copes with its surroundings: damaged, locked, missing or read-only files,
 * a second start, a screen that comes late, and sound that is muted, paused or stuck. The tests of
 * files each work in a new temporary folder. Their steps build on what earlier ones left on disk,
 * so the order matters. The small log sinks at the bottom let a test count warnings, react to a
 * message or fail on purpose. The video driver hint, the cultures and PULSE_SERVER apply to the
 * whole process.
 */
using System.Diagnostics;
using System.Globalization;
using System.Net.Sockets;
using System.Runtime.InteropServices;
using SDL;

namespace Stagix.Tests;

public class ApplicationTests
{
    [Fact]
    public void Preferences_survive_a_damaged_file_but_not_a_deleted_one()
    {
        var folder = Directory.CreateTempSubdirectory("stagix").FullName;
        var path = Path.Combine(folder, "preferences.json");
        Assert.Equal((0, ""), Change(.25f, "Mira"));
        Assert.Equal((.25f, "Mira"), Change(.5f, "Noa"));

        File.WriteAllText(path, "{ broken");
        var log = new Warnings();
        // The damaged file held .5 and Noa. The values of the save before it come back, with a
        // single warning.
        using (Log.AddSink(log)) Assert.Equal((.25f, "Mira"), Change(.25f, "Mira"));
        Assert.Single(log.Lines);
        Assert.Equal((.25f, "Mira"), Change(.75f, "Ada"));
        Assert.Equal("{ broken", File.ReadAllText(Assert.Single(Directory.GetFiles(folder, "*.corrupt-*"))));

        // A virus scanner may lock the file at startup.
        Stageprefs lockedPrefs;
        using (File.Open(path, FileMode.Open, FileAccess.Read, FileShare.None)) lockedPrefs = new(path);
        // These preferences couldn't be read, so saving them must not replace the file: the next
        // check still finds Ada, not Eve.
        lockedPrefs.Set("name", "Eve");
        lockedPrefs.Save();
        Assert.Equal((.75f, "Ada"), Change(.75f, "Ada"));

        File.Delete(path);
        Assert.Equal((0, ""), Change(1, "Eve"));
        // After a deletion, damage doesn't bring back older values either: the result is the
        // defaults, not .75 and Ada.
        File.WriteAllText(path, "{ broken");
        Assert.Equal((0, ""), Change(1, "Eve"));
        Directory.Delete(folder, recursive: true);

        (float, string) Change(float volume, string name)
        {
            // The preferences are created anew for each call, so the returned values come from
            // disk and not from memory.
            var prefs = new Stageprefs(path);
            var before = (prefs.GetFloat("volume"), prefs.GetString("name"));
            prefs.Set("volume", volume);
            prefs.Set("name", name);
            prefs.Save();
            return before;
        }
    }

    [Fact]
    public void Only_one_game_at_a_time_can_use_a_data_folder()
    {
        var folder = Path.Combine(Directory.CreateTempSubdirectory("stagix").FullName, "Ünï 'q' %20 #日本");
        // Check returns null if it finds no problem, but Claim returns null if the folder is
        // already taken.
        Assert.Null(DataFolder.Check(folder));
        using (DataFolder.Claim(folder)) Assert.Null(DataFolder.Claim(folder));
        // Files restored from a backup are often read-only.
        var file = new FileInfo(Directory.GetFiles(folder).Single()) { IsReadOnly = true };
        Assert.Null(DataFolder.Check(folder));
        // FileInfo caches the attributes, so without this it would still report the value set
        // above.
        file.Refresh();
        Assert.False(file.IsReadOnly);
        using (var newClaim = DataFolder.Claim(folder)) Assert.NotNull(newClaim);
        // A file restored by another user can't be opened. A directory in its place simulates that.
        file.Delete();
        Directory.CreateDirectory(file.FullName);
        // Unlike the read-only flag, this is nothing that Check can put right, so it reports a
        // problem.
        Assert.NotNull(DataFolder.Check(folder));
        Directory.Delete(Path.GetDirectoryName(folder)!, recursive: true);
    }

    [Fact]
    public void Saves_locked_by_another_program_are_noticed()
    {
        var folder = Directory.CreateTempSubdirectory("stagix").FullName;
        var path = Path.Combine(folder, "save.json");
        // Without a backup, it may be a file of the other program.
        using (new FileStream(path, FileMode.Create, FileAccess.Write, FileShare.None)) Assert.False(DataFolder.HasLockedFiles(folder));
        File.WriteAllText(path + ".bak", "{}");
        // The same lock counts now, because there is a backup beside the file.
        using (new FileStream(path, FileMode.Create, FileAccess.Write, FileShare.None)) Assert.True(DataFolder.HasLockedFiles(folder));
        Assert.False(DataFolder.HasLockedFiles(folder));
        // Files that can never be opened, such as a link to itself, mustn't prevent the start.
        File.Delete(path);
        // Opening a link to itself fails each time, while a lock goes away. On Windows, the file
        // is simply missing here.
        if (!OperatingSystem.IsWindows()) File.CreateSymbolicLink(path, path);
        Assert.False(DataFolder.HasLockedFiles(folder));
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void A_second_start_activates_the_game_already_using_the_folder()
    {
        var folder = Directory.CreateTempSubdirectory("stagix").FullName;
        var isClosing = false;
        // The callback's result decides whether an activation succeeds, so the running instance
        // refuses once isClosing is set.
        using (new SingleInstance(folder, () => Task.FromResult(!isClosing)))
        {
            Assert.True(TryRepeatedly(() => SingleInstance.TryActivateOther(folder + Path.DirectorySeparatorChar)));
            Assert.False(SingleInstance.TryActivateOther(Path.Combine(folder, "other")));
            Assert.True(TryRepeatedly(() => SingleInstance.TryActivateOther(folder)));
            isClosing = true;
            Assert.False(TryRepeatedly(() => SingleInstance.TryActivateOther(folder), tries: 3));
        }
        Assert.False(TryRepeatedly(() => SingleInstance.TryActivateOther(folder), tries: 3));
        // This isn't recursive, so it fails if the instance has left anything in the folder.
        Directory.Delete(folder);

        // Retries, because the running instance closes its pipe for a moment after each call.
        static bool TryRepeatedly(Func<bool> activate, int tries = 50)
        {
            // One success is enough. Where failure is expected, callers pass fewer tries, as all
            // of them are used up.
            for (; tries > 0; tries--)
                if (activate()) return true;
            return false;
        }
    }

    [Fact]
    public void Changes_in_a_temporary_copy_are_kept_only_if_the_original_was_missing()
    {
        var folder = Directory.CreateTempSubdirectory("stagix").FullName;
        var (existing, missing) = (Path.Combine(folder, "existing"), Path.Combine(folder, "missing"));
        File.WriteAllText(Path.Combine(Directory.CreateDirectory(existing).FullName, "save"), "level 7");
        // Subfolders and huge files aren't copied, because the folder may be a whole disk.
        File.WriteAllText(Path.Combine(Directory.CreateDirectory(Path.Combine(existing, "films")).FullName, "film"), "long");
        using (var film = File.Create(Path.Combine(existing, "film"))) film.SetLength(1_000_000_000);
        // A single file lost to disk damage must not prevent the others from being copied.
        if (!OperatingSystem.IsWindows()) File.CreateSymbolicLink(Path.Combine(existing, "lost"), Path.Combine(existing, "nowhere"));
        foreach (var original in new[] { existing, missing })
        {
            var copy = DataFolder.CreateTemporaryCopy(original)!;
            // Of save, films, film and lost, only save gets into the copy. A missing original
            // gives an empty copy.
            Assert.Equal(original == existing ? ["save"] : [], Directory.GetFileSystemEntries(copy).Select(Path.GetFileName));
            File.WriteAllText(Path.Combine(copy, "save"), "level 8");
            Directory.CreateDirectory(Path.Combine(copy, "deeper"));
            File.WriteAllText(Path.Combine(copy, "deeper", "report"), "level 8");
            // Closing removes the copy in both cases. Its contents, subfolders included, reach the
            // original only if that was missing.
            DataFolder.CloseTemporaryCopy(copy, original);
            Assert.False(Directory.Exists(copy));
        }
        Assert.Equal("level 7", File.ReadAllText(Path.Combine(existing, "save")));
        foreach (var file in new[] { "save", Path.Combine("deeper", "report") }) Assert.Equal("level 8", File.ReadAllText(Path.Combine(missing, file)));
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void A_log_file_stays_small_and_write_errors_are_ignored()
    {
        var folder = Directory.CreateTempSubdirectory("stagix").FullName;
        var path = Path.Combine(folder, "log.txt");
        // Each line has at least 37 characters, so nine of them make 333 or more and exceed the
        // limit.
        using (var sink = new FileSink(path, maxBytes: 200))
            for (var i = 0; i < 9; i++) sink.Write(LogLevel.Info, $"line {i} {new string('.', 30)}", null);
        // The last line may be in either file, depending on when the sink changed over. Reading
        // the old one also proves that it exists.
        Assert.Contains("line 8", File.ReadAllText(path) + File.ReadAllText(path + ".old"));
        Assert.True(new FileInfo(path).Length < 300);

        // The path is a folder, so it can't be opened as a log file. Neither the constructor nor
        // Write may throw.
        using var brokenSink = new FileSink(folder);
        brokenSink.Write(LogLevel.Info, "lost", null);
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void Logging_ignores_a_sink_that_fails()
    {
        using var log = Log.AddSink(new FullSink());
        // There is nothing to assert: the test passes if the sink's exception doesn't come out
        // here.
        Log.Info("lost");
    }

    [Fact]
    public void A_window_waits_until_a_screen_is_available()
    {
        // No driver has this name, so the first attempt fails. The message logged about it reaches
        // LateScreen, which names a driver that works, and a later attempt succeeds.
        SDL3.SDL_SetHint(SDL3.SDL_HINT_VIDEO_DRIVER, "none yet");
        using (Log.AddSink(new LateScreen()))
        using (var host = new WindowHost("Test", "test", null, static _ => { })) Assert.Equal("dummy", SDL3.SDL_GetCurrentVideoDriver());
        // Both are static and would otherwise carry over to the tests that follow.
        PlayerCulture.Current = PlayerCulture.Region = CultureInfo.InvariantCulture;
    }

    [Theory, InlineData(true), InlineData(false)]
    public unsafe void A_window_that_cannot_be_seen_is_paused_only_on_Wayland(bool isOnWayland)
    {
        using var host = new HeadlessHost();
        var events = new WindowEvents(host.Stage, null) { IsOnWayland = isOnWayland };
        events.Handle(new() { window = new() { type = SDL_EventType.SDL_EVENT_WINDOW_OCCLUDED } });
        Assert.Equal(isOnWayland, host.Stage.IsPaused);
        events.Handle(new() { window = new() { type = SDL_EventType.SDL_EVENT_WINDOW_EXPOSED } });
        Assert.False(host.Stage.IsPaused);
    }

    [Fact]
    public void Muting_fades_sounds_out_and_then_stops_them()
    {
        var mixer = new Mixer();
        mixer.Join(new(new(.01f, static _ => .25f), mixer.Effects));
        Span<float> samples = stackalloc float[200];
        mixer.Mix(samples);
        Assert.Equal(.45f, samples[199], .001f);
        mixer.Effects.IsMuted = true;
        // The second buffer starts near the level at which the first one ended and falls to about
        // 0 by its last sample, so the sound isn't cut off abruptly.
        mixer.Mix(samples);
        Assert.InRange(samples[0], .4f, .45f);
        Assert.Equal(0, samples[199], .01f);
        mixer.Mix(samples);
        Assert.True(mixer.IsEmpty);
    }

    [Fact]
    public void Sounds_started_while_the_window_is_minimised_are_dropped()
    {
        // If the sound were only held back, the mixer wouldn't be empty after the pause.
        var mixer = new Mixer { IsPaused = true };
        mixer.Join(new(new(.01f, static _ => .25f), mixer.Effects));
        mixer.IsPaused = false;
        Assert.True(mixer.IsEmpty);
    }

    [Fact]
    public void A_sound_server_that_hangs_does_not_block_the_window()
    {
        Assert.SkipUnless(NativeLibrary.TryLoad("libpulse-simple.so.0", out _), "There is no PulseAudio on this machine");
        var path = Path.GetTempFileName();
        // GetTempFileName has created the file, but a socket can be bound only to an unused path.
        File.Delete(path);
        // It lets programs connect, but never answers.
        using var server = new Socket(AddressFamily.Unix, SocketType.Stream, ProtocolType.Unspecified);
        server.Bind(new UnixDomainSocketEndPoint(path));
        // As Accept is never called, clients are connected by the system and then wait for a
        // reply.
        server.Listen();
        // On Unix, .NET's own method changes only its copy of the environment, which native
        // libraries don't see.
        SDL3.SDL_setenv_unsafe("PULSE_SERVER", $"unix:{path}", 1);

        var output = new SoundOutput(new Mixer());
        var since = Stopwatch.GetTimestamp();
        output.Open();
        output.Close();
        Assert.InRange(Stopwatch.GetElapsedTime(since).TotalSeconds, 0, 5);
        SDL3.SDL_unsetenv_unsafe("PULSE_SERVER");
        File.Delete(path);
    }

    private sealed class Warnings : ILogSink
    {
        public List<string> Lines { get; } = [];

        public void Write(LogLevel level, string message, Exception? exception)
        {
            if (level >= LogLevel.Warning) Lines.Add(message);
        }
    }

    /// <summary>Makes a screen available once the first failed attempt has been logged.</summary>
    private sealed class LateScreen : ILogSink
    {
        public void Write(LogLevel level, string message, Exception? exception) => SDL3.SDL_SetHint(SDL3.SDL_HINT_VIDEO_DRIVER, "dummy");
    }

    private sealed class FullSink : ILogSink
    {
        public void Write(LogLevel level, string message, Exception? exception) => throw new IOException("No space left on device");
    }
}
