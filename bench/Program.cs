using Bench;
using Bench.Levels;
using Bench.Tours;
using BenchmarkDotNet.Configs;
using BenchmarkDotNet.Diagnosers;
using BenchmarkDotNet.Jobs;
using BenchmarkDotNet.Running;
using BenchmarkDotNet.Toolchains.InProcess.Emit;

// dotnet run -c Release --project bench -- tournament 400
if (args is ["tournament", .. var count])
{
    Tournament.Run(count is [var matches] ? int.Parse(matches) : 400);
    return;
}

// dotnet run -c Release --project bench -- online
// dotnet run -c Release --project bench -- online 2000
if (args is ["online", .. var online])
{
    Environment.ExitCode = await OnlineBench.Run(online is [var players] ? int.Parse(players) : 10_000);
    return;
}

// What "online" starts two of.
if (args is ["online-server", var database, var port])
{
    await OnlineBench.Serve(database, int.Parse(port));
    return;
}

// dotnet run -c Release --project bench -- search
if (args is ["search"])
{
    SearchBench.Run();
    return;
}

// dotnet run -c Release --project bench -- engines 20000
if (args is ["engines", .. var played])
{
    Environment.ExitCode = EngineBench.Run(played is [var number] ? int.Parse(number) : 20_000);
    return;
}

// dotnet run -c Release --project bench -- older
if (args is ["older"])
{
    OlderBench.Run();
    return;
}

// dotnet run -c Release --project bench -- mind
if (args is ["mind"])
{
    MindBench.Run();
    return;
}

// dotnet run -c Release --project bench -- crashes 1000
if (args is ["crashes", .. var lives])
{
    Environment.ExitCode = CrashBench.Run(lives is [var crashes] ? int.Parse(crashes) : 1000);
    return;
}

// dotnet run -c Release --project bench -- purchases 1000
if (args is ["purchases", .. var runs])
{
    Environment.ExitCode = PurchaseBench.Run(runs is [var ends] ? int.Parse(ends) : 1000);
    return;
}

// dotnet run -c Release --project bench -- events
// dotnet run -c Release --project bench -- events --crashes 1000
// dotnet Bench.dll events --popups
if (args is ["events", .. var plan])
{
    if (plan is ["--popups"]) EventBench.ShowPopups();
    else if (plan is ["--crashes", var how]) Environment.ExitCode = EventCrashBench.Run(int.Parse(how));
    else EventBench.Run(plan is [var years] ? int.Parse(years) : 6);
    return;
}

// What "events --crashes" starts to see it end.
if (args is ["event-player", var events, var end, _])
{
    EventCrashBench.Play(events, int.Parse(end));
    return;
}

// What "purchases" starts to see it end.
if (args is ["purchase-player", var machine, var left, var seed])
{
    PurchaseBench.Play(machine, int.Parse(left), int.Parse(seed));
    return;
}

// dotnet run -c Release --project bench -- saves
if (args is ["saves"])
{
    SaveBench.Run();
    return;
}

// What "crashes" starts to see it end.
if (args is ["crash-player", var folder, var steps])
{
    CrashBench.Play(folder, int.Parse(steps));
    return;
}

// dotnet run -c Release --project bench -- shop
if (args is ["shop"])
{
    ShopBench.Run();
    return;
}

// dotnet Bench.dll chest
if (args is ["chest"])
{
    ChestBench.Run();
    return;
}

// dotnet Bench.dll popup
if (args is ["popup"])
{
    PopupBench.Run();
    return;
}

// dotnet Bench.dll language
if (args is ["language"])
{
    LanguageBench.Run();
    return;
}

// dotnet Bench.dll smooth
if (args is ["smooth"])
{
    SmoothBench.Run();
    return;
}

// dotnet run -c Release --project bench -- sounds
// dotnet run -c Release --project bench -- sounds music.png
// dotnet run -c Release --project bench -- sounds --match 60
if (args is ["sounds", .. var heard])
{
    if (heard is ["--match", var seconds]) Environment.ExitCode = new[] { 256, 1024, 4096 }.Sum(frames => SoundRecording.Run(frames, int.Parse(seconds)));
    else if (heard is [var picture]) SoundBench.DrawMusic(picture);
    else Environment.ExitCode = SoundBench.Run();
    return;
}

// dotnet run -c Release --project bench -- avatars
if (args is ["avatars"])
{
    AvatarBench.Run();
    return;
}

// dotnet Bench.dll map
if (args is ["map"])
{
    MapBench.Run();
    return;
}

// dotnet run -c Release --project bench -- levels docs/levels.png
// dotnet run -c Release --project bench -- levels 41 50
// dotnet run -c Release --project bench -- levels --tune 11-50 88
// dotnet run -c Release --project bench -- levels --stars
// dotnet run -c Release --project bench -- levels --stars 1 6
if (args is ["levels", .. var what])
{
    if (what is ["--tune", .. var ranges]) LevelTuning.Run([.. ranges.Select(static range => range.Split('-')).Select(static ends => (int.Parse(ends[0]), int.Parse(ends[^1])))]);
    else if (what is ["--stars"]) LevelStars.Write();
    else if (what is ["--stars", var from, var to]) LevelStars.Write(int.Parse(from), int.Parse(to));
    else if (what is [var first, var last]) LevelBench.Run(int.Parse(first), int.Parse(last));
    else LevelBench.Run(picture: what.FirstOrDefault());
    return;
}

// dotnet run -c Release --project bench -- duels
if (args is ["duels", .. var wish])
{
    DuelBench.Run(findsStrengths: wish is ["--find"]);
    return;
}

// dotnet run -c Release --project bench -- overlay
if (args is ["overlay"])
{
    OverlayBench.Run();
    return;
}

// dotnet run --project bench -- soak 20000 7
if (args is ["soak", .. var soak])
{
    Environment.ExitCode = SoakBench.Run(soak is [var presses, ..] ? int.Parse(presses) : 20_000, soak is [_, var start] ? int.Parse(start) : Environment.TickCount);
    return;
}

// dotnet run --project bench -- tours 100
// dotnet run --project bench -- tours --record
// dotnet run --project bench -- tours --record "first steps"
// dotnet run --project bench -- tours --try "first steps"
if (args is ["tours", .. var tours])
{
    Environment.ExitCode = tours is ["--record", .. var names] ? TourBook.Record(TourBook.Folder, names) : tours is ["--try", .. var tried] ? TourBook.Record(Path.GetTempPath(), tried, isTrial: true) : TourBook.Play(tours is [_, var visits] ? visits : TourBook.Folder, tours is [var times, ..] ? int.Parse(times) : 1);
    return;
}

// xvfb-run dotnet Bench.dll starts release/varnolo/varnolo
// xvfb-run dotnet Bench.dll starts NEW.dll OLD.dll --data DIR
if (args is ["starts", .. { Length: > 0 } programs])
{
    StartBench.Run(programs);
    return;
}

// dotnet run -c Release --project bench -- lessons
if (args is ["lessons", .. var part])
{
    if (part is ["--start"]) LessonBench.TellStart();
    else LessonBench.Run();
    return;
}

// dotnet Bench.dll match-start
if (args is ["match-start"])
{
    MatchStartBench.Run();
    return;
}

// dotnet run -c Release --project bench -- --filter '*Engine*'
var config = DefaultConfig.Instance
    .AddDiagnoser(MemoryDiagnoser.Default)
    .AddJob(Job.ShortRun.WithToolchain(InProcessEmitToolchain.Instance));
BenchmarkSwitcher.FromAssembly(typeof(MatchEngineBench).Assembly).Run(args, config);
