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
    case ["sounds", "--device", var seconds]: return new[] { 256, 1024, 4096 }.Sum(frames => SoundRecording.Run(frames, int.Parse(seconds)));
    case ["sounds", var picture]: SoundBench.DrawMusic(picture); break;

    case ["search"]: SearchBench.Run(); break;
    case ["tournament", .. var matches]: Tournament.Run(NumberOr(matches, 400)); break;
    case ["levels", "--tune", .. var ranges]: LevelTuning.Run([.. ranges.Select(static range => range.Split('-'))
        .Select(static ends => (int.Parse(ends[0]), int.Parse(ends[^1])))]); break;
    case ["levels", "--days"]: LevelDays.Run(); break;
    case ["levels", "--boosts"]: LevelBoosts.Run(); break;
    case ["levels", "--chances"]: LevelChances.Run(); break;
    case ["levels", "--stars"]: LevelStars.Write(); break;
    case ["levels", "--stars", var first, var last]: LevelStars.Write(int.Parse(first), int.Parse(last)); break;
    case ["levels", var first, var last]: LevelBench.Run(int.Parse(first), int.Parse(last)); break;
    case ["levels"]: LevelBench.Run(); break;
    case ["levels", var picture] when picture.EndsWith(".png", StringComparison.Ordinal): LevelBench.Run(picture: picture); break;
    case ["lessons", "--start"]: LessonBench.PrintStart(); break;
    case ["lessons"]: LessonBench.Run(); break;

    case ["events", "--popups"]: EventBench.ShowPopups(); break;
    case ["events", "--crashes", .. var crashes]: return EventCrashBench.Run(NumberOr(crashes, 1000));
    case ["events", .. var years]: EventBench.Run(NumberOr(years, 6)); break;

    case ["duels", .. var options]: DuelBench.Run(findsStrengths: options is ["--find"]); break;
    case ["online", .. var players]: return await OnlineBench.Run(NumberOr(players, 10_000));
    case ["engines", .. var matches]: return EngineBench.Run(NumberOr(matches, 20_000));
    case ["older"]: OlderBench.Run(); break;
    case ["mind"]: MindBench.Run(); break;

    case ["saves"]: SaveBench.Run(); break;
    case ["crashes", .. var crashes]: return CrashBench.Run(NumberOr(crashes, 1000));
    case ["stories"]: return SaveStories.Run(null);
    case ["stories", var mode]: return SaveStories.Run(mode);
    case ["stories", var mode, var first, var last]: return SaveStories.Run(mode, int.Parse(first), int.Parse(last));
    case ["purchases", .. var crashes]: return PurchaseBench.Run(NumberOr(crashes, 1000));

    case ["soak", .. var presses]: return SoakBench.Run(NumberOr(presses, 20_000), presses is [_, var soakSeed] ? int.Parse(soakSeed) : Environment.TickCount);
    case ["flows", .. var options]: return FlowBench.Run(
        options.FirstOrDefault(), NumberOr([.. options.Skip(1)], 5), NumberOr([.. options.Skip(2)], Environment.TickCount & 0xFFFF));
    case ["tours", "--record", .. var names]: return TourBook.Record(TourBook.Folder, names);
    case ["tours", "--try", .. var names]: return TourBook.Record(Path.GetTempPath(), names, isTrial: true);
    case ["tours", .. var options]: return TourBook.Play(options is [_, var tourFolder] ? tourFolder : TourBook.Folder, NumberOr(options, 1));

    // Child processes that some benchmarks start in order to kill them or to read their output.
    case ["online-players", var first, var end, .. var ports]: await OnlineCrowd.Play(int.Parse(first), int.Parse(end), ports); break;
    case ["crash-player", var folder, var steps]: CrashBench.Play(folder, int.Parse(steps)); break;
    case ["story-teller", var mode, var first, var last]: SaveStories.RunInProcess(mode, int.Parse(first), int.Parse(last)); break;
    case ["event-player", var folder, var steps, _]: EventCrashBench.Play(folder, int.Parse(steps)); break;
    case ["purchase-player", var folder, var steps, var seed]: PurchaseBench.Play(folder, int.Parse(steps), int.Parse(seed)); break;

    default:
        var config = DefaultConfig.Instance.AddDiagnoser(MemoryDiagnoser.Default).AddJob(Job.ShortRun.WithToolchain(InProcessEmitToolchain.Instance));
        BenchmarkSwitcher.FromAssembly(typeof(MatchEngineBench).Assembly).Run(args, config);
        break;
}
return 0;

static int NumberOr(string[] options, int defaultValue) => options is [var number, ..] ? int.Parse(number) : defaultValue;
