// Runs only the evening benchmark, in a program that is small enough to be compiled natively, like the players' build. See NativeEvening.
Bench.EveningBench.Run();
