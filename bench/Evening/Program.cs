// Runs only the evening bench, in a program that is small enough to be compiled natively, like the players' build. See NativeEvening.
Bench.EveningBench.Run();
