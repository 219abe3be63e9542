/*
 * Picks a benchmark by the first arguments and runs it. The patterns are tried from top to bottom,
 * so those with a fixed option stand above those that would take the same word as a value. Modes
 * that can fail return their own exit code, and the others break and end with 0. Some modes start
 * this program again as a child process, with the arguments near the end of the switch.
 */
using Bench;
using Bench.Flows;
using Bench.Levels;
using Bench.Tours;
using BenchmarkDotNet.Configs;
using BenchmarkDotNet.Diagnosers;
using BenchmarkDotNet.Jobs;
using BenchmarkDotNet.Running;
using BenchmarkDotNet.Toolchains.InProcess.Emit;

// docs/measuring.md explains what each mode measures and how to start it.
switch (args)
{
    // Without a program to start, this doesn't match, and the arguments go to BenchmarkDotNet in
    // the default case.
    case ["starts", .. { Length: > 0 } programs]: StartBench.Run(programs); break;
    case ["smooth"]: SmoothBench.Run(); break;
    case ["evening"]: EveningBench.Run(); break;
    case ["evening", "--native"]: return NativeEvening.Run();
    case ["match-start"]: MatchStartBench.Run(); break;
    case ["map"]: MapBench.Run(); break;
    case ["shop"]: ShopBench.Run(); break;
    case ["chest"]: ChestBench.Run(); break;
    case ["popup"]: PopupBench.Run(); break;
    case ["language"]: LanguageBench.Run(); break;
    case ["avatars"]: AvatarBench.Run(); break;
    case ["overlay"]: OverlayBench.Run(); break;

    case ["sounds"]: return SoundBench.Run();
    case ["sounds", "--match", .. var options]: return MatchListening.Run(options.FirstOrDefault());
    case ["sounds", "--device", var seconds]: return SoundRecording.RunAll(int.Parse(seconds));
    // This has to stay below the case with "--match", whose options may be empty. Otherwise
    // "--match" alone would be taken for the name of a picture.
    case ["sounds", var picture]: SoundBench.DrawMusic(picture); break;

    case ["search"]: SearchBench.Run(); break;
    case ["tournament", .. var matches]: Tournament.Run(NumberOr(400, matches)); break;
    // Takes any number of ranges, such as "70-79 85".
    case ["levels", "--tune", .. var ranges]: LevelTuning.Run(Array.ConvertAll(ranges, ParseRange)); break;
    case ["levels", "--days"]: LevelDays.Run(); break;
    case ["levels", "--boosts"]: LevelBoosts.Run(); break;
    case ["levels", "--chances"]: LevelChances.Run(); break;
    case ["levels", "--stars"]: LevelStars.Write(); break;
    case ["levels", "--stars", var first, var last]: LevelStars.Write(int.Parse(first), int.Parse(last)); break;
    case ["levels", var first, var last]: LevelBench.Run(int.Parse(first), int.Parse(last)); break;
    case ["levels"]: LevelBench.Run(); break;
    // The options of a single word are handled above. Another word that doesn't end in .png falls
    // through to the default case.
    case ["levels", var picture] when picture.EndsWith(".png", StringComparison.Ordinal): LevelBench.Run(picture: picture); break;
    case ["lessons", "--start"]: LessonBench.PrintStart(); break;
    case ["lessons"]: LessonBench.Run(); break;

    case ["events", "--popups"]: EventPopupBench.Run(); break;
    case ["events", "--crashes", .. var crashes]: return EventCrashBench.Run(NumberOr(1000, crashes));
    case ["events", .. var years]: EventBench.Run(NumberOr(6, years)); break;

    case ["duels", .. var options]: DuelBench.Run(findsStrengths: options is ["--find"]); break;
    case ["online", .. var players]: return await OnlineBench.Run(NumberOr(10_000, players));
    case ["engines", .. var matches]: return EngineBench.Run(NumberOr(20_000, matches));
    case ["older"]: OlderBench.Run(); break;
    case ["mind"]: MindBench.Run(); break;

    case ["saves"]: SaveBench.Run(); break;
    case ["crashes", .. var crashes]: return CrashBench.Run(NumberOr(1000, crashes));
    case ["stories"]: return SaveStories.Run(null);
    case ["stories", var mode]: return SaveStories.Run(mode);
    case ["stories", var mode, var first, var last]: return SaveStories.Run(mode, int.Parse(first), int.Parse(last));
    case ["purchases", .. var crashes]: return PurchaseBench.Run(NumberOr(1000, crashes));

    // The seed is the second number, so repeating a run with a certain seed requires the number of
    // presses too. Without a seed, the clock provides a different one for most runs.
    case ["soak", .. var options]: return SoakBench.Run(presses: NumberOr(20_000, options), seed: NumberOr(Environment.TickCount, options, index: 1));
    case ["flows", .. var options]:
        // The order is kind, minutes, seed. The mask keeps a seed from the clock between 0 and
        // 65535, short enough to type again.
        return FlowBench.Run(
            kind: options.FirstOrDefault(),
            minutes: NumberOr(5, options, index: 1),
            seed: NumberOr(Environment.TickCount & 0xFFFF, options, index: 2));
    case ["tours", "--record", .. var names]: return TourBook.Record(TourBook.Folder, names);
    case ["tours", "--try", .. var names]: return TourBook.Record(Path.GetTempPath(), names, isTrial: true);
    // The first option is a number and the second a folder, so a folder can't be given alone. The
    // cases above must come first, because "--record" can't be parsed as a number.
    case ["tours", .. var options]: return TourBook.Play(options is [_, var tourFolder] ? tourFolder : TourBook.Folder, NumberOr(1, options));

    // Child processes that some benchmarks start in order to kill them or to read their output.
    case ["online-players", var first, var end, .. var ports]: await OnlineCrowd.Play(int.Parse(first), int.Parse(end), ports); break;
    case ["crash-player", var folder, var steps]: CrashBench.Play(folder, int.Parse(steps)); break;
    case ["story-teller", var mode, var first, var last]: SaveStories.RunInProcess(mode, int.Parse(first), int.Parse(last)); break;
    // The fourth argument is required but ignored.
    case ["event-player", var folder, var steps, _]: EventCrashBench.Play(folder, int.Parse(steps)); break;
    case ["purchase-player", var folder, var steps, var seed]: PurchaseBench.Play(folder, int.Parse(steps), int.Parse(seed)); break;

    default:
        // Whatever matches no mode goes to BenchmarkDotNet with its own options. It runs the
        // benchmarks inside this process, with few iterations, and reports allocations too.
        var config = DefaultConfig.Instance.AddDiagnoser(MemoryDiagnoser.Default).AddJob(Job.ShortRun.WithToolchain(InProcessEmitToolchain.Instance));
        BenchmarkSwitcher.FromAssembly(typeof(MatchEngineBench).Assembly).Run(args, config);
        break;
}
return 0;

// Only a missing option gets the default. One that isn't a number throws.
static int NumberOr(int defaultValue, string[] options, int index = 0) => index < options.Length ? int.Parse(options[index]) : defaultValue;

// Reads "70-79", or "70" for a single level.
static (int First, int Last) ParseRange(string range)
{
    var ends = range.Split('-');
    // A single level leaves one element, which is both the first and the last, so "70" becomes 70
    // to 70.
    return (int.Parse(ends[0]), int.Parse(ends[^1]));
}
